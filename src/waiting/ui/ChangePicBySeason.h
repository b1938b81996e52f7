#pragma once
#include "engine/Object.h"

// A flower that follows the season of the year. There are two kinds, told by the picture that the widget has.
class ChangePicBySeason : public Component {
public:
    void OnEnable() override;
};
