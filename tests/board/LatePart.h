#pragma once
#include "board/CameraManager.h"
#include "board/InputManager.h"
#include "engine/Screen.h"

// What looks at the fingers in the late part of a frame, in the game's order, without the whole game.
class LatePart : public Component {
public:
    static void Begin() { Scene::Instance().Create("LatePart").Add<LatePart>(); }
    void LateUpdate() override {
        InputManager::LateUpdate_PlayingState();
        CameraManager::Instance().LateUpdate_Custom();
        InputManager::FinalUpdate();
    }
};
