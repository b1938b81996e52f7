#pragma once
#include "motion/CurveClip.h"

// Bends the motions of content/motion, so that each icon of a burst has one of its own. Places are those of the widget
// in which the icons fly.

// Where they land, and how high they jump before.
struct DropOutData {
    Vec2 dropPos;                   // where they come out
    float dropRadius = 0;           // so far around it
    Vec2 dropScale{1, 0.7f};        // as the ground is seen
    std::optional<Vec2> dropEndPos; // none: somewhere around
    float dropOutRadiusMin = 80, dropOutRadius = 300;
    Vec2 dropOutScale{1, 0.7f};
    bool balance = true;             // evenly all around; else they may lie on a heap
    bool normalDistribution = false; // mostly in one direction, and in the opposite one
    float sigma = 180, means = 0;
    Vec2 dropJumpRange{100, 150};
    float bounceScale = 0.1f; // of that range
    // For bursts that grow from one icon to the next, from 0 to 1.
    std::optional<float> HeightWeight;
    float RadiusWeight = 1;
    float delay = 0.3f; // seconds between two waves
    struct {
        int x, y;
    } dropPosFrame{1, 2}; // the keys with which they touch the ground
};
// A last leap before they set off.
struct FlyData {
    bool doFly = false;
    Vec2 dropFlyRange{0, 50};
    // For those that roll to any side: how far they sink back, and how late they may come, in seconds.
    Vec2 dropFlyBackRange{0, 50}, delayRange{0, 0.3f};
};
struct DropRange {
    int MaxCount;
    Vec2 RadiusRange; // the least, and the most
};
struct RewardCountData {
    int ShootCount = 20; // in one wave
    std::vector<DropRange> CountRange;
    // The more there are, the wider they lie.
    Vec2 getDropOutRange(int count) const;
};

// Where the icons of one burst go, one after the other.
class DropSpread {
public:
    explicit DropSpread(int total) : total(std::max(1, total)) {}
    Vec2 DropPosOffset(const DropOutData& data);

private:
    int total, index = 0;
    float theta = 0;
    std::vector<int> slots;
};

struct RewardClip {
    ClipInfo clip;
    Vec2 end; // where the icon is then
};
namespace DropOutAnimHelper {
RewardClip CreateAnim(const DropOutData& data, DropSpread& spread, bool isBox);
}
namespace DropFlyAnimHelper {
RewardClip CreateAnim(const DropOutData& data, const FlyData& fly, DropSpread& spread);
// Each rolls to a side of its own, comes when it likes, and jumps as fast as it is drawn, however high.
RewardClip CreateRolling(const DropOutData& data, const FlyData& fly, DropSpread& spread);
} // namespace DropFlyAnimHelper
namespace CollectAnimHelper {
// Its ends are moved, and it always takes as long.
ClipInfo CreateAnim(Vec2 from, Vec2 to, bool isBox);
// All of it is turned and stretched: who has further to go flies longer.
ClipInfo CreateTurned(Vec2 from, Vec2 to);
// As fast as it is drawn: who has further to go flies longer, and is large until shortly before he arrives.
ClipInfo CreateAtSpeed(Vec2 from, Vec2 to);
} // namespace CollectAnimHelper
