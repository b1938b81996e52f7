#pragma once
#include "engine/widgets/Views.h"

// The picture that each language has for a widget; others keep the one that it has.
class AutoChoosePicByLanguage : public Component {
public:
    struct Item_AutoChoosePic {
        std::string language, sprite; // "ja"
    };
    std::vector<Item_AutoChoosePic> item_AutoChoosePics;
    void OnEnable() override;
};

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
