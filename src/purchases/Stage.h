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

// They hang from the edge of the screen, on both sides of a title. What is low there lies behind the window.
class TitleStars : public Widget {
public:
    void Draw(const Brush& brush) override;
};

// "3x value": a star that nobody overlooks, the same on every pack.
class ValueStar : public Widget {
public:
    explicit ValueStar(std::string value = {}, std::string words = {}) { Set(std::move(value), std::move(words)); }
    void Set(std::string value, std::string words);
    void Draw(const Brush& brush) override;
    // So many times its price is a pack worth: "3x". Sheets write "3", or "200%" for what is more than the price.
    // Nothing where no value is known.
    static std::string Times(const std::string& written);
    static std::string Times(double number);
    static std::string Words(); // below that

private:
    Caption value, words;
};
