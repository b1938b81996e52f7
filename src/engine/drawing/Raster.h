#pragma once
#include "engine/drawing/Pixels.h"
#include "engine/Space.h"
#include "engine/Tint.h"
#include <vector>

// Red, green, blue and cover of one pixel; the colours are already multiplied by the cover.
using Ink = float __attribute__((vector_size(16)));

// The colours of what is painted, from its top to its bottom.
struct Fill {
    std::vector<Colour> colours;
    Fill(Colour one) : colours{one} {}
    Fill(Colour top, Colour bottom) : colours{top, bottom} {}
    explicit Fill(std::vector<Colour> colours) : colours(std::move(colours)) {}
    Colour At(float height) const; // 0 top, 1 bottom
};

// An outline to be filled: by centre and size in pixels, y downwards.
class Figure {
public:
    static Figure Box(Vec2 centre, Vec2 size, float radius = 0);
    static Figure Ellipse(Vec2 centre, Vec2 size);
    static Figure Ring(Vec2 centre, Vec2 size, float width);
    static Figure Star(Vec2 centre, Vec2 size, int points, float inner);
    static Figure Polygon(std::vector<Vec2> points);

    // Around its centre, in degrees to the right.
    Figure Turned(float degrees) const;
    // Wider on all sides, with round corners.
    Figure Grown(float pixels) const;
    // Of a point from the edge: negative inside.
    float Distance(float x, float y) const;
    // What it surely lies in.
    Bounds Area() const;

private:
    enum class Kind : unsigned char { Box, Ellipse, Ring, Polygon };
    Kind kind = Kind::Box;
    Vec2 centre, size;
    float radius = 0, grown = 0, sine = 0, cosine = 1;
    std::vector<Vec2> points; // from the centre
};

// A picture that is being painted: shapes, blurs, shadows and other pictures, laid over each other.
class Raster {
public:
    Raster() = default;
    Raster(int width, int height);
    int Width() const { return width; }
    int Height() const { return height; }
    Ink* Row(int y) { return pixels.data() + std::size_t(y) * std::size_t(width); }
    const Ink* Row(int y) const { return pixels.data() + std::size_t(y) * std::size_t(width); }

    void Draw(const Figure& figure, const Fill& fill);
    // The colours lie between two other heights than the figure's own.
    void Draw(const Figure& figure, const Fill& fill, float top, float bottom);
    void Draw(const Raster& picture, int x, int y, float alpha = 1);
    // Only where something is already painted.
    void DrawInside(const Raster& picture, int x, int y);
    // By its centre; flipped first, then turned to the right.
    void DrawTurned(const Raster& picture, Vec2 centre, float degrees, bool flipped, float alpha = 1);

    void Blur(float radius);
    // Takes the colour towards another, keeping what is light and dark in it.
    void Recolour(const Tint& tint);
    void Fade(float alpha);

    // Its outline in one colour, wider by some pixels, then blurred.
    Raster Silhouette(Colour colour, float grow, float blur = 0) const;
    Raster Resized(int width, int height) const;
    // For glyphs drawn larger than they are: edges stay sharp.
    Raster Enlarged(int width, int height) const;
    Raster Mirrored() const;

private:
    void Sharpen(int times);
    int width = 0, height = 0;
    Pixels<Ink> pixels;
};
