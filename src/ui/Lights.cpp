/*
 * Draws a coloured frame that can blur what lies below it, and a gleam that bounces over a disc.
 * The frame uses EdgeAt both to mix blurred with sharp pixels and to set the colour's alpha, so
 * both fade inwards alike. The gleam is moved in Update, and Draw only reads its height.
 */
#include "ui/Lights.h"
#include "engine/drawing/Ink.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"

namespace {
// How much of a pixel belongs to the edges: 1 at the rim, 0 further in.
float EdgeAt(int x, int y, int width, int height) {
    const float reach = float(height) * 0.3f;
    const auto edge = [reach](int at, int length) {
        const float left = std::max(0.f, 1 - float(std::min(at, length - 1 - at)) / reach);
        return left * left;
    };
    // Joins both directions without passing 1: where each gives 0.25, the result is 1 - 0.75 *
    // 0.75 = 0.4375.
    return 1 - (1 - edge(x, width)) * (1 - edge(y, height));
}
} // namespace

void PostEffects_EdgeGradient::Draw(const Brush& brush) {
    const auto blur = [&](Raster& below) {
        const int width = below.Width(), height = below.Height(), less = std::max(1, downSample);
        Raster soft = below.Resized(std::max(1, width / less), std::max(1, height / less));
        // Two iterations mean one Blur by blurSpread; a single one leaves only the resizing.
        for (int i = 1; i < iterations; ++i) soft.Blur(blurSpread * float(i) * brush.Scale()); // the first one by 0
        soft = soft.Resized(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                // Dividing by the blurred alpha gives the colour back its full strength; the floor
                // of 0.01 prevents a division by zero.
                Ink &sharp = below.Row(y)[x], blurred = soft.Row(y)[x] / All(std::max(soft.Row(y)[x][3], 0.01f));
                const float edge = EdgeAt(x, y, width, height);
                sharp = sharp * All(1 - edge) + blurred * All(edge);
            }
    };
    // The address keeps the names of two such widgets apart.
    const std::string name = "below edges " + std::to_string(std::uintptr_t(this));
    if (iterations > 0) brush.canvas.DrawThrough(name, brush.ToPixels(Area()), {}, blur);
    const std::string key = "edges " + std::to_string(colour.r) + std::to_string(colour.g) + std::to_string(colour.b);
    const auto paint = [colour = colour](Raster& on) {
        for (int y = 0; y < on.Height(); ++y)
            for (int x = 0; x < on.Width(); ++x) {
                const float a = colour.a * EdgeAt(x, y, on.Width(), on.Height());
                on.Row(y)[x] = Ink{colour.r * a, colour.g * a, colour.b * a, a};
            }
    };
    brush.Baked(key, Area(), paint, Canvas::Painting::Beside);
}

void Component_JumpLight::Update() {
    y += jumpSpeed * Time::Delta();
    if (std::abs(y) <= jumpHight) return;
    // Put back on the limit before turning, or a long frame could leave it outside, where it would
    // turn again and again.
    y = std::clamp(y, -jumpHight, jumpHight);
    jumpSpeed = -jumpSpeed;
}
void Component_JumpLight::Draw(const Brush& brush) {
    // Half the chord at height y, squared: with radius 130 and y 50 it is 14400, so the gleam is
    // 240 wide. Past the circle nothing is drawn.
    const float radius = size.x / 2, half = radius * radius - y * y;
    if (half > 0) brush.Fill({{0, y}, {2 * std::sqrt(half), size.y * 0.08f}}, {1, 1, 1, 0.45f});
}
