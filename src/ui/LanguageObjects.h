#pragma once
#include "engine/widgets/Views.h"

// A flower that follows the season of the year. There are two kinds, told by the picture that the widget has.
class ChangePicBySeason : public Component {
public:
    void OnEnable() override;
};

// The game's name at the upper edge of the screen, as each language writes it.
class GameLoadingIconLocalize : public Sprite {
public:
    void Awake() override;
};
