/*
 * Draws the state of a RingGame, and the ground behind it, without changing either the game or
 * itself. Rings, bars and knobs are painted pixel by pixel into named pictures: each painter turns
 * its shape into a distance in pixels, negative inside, and PaintSolid makes shadow, rim and face
 * from that alone. Draw settles what covers what and calls DrawPiece and DrawKnobs, which choose
 * colour, size and name of the picture. Sizes are in units of the level until a painter works out
 * its pixels for one unit from the width of its raster.
 */
#include "rings/RingView.h"
#include "engine/drawing/Ink.h"
#include "engine/widgets/Brush.h"
#include <numbers>

namespace RingButtonGame {
namespace {
constexpr float Degree = std::numbers::pi_v<float> / 180;
// Measures of a level's own: the thickness of a ring, half its gap, a knob, a bar, the room for shadows.
constexpr float Radius = Tuning().Radius, Tube = 0.4f, Gap = 20, Knob = 0.26f, BarLength = 1.3f, BarWidth = 0.2f,
                Room = 0.12f;
constexpr float IconSize = 0.95f, ThingSize = 1.35f; // icons fill their pictures

struct Paint {
    Colour top, bottom, rim;
};
// Indexed by the colour of a piece. The grey has to stay last, because isLocked takes the last
// entry.
constexpr Paint Colours[] = {
    {Rgb(0xFF9C86), Rgb(0xF2543F), Rgb(0x96261A)}, // red
    {Rgb(0xB4EE70), Rgb(0x5CB82C), Rgb(0x2F7314)}, // green
    {Rgb(0x8ADBFF), Rgb(0x2F96E8), Rgb(0x175C99)}, // blue
    {Rgb(0xFFE36E), Rgb(0xFFA920), Rgb(0xA65A08)}, // yellow
    {Rgb(0xFFB2DE), Rgb(0xEE5CB0), Rgb(0x9A2C70)}, // pink
    {Rgb(0xE2DCD2), Rgb(0xB4AA9C), Rgb(0x857A6C)}, // locked
};
constexpr Paint Wood{Rgb(0xF0CB93), Rgb(0xC08A4E), Rgb(0x7A4A2A)};

// A soft shadow, the rim, and the face in the light from above; distance(x, y) is negative inside.
template <class Distance> void PaintSolid(Raster& on, const Paint& paint, float unit, Distance distance) {
    // unit is the number of pixels for one unit of the level. The rim keeps at least one pixel, so
    // that it doesn't vanish in the small pictures of the list.
    const float soft = 0.1f * unit, rim = std::max(1.f, 0.035f * unit), drop = 0.05f * unit;
    const auto height = float(on.Height());
    for (int y = 0; y < on.Height(); ++y)
        for (int x = 0; x < on.Width(); ++x) {
            const float px = float(x) + 0.5f, py = float(y) + 0.5f, d = distance(px, py);
            // The shadow is the shape moved by drop to the right and down, about 1.4 drop along
            // the diagonal, so beyond 2 drop and the soft edge nothing of it is left. At 100
            // pixels a unit that is 10 + 2 * 5 = 20 pixels.
            if (d > soft + 2 * drop) continue;
            Ink& ink = on.Row(y)[x];
            // Deeper inside, the face covers the shadow, which needn't be laid there.
            if (d > -1) {
                const float shade = 1 - Smooth(-soft, soft, distance(px - drop, py - drop));
                if (shade > 0) Lay(ink, ToInk(Rgb(0x4A2412, 0.34f * shade)));
            }
            if (d > 1) continue;
            Lay(ink, ToInk(paint.rim) * All(Unit(0.5f - d)));
            // The same edge of one pixel as the rim's, but moved inwards by the rim's thickness;
            // what lies between the two stays rim.
            const float inside = Unit(0.5f - d - rim);
            if (inside <= 0) continue;
            // A bright line where the upper left edge catches the light.
            const float lit = distance(px - 1.5f * rim, py - 1.5f * rim) - d;
            // lit is largest, about 2.1 rims, where the way to the upper left leads straight out
            // of the shape. The second factor keeps the line near the edge: it is full down to 1.6
            // rims deep and gone at 5.
            const float gloss = Smooth(0.6f, 1.8f, lit / rim) * Smooth(-5, -1.6f, d / rim) * 0.5f;
            const Colour face = Mix(paint.top, paint.bottom, Smooth(0.1f, 0.95f, py / height));
            Lay(ink, ToInk(Mix(face, Colour{}, gloss)) * All(inside));
        }
}
// Open by a gap, which points this many degrees to the left of straight right.
void PaintRing(Raster& on, const Paint& paint, float gapAt) {
    // The width stands for the ring, its thickness and the room for shadows, the same sum as side
    // in DrawPiece. If only one of them changes, the ring gets a wrong size.
    const float unit = float(on.Width()) / (2 * (Radius + Tube / 2 + Room)), radius = Radius * unit;
    const float middle = float(on.Width()) / 2;
    const Vec2 axis{std::cos(gapAt * Degree), -std::sin(gapAt * Degree)};
    const float sine = std::sin(Gap * Degree), cosine = std::cos(Gap * Degree);
    PaintSolid(on, paint, unit, [=](float x, float y) {
        const float dx = x - middle, dy = y - middle;
        // The point as seen from the gap: how far along its middle line, and how far beside it.
        // Both halves of the ring are alike, so the side doesn't matter.
        const float along = dx * axis.x + dy * axis.y, aside = std::abs(dx * axis.y - dy * axis.x);
        // True within 20 degrees of the axis, without an arctangent. Behind the middle, along is
        // negative and it can't be true.
        const bool inGap = aside * cosine < along * sine;
        // In the gap the nearest part of the ring is one of its two ends, which makes them round.
        // With a radius of 100 pixels they lie 94 along and 34 aside.
        const float away =
            inGap ? Length(aside - sine * radius, along - cosine * radius) : std::abs(Length(along, aside) - radius);
        return away - Tube / 2 * unit;
    });
}
void PaintKnob(Raster& on, const Paint& paint, bool isDark) {
    const float unit = float(on.Width()) / (2 * (Knob + Room)), middle = float(on.Width()) / 2;
    const Paint shown = isDark ? Paint{Mix(paint.bottom, paint.rim, 0.45f), paint.rim, Mix(paint.rim, Rgb(0), 0.3f)}
                               : Paint{Mix(paint.top, Colour{}, 0.25f), paint.bottom, paint.rim};
    PaintSolid(on, shown, unit, [=](float x, float y) { return Length(x - middle, y - middle) - Knob * unit; });
}
void PaintBar(Raster& on, const Paint& paint, float angle) {
    const float unit = float(on.Width()) / (BarLength + 2 * Room), middle = float(on.Width()) / 2;
    const float sine = std::sin(angle * Degree), cosine = std::cos(angle * Degree);
    PaintSolid(on, paint, unit, [=](float x, float y) {
        // Turned back by the angle, so that the bar lies level for BoxDistance. y grows downwards
        // in a raster, hence the signs. The picture is a square as long as the bar, which fits it
        // at any angle.
        const float along = (x - middle) * cosine - (y - middle) * sine,
                    aside = (x - middle) * sine + (y - middle) * cosine;
        return BoxDistance(along, aside, BarLength * unit, BarWidth * unit, 0.08f * unit);
    });
}

// Along the foot of the screen lie dunes, or clouds, in two rows. How deep a point lies in one of them, all in heights
// of the screen: from its middle to the right, and from the top.
float DepthInDune(float x, float y, int row) {
    const float crest =
        row == 0 ? 0.87f + 0.035f * std::sin(2.6f * x + 0.6f) : 0.94f + 0.03f * std::sin(3.4f * x + 3.4f);
    return y - crest;
}
float DepthInCloud(float x, float y, int row) {
    constexpr float step = 0.15f;
    // The second row is moved by half a puff, so that its puffs don't stand right below those of
    // the first.
    const float at = x / step + 0.5f * float(row);
    float depth = -1;
    // Four neighbours are enough: the next ones are at least two steps, 0.3, away, and no radius
    // exceeds 0.16. The greatest depth joins the puffs into one cloud.
    for (const float puff : {std::floor(at) - 1, std::floor(at), std::floor(at) + 1, std::floor(at) + 2}) {
        const float radius = 0.11f + 0.05f * std::sin(puff * (2.1f + 0.7f * float(row)));
        depth = std::max(depth, radius - Length((at - puff) * step, y - 0.97f - 0.06f * float(row)));
    }
    return depth;
}

// A sight is a little behind the fall: things gather speed.
float Lag(float way) {
    // Nearly way itself at first, later close to 1.3: 0.5 gives 0.42, and 3 gives 1.17. Taken back
    // from the way, it leaves 0.08 and 1.83 to be seen, a slow start and then a steady distance.
    constexpr float most = 1.3f;
    return most * (1 - std::exp(-way / most));
}
} // namespace

void RingView::DrawPiece(const Brush& brush, const RingGame::RotateControl& piece) const {
    const int colour = isLocked ? int(std::size(Colours)) - 1 : int(piece.piece->color);
    const Vec2 lag = piece.IsFalling() ? Vec2{0, Lag(piece.falling)} : Vec2();
    const Vec2 at = piece.position + lag;
    // The remainder comes after rounding, so 359.7 shares the picture of 0.
    const int angle = int(std::lround(piece.angle)) % 360;
    // Whatever changes the picture has to be in its name, so a new feature of the painters belongs
    // here too.
    const std::string key = " " + std::to_string(colour) + " " + std::to_string(angle);
    // The light stays above while a ring turns, so each degree has a picture of its own.
    if (piece.piece->isDoubleButton) {
        constexpr float side = BarLength + 2 * Room;
        brush.Baked(
            "ring bar" + key, {at, {side, side}},
            [paint = isLocked ? Colours[colour] : Wood, angle](Raster& on) { PaintBar(on, paint, float(angle)); },
            Canvas::Painting::Beside);
    } else {
        constexpr float side = 2 * (Radius + Tube / 2 + Room);
        // At angle 0 the gap points straight up, which for PaintRing is 90.
        brush.Baked(
            "ring" + key, {at, {side, side}},
            [colour, angle](Raster& on) { PaintRing(on, Colours[colour], float(angle + 90)); },
            Canvas::Painting::Beside);
    }
}
void RingView::DrawKnobs(const Brush& brush, const RingGame& game, const RingGame::RotateControl& piece) const {
    const RingButtons& ring = *piece.piece;
    // The same lag as in DrawPiece, or the knobs would part from their ring while it falls.
    const Vec2 middle = piece.position + Vec2{0, piece.IsFalling() ? Lag(piece.falling) : 0};
    // One that no longer holds its ring is small.
    const auto draw = [&](float direction, float away, std::size_t which) {
        // IsLoose is asked only for places within held; a knob beyond them is dark.
        const bool isDark = which >= ring.held.size(), isLoose = !isDark && game.IsLoose(piece, which);
        // It has the colour of the piece that it turns with.
        const int colour = isLocked ? int(std::size(Colours)) - 1 : ring.isDoubleButton ? -1 : int(ring.color);
        const Vec2 at = middle + Towards(direction, away);
        const float side = 2 * (Knob + Room) * (isLoose ? 0.7f : 1);
        // A loose knob is baked at 0.7 of the size, so it needs a name of its own.
        const char* state = isLoose ? " loose" : "";
        brush.Baked(
            "ring knob " + std::to_string(colour) + (isDark ? " dark" : state), {at, {side, side}},
            [paint = colour < 0 ? Wood : Colours[colour], isDark](Raster& on) { PaintKnob(on, paint, isDark); },
            Canvas::Painting::Beside);
    };
    // The ends of a bar go by Theta, not by the angle of the piece: the first knob lies opposite
    // to it.
    for (std::size_t i = 0; ring.isDoubleButton && i < ring.held.size(); ++i)
        draw(ring.Theta + (i == 0 ? 180 : 0), BarLength / 2, i);
    for (std::size_t i = 0; i < ring.buttons.size(); ++i) draw(piece.angle + ring.buttons[i], Radius, i);
}

// What falls passes behind the others. A knob lies on the ring that it holds.
void RingView::Draw(const Brush& brush, const RingGame& game) const {
    for (const bool falling : {true, false}) {
        for (const bool bars : {true, false})
            for (const auto& piece : game.Pieces())
                if (!piece.gone && piece.IsFalling() == falling && piece.piece->isDoubleButton == bars)
                    DrawPiece(brush, piece);
        // A pass of its own after bars and rings, so that no ring drawn later covers a knob.
        for (const auto& piece : game.Pieces())
            if (!piece.gone && piece.IsFalling() == falling) DrawKnobs(brush, game, piece);
    }
    // Either list may be the shorter one, and an empty name leaves its place bare.
    for (std::size_t i = 0; i < game.Rewards().size() && i < icons.size(); ++i) {
        const auto& reward = game.Rewards()[i];
        if (reward.gone || icons[i].empty()) continue;
        const Vec2 lag{0, Lag(reward.escaped) * float(reward.reward->Dir)};
        brush.Picture(icons[i], reward.position + lag, icons[i].starts_with("icon_") ? IconSize : ThingSize,
                      {.grey = isLocked ? 0.8f : 0}, reward.reward->Dir < 0);
    }
}

void RingView::DrawGround(const Brush& brush, Vec2 size, int level) {
    const bool isWarm = IsOnSand(level);
    brush.Baked(
        isWarm ? "ring sand" : "ring sky", {Vec2(), size},
        [isWarm](Raster& raster) {
            const Colour middle = isWarm ? Rgb(0xFFF6DE) : Rgb(0xEAF8FF), edge = isWarm ? Rgb(0xF0D496) : Rgb(0xA9DCF3);
            const auto width = float(raster.Width()), height = float(raster.Height());
            for (int y = 0; y < raster.Height(); ++y)
                for (int x = 0; x < raster.Width(); ++x) {
                    // Both parts are in heights of the screen, so the bright middle stays round on
                    // any screen.
                    const float away = Length((float(x) - width / 2) / height, float(y) / height - 0.45f);
                    Colour colour = Mix(middle, edge, Smooth(0, 1.05f, away));
                    // 0.8 lies just above the highest crest: clouds reach up to 0.97 - 0.16 =
                    // 0.81, dunes to 0.835. Higher ones would be cut off there.
                    for (int row = 0; row < 2 && float(y) > 0.8f * height; ++row) {
                        const float right = (float(x) - width / 2) / height, down = float(y) / height;
                        const float depth = isWarm ? DepthInDune(right, down, row) : DepthInCloud(right, down, row);
                        const Colour lit = isWarm ? Rgb(0xFFF0C8) : Rgb(0xFFFFFF),
                                     deep = isWarm ? Rgb(0xE6BF78) : Rgb(0xCFEAF8);
                        colour = Mix(colour, Mix(lit, deep, Smooth(0, 0.16f, depth)),
                                     Unit(0.5f + depth * height) * (row == 0 ? 0.55f : 0.8f));
                    }
                    raster.Row(y)[x] = ToInk(colour);
                }
        },
        Canvas::Painting::Beside);
    if (!isWarm) return;
    // Counted in heights from the middle, as the dunes are. The shell, at 0.925 from the top, lies
    // on the back dune, whose crest is at 0.844 there; the starfish, at 0.94, on the front one,
    // which begins at 0.913.
    brush.Picture("fx_Shell", Vec2{-0.56f, -0.425f} * size.y, 0.075f * size.y);
    brush.Picture("fx_Starfish", Vec2{0.52f, -0.44f} * size.y, 0.07f * size.y);
}
} // namespace RingButtonGame
