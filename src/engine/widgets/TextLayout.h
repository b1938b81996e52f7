#pragma once
#include "engine/widgets/Brush.h"
#include <optional>

// A text on its lines. It may hold colours "[F10907]red[-]", pictures "<sprite name=icon_Coins>", line breaks, and what
// is struck out: "[s]450[/s]". What is too long for its room wraps where more lines fit, else it shrinks; no word is
// cut that fits when it is smaller. It comes out the same with and without a screen.
struct TextLayout {
    static constexpr float LineHeight = 1.25f; // of the size
    static constexpr float LeastShare = 0.8f;  // smaller than that, Japanese breaks inside a word
    static constexpr float LeastSize = 22;     // 15 pixels on a small screen; nobody reads less

    // Of one colour, or a picture.
    struct Run {
        std::string text, picture;
        std::optional<Colour> colour; // none: the label's own
        bool isStruck = false;
        float x = 0, width = 0; // from the line's left end
    };
    struct Line {
        std::vector<Run> runs;
        float width = 0;
        std::string Text() const;
    };
    std::vector<Line> lines;
    float size = 0; // of the letters, as it came out
    Vec2 Extent() const;
    std::size_t CountLetters() const; // a picture is one

    TextLayout() = default;
    // A room without width doesn't wrap, one without height never shrinks. Pictures are larger than the letters.
    // Even: lines of about the same length, as for texts that are centred.
    TextLayout(std::string_view text, float size, Vec2 room, float pictureSize, float leastShare = 1,
               bool even = false);
};

// A text, how it is written, and its layout, kept until something changes.
class Caption {
public:
    Caption() = default;
    Caption(std::string text, const TextStyle& style) : text(std::move(text)), style(style) {}
    std::string text;
    TextStyle style; // in units
    float pictureSize = 1.35f;
    float leastShare = 1;                  // how small it gets to stay on one line
    std::size_t shown = std::string::npos; // letters that are written already, of a text that appears by and by

    const TextLayout& Layout(Vec2 room) const;
    void Draw(const Brush& brush, const Rect& area) const;

private:
    struct Source {
        std::string text;
        float size = 0, pictureSize = 0, leastShare = 0;
        Vec2 room;
        bool even = false;
        bool operator==(const Source&) const = default;
    };
    mutable Source laidOut;
    mutable TextLayout layout;
};
