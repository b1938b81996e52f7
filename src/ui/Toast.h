#pragma once
#include "ui/UIManager.h"

// The colours of tips. Red is the ordinary one.
enum class InfoTextColorID : std::uint8_t { Blue, Green, Red, White };

// Short words that come up on the screen, rise and vanish: what was done, what can't be done and why.
class Toast {
public:
    static void ShowScreenTipFlyTip(std::string text, InfoTextColorID colour = InfoTextColorID::Red,
                                    UILayer layer = UILayer::Tip);
};
