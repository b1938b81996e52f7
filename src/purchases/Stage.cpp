/*
 * Paints the backdrops and ornaments around an offer: land, hill, hanging stars and the star with
 * a pack's value. Land, hill and value star are painted into a raster by way of Brush::Baked,
 * under a key that names the picture, so whatever changes the look has to be in that key. The
 * hanging stars and the value's text are drawn directly. Scenery picks the row of colours, for the
 * land and for its hill alike.
 */
#include "purchases/Stage.h"
#include "engine/drawing/Raster.h"
#include "foundation/Convert.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include <numbers>

namespace {
struct Land {
    Colour sky, skyBelow, far, near;
    int flakes = 0; // of snow, or stars
};
// Scenery is the index, so there must be a row for each of its values, in the same order: Snow is
// 3 and gets the fourth row with 46 flakes.
constexpr Land Lands[] = {
    {Rgb(0x6FD0F7), Rgb(0xE2FAFF), Rgb(0xA9DE62), Rgb(0x7FC63E)},
    {Rgb(0xFFC23D), Rgb(0xFFF3C4), Rgb(0xF6C95B), Rgb(0xE9A83A)},
    {Rgb(0xFFB3CB), Rgb(0xFFF1E6), Rgb(0xF2D58B), Rgb(0xE3BC62)},
    {Rgb(0x4E9FE3), Rgb(0xD6EFFF), Rgb(0xE3F1FF), Rgb(0xFFFFFF), 46},
    {Rgb(0x5D3D96), Rgb(0xFFA45C), Rgb(0xA85A35), Rgb(0x7E4227), 12},
    {Rgb(0x2B3488), Rgb(0x8A72DA), Rgb(0x4B559F), Rgb(0x39427F), 34},
    {Rgb(0x6FD0F7), Rgb(0xE2FAFF), Rgb(0x58C9E4), Rgb(0x2FA9CF)},
};

// Rays from behind the hero, snow or stars, and a hill.
void PaintLand(Raster& on, const Land& land, float radius) {
    const float w = float(on.Width()), h = float(on.Height());
    const Vec2 sun{w / 2, h / 2};
    on.Draw(Figure::Box(sun, {w, h}, radius), {land.sky, land.skyBelow});
    // Rays and hill reach beyond the rounded box, so they are gathered on a raster of their own
    // and laid into the box at the end.
    Raster scene(on.Width(), on.Height());
    for (int i = 0; i < 12; ++i) {
        const auto edge = [&](float step) {
            // A whole step is 30 degrees and a ray takes half of one: ray 1 goes from 30 to 45
            // degrees. With a length of w + h it ends outside the picture in every direction.
            const float turn = (float(i) + step) * std::numbers::pi_v<float> / 6;
            return sun + Vec2{std::cos(turn), std::sin(turn)} * (w + h);
        };
        scene.Draw(Figure::Polygon({sun, edge(0), edge(0.5f)}), Skin::White.Faded(0.16f));
    }
    for (int i = 0; i < land.flakes; ++i) {
        // The remainders scatter the flakes without chance, so each painting looks the same. Sizes
        // go from 5 to 13 at a height of 720; flake 1 gets 5 + 7 = 12.
        const float side = h * float(5 + i * 7 % 9) / 720;
        // Flake 1 lies at 61/97 of the width and 37/110 of the height. The remainder of 89 is at
        // most 88, so no centre is beyond 0.8 of the height.
        scene.Draw(Figure::Ellipse({w * float(i * 61 % 97) / 97, h * float(i * 37 % 89) / 110}, {side, side}),
                   Skin::White.Faded(0.8f));
    }
    scene.Draw(Figure::Ellipse({w * 0.12f, h * 1.02f}, {w * 1.5f, h * 0.5f}), land.far);
    on.DrawInside(scene, 0, 0);
}
void PaintHill(Raster& on, const Land& land, float radius) {
    const float w = float(on.Width()), h = float(on.Height());
    on.Draw(Figure::Ellipse({w * 0.62f, h * 1.08f}, {w * 2.2f, h * 0.5f}), land.near);
    Raster frame(on.Width(), on.Height());
    frame.Draw(Figure::Box({w / 2, h / 2}, {w, h}, radius), Skin::White);
    // The hill is wider than the picture. Multiplying by the fourth channel of a white rounded box
    // cuts it to the same corners as the land.
    for (int y = 0; y < on.Height(); ++y)
        for (int x = 0; x < on.Width(); ++x) on.Row(y)[x] *= frame.Row(y)[x][3];
}
} // namespace

void Stage::Draw(const Brush& brush) {
    constexpr float radius = 38;
    brush.Baked((isHill ? "hill " : "land ") + std::to_string(int(scenery)), Area(), [&](Raster& on) {
        (isHill ? PaintHill : PaintLand)(on, Lands[std::size_t(scenery)], float(on.Height()) / size.y * radius);
    });
}

void Stage::DrawRound(const Brush& brush, const Rect& area, Scenery scenery) {
    // With half the height as radius a square area becomes a circle.
    brush.Baked("round land " + std::to_string(int(scenery)), area,
                [&](Raster& on) { PaintLand(on, Lands[std::size_t(scenery)], float(on.Height()) / 2); });
}

void TitleStars::Draw(const Brush& brush) {
    constexpr struct {
        float x, length, side;
    } all[] = {{0.27f, 60, 50}, {0.33f, 104, 66}, {0.39f, 52, 42}, {0.45f, 128, 58}};
    constexpr float thread = 3;
    for (const float side : {-1.f, 1.f})
        for (const auto& star : all) {
            // x is a share of the width, counted from the middle and mirrored by side: 0.27 of
            // 1000 is 270 to the left and to the right. The thread fills the length between the
            // star and the edge, and the star covers its end.
            const Vec2 at{side * star.x * size.x, size.y / 2 - star.length};
            brush.Fill(Rect({at.x, at.y + star.length / 2}, {thread, star.length}), Skin::White.Faded(0.5f));
            brush.Picture("starBar_Mine2", at, star.side);
        }
}

void ValueStar::Set(std::string number, std::string below) {
    value = {std::move(number), Skin::Light(Skin::Heading, Look::Coral)};
    words = {std::move(below), Skin::Light(Skin::Note, Look::Coral)};
}
std::string ValueStar::Times(const std::string& written) {
    const bool isMore = written.ends_with('%');
    const double number = ConvertExtensions::Double(written.substr(0, written.size() - isMore));
    // "200%" is what comes on top of the price, so it becomes 1 + 200 / 100 = 3, the same as a
    // plain "3".
    return Times(isMore && number > 0 ? 1 + number / 100 : number);
}
std::string ValueStar::Times(double number) {
    return number > 0 ? NumberText::Times(number) : "";
}
std::string ValueStar::Words() {
    return Say("window.specialoffer.value");
}
void ValueStar::Draw(const Brush& brush) {
    // Only the shape is baked, as it is the same for all; number and words differ and are written
    // over it.
    brush.Baked("value star", Area(), [](Raster& on) {
        const float side = float(on.Width()), edge = side * 0.035f;
        const Vec2 middle{side / 2, side / 2};
        const Figure star = Figure::Star(middle, {side * 0.84f, side * 0.84f}, 14, 0.86f).Grown(edge);
        on.Draw(star.Grown(edge), Skin::White);
        // The shadow is taken while only the white star is there. It then goes down first, shifted
        // by one edge, with the white star and the smaller coloured one above it.
        const Raster shadow = on.Silhouette(Skin::Ink.Faded(0.35f), 0, edge);
        Raster whole(on.Width(), on.Height());
        whole.Draw(shadow, 0, int(edge));
        whole.Draw(on, 0, 0);
        whole.Draw(star, {Rgb(0xFF8A5C), Rgb(0xE93B2A)});
        on = std::move(whole);
    });
    value.style.size = size.y * 0.27f;
    Rect room = Area().Inside(size.x * 0.15f, size.y * 0.2f);
    // The words get the lower 36 percent. Without words nothing is cut off, and the number has the
    // whole room.
    const Rect below = room.CutBottom(words.text.empty() ? 0 : room.Height() * 0.36f);
    value.Draw(brush, room);
    words.Draw(brush, below);
}
