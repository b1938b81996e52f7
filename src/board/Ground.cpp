/*
 * Draws the background of a level: land in baked parts, coloured tiles over it, then waves and
 * creatures at sea, with butterflies and daylight as drawables of their own beside it. Refresh
 * asks the map's functions and builds a new Land, which drawing then reads each frame; FadeIn has
 * to be called before that Refresh, as it keeps the old Land to blend from. Waves, butterflies and
 * sea creatures store no positions: these are worked out each frame from the time and from Chance,
 * with the grid place as its input.
 */
#include "board/Ground.h"
#include "board/Board.h"
#include "engine/Canvas.h"
#include "engine/drawing/Ink.h"
#include "engine/drawing/Scenery.h"
#include "engine/Ease.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include <numbers>

namespace {
constexpr Vec2 Tile{Board::TileW, Board::TileH};
constexpr Vec2 Part{2 * Board::TileW, 3 * Board::TileH}; // of the land, painted as one picture

// The phase is in whole turns, not radians: with time 1, seconds 4 and phase 0 it is a quarter
// turn, which gives 1.
float Swing(double time, float seconds, float phase) {
    return float(std::sin((time / seconds + phase) * 2 * std::numbers::pi));
}
// Every place of a grid over the world that reaches into the view, by its lower left corner.
void ForEachPlace(const Bounds& view, Vec2 room, auto&& each) {
    // Rounding down keeps the place that the view's edge cuts through. With the left edge at -5
    // and rooms 3.4 wide it starts at number -2, so at -6.8; cutting off the fraction would start
    // at -3.4 and leave a gap.
    for (int y = int(std::floor(view.Bottom() / room.y)); float(y) * room.y < view.Top(); ++y)
        for (int x = int(std::floor(view.Left() / room.x)); float(x) * room.x < view.Right(); ++x)
            each(x, y, WorldPoint(float(x) * room.x, float(y) * room.y));
}
PerLevel<Ref<Ground>> current;

// Butterflies go from flower to flower, each in a meadow of its own.
class Butterflies : public Drawable {
public:
    explicit Butterflies(const Ground& ground) : ground(ground) { layer = SortingLayer::Effects; }
    void Draw(Canvas& canvas) override {
        constexpr Vec2 Meadow{7, 6};
        constexpr Colour Colours[] = {{1, 0.87f, 0.35f}, {1, 1, 1}, {0.6f, 0.85f, 1}, {1, 0.7f, 0.45f}};
        constexpr float Seconds = 9, Flight = 0.5f; // from one flower to the next, and how much of it is no rest
        const Vec2 half = Vec2{float(canvas.Width()), float(canvas.Height())} * (0.5f / View::PixelsPerUnit());
        ForEachPlace({View::Instance().centre, half}, Meadow, [&](int x, int y, WorldPoint corner) {
            const auto place = [&](int number) {
                return corner + Vec2{Chance(x, y, 2 * number) * Meadow.x, Chance(x, y, 2 * number + 1) * Meadow.y};
            };
            const WorldPoint home = place(0);
            if (Chance(x, y, 20) > 0.4f || !IsMeadow(home)) return;
            // A flower that falls off the meadow is replaced by home, which was checked above, so
            // there is a spot to land on in any case.
            const auto flower = [&](int number) { return IsMeadow(place(number)) ? place(number) : home; };
            const double turns = Time::Softly() / Seconds + Chance(x, y, 21);
            const int turn = int(std::floor(turns));
            // Flight takes the first half of a turn, the rest is a pause. At turns 3.25 the
            // butterfly is on turn 3 with t 0.5 and way 0.5, midway between flowers 3 and 4; from
            // 3.5 on it sits on flower 4, where turn 4 begins.
            const float t = std::min(1.f, float(turns - std::floor(turns)) / Flight), way = t * t * (3 - 2 * t);
            const Vec2 from = flower(turn), to = flower(turn + 1);
            // Zero at both ends of a flight, so the flutter dies away and the butterfly meets the
            // flower exactly.
            const float high = std::sin(t * std::numbers::pi_v<float>);
            const Vec2 flutter = Vec2{0.25f * std::sin(t * 17), 0.5f + 0.2f * std::sin(t * 29)} * high;
            const float wings = t < 1 ? 0.65f + 0.35f * std::sin(t * Seconds * Flight * 28) : 0.8f;
            Tint tint;
            tint.colour = Colours[int(Chance(x, y, 22) * float(std::size(Colours)))];
            tint.amount = 1;
            canvas.DrawPicture("Meadow_Butterfly", View::ToPixels(WorldPoint(from + (to - from) * way + flutter)),
                               0.42f * View::PixelsPerUnit(), tint, 1, to.x < from.x ? -16 : 16, false, {wings, 1});
        });
    }
    Bounds WorldBounds() const override { return ground.WorldBounds(); }

private:
    bool IsMeadow(WorldPoint at) const {
        const GridPoint cell = ground.ToGrid(at);
        // Rounded down, so that -0.3 becomes -1 and is refused instead of counting as cell 0.
        const int x = int(std::floor(cell.x)), y = int(std::floor(cell.y));
        const Ground::Map& map = ground.Cells();
        return x >= 0 && y >= 0 && x < map.width && y < map.height && map.land(x, y) && map.lives(x, y);
    }
    const Ground& ground;
};

// Over land and things alike, always at the same place of the screen.
class Daylight : public Drawable {
public:
    Daylight() { order = 0x7FFFFF; }
    void Draw(Canvas& canvas) override {
        constexpr int Strips = 8; // painted side by side
        const float width = float(canvas.Width()), height = float(canvas.Height()) / Strips;
        for (int i = 0; i < Strips; ++i) {
            const float top = float(canvas.Height()) - float(i) * height;
            canvas.DrawBaked(
                "daylight " + std::to_string(i), Bounds::Between({0, top - height}, {width, top}),
                [i](Raster& on) { PaintDaylight(on, i, Strips); }, 1, Canvas::Painting::Beside);
        }
    }
    Bounds WorldBounds() const override { return {View::Instance().centre, {1, 1}}; }
};
} // namespace

// ---- Land and sea

Ground& Ground::Lay(Object& parent, Map map) {
    Ground* ground = nullptr;
    Scene::Instance().Instantiate([&]() -> Object& {
        Object& object = parent.AddChild("Ground");
        ground = &object.Add<Ground>(std::move(map));
        object.Add<Butterflies>(*ground);
        object.Add<Daylight>();
        return object;
    });
    *current = *ground;
    return *ground;
}
Ref<Ground> Ground::Current() {
    return *current;
}
Ground::Ground(Map map) : map(std::move(map)) {
    layer = SortingLayer::Ground;
    order = -1000;
}
void Ground::Refresh() {
    std::vector<std::uint8_t> cells, kinds;
    for (int y = 0; y < map.height; ++y)
        for (int x = 0; x < map.width; ++x) {
            // The low values tell water 0, land 1 and grey land 2; the sides where open ground
            // ends are added as bits below.
            cells.push_back(!map.land(x, y) ? 0 : map.isolated(x, y) ? 2 : 1);
            if (map.looks.size() > 1) kinds.push_back(std::uint8_t(map.kind(x, y)));
            if (!map.open(x, y)) continue;
            constexpr std::tuple<int, int, int> Around[] = {
                {0, 1, Land::Up}, {1, 0, Land::Right}, {0, -1, Land::Down}, {-1, 0, Land::Left}};
            // At the board's rim this asks for cells outside it, such as x = -1, so open has to
            // answer for those too.
            for (const auto& [dx, dy, side] : Around)
                if (!map.open(x + dx, y + dy)) cells.back() |= std::uint8_t(side);
        }
    land =
        std::make_shared<Land>(map.width, map.height, std::move(cells), Tile, map.looks, std::move(kinds), map.around);
    tinged.clear();
    // Comes after the new land is made, because the tinge is worked out from its grass colour.
    for (int y = 0; y < map.height; ++y)
        for (int x = 0; x < map.width; ++x)
            if (const auto colour = map.tinge(x, y, land->GrassColour(x, y))) tinged.push_back({x, y, *colour});
}
void Ground::FadeIn(float after, float seconds) {
    before = land;
    comesFrom = Time::Now() + after;
    isThereFrom = comesFrom + seconds;
}

WorldPoint Ground::ToWorld(GridPoint p) const {
    const auto height = float(map.height);
    // The grid's corner (0, height) lies at the world's origin. With a height of 10, the corner
    // (0, 0) lands 5 tiles right and 5 down; ToGrid turns that back into (0, 0).
    return {(p.x - p.y + height) * Tile.x / 2, (p.x + p.y - height) * Tile.y / 2};
}
GridPoint Ground::ToGrid(WorldPoint p) const {
    return {p.y / Tile.y + p.x / Tile.x, p.y / Tile.y - p.x / Tile.x + float(map.height)};
}
Bounds Ground::WorldBounds() const {
    return {{0, 0}, {1e6f, 1e6f}}; // the sea has no end
}

void Ground::Draw(Canvas& canvas) {
    const Vec2 half = Vec2{float(canvas.Width()), float(canvas.Height())} * (0.5f / View::PixelsPerUnit());
    const Bounds view{View::Instance().centre, half};
    // Once the fade is over the old land is let go; DrawLand counts on this, as its alpha has no
    // upper limit.
    if (Time::Now() >= isThereFrom) before = nullptr;
    DrawLand(canvas, view);
    for (const auto& [x, y, colour] : tinged) DrawTile(canvas, x, y, colour);
    DrawReviving(canvas);
    DrawHopping(canvas);
    if (!map.around.HasShore()) return;
    DrawWaves(canvas, view);
    DrawLifeAtSea(canvas, view);
}

void Ground::DrawLand(Canvas& canvas, const Bounds& view) const {
    const float pixels = View::PixelsPerUnit(), height = float(canvas.Height());
    // Neighbours meet in the same pixel, or a dark line would lie between them.
    const auto cornerOf = [height](int x, int y) {
        const PixelPoint corner = View::ToPixels({float(x) * Part.x, float(y) * Part.y});
        return PixelPoint(std::round(corner.x), height - std::round(height - corner.y));
    };
    for (int y = int(std::floor(view.Bottom() / Part.y)); float(y) * Part.y < view.Top(); ++y)
        for (int x = int(std::floor(view.Left() / Part.x)); float(x) * Part.x < view.Right(); ++x) {
            // Its first pixel begins a little beside the corner.
            const WorldPoint upper{float(x) * Part.x, float(y + 1) * Part.y};
            // The corner was rounded to a pixel, so the painting starts where that pixel really
            // lies: moved by 0.4 pixels at 100 pixels per unit, that is 0.004 units.
            const Vec2 start = upper + (cornerOf(x, y + 1) - View::ToPixels(upper)) * (1 / pixels);
            const auto draw = [&](const std::shared_ptr<const Land>& land, float alpha) {
                // The sum of the land is part of the key, so a part is painted anew once its land
                // changes, while unchanged ones keep their picture.
                canvas.DrawBaked(
                    "land " + std::to_string(x) + " " + std::to_string(y) + " " +
                        std::to_string(land->Sum(upper, Part)),
                    Bounds::Between(cornerOf(x, y), cornerOf(x + 1, y + 1)),
                    [land, start, pixels](Raster& on) {
                        // A raster close to full scale is painted at the exact scale, because the
                        // rounded corners make its own slightly off and neighbours would not
                        // match; a much smaller one uses its own.
                        const float own = float(on.Width()) / Part.x;
                        land->Paint(on, start, own < 0.9f * pixels ? own : pixels); // of a sketch
                    },
                    alpha, Canvas::Painting::Beside);
            };
            const bool isComing = before && before->Sum(upper, Part) != land->Sum(upper, Part);
            if (isComing) draw(before, 1);
            // With after 1 and seconds 2, the new land is unseen for 1 second, half there at 2 and
            // complete at 3.
            draw(land, isComing ? std::max(0.f, float((Time::Now() - comesFrom) / (isThereFrom - comesFrom))) : 1);
        }
}

void Ground::DrawTile(Canvas& canvas, int x, int y, Colour colour, float up, float alpha) const {
    const auto isLand = [this](int x, int y) {
        return x >= 0 && y >= 0 && x < map.width && y < map.height && map.land(x, y);
    };
    // Where the shore turns a corner, the tile is round like the land.
    int round = 0;
    // Corners 0 to 3 look towards (-1, -1), (1, -1), (1, 1) and (-1, 1). A bit is set when both
    // side neighbours towards that corner are no land, so a lone tile in the sea gives 15.
    for (int corner = 0; corner < 4; ++corner)
        round |= (!isLand(x + (corner % 3 ? 1 : -1), y) && !isLand(x, y + (corner < 2 ? -1 : 1))) << corner;
    // One pixel more on each side, so that no rim of the land below shows around the tile.
    const Vec2 half = (Tile * View::PixelsPerUnit() + Vec2{2, 2}) * 0.5f;
    std::string key = "tile " + std::to_string(round);
    for (const float part : {colour.r, colour.g, colour.b}) key += " " + std::to_string(part);
    canvas.DrawBaked(
        key, {View::ToPixels(ToWorld({float(x) + 0.5f, float(y) + 0.5f}) + Vec2{0, up}), half},
        [round, colour](Raster& on) { PaintTile(on, round, colour); }, alpha);
}
// It is grey on each cell, and fades when its time has come.
void Ground::DrawReviving(Canvas& canvas) {
    constexpr double Seconds = 0.35;
    std::erase_if(reviving, [](const Reviving& cell) { return Time::Now() >= cell.from + Seconds; });
    // Before its time the clamp holds the grey at 1. With from 10 it is half gone at 10.175 and
    // removed at 10.35.
    for (const auto& [from, x, y] : reviving)
        DrawTile(canvas, x, y, land->BarrenColour(x, y), 0,
                 std::clamp(1 - float((Time::Now() - from) / Seconds), 0.f, 1.f));
}
void Ground::LetHop(int x, int y) {
    hopping.push_back({Time::Now(), x, y});
}
void Ground::DrawHopping(Canvas& canvas) {
    constexpr float Seconds = 1.5f, High = 0.3f;
    std::erase_if(hopping, [](const Reviving& cell) { return Time::Now() >= cell.from + Seconds; });
    for (const auto& [from, x, y] : hopping) {
        const float t = float(Time::Now() - from) / Seconds;
        const bool isGrey = map.isolated(x, y);
        DrawTile(canvas, x, y, isGrey ? land->BarrenColour(x, y) : land->GrassColour(x, y), High * Punch(t), 1 - t);
    }
}

bool Ground::OpenSea(WorldPoint point, int around) const {
    const GridPoint cell = ToGrid(point);
    const int cx = int(std::floor(cell.x)), cy = int(std::floor(cell.y));
    // Cells outside the map count as sea. Around 0 asks about the point's own cell alone, 2 about
    // a square of 5 by 5.
    for (int y = cy - around; y <= cy + around; ++y)
        for (int x = cx - around; x <= cx + around; ++x)
            if (x >= 0 && y >= 0 && x < map.width && y < map.height && map.land(x, y)) return false;
    return true;
}

// Crests rise, wander a little and sink again, each in its own time.
void Ground::DrawWaves(Canvas& canvas, const Bounds& view) const {
    constexpr Vec2 Room{3.4f, 2.3f};
    const float pixels = View::PixelsPerUnit();
    ForEachPlace(view, Room, [&](int x, int y, WorldPoint corner) {
        const double turns = Time::Slowly() / (7 + 5 * Chance(x, y, 1)) + Chance(x, y, 2);
        // The number of the turn goes into Chance, so a crest can come up at another place each
        // time; rise is 0 at the change, which hides the jump.
        const int turn = int(std::floor(turns));
        const float t = float(turns - std::floor(turns)), rise = std::sin(t * std::numbers::pi_v<float>);
        const WorldPoint at =
            corner + Vec2{Chance(x, y, turn * 2 + 3) * Room.x + t * 0.3f, Chance(x, y, turn * 2 + 4) * Room.y};
        if (Chance(x, y, turn) > 0.6f || !OpenSea(at, 0) || !OpenSea(at + Vec2{0, Board::TileH}, 0)) return;
        const float size = OpenSea(at, 1) ? 1 : 0.6f; // smaller on a river
        canvas.DrawBaked("wave", {View::ToPixels(at), Vec2{0.55f, 0.15f} * (size * pixels)}, PaintWave,
                         0.6f * rise * rise);
    });
}

void Ground::DrawLifeAtSea(Canvas& canvas, const Bounds& view) const {
    constexpr Vec2 Room{13, 8};
    struct Kind {
        const char* name;
        float size, rock; // world units, degrees
    };
    constexpr Kind Kinds[] = {{"Sea_Boat", 2, 3},
                              {"Sea_Duck", 0.95f, 2},
                              {"Sea_Dolphin", 1.5f, 5},
                              {"Sea_Turtle", 1.1f, 2},
                              {"Sea_Swan", 1.2f, 2}};
    // Widened because a picture reaches beyond its middle point; otherwise a boat, 2 units in
    // size, could vanish while still partly in view.
    const Bounds wide{view.centre, view.extents + Vec2{2, 2}};
    ForEachPlace(wide, Room, [&](int x, int y, WorldPoint corner) {
        if (Chance(x, y, 10) > 0.6f) return;
        const WorldPoint at = corner + Vec2{Chance(x, y, 11) * Room.x, Chance(x, y, 12) * Room.y};
        if (!OpenSea(at, 2)) return;
        const Kind& kind = Kinds[int(Chance(x, y, 13) * float(std::size(Kinds)))];
        const double time = Time::Slowly();
        const float phase = Chance(x, y, 14);
        // Bobbing and rocking share a phase but not a period, so they drift out of step with each
        // other.
        const Vec2 bob{0, 0.05f * Swing(time, 3.1f, phase)};
        canvas.DrawPicture(kind.name, View::ToPixels(at + bob), kind.size * View::PixelsPerUnit(), {}, 1,
                           kind.rock * Swing(time, 4.3f, phase), Chance(x, y, 15) < 0.5f);
    });
}
