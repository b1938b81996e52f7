#pragma once
#include "engine/widgets/Views.h"

// Texts that do more than stand there.

// Written letter by letter, then it stays for a while.
class TextFade : public Label {
public:
    using Label::Label;
    // Without a text, or without a stay, what holds it is hidden.
    void Show(std::string text, float secondsForOne = 0.07f, float stay = 4.5f);
    bool IsShowing() const { return isShowing; }
    void Update() override;

    // ---- Nothing uses it yet
    static std::string RGBColorToHex(Colour colour); // "FFD84A"

private:
    float dt = 0, duration = 0, age = 0;
    std::size_t letters = 0;
    bool isShowing = false;
};

// One line, bent between two circles around points on its middle axis: its letters stand on the lower one and reach up
// to the other.
class CurveForLabel : public Label {
public:
    float up_y = -1000, up_radis = 1030, down_y = -1000, down_radis = 970;
    using Label::Label;
    // How high a point is after bending; top and bottom are those of the straight text.
    float GetFinal_Y(float x, float y, float top, float bottom) const;
    void Draw(const Brush& brush) override;
};
