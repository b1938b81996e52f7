#pragma once
#include "engine/Drawable.h"

// Words that stand in the world, like a name over a house: lines above the point, as large on the screen at any zoom.
class WorldText : public Drawable {
public:
    std::string text;
    float size;                  // of the letters, on a screen 1080 high
    float first = 1;             // the first line is so much larger,
    Colour firstColour{1, 1, 1}; // and has a colour of its own

    WorldText(std::string text, float size) : text(std::move(text)), size(size) { layer = SortingLayer::Above; }
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;
};
