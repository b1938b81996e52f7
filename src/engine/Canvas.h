#pragma once
#include "engine/Space.h"
#include "engine/Tint.h"
#include <functional>
#include <string>
#include <string_view>

// The game's own is chosen letter by letter. Another one is written so large that it takes as much room.
enum class TextFont : std::uint8_t { Own, Manrope, Noto };

// How a text is written. Sizes are heights in pixels.
struct TextStyle {
    enum class Align : std::uint8_t { Left, Centre, Right };
    float size = 28;
    Colour colour;
    Colour rim{0, 0, 0, 0};
    float rimWidth = 0, drop = 0;
    Align align = Align::Centre;
    TextFont font = TextFont::Own;
    bool operator==(const TextStyle&) const = default;
};

// How a box is painted: the one shape of windows, cards, buttons, pills and bars. Measures are in pixels.
struct BoxStyle {
    float radius = 0;
    Colour face, faceBelow; // a gradient from top to bottom
    Colour line{0, 0, 0, 0};
    float lineWidth = 0;
    Colour lip{0, 0, 0, 0};
    float lipHeight = 0;
    float gloss = 0;
    float shadowBlur = 0, shadowDrop = 0, shadow = 0;
    float innerShade = 0; // of what lies deeper than its surroundings
    float unit = 1;       // that the fine lines of its face are measured in
    bool operator==(const BoxStyle&) const = default;
};

// What is drawn on: the window, or a picture in memory. Everything is in pixels, y upwards, and everything baked
// (pictures of content/art, boxes, texts) is kept at the size and colour it is drawn in.
class Canvas {
public:
    virtual ~Canvas() = default;
    virtual int Width() const = 0;
    virtual int Height() const = 0;

    // A picture of content/art, size x size around its centre. While its size changes, the nearest kept one is scaled.
    // What stretches, hops or swings for a moment says so apart from the size, which then stays the same. What only
    // bends has its head so many pixels further to the right, and its foot where it was.
    virtual void DrawPicture(const std::string& name, PixelPoint centre, float size, const Tint& tint = {},
                             float alpha = 1, float angle = 0, bool flipped = false, Vec2 stretch = {1, 1},
                             float bend = 0) = 0;
    // The picture's own outline as a shadow on the ground, for a picture drawn at the same place.
    virtual void DrawGroundShadow(const std::string& name, PixelPoint centre, float size, float alpha = 1) = 0;
    virtual void DrawBox(const BoxStyle& style, Bounds area, float alpha = 1) = 0;
    // A single line around or from the point, its capitals centred on it. What pops up or tilts for a moment says so
    // apart from the size, like a picture.
    virtual void DrawText(std::string_view text, PixelPoint at, const TextStyle& style, float alpha = 1,
                          float angle = 0, Vec2 stretch = {1, 1}) = 0;
    virtual void Fill(Bounds area, Colour colour) = 0;
    // Anything else, painted once into a picture of the size given and kept under its key. See drawing/Raster.h.
    // Beside: the paint owns all that it needs, and may run later and on other threads, also for a smaller sketch.
    enum class Painting : std::uint8_t { Now, Beside };
    virtual void DrawBaked(const std::string& key, Bounds area, const std::function<void(class Raster&)>& paint,
                           float alpha = 1, Painting when = Painting::Now) = 0;

    // What lies behind a panel: all that was drawn so far, taken once, small and blurred, below a veil of the colour.
    // While the canvas has it and shows all of it, nothing that stands behind needs to be drawn.
    virtual bool HasBehind(const std::string& key) const { return false; }
    virtual void DrawBehind(const std::string& key, Colour veil, float alpha = 1) {
        Fill(Bounds::Between({}, {float(Width()), float(Height())}), veil.Faded(alpha));
    }
    // What the call draws, as one picture that is scaled around a point, moved and faded: a panel that opens or closes.
    // It is taken at the first call and kept while it is drawn in every frame.
    virtual void DrawTogether(const std::string& key, const std::function<void()>& draw, PixelPoint around, float scale,
                              Vec2 shift, float alpha) {
        draw();
    }
    // What the call draws in an area, or without a call all that was drawn there so far, as a picture that is worked
    // over before it is laid down: cut, or blurred. It is taken anew whenever something else is to be seen on it.
    virtual void DrawThrough(const std::string& key, Bounds area, const std::function<void()>& draw,
                             const std::function<void(class Raster&)>& change) {
        if (draw) draw();
    }

    // Nothing is drawn outside; the innermost rectangle counts.
    // Nobody sees what lies below, nor misses a frame: all of the next one is sharp at once, however long that takes.
    virtual void TakeTime() {}
    virtual void PushClip(Bounds area) = 0;
    virtual void PopClip() = 0;

    // Works without any canvas, so that layouts are the same headless.
    static float TextWidth(std::string_view text, float size);
    // "ja", "zh-TW": the same Chinese character is written differently in each.
    static void SetLanguage(const std::string& code);
};
