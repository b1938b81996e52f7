#pragma once
#include "engine/widgets/Views.h"

// The game's name at the upper edge of the screen, as each language writes it.
class GameLoadingIconLocalize : public Sprite {
public:
    void Awake() override;
};
