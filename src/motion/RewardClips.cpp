/*
 * Loads drawn motions by name and bends the keys of a local clip, so that each icon has a path of
 * its own. The drop helpers pick a start near dropPos, ask the DropSpread for a landing offset,
 * and return the clip together with the place where it ends. The collect helpers start from that
 * place and reach the counter by moving keys, by turning and scaling the whole clip, or by keeping
 * its drawn speed. DropSpread remembers its position in the round, so one object has to serve all
 * icons of a burst.
 */
#include "motion/RewardClips.h"
#include "engine/Random.h"
#include "motion/AnimationHelper.h"
#include <numbers>
#include <numeric>

namespace {
using namespace AnimationHelper;
constexpr float Pi = std::numbers::pi_v<float>;
constexpr int leapt = 9; // the key of clean_block_anim's height with which an icon is up for its last leap

float Between(Vec2 range) {
    return Random::Looks().Range(range.x, range.y);
}
Vec2 Times(Vec2 a, Vec2 b) {
    return {a.x * b.x, a.y * b.y};
}
Vec2 Direction(float angle) {
    return {std::cos(angle), std::sin(angle)};
}
// The square root spreads the points evenly over the area; without it they would crowd in the
// middle. A quarter of them lie within half the radius, which is a quarter of the disc.
Vec2 InDisc() {
    Random& random = Random::Looks();
    return Direction(random.Range(0.f, 2 * Pi)) * std::sqrt(float(random.Unit()));
}
// The Box-Muller method: two even random numbers make one that is normally distributed. Taking 1 -
// Unit keeps 0 out of the logarithm when Unit gives 0.
float Normal(float mean, float deviation) {
    Random& random = Random::Looks();
    return mean + deviation * std::sqrt(-2 * std::log(1 - float(random.Unit()))) * std::cos(random.Range(0.f, 2 * Pi));
}
// The curve of its place.
Keys& Way(ClipInfo& clip, const char* axis) {
    // Callers change the keys through the returned reference, so a clip without this curve is
    // refused here.
    CurveInfo* curve = clip.Find(axis);
    if (!curve) throw std::invalid_argument("the motion " + clip.Name + " goes nowhere");
    return curve->Keys;
}
RewardClip Ending(ClipInfo clip) {
    const Vec2 end{Way(clip, "x").back().Value, Way(clip, "y").back().Value};
    return {std::move(clip), end};
}
} // namespace

// The first range that still holds the count is taken, so the list must ascend by MaxCount. With
// the block's ranges 12 icons lie between 70 and 190; 100 are more than the last range names and
// get that one, 90 to 270.
Vec2 RewardCountData::getDropOutRange(int count) const {
    if (CountRange.empty()) return {0, 200};
    const auto wide = std::ranges::find_if(CountRange, [&](const DropRange& range) { return count <= range.MaxCount; });
    return wide == CountRange.end() ? CountRange.back().RadiusRange : wide->RadiusRange;
}

Vec2 DropSpread::DropPosOffset(const DropOutData& data) {
    Random& random = Random::Looks();
    Vec2 way;
    if (data.normalDistribution) {
        way = Direction(Normal(data.means / 180, data.sigma * Pi / 180 * 0.25f));
        if (index++ % 2 == 1) way.x = -way.x;
    } else if (data.balance) {
        // A new round draws a new start angle and a new order. Of four, each lies 90 degrees from
        // the next but they come in shuffled order, and the fifth call begins another round. Two
        // lie opposite each other, on a line tilted by 18 to 36 degrees.
        if (index % total == 0) { // once around; two lie at the left and the right
            theta = total == 2 ? 0.1f * Pi * float(random.Unit()) - 0.2f * Pi : random.Range(0.f, 2 * Pi);
            slots.resize(std::size_t(total));
            std::iota(slots.begin(), slots.end(), 0);
            random.Shuffle(slots);
        }
        way = Direction(theta + 2 * Pi / float(std::max(total, 2)) * float(slots[std::size_t(index++ % total)]));
    } else
        way = InDisc();
    // On the circle the distance lies between the least and the most radius, before dropOutScale
    // flattens it. A point from InDisc has a length below 1 and may land nearer than the least.
    const float span = (data.dropOutRadius - data.dropOutRadiusMin) * std::clamp(data.RadiusWeight, 0.f, 1.f);
    return Times(way * (data.dropOutRadiusMin + span * float(random.Unit())), data.dropOutScale);
}

RewardClip DropOutAnimHelper::CreateAnim(const DropOutData& data, DropSpread& spread, bool isBox) {
    ClipInfo clip = ClipInfo::Load(isBox ? "clean_box_anim" : "clean_block_anim");
    const Vec2 from = data.dropPos + Times(InDisc() * data.dropRadius, data.dropScale);
    const Vec2 to = data.dropEndPos ? *data.dropEndPos : data.dropPos + spread.DropPosOffset(data);
    const Vec2 jump = data.dropJumpRange;
    Keys &x = Way(clip, "x"), &y = Way(clip, "y");
    // The frame is held to the last key, so a clip with fewer keys lands with its final one.
    UpdateController(x, 0, from.x, std::min(data.dropPosFrame.x, int(x.size()) - 1), to.x);
    UpdatePosition(y, 0, from.y);
    // A weight places the jump within its range: 0.5 in a range of 60 to 160 gives 110. Without
    // one the height is random.
    UpdatePositionAdd(
        y, 1, data.HeightWeight ? std::lerp(jump.x, jump.y, std::clamp(*data.HeightWeight, 0.f, 1.f)) : Between(jump));
    UpdatePosition(y, std::min(data.dropPosFrame.y, int(y.size()) - 1), to.y);
    return Ending(std::move(clip));
}

RewardClip DropFlyAnimHelper::CreateAnim(const DropOutData& data, const FlyData& fly, DropSpread& spread) {
    constexpr int rolledOut = 4; // the key of x
    ClipInfo clip = ClipInfo::Load("clean_block_anim");
    const Vec2 from = data.dropPos + Times(InDisc() * data.dropRadius, data.dropScale);
    const Vec2 to = data.dropPos + spread.DropPosOffset(data);
    // A tenth of the spread of the jumps by default: 40 to 90 gives a bounce of 5, taken back at
    // the key after it.
    const float bounce = (data.dropJumpRange.y - data.dropJumpRange.x) * data.bounceScale;
    UpdateController(Way(clip, "x"), 0, from.x, rolledOut, to.x);
    Keys& y = Way(clip, "y");
    const int ground = data.dropPosFrame.y;
    UpdatePosition(y, 0, from.y);
    UpdatePositionAdd(y, 1, Between(data.dropJumpRange));
    UpdatePosition(y, ground, to.y);
    UpdatePositionAdd(y, ground + 1, bounce);
    UpdatePositionAdd(y, ground + 2, -bounce);
    if (fly.doFly) UpdatePositionAdd(y, leapt, Between(fly.dropFlyRange));
    return Ending(std::move(clip));
}

RewardClip DropFlyAnimHelper::CreateRolling(const DropOutData& data, const FlyData& fly, DropSpread& spread) {
    ClipInfo clip = ClipInfo::Load("clean_block_anim");
    const Vec2 from = data.dropPos + Times(InDisc() * data.dropRadius, data.dropScale);
    const Vec2 to = data.dropPos + spread.DropPosOffset(data);
    const int besides = data.dropPosFrame.x, ground = data.dropPosFrame.y;
    Keys &x = Way(clip, "x"), &y = Way(clip, "y");
    // Two separate tosses, so the way to the side comes in up to four shapes.
    if (Random::Looks().Chance(0.5)) UpdatePositionSymmetry(x, 0, 1, 3);
    if (Random::Looks().Chance(0.5)) UpdatePositionSymmetry(x, 3, 4);
    UpdatePosition(x, 0, from.x);
    UpdatePosition(x, besides, to.x, Timing::SameSpeed);
    UpdatePosition(y, 0, from.y);
    // Counted from the higher of start and landing, so that the icon rises above both: from 10 to
    // -30 with a jump of 60 the top is at 70.
    UpdatePosition(y, 1, Between(data.dropJumpRange) + std::max(from.y, to.y), Timing::SameSpeed);
    UpdatePosition(y, ground, to.y, Timing::SameSpeed);
    UpdatePositionAdd(y, leapt, Between(fly.dropFlyRange), Timing::SameSpeed);
    UpdatePositionAdd(y, leapt + 1, Between(fly.dropFlyBackRange), Timing::SameSpeed);
    // It touches the ground, and gives way, when it is above its place.
    const float lands = std::max(x.at(std::size_t(besides)).Time, y.at(std::size_t(ground)).Time);
    const float delay = Between(fly.delayRange);
    // At their own speeds x and y may reach the ground at different times; the later one holds for
    // all curves. The delay comes after that, because lands was measured without it.
    for (CurveInfo& curve : clip.CurveInfos) {
        UpdateFrameTime(curve.Keys, curve.NameKey == "x" ? besides : ground, lands);
        UpdateFrameTime(curve.Keys, 0, delay);
    }
    return Ending(std::move(clip));
}

ClipInfo CollectAnimHelper::CreateAnim(Vec2 from, Vec2 to, bool isBox) {
    ClipInfo clip = ClipInfo::Load(isBox ? "clean_box_anim_zoomout" : "clean_block_anim_zoomout");
    Keys &x = Way(clip, "x"), &y = Way(clip, "y");
    UpdateController(x, 0, from.x, int(x.size()) - 1, to.x);
    UpdateController(y, 0, from.y, int(y.size()) - 2, to.y); // it is there a little earlier
    return clip;
}
ClipInfo CollectAnimHelper::CreateTurned(Vec2 from, Vec2 to) {
    ClipInfo clip = ClipInfo::Load("clean_block_anim_zoomout");
    const Keys &x = Way(clip, "x"), &y = Way(clip, "y");
    const Vec2 way = to - from;
    // It swings outwards, around the words in the middle of a panel; as it is drawn it does so to the left.
    const float side = way.x > 0 ? -1 : 1;
    const Vec2 drawn{x.back().Value - x.front().Value, side * (y.back().Value - y.front().Value)};
    // The ratio of the real way to the drawn one stretches both path and time: twice as far takes
    // twice as long. The drawn motion must not end where it began, or its length would be 0 here.
    const float scale = std::max(0.1f, way.Length() / drawn.Length()); // what lies there already hops
    for (CurveInfo& curve : clip.CurveInfos) {
        curve.ScaleTime = scale;
        // Curves with a PathKey keep their values and take only the new time.
        if (!curve.PathKey.empty()) continue;
        if (curve.NameKey == "x") curve.ScaleValue = scale;
        if (curve.NameKey == "y") curve.ScaleValue = scale * side;
    }
    // Turned around its start by the angle between the two directions: drawn at 30 degrees and
    // wanted at 90, it turns by 60.
    clip.Rotation = {std::atan2(way.y, way.x) - std::atan2(drawn.y, drawn.x), from};
    return clip;
}
ClipInfo CollectAnimHelper::CreateAtSpeed(Vec2 from, Vec2 to) {
    ClipInfo clip = ClipInfo::Load("clean_block_anim_zoomout");
    Keys &x = Way(clip, "x"), &y = Way(clip, "y");
    UpdateController(x, 0, from.x, int(x.size()) - 1, to.x, Timing::SameSpeed);
    UpdateController(y, 0, from.y, int(y.size()) - 2, to.y, Timing::SameSpeed);
    // Measured after x and y have got their new times, since the length of the way decides it. The
    // closing keys of each curve are then moved to end at that moment: if the last is at 0.7 and
    // arrives is 1.2, the key at first moves from 0.5 to 1.
    const float arrives = clip.Length();
    for (CurveInfo& curve : clip.CurveInfos) {
        const int last = int(curve.Keys.size()) - 1, first = std::max(0, last - (curve.NameKey == "alpha" ? 1 : 2));
        UpdateFrameTime(curve.Keys, first,
                        curve.Keys[std::size_t(first)].Time + arrives - curve.Keys[std::size_t(last)].Time);
    }
    return clip;
}
