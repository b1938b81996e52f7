#pragma once
#include "engine/Object.h"

// So many steps of the game.
inline void Frames(int count) {
    for (; count > 0; --count) Scene::Instance().Frame();
}
