#pragma once
#include "ui/Parts.h"

// A patch of land in its weather, and the hill in front: whoever offers something stands between them.
enum class Scenery : std::uint8_t { Meadow, Harvest, Blossom, Snow, Dusk, Night, Sea };
class Stage : public Widget {
public:
    explicit Stage(Scenery scenery, bool isHill = false) : scenery(scenery), isHill(isHill) {}
    void Draw(const Brush& brush) override;
    // Seen through a round window.
    static void DrawRound(const Brush& brush, const Rect& area, Scenery scenery);

private:
    Scenery scenery;
    bool isHill;
};

// "3x value": a star that nobody overlooks.
class ValueStar : public Widget {
public:
    ValueStar(std::string value, std::string words);
    void Draw(const Brush& brush) override;

private:
    Caption value, words;
};
