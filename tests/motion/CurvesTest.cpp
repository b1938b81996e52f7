/*
 * Follows keyframes from editing to playing: helpers bend lists of keys, a curve is read between
 * and beyond its keys, and a CurveAnimation moves an icon by clips made of such curves. The first
 * two tests work on plain values. The others share the Played fixture, where clips are added, Play
 * is called and Wait steps the scene and the game's update together, a sixtieth of a second at a
 * time. What is checked is mostly the icon's place after so many seconds, so the lengths of clips
 * and waits belong together.
 */
#include "engine/Time.h"
#include "engine/widgets/Views.h"
#include "foundation/Game.h"
#include "motion/AnimationHelper.h"
#include "motion/CurveAnimation.h"
#include "motion/PriorityTimer.h"
#include "motion/RewardClips.h"
#include "QuietRun.h"

namespace {
using namespace AnimationHelper;
using Points = std::vector<std::pair<float, float>>;

Keys Of(const Points& points) {
    Keys keys;
    for (const auto& [time, value] : points) keys.push_back({time, value});
    return keys;
}
Points PointsOf(const Keys& keys) {
    Points points;
    // Times are rounded to thousandths, since stretching them leaves float errors that would break
    // the exact comparison. Values are compared as they are.
    for (const KeyFrameInfo& key : keys) points.emplace_back(std::round(key.Time * 1000) / 1000, key.Value);
    return points;
}

TEST(Curves, AreBent) {
    const Points hop{{0, 0}, {0.5f, 10}, {1, 10}}, hill{{0, 0}, {1, 2}, {2, 4}, {3, 2}, {4, 0}},
        way{{0, 0}, {1, 5}, {2, 10}, {3, 12}}, flat{{0, 5}, {1, 5}, {2, 5}},
        steps{{0, 1}, {0.2f, 2}, {0.4f, 3}, {0.6f, 4}};
    struct Case {
        const char* what;
        Points from;
        void (*bend)(Keys&);
        Points to;
    };
    // Except where values alone are changed, what follows an edited key keeps its distance from
    // it. In the second row the key goes to 20 instead of 10, twice as far, so at the same speed
    // it comes at 1 instead of 0.5, and the next one still half a second later. Between new ends a
    // key keeps its share of the way: 5 was half of 0 to 10 and becomes 150 between 100 and 200.
    // Where the ends were equal there is no way to share, and time decides: 1 of 2 seconds gives 4
    // of 8.
    const Case cases[] = {
        {"one key takes the rest along", hop, [](Keys& k) { UpdatePosition(k, 1, 20); }, {{0, 0}, {0.5f, 20}, {1, 20}}},
        {"at the same speed",
         hop,
         [](Keys& k) { UpdatePosition(k, 1, 20, Timing::SameSpeed); },
         {{0, 0}, {1, 20}, {1.5f, 20}}},
        {"what stood still has no speed",
         flat,
         [](Keys& k) { UpdatePosition(k, 1, 9, Timing::SameSpeed); },
         {{0, 5}, {1, 9}, {2, 9}}},
        {"no such key", hop,
         [](Keys& k) {
             // Three keys have the indices 0 to 2, so -1 and 3 lie just outside and must change
             // nothing.
             UpdatePosition(k, -1, 9);
             UpdatePositionAdd(k, 3, 9);
             UpdateFrameTime(k, 3, 9);
         },
         hop},
        {"mirrored",
         hill,
         [](Keys& k) { UpdatePositionSymmetry(k, 0, 1, 3); },
         {{0, 0}, {1, -2}, {2, -4}, {3, -2}, {4, -4}}},
        {"between new ends",
         way,
         [](Keys& k) { UpdateController(k, 0, 100, 2, 200); },
         {{0, 100}, {1, 150}, {2, 200}, {3, 202}}},
        {"twice as far",
         way,
         [](Keys& k) { UpdateController(k, 0, 0, 2, 20, Timing::SameSpeed); },
         {{0, 0}, {2, 10}, {4, 20}, {5, 22}}},
        {"between ends that were the same",
         flat,
         [](Keys& k) { UpdateController(k, 0, 0, 2, 8); },
         {{0, 0}, {1, 4}, {2, 8}}},
        {"so far from the first to the last",
         way,
         [](Keys& k) { UpdateController(k, 0, 2, 20); },
         {{0, 0}, {1, 10}, {2, 20}, {3, 22}}},
        {"values alone",
         way,
         [](Keys& k) {
             // The order counts. Key 2 goes from 10 to 20 and then to 25, and only after that is
             // key 3 set to 1 above it, 26. Key 0 stays 0 when scaled, and there is no key 4 to
             // add to.
             UpdateValueScale(k, 2, 1);
             UpdateValue(k, 1, 4);
             UpdateValueAdd(k, 2, 5);
             UpdateValueRelative(k, 3, 1);
             UpdateValueScale(k, 0, 9, 1);
             UpdateValueAdd(k, 4, 9);
         },
         {{0, 0}, {1, 4}, {2, 25}, {3, 26}}},
        {"cut", steps, [](Keys& k) { CutAnimationClip(k, 0.35f); }, {{0, 3}, {0.2f, 4}}},
        {"nothing to cut", steps, [](Keys& k) { CutAnimationClip(k, 0.1f); }, steps},
    };
    for (const Case& one : cases) {
        // A fresh copy for each row, as the edits work in place. In the rows that cut, 0.35 makes
        // the key at 0.4 the new start at time 0, while 0.1 leaves all four keys.
        Keys keys = Of(one.from);
        one.bend(keys);
        EXPECT_EQ(PointsOf(keys), one.to) << one.what;
    }
}

TEST(Curves, GoOnOutsideTheirKeysAndKeepToTheirTangents) {
    CurveInfo curve{"", "x", Of({{1, 0}, {3, 20}})};
    EXPECT_EQ(curve.At(0), 0);
    EXPECT_EQ(curve.At(4), 20);
    curve.PreWrapMode = WrapMode::Loop;
    curve.PostWrapMode = WrapMode::PingPong;
    // The keys span 2 seconds, from 1 to 3. Looping before them, 0.5 and -1.5 both fall on 2.5,
    // which gives 15. After them the way is first back, then forth: 3.5 is read at 2.5, 5.5 at
    // 1.5, and 7.5 at 2.5 again after a full round of 4 seconds.
    for (const auto& [time, value] : Points{{0.5f, 15}, {-1.5f, 15}, {2, 10}, {3.5f, 15}, {5.5f, 5}, {7.5f, 15}})
        EXPECT_NEAR(curve.At(time), value, 0.001f) << time;

    // Flat at both ends: the further they reach, the steeper it is between them.
    curve = {"", "x", {{0, 0, 0, 0, false}, {1, 10, 0, 0, false}}};
    const float plain = curve.At(0.25f);
    // Both ends get the same weight, which keeps the curve symmetric: the middle must still be 5
    // though the quarter sinks.
    curve.Keys[0].OutWeight = curve.Keys[1].InWeight = 0.8f;
    EXPECT_LT(curve.At(0.25f), plain / 2);
    EXPECT_NEAR(curve.At(0.5f), 5, 0.001f);
}

// The run comes first among the members, because the icon is created in the scene and the player
// added to the icon. Each finished run of the player's clips adds one to the count.
struct Played : testing::Test {
    QuietRun run;
    Object& icon = Scene::Instance().Create("icon");
    CurveAnimation& player = icon.Add<CurveAnimation>();
    int finished = 0;
    Played() {
        player.onFinish = [this] { ++finished; };
    }
    // The name serves as the clip's name and as the property its curve moves, so it has to be one
    // such as x or y.
    static ClipInfo Move(const char* name, float seconds, float to) {
        return {.Name = name, .CurveInfos = {{"", name, Of({{0, 0}, {seconds, to}})}}};
    }
    void Wait(float seconds) {
        // Rounded rather than cut off, so that a product just below a whole number doesn't lose a
        // frame.
        for (int i = 0; i < int(std::lround(seconds * 60)); ++i) {
            Scene::Instance().Frame();
            Game::OnUpdate->Raise();
        }
    }
    Vec2 At() const { return icon.Local().position.XY(); }
};

TEST_F(Played, OneAfterTheOtherToTheirEnds) {
    player.AddClip(Move("x", 1, 100));
    player.AddClip(Move("y", 0.5f, 50));
    player.Play();
    Wait(0.4f);
    EXPECT_NEAR(At().x, 40, 2);
    Wait(0.8f);
    EXPECT_EQ(At().x, 100);
    // 1.2 seconds have passed: the first clip took 1, and 0.2 of the second's 0.5 seconds give 20
    // of 50. The slack of 2 is a little more than x moves in one frame.
    EXPECT_NEAR(At().y, 20, 2);
    Wait(0.5f);
    EXPECT_EQ(At(), (Vec2{100, 50}));
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(player.IsPlaying());
    player.Play();
    EXPECT_FALSE(player.IsPlaying()) << "it has forgotten them";

    player.Speed = 0.5f;
    player.AddClip(Move("x", 0.5f, 10));
    // Neither an object that isn't there nor a property nobody knows may disturb the clip before
    // it.
    player.AddClip({.CurveInfos = {{"nobody", "x", Of({{0, 0}})}, {"", "mood", Of({{0, 0}})}}});
    player.Play(true);
    icon.SetActive(false);
    Wait(0.5f);
    // Hidden, the icon isn't moved, but the clip runs on. At half speed the 0.6 seconds up to the
    // next check are 0.3 of the clip's 0.5, hence 6 of 10.
    EXPECT_EQ(At().x, 0);
    icon.SetActive(true);
    Wait(0.1f);
    EXPECT_NEAR(At().x, 6, 1) << "its time went on";
    Wait(1);
    EXPECT_EQ(finished, 2);
    EXPECT_TRUE(player.IsPlaying());
    player.Stop();
    Wait(2);
    EXPECT_EQ(finished, 2);
}

TEST_F(Played, TurnedAndStretched) {
    ClipInfo clip = Move("x", 0.5f, 1);
    clip.CurveInfos[0].ScaleTime = 2;
    clip.CurveInfos.push_back({"", "y", Of({{0, 0}})});
    // The turn is made about the origin and the offset added afterwards: the end (1, 0) becomes
    // (0, 1) and then (10, 1).
    clip.Rotation = {std::numbers::pi_v<float> / 2, {10, 0}};
    EXPECT_EQ(clip.Length(), 1);
    player.AddClip(clip);
    player.Play();
    Wait(1.1f);
    EXPECT_NEAR(At().x, 10, 0.001f);
    EXPECT_NEAR(At().y, 1, 0.001f);
}

// Whatever is drawn there, and however far it is: an icon lands where it shall, and arrives where it is counted.
TEST_F(Played, EachIconFindsItsWay) {
    for (const Vec2 to : {Vec2{900, 500}, {-900, 500}, {0, 500}, {30, -400}}) {
        const DropOutData drop{.dropPos = {50, 60}, .dropEndPos = Vec2{150, 20}};
        DropSpread spread(3);
        for (const bool isBox : {false, true}) {
            const RewardClip out = DropOutAnimHelper::CreateAnim(drop, spread, isBox);
            EXPECT_NEAR(out.end.x, 150, 15);
            EXPECT_NEAR(out.end.y, 20, 15);
            for (const ClipInfo& flight :
                 {CollectAnimHelper::CreateAnim(out.end, to, isBox), CollectAnimHelper::CreateTurned(out.end, to),
                  CollectAnimHelper::CreateAtSpeed(out.end, to)}) {
                // The flight starts at the end the drop reports, so the two clips join without a
                // gap.
                player.AddClip(out.clip);
                player.AddClip(flight);
                player.Play();
                // No frame has passed yet: Play itself has to put the icon on its first key.
                EXPECT_EQ(At(), drop.dropPos);
                Wait(2);
                EXPECT_NEAR((At() - to).Length(), 0, 0.1f);
            }
        }
    }
    // Four goals, with and without a box, by three kinds of flight; each pair of clips finishes
    // once.
    EXPECT_EQ(finished, 24);
}

TEST_F(Played, SomeRollToAnySide) {
    const DropOutData drop{.dropPos = {50, 60}, .dropOutRadius = 200};
    DropSpread spread(8);
    for (int i = 0; i < 8; ++i) {
        const RewardClip out = DropFlyAnimHelper::CreateRolling(drop, {}, spread);
        for (const CurveInfo& curve : out.clip.CurveInfos)
            EXPECT_TRUE(std::ranges::is_sorted(curve.Keys, {}, &KeyFrameInfo::Time)) << curve.NameKey;
        player.AddClip(out.clip);
        player.Play();
        EXPECT_EQ(At(), drop.dropPos);
        Wait(2);
        EXPECT_NEAR((At() - out.end).Length(), 0, 0.1f);
        EXPECT_LT((out.end - drop.dropPos).Length(), 350);
    }
}

TEST_F(Played, APictureTurnsRedAndBack) {
    const Sprite& picture = icon.Add<Sprite>("coins");
    player.AddClip({.CurveInfos = {{"", "green", Of({{0, 1}, {1, 0}})}, {"", "blue", Of({{0, 1}, {1, 0.5f}})}}});
    player.AddClip({.CurveInfos = {{"", "green", Of({{0, 1}})}, {"", "blue", Of({{0, 1}})}}});
    player.Play();
    // Red has no curve and stays full. The second clip's keys lie at time 0, so it sets white as
    // soon as its turn comes.
    Wait(1);
    EXPECT_EQ(picture.tint.colour, (Colour{1, 0, 0.5f}));
    EXPECT_EQ(picture.tint.amount, 1);
    Wait(0.2f);
    EXPECT_EQ(picture.tint, Tint());
}

TEST_F(Played, IconsLieAllAround) {
    // With equal radii and a scale of 1 the distance is fixed at 80 and just the angle is left to
    // check. Even a total of 0 must give a place, and with fewer than two there is no gap to
    // compare.
    DropOutData drop{.dropOutRadiusMin = 80, .dropOutRadius = 80, .dropOutScale = {1, 1}};
    for (const int total : {0, 1, 2, 4, 7}) {
        DropSpread spread(total);
        std::vector<float> angles;
        for (int i = 0; i < std::max(1, total); ++i) {
            const Vec2 at = spread.DropPosOffset(drop);
            EXPECT_NEAR(at.Length(), 80, 0.01f);
            angles.push_back(std::atan2(at.y, at.x));
        }
        std::ranges::sort(angles);
        for (std::size_t i = 1; i < angles.size(); ++i)
            EXPECT_NEAR(angles[i] - angles[i - 1], 2 * std::numbers::pi / total, 0.001) << total;
    }
    const RewardCountData counts{20, {{5, {80, 150}}, {10, {100, 200}}, {20, {150, 300}}}};
    // The first step whose count isn't below the given one decides: 7 is over 5 but within 10, so
    // its least distance is 100. Past the last step, as with 25, the last one holds.
    for (const auto& [count, least] : {std::pair(3, 80), {7, 100}, {15, 150}, {25, 150}})
        EXPECT_EQ(counts.getDropOutRange(count).x, float(least));
}

TEST_F(Played, TimersComeInTheirOrder) {
    PriorityTimer::Install();
    std::string heard;
    const auto say = [&](char word, float again = 0) {
        // What a timer returns is the delay until it is called again; 0 ends it.
        return [&heard, word, again] {
            heard += word;
            return again;
        };
    };
    EXPECT_EQ(PriorityTimer::Add(say('-'), 0), PriorityTimer::ILLEGAL_TIMER_ID);
    const int first = PriorityTimer::Add(say('c'), 0.3f);
    PriorityTimer::Add(say('a', 0.5f), 0.1f);
    const int dropped = PriorityTimer::Add(say('x'), 0.15f);
    EXPECT_EQ(dropped, first + 2);
    PriorityTimer::Add(say('b'), 0.2f);
    PriorityTimer::Remove(dropped);
    PriorityTimer::Remove(PriorityTimer::ILLEGAL_TIMER_ID);
    // a comes at 0.1, b at 0.2, c at 0.3 and a again 0.5 later, at 0.6. Its next call would be at
    // 1.1, which Clear prevents.
    Wait(0.7f);
    EXPECT_EQ(heard, "abca");
    PriorityTimer::Clear();
    Wait(1);
    EXPECT_EQ(heard, "abca");
}
} // namespace
