#include "ui/Lights.h"
#include "engine/drawing/Raster.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"

void PostEffects_EdgeGradient::Draw(const Brush& brush) {
    const std::string key = "edges " + std::to_string(colour.r) + std::to_string(colour.g) + std::to_string(colour.b);
    const auto paint = [colour = colour](Raster& on) {
        const float reach = float(on.Height()) * 0.3f;
        const auto edge = [reach](int at, int length) {
            const float left = std::max(0.f, 1 - float(std::min(at, length - 1 - at)) / reach);
            return left * left;
        };
        for (int y = 0; y < on.Height(); ++y)
            for (int x = 0; x < on.Width(); ++x) {
                const float a = colour.a * (1 - (1 - edge(x, on.Width())) * (1 - edge(y, on.Height())));
                on.Row(y)[x] = Ink{colour.r * a, colour.g * a, colour.b * a, a};
            }
    };
    brush.Baked(key, Area(), paint, Canvas::Painting::Beside);
}

void Component_JumpLight::Update() {
    y += jumpSpeed * Time::Delta();
    if (std::abs(y) <= jumpHight) return;
    y = std::clamp(y, -jumpHight, jumpHight);
    jumpSpeed = -jumpSpeed;
}
void Component_JumpLight::Draw(const Brush& brush) {
    const float radius = size.x / 2, half = radius * radius - y * y;
    if (half > 0) brush.Fill({{0, y}, {2 * std::sqrt(half), size.y * 0.08f}}, {1, 1, 1, 0.45f});
}
