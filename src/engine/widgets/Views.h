#pragma once
#include "engine/widgets/TextLayout.h"
#include "engine/widgets/Widget.h"

// What only shows something.

// A text in its room; see TextLayout for what it may hold.
class Label : public Widget {
public:
    Caption caption;

    Label() = default;
    Label(std::string text, const TextStyle& style) : caption(std::move(text), style) {}
    void SetText(std::string text) { caption.text = std::move(text); }
    const std::string& Text() const { return caption.text; }
    // What it needs at this width, without shrinking. Right after the text is set, also without a screen.
    Vec2 Extent() const { return caption.Layout({size.x, 0}).Extent(); }
    void Draw(const Brush& brush) override { caption.Draw(brush, Area()); }
};

// A picture of content/art, as large as fits.
class Sprite : public Widget {
public:
    std::string name;
    Tint tint;
    bool flipped = false;
    float share = 1; // of its width from the left, as for stars that are half won

    explicit Sprite(std::string name = {}, Tint tint = {}) : name(std::move(name)), tint(tint) {}
    void Draw(const Brush& brush) override;
};

// A painted box, stretched to its size: windows, cards, plates.
class Box : public Widget {
public:
    const BoxStyle* style;

    explicit Box(const BoxStyle& style) : style(&style) {}
    void Draw(const Brush& brush) override { brush.Box(*style, Area()); }
};

// A bar that fills from the left, perhaps with its number on it.
class Bar : public Widget {
public:
    static constexpr float Edge = 5;
    const BoxStyle* track;
    const BoxStyle* fill;
    Caption caption;

    Bar(const BoxStyle& track, const BoxStyle& fill) : track(&track), fill(&fill) {}
    // From 0 to 1; what is no number counts as 0.
    void Set(float value, std::string text = {});
    float Value() const { return value; }
    void Draw(const Brush& brush) override;

private:
    float value = 0;
};
