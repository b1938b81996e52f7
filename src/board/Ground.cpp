#include "board/Ground.h"
#include "board/Board.h"
#include "engine/Canvas.h"
#include "engine/drawing/Scenery.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include <numbers>

namespace {
constexpr Vec2 Tile{Board::TileW, Board::TileH};
constexpr Vec2 Part{2 * Board::TileW, 3 * Board::TileH}; // of the land, painted as one picture

// From 0 to 1, always the same for the same place and purpose.
float Chance(int x, int y, int what) {
    auto n = std::uint32_t(x) * 0x8DA6B343u ^ std::uint32_t(y) * 0xD8163841u ^ std::uint32_t(what) * 0xCB1AB31Fu;
    n = (n ^ n >> 16) * 0x7FEB352Du;
    n = (n ^ n >> 15) * 0x846CA68Bu;
    return float((n ^ n >> 16) >> 8) / 16777216.f;
}
// The sea moves twelve times a second: enough for waves, and most frames have nothing to paint.
double SeaTime() {
    return std::floor(Time::Now() * 12) / 12;
}

float Swing(double time, float seconds, float phase) {
    return float(std::sin((time / seconds + phase) * 2 * std::numbers::pi));
}
// Every place of a grid over the world that reaches into the view, by its lower left corner.
void ForEachPlace(const Bounds& view, Vec2 room, auto&& each) {
    for (int y = int(std::floor(view.Bottom() / room.y)); float(y) * room.y < view.Top(); ++y)
        for (int x = int(std::floor(view.Left() / room.x)); float(x) * room.x < view.Right(); ++x)
            each(x, y, WorldPoint(float(x) * room.x, float(y) * room.y));
}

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
        object.Add<FogClouds>(*ground);
        object.Add<Daylight>();
        return object;
    });
    return *ground;
}
Ground::Ground(Map map) : map(std::move(map)) {
    layer = SortingLayer::Ground;
    order = -1000;
}
void Ground::Refresh() {
    std::vector<std::uint8_t> cells;
    for (int y = 0; y < map.height; ++y)
        for (int x = 0; x < map.width; ++x) cells.push_back(!map.land(x, y) ? 0 : map.isolated(x, y) ? 2 : 1);
    land = std::make_shared<Land>(map.width, map.height, std::move(cells), Tile, map.look);
    if (Ref<FogClouds> clouds = GetObject().Get<FogClouds>()) clouds->Refresh();
}

WorldPoint Ground::ToWorld(GridPoint p) const {
    const auto height = float(map.height);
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
    DrawLand(canvas, view);
    DrawReviving(canvas);
    DrawWaves(canvas, view);
    DrawLifeAtSea(canvas, view);
}

void Ground::DrawLand(Canvas& canvas, const Bounds& view) const {
    const float pixels = View::PixelsPerUnit(), height = float(canvas.Height());
    for (int y = int(std::floor(view.Bottom() / Part.y)); float(y) * Part.y < view.Top(); ++y)
        for (int x = int(std::floor(view.Left() / Part.x)); float(x) * Part.x < view.Right(); ++x) {
            const WorldPoint low{float(x) * Part.x, float(y) * Part.y}, high = low + Part;
            // Its first pixel begins a little beside the corner.
            const PixelPoint corner = View::ToPixels({low.x, high.y});
            const Vec2 beside{std::round(corner.x) - corner.x, height - std::round(height - corner.y) - corner.y};
            const Vec2 start = Vec2{low.x, high.y} + beside * (1 / pixels);
            canvas.DrawBaked(
                "land " + std::to_string(x) + " " + std::to_string(y) + " " +
                    std::to_string(land->Sum({low.x, high.y}, Part)),
                Bounds::Between(View::ToPixels(low), View::ToPixels(high)),
                [land = land, start, pixels](Raster& on) { land->Paint(on, start, pixels); }, 1,
                Canvas::Painting::Beside);
        }
}

// A grey tile on each cell, which fades when its time has come: so the land itself is painted only once.
void Ground::DrawReviving(Canvas& canvas) {
    constexpr double Seconds = 0.35;
    std::erase_if(reviving, [](const Reviving& cell) { return Time::Now() >= cell.from + Seconds; });
    const auto isLand = [this](int x, int y) {
        return x >= 0 && y >= 0 && x < map.width && y < map.height && map.land(x, y);
    };
    for (const auto& [from, x, y] : reviving) {
        // Where the shore turns a corner, the tile is round like the land.
        int round = 0;
        for (int corner = 0; corner < 4; ++corner)
            round |= (!isLand(x + (corner % 3 ? 1 : -1), y) && !isLand(x, y + (corner < 2 ? -1 : 1))) << corner;
        const bool light = (x + y) & 1;
        const Vec2 half = (Tile * View::PixelsPerUnit() + Vec2{2, 2}) * 0.5f;
        const float alpha = std::clamp(1 - float((Time::Now() - from) / Seconds), 0.f, 1.f);
        canvas.DrawBaked(
            "barren " + std::to_string(round) + (light ? "l" : "d"),
            {View::ToPixels(ToWorld({float(x) + 0.5f, float(y) + 0.5f})), half},
            [round, colour = land->BarrenColour(light)](Raster& on) { PaintTile(on, round, colour); }, alpha);
    }
}

bool Ground::OpenSea(WorldPoint point, int around) const {
    const GridPoint cell = ToGrid(point);
    const int cx = int(std::floor(cell.x)), cy = int(std::floor(cell.y));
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
        const double turns = SeaTime() / (7 + 5 * Chance(x, y, 1)) + Chance(x, y, 2);
        const int turn = int(std::floor(turns));
        const float t = float(turns - std::floor(turns)), rise = std::sin(t * std::numbers::pi_v<float>);
        const WorldPoint at =
            corner + Vec2{Chance(x, y, turn * 2 + 3) * Room.x + t * 0.3f, Chance(x, y, turn * 2 + 4) * Room.y};
        if (Chance(x, y, turn) > 0.45f || !OpenSea(at, 1)) return;
        const PixelPoint centre = View::ToPixels(at);
        canvas.DrawBaked("wave", {centre, Vec2{0.55f, 0.15f} * pixels}, PaintWave, 0.6f * rise * rise);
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
    const Bounds wide{view.centre, view.extents + Vec2{2, 2}};
    ForEachPlace(wide, Room, [&](int x, int y, WorldPoint corner) {
        if (Chance(x, y, 10) > 0.6f) return;
        const WorldPoint at = corner + Vec2{Chance(x, y, 11) * Room.x, Chance(x, y, 12) * Room.y};
        if (!OpenSea(at, 2)) return;
        const Kind& kind = Kinds[int(Chance(x, y, 13) * float(std::size(Kinds)))];
        const double time = SeaTime();
        const float phase = Chance(x, y, 14);
        const Vec2 bob{0, 0.05f * Swing(time, 3.1f, phase)};
        canvas.DrawPicture(kind.name, View::ToPixels(at + bob), kind.size * View::PixelsPerUnit(), {}, 1,
                           kind.rock * Swing(time, 4.3f, phase), Chance(x, y, 15) < 0.5f);
    });
}

// ---- Fog

const FogClouds::Cloud* FogClouds::At(int x, int y) const {
    const Ground::Map& map = ground.Cells();
    if (x < 0 || y < 0 || x >= map.width || y >= map.height) return nullptr;
    const Cloud& cloud = clouds[std::size_t(y * map.width + x)];
    return cloud.there ? &cloud : nullptr;
}
bool FogClouds::Open(int x, int y) const {
    const Ground::Map& map = ground.Cells();
    return x >= 0 && y >= 0 && x < map.width && y < map.height && map.land(x, y) && !At(x, y);
}
// Low where open land lies behind it: what stands there must be seen.
float FogClouds::SizeOf(int x, int y) const {
    if (Open(x + 1, y) || Open(x, y + 1)) return 0.67f;
    return Open(x + 1, y + 1) || Open(x + 2, y) || Open(x, y + 2) ? 0.83f : 1;
}
CloudPlace FogClouds::PlaceOf(int x, int y) const {
    if (!At(x - 1, y) || !At(x, y - 1) || !At(x + 1, y) || !At(x, y + 1)) return CloudPlace::Edge;
    // Only whole ones hide what lies behind them.
    constexpr std::pair<int, int> before[] = {{1, 0}, {0, 1}, {1, 1}, {2, 1}, {1, 2}, {2, 2}};
    const bool hidden = std::ranges::all_of(before, [&](const auto& away) {
        const Cloud* cloud = At(x - away.first, y - away.second);
        return cloud && cloud->size == 1;
    });
    return hidden ? CloudPlace::Behind : CloudPlace::Inside;
}
void FogClouds::Refresh() {
    const Ground::Map& map = ground.Cells();
    const auto before = std::exchange(clouds, std::vector<Cloud>(std::size_t(map.width * map.height)));
    const auto forEach = [&](auto change) {
        for (int y = 0; y < map.height; ++y)
            for (int x = 0; x < map.width; ++x)
                if (Cloud& cloud = clouds[std::size_t(y * map.width + x)]; cloud.there || map.land(x, y))
                    change(cloud, x, y);
    };
    forEach([&](Cloud& cloud, int x, int y) { cloud.there = map.fogged(x, y); });
    forEach([&](Cloud& cloud, int x, int y) { cloud.size = SizeOf(x, y); });
    forEach([&](Cloud& cloud, int x, int y) { cloud.place = PlaceOf(x, y); });
    for (std::size_t cell = 0; cell < before.size(); ++cell)
        if (before[cell].there && !clouds[cell].there) leaving[int(cell)] = {before[cell], Time::Now()};
}

void FogClouds::Pieces(const Bounds& view, std::vector<Piece>& pieces) const {
    const Ground::Map& map = ground.Cells();
    const auto enter = [&](int cell) {
        const WorldPoint at = ground.ToWorld({float(cell % map.width) + 0.5f, float(cell / map.width) + 0.5f});
        if (std::abs(at.x - view.centre.x) < view.extents.x + 2.5f &&
            std::abs(at.y - view.centre.y) < view.extents.y + 2.5f)
            pieces.push_back({at.y - 0.01f, cell}); // before what stands in it
    };
    for (std::size_t cell = 0; cell < clouds.size(); ++cell)
        if (clouds[cell].there) enter(int(cell));
    for (const auto& [cell, since] : leaving) enter(cell);
}

void FogClouds::DrawPiece(Canvas& canvas, int cell) {
    constexpr float Wide = 1.9f * Board::TileW, High = 0.92f * Wide, Seconds = 0.9f;
    const int x = cell % ground.Cells().width, y = cell / ground.Cells().width;
    Cloud cloud = clouds[std::size_t(cell)];
    float gone = 0;
    if (const auto found = leaving.find(cell); found != leaving.end()) {
        gone = float(Time::Now() - found->second.since) / Seconds - 0.4f * Chance(x, y, 20);
        if (gone >= 1) {
            leaving.erase(found);
            return;
        }
        gone = std::max(0.f, gone);
        cloud = found->second.cloud;
        if (cloud.place == CloudPlace::Behind) cloud.place = CloudPlace::Inside; // those before it go too
    }
    const int shape = (x * 5 + y * 3) % 3;
    const float aside = float((x * 7 + y * 13) % 5 - 2) * 0.05f;
    const float up = High * (0.03f - (1 - cloud.size) / 2);
    const WorldPoint at = ground.ToWorld({float(x) + 0.5f, float(y) + 0.5f}) + Vec2{aside, up + gone * 0.8f};
    canvas.DrawBaked(
        "cloud " + std::to_string(shape) + std::to_string(int(cloud.place)),
        {View::ToPixels(at), Vec2{Wide, High} * (cloud.size * View::PixelsPerUnit() * (1 + gone * 0.3f) / 2)},
        [shape, place = cloud.place](Raster& on) { PaintCloud(on, shape, place); }, 1 - gone, Canvas::Painting::Beside);
}
