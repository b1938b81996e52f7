/*
 * Keeps one cloud for each cell of the board and draws it among the other things there. Changes of
 * look or cover only set a flag, and LateUpdate then has Refresh rebuild the whole grid once.
 * Refresh compares the old grid with the new one, and LetGo hands clouds that went to leaving,
 * where they drift until their time is over. Pieces gives out ids for resting and leaving clouds,
 * and DrawPiece reads them back. Breathing and fading in are worked out from the clock while
 * drawing, so they need no rebuild.
 */
#include "fog/FogClouds.h"
#include "board/InputManager.h"
#include "engine/Canvas.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include <numbers>

namespace {
constexpr float Wide = 1.9f * Board::TileW, High = 0.92f * Wide; // of a whole cloud
constexpr float SecondsToLeave = 0.85f, SecondsForACell = 0.07f, LongestWait = 0.8f;
constexpr double Breath = 1.5; // up and down again
constexpr std::pair<int, int> Sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

// Small steps aside, so that the clouds don't stand in rows.
float Aside(int x, int y) {
    // Gives -0.1 to 0.1, and the same for a cell each time: cell (3, 1) has 34 % 5 - 2 = 2, so
    // 0.1.
    return float((x * 7 + y * 13) % 5 - 2) * 0.05f;
}
PerLevel<Ref<FogClouds>> current;
} // namespace

FogClouds& FogClouds::Lay(Board& board) {
    FogClouds* clouds = nullptr;
    // The lambda must have run before Instantiate returns, because the pointer it sets is used
    // right after.
    Scene::Instance().Instantiate([&]() -> Object& {
        Object& object = board.GetObject().AddChild("Fog");
        clouds = &object.Add<FogClouds>(board);
        return object;
    });
    *current = *clouds;
    return *clouds;
}
Ref<FogClouds> FogClouds::Current() {
    return *current;
}

void FogClouds::Awake() {
    FogMap::OnCleared->Connect(*this, [this](FogGroupID) { changed = true; });
    // Must be set before Refresh: there are no clouds from before yet, and LetGo, which would
    // index into them, is left out until the clock has passed born.
    born = Time::Now();
    Refresh();
}
void FogClouds::LateUpdate() {
    if (InputManager::InputJustPressed()) {
        // A press takes the answer away from its part but remembers which it was, so that Breathe
        // can tell a second tap on the same part from a first one.
        stopped = std::exchange(answering, {});
        if (stopped && !parts[*stopped].calls) { // it ends where it began
            Part& part = parts[*stopped];
            // Lets the breath run to its end, where the shift is zero, so nothing jumps: stopped
            // after 2 seconds, it goes on until 3.
            part.breathesUntil = part.breathesFrom + std::ceil((Time::Softly() - part.breathesFrom) / Breath) * Breath;
        }
    }
    // However many changes a frame brings, the grid is rebuilt once.
    if (std::exchange(changed, false)) Refresh();
}

void FogClouds::SetLook(FogGroupID group, CloudKind kind, bool thin) {
    Part& part = parts[group];
    if (part.kind == kind && part.thin == thin) return;
    part.kind = kind;
    part.thin = thin;
    changed = true;
}
void FogClouds::SetCovered(int x, int y, bool on) {
    const int cell = y * board.Width() + x;
    // Nothing to do if the cell was covered, or bare, already.
    if (on ? !covered.insert(cell).second : covered.erase(cell) == 0) return;
    // Copies the cloud before Refresh runs, while it still has the look of the covering layer.
    if (!on) leaving[cell] = {clouds[std::size_t(cell)], Time::Now(), {Aside(x, y) * 4, 1}};
    changed = true;
}
void FogClouds::Breathe(FogGroupID group, bool calls) {
    Part& part = parts[group];
    const bool isStopped = std::exchange(stopped, {}) == group;
    // A part that calls keeps calling, whatever else is asked of it. A tap on the part whose
    // answer was just stopped doesn't start it again.
    if (part.calls || (isStopped && !calls)) return;
    part.calls = calls;
    if (!calls) answering = group;
    // A part still in motion keeps its rhythm instead of starting over.
    if (!IsBreathing(group)) part.breathesFrom = Time::Softly();
    part.breathesUntil = std::numeric_limits<double>::max();
}
bool FogClouds::HangsOver(int x, int y) const {
    const int cell = y * board.Width() + x;
    const auto way = leaving.find(cell);
    // The time is checked as well, because a cloud is taken out of leaving only when it is drawn,
    // and one out of view may stay there long after it has gone. The cell must lie on the board.
    return clouds[std::size_t(cell)].there || (way != leaving.end() && Time::Now() < way->second.from + SecondsToLeave);
}
bool FogClouds::IsBreathing(FogGroupID group) const {
    const auto found = parts.find(group);
    return found != parts.end() && Time::Softly() < found->second.breathesUntil;
}
void FogClouds::FadeIn(FogGroupID group, float after, float seconds) {
    Part& part = parts[group];
    // Until comesFrom the part is drawn with no opacity at all, and from isThereFrom on with all
    // of it.
    part.comesFrom = Time::Now() + after;
    part.isThereFrom = part.comesFrom + seconds;
}

// ---- Which cloud lies where

const FogClouds::Cloud* FogClouds::At(int x, int y) const {
    // Cells outside the board count as having no cloud, so callers may ask for neighbours without
    // checking.
    if (x < 0 || y < 0 || x >= board.Width() || y >= board.Height()) return nullptr;
    const Cloud& cloud = clouds[std::size_t(y * board.Width() + x)];
    return cloud.there ? &cloud : nullptr;
}
bool FogClouds::IsThick(int x, int y) const {
    const Cloud* cloud = At(x, y);
    return cloud && cloud->place != CloudPlace::Thin;
}
bool FogClouds::Open(int x, int y) const {
    // Needs ground, so the space beyond the land doesn't make clouds smaller, although it isn't
    // thick either.
    return board.IsGround(x, y) && !IsThick(x, y);
}
// Low where open land lies behind it: what stands there must be seen.
float FogClouds::SizeOf(int x, int y) const {
    // Greater x or y lies further back. Open land one step behind gives 0.67; if it only begins
    // two steps behind, 0.83.
    if (Open(x + 1, y) || Open(x, y + 1)) return 0.67f;
    return Open(x + 1, y + 1) || Open(x + 2, y) || Open(x, y + 2) ? 0.83f : 1;
}
CloudPlace FogClouds::PlaceOf(int x, int y) const {
    // The rim of the board counts as not thick, so clouds there are edges too.
    if (std::ranges::any_of(Sides, [&](const auto& side) { return !IsThick(x + side.first, y + side.second); }))
        return CloudPlace::Edge;
    // Only whole ones hide what lies behind them.
    constexpr std::pair<int, int> before[] = {{1, 0}, {0, 1}, {1, 1}, {2, 1}, {1, 2}, {2, 2}};
    // All six cells in front must hold thick clouds of full size; a single one of 0.83 leaves this
    // cloud visible.
    const bool hidden = std::ranges::all_of(before, [&](const auto& away) {
        const Cloud* cloud = At(x - away.first, y - away.second);
        return cloud && cloud->place != CloudPlace::Thin && cloud->size == 1;
    });
    return hidden ? CloudPlace::Behind : CloudPlace::Inside;
}

void FogClouds::Refresh() {
    const int width = board.Width(), height = board.Height();
    // The new grid starts empty, and the old one is kept to find out what went.
    const auto before = std::exchange(clouds, std::vector<Cloud>(std::size_t(width * height)));
    std::map<FogGroupID, std::pair<Vec2, int>> sums;
    const auto forEach = [&](auto change) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                if (Cloud& cloud = clouds[std::size_t(y * width + x)]; cloud.there || board.IsGround(x, y))
                    change(cloud, x, y);
    };
    forEach([&](Cloud& cloud, int x, int y) {
        cloud.group = board.Fog().GetFogGroupId(x, y);
        // Mist outside the fog has no group, so all of it shares the part of NONE, with one look
        // and one middle.
        cloud.there = cloud.group != FogGroupID::NONE || Board::IsMistLand(x, y);
        if (!cloud.there) return;
        const Part& part = parts[cloud.group];
        cloud.covered = covered.contains(y * width + x);
        // A cover goes before the look of the part: it is dusky, and thick even where the part is
        // thin.
        cloud.kind = cloud.covered ? CloudKind::Dusky : part.kind;
        cloud.place = part.thin && !cloud.covered ? CloudPlace::Thin : CloudPlace::Inside;
        auto& [sum, count] = sums[cloud.group];
        sum = sum + Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
        ++count;
    });
    // Sizes depend on which neighbours are thick, so every place must have been filled in by the
    // pass before.
    forEach([&](Cloud& cloud, int x, int y) { cloud.size = cloud.place == CloudPlace::Thin ? 0.67f : SizeOf(x, y); });
    // Needs all sizes. Changing places during this pass does no harm, as thin ones stay thin and
    // thick ones stay thick, and nothing else is asked of the neighbours.
    forEach([&](Cloud& cloud, int x, int y) {
        if (cloud.place != CloudPlace::Thin) cloud.place = PlaceOf(x, y);
    });
    // A group that has gone entirely isn't in sums and keeps its last middle, from which LetGo
    // takes the direction of its drift.
    for (const auto& [group, sum] : sums) parts[group].middle = WorldPoint(sum.first * (1 / float(sum.second)));
    if (Time::Now() > born) LetGo(before); // what is found so was always so
}

// From the open land inwards, so that the player sees the way that he has opened.
void FogClouds::LetGo(const std::vector<Cloud>& before) {
    const int width = board.Width(), height = board.Height();
    std::map<int, int> steps;
    std::vector<int> next;
    const auto went = [&](int x, int y) {
        const auto cell = std::size_t(y * width + x);
        if (x < 0 || y < 0 || x >= width || y >= height || !before[cell].there) return false;
        // A cloud that turns thin counts as gone too: the thick one drifts away over the thin one
        // that stays.
        return !clouds[cell].there ||
               (before[cell].place != CloudPlace::Thin && clouds[cell].place == CloudPlace::Thin);
    };
    const auto reach = [&](int x, int y, int count) {
        // A cell enters only once, with its first count, which is the smallest because the search
        // goes outwards step by step.
        if (went(x, y) && steps.emplace(y * width + x, count).second) next.push_back(y * width + x);
    };
    // Starts from the clouds beside ground that was already bare before this change.
    for (int cell = 0; cell < width * height; ++cell) {
        const int x = cell % width, y = cell / width;
        if (before[std::size_t(cell)].there || !board.IsGround(x, y)) continue;
        for (const auto& [dx, dy] : Sides) reach(x + dx, y + dy, 0);
    }
    // Goes by index because next grows meanwhile. Three cells in a row from open land get 0, 1 and
    // 2, and leave after 0, 0.07 and 0.14 seconds.
    const auto spread = [&](std::size_t from) {
        for (std::size_t i = from; i < next.size(); ++i)
            for (const auto& [dx, dy] : Sides) reach(next[i] % width + dx, next[i] / width + dy, steps[next[i]] + 1);
    };
    spread(0);
    // What no open land touched starts by itself at 0 and spreads from there; cells already
    // reached are passed over.
    for (int cell = 0; cell < width * height; ++cell) { // islands
        const std::size_t from = next.size();
        reach(cell % width, cell / width, 0);
        spread(from);
    }
    for (const auto& [cell, count] : steps) {
        Cloud cloud = before[std::size_t(cell)];
        if (cloud.place == CloudPlace::Behind) cloud.place = CloudPlace::Inside; // those before it go too
        const int x = cell % width, y = cell / width;
        const Vec2 off = Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}) - parts[cloud.group].middle;
        // At least 0.5, so that a cloud right on the middle, as in a part of one cell, doesn't
        // divide by zero. One at a distance of 3 drifts 0.9 outwards and 0.9 up.
        const float length = std::max(0.5f, off.Length());
        leaving[cell] = {cloud, Time::Now() + std::min(LongestWait, SecondsForACell * float(count)),
                         off * (0.9f / length) + Vec2{Aside(x, y), 0.9f}};
    }
}

// ---- Drawing

void FogClouds::Pieces(const Bounds& view, std::vector<Piece>& pieces) const {
    const int width = board.Width();
    const auto enter = [&](int cell, int id) {
        const WorldPoint at = Board::MapGridToWorld({float(cell % width) + 0.5f, float(cell / width) + 0.5f});
        // The margin keeps clouds whose middle is out of view but which still reach into it, or
        // drift there.
        if (std::abs(at.x - view.centre.x) < view.extents.x + 2.5f &&
            std::abs(at.y - view.centre.y) < view.extents.y + 2.5f)
            pieces.push_back({at.y - 0.01f, id}); // before what stands in it
    };
    for (std::size_t cell = 0; cell < clouds.size(); ++cell)
        if (clouds[cell].there) enter(int(cell), int(cell));
    // Ids of leaving clouds begin after the last cell, so a cell can have a resting and a leaving
    // cloud at once: with 1600 cells, the one leaving cell 5 is 1605.
    for (const auto& [cell, since] : leaving) enter(cell, cell + int(clouds.size()));
}

void FogClouds::DrawPiece(Canvas& canvas, int id) {
    const int count = int(clouds.size());
    if (id < count) {
        const Cloud& cloud = clouds[std::size_t(id)];
        const Part& part = parts[cloud.group];
        Vec2 shift;
        if (const double now = Time::Softly(); now < part.breathesUntil) {
            const double turn = (now - part.breathesFrom) / Breath * 2 * std::numbers::pi;
            const WorldPoint at =
                Board::MapGridToWorld({float(id % board.Width()) + 0.5f, float(id / board.Width()) + 0.5f});
            // Swells from the middle of the part, further out the more: nothing at the start, most
            // after 0.75 seconds, nothing again after 1.5.
            shift = ((at - part.middle) * 0.035f + Vec2{0, 0.12f}) *
                    (float((1 - std::cos(turn)) / 2) * Quiet::Liveliness());
        }
        float alpha = 1;
        if (Time::Now() < part.isThereFrom) {
            const double share = (Time::Now() - part.comesFrom) / (part.isThereFrom - part.comesFrom);
            alpha = 1 - std::cos(std::max(0.f, float(share)) * std::numbers::pi_v<float> / 2);
        }
        return DrawCloud(canvas, cloud, id, shift, 1, alpha);
    }
    const auto found = leaving.find(id - count);
    if (found == leaving.end()) return;
    const auto& [cloud, from, way] = found->second;
    const float t = float(Time::Now() - from) / SecondsToLeave;
    // Ids go by cell, not by position in the map, so erasing one here leaves the other pieces of
    // this frame valid.
    if (t >= 1) return void(leaving.erase(found));
    // Its turn hasn't come, so it rests in its old place.
    if (t <= 0) return DrawCloud(canvas, cloud, id - count, {}, 1, 1);
    // It gathers itself, and is off.
    const float swell = t < 0.2f ? std::sin(t / 0.2f * std::numbers::pi_v<float>) * 0.06f : 0;
    // Begins at 0.15, before the swelling has ended. At t = 0.575 it is 0.5: the cloud has gone
    // 0.325 of its way, at 0.875 of its size and 0.75 of its opacity.
    const float gone = std::max(0.f, (t - 0.15f) / 0.85f);
    DrawCloud(canvas, cloud, id - count, way * (gone * gone * (1.6f - 0.6f * gone)), 1 + swell - 0.5f * gone * gone,
              1 - gone * gone);
}
void FogClouds::DrawCloud(Canvas& canvas, const Cloud& cloud, int cell, Vec2 shift, float size, float alpha) const {
    const int x = cell % board.Width(), y = cell / board.Width(), shape = (x * 5 + y * 3) % 3;
    // Keeps the foot of smaller clouds at the same height: a whole one reaches down to 0.03 - 0.5
    // = -0.47 of High, and one of 0.67 to -0.135 - 0.335, the same.
    const float up = High * (0.03f - (1 - cloud.size) / 2);
    const WorldPoint at = Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}) + Vec2{Aside(x, y), up} + shift;
    // One character per number, so shapes, places and kinds must each stay below ten.
    const auto letter = [](auto number) { return char('0' + int(number)); };
    // The key holds all that PaintCloud is given, and anything more it is given belongs in there
    // too. Size, shift and opacity are applied outside the painting.
    canvas.DrawBaked(
        {'c', 'l', 'o', 'u', 'd', ' ', letter(shape), letter(cloud.place), letter(cloud.kind)},
        {View::ToPixels(at), Vec2{Wide, High} * (cloud.size * View::PixelsPerUnit() * size / 2)},
        [shape, place = cloud.place, kind = cloud.kind](Raster& on) { PaintCloud(on, shape, place, kind); }, alpha,
        Canvas::Painting::Beside);
}
