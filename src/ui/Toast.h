#pragma once
#include "engine/Hook.h"
#include "ui/UIManager.h"

class DialogDefinition;

// The colours of words over the board. Tips are written in ink, and in red what can't be done.
enum class InfoTextColorID : std::uint8_t { Blue, Green, Red, White };

// Short words that come up by themselves, rise and vanish: what was done, what can't be done and why, what was gained.
// They speak one at a time: a new one stands below those that are still read, and one that is said again is the same.
// While a panel is open they stand at the screen's foot, and one that opens sends them away.
class Toast {
public:
    static Object& ShowScreenTipFlyTip(std::string text, InfoTextColorID colour = InfoTextColorID::White,
                                       UILayer layer = UILayer::Tip) {
        return ShowScreenFlyTip2(std::move(text), UIManager::GetUIParent(layer), colour);
    }
    // Inside a panel, and gone with it.
    static Object& ShowScreenFlyTip2(std::string text, Object& parent, InfoTextColorID colour = InfoTextColorID::White);
    // What the board refuses. When it says that there is no room, the story also tells what to do about it, once a day
    // at home and in the zoo, as long as there is land to be had.
    static void ShowScreenFlyTip(const std::string& text, InfoTextColorID colour = InfoTextColorID::Red);
    static void TellNoRoom();
    inline static const Hook<bool()> HasLandToBuy{[] { return false; }};
    inline static const Hook<void(const DialogDefinition&)> TellStory{[](auto&) {}};

    // The next one of these takes its place at once.
    static void ShowTip(std::string text, InfoTextColorID colour = InfoTextColorID::White);
    // Each comes half a second after the one before it.
    static void ShowUIFloatingText(std::string text, UILayer layer);

    // "+5" and a picture that rise from a thing on the board.
    static void ShowFlyIconTip(WorldPoint from, int amount, const std::string& icon, float delay = 0, float scale = 1);
    // Where widgets stand over the board. So many of their units are one of the world's.
    static Object& WorldTips();
    static constexpr float WorldUnit = 240;
    static Colour ColourOf(InfoTextColorID colour);
};
