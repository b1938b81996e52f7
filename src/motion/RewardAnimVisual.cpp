/*
 * Turns a Burst into separately flying icons. RunAnim hands it to a RewardLayer on the topmost UI
 * layer, which files one PriorityTimer job for each icon. When a job is due, Drop builds the way
 * out to a landing spot and the way from there to the counter, and plays both on a widget that is
 * destroyed at the end. The jobs of a burst share the Burst and one DropSpread, which deals out
 * the landing spots. They also hold a bare pointer to the layer, so the layer has to take them
 * back when it is destroyed.
 */
#include "motion/RewardAnimVisual.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "foundation/DevTools.h"
#include "motion/CurveAnimation.h"
#include "motion/EffectManager.h"
#include "motion/PriorityTimer.h"
#include "motion/RewardClips.h"
#include "ui/Icons.h"
#include "ui/UIManager.h"

namespace {
constexpr float IconSize = 84;
constexpr float Speed = 0.5f; // at which the motions are played

struct Tuning {
    RewardCountData CountRange;
    DropOutData DropOut;
    FlyData Fly;
};
// What breaks into pieces, what comes out of a box, and what is handed over in a panel.
const Tuning block{.CountRange = {20, {{5, {50, 110}}, {20, {70, 190}}, {45, {90, 270}}}},
                   .DropOut = {.dropRadius = 20, .dropOutScale = {1, 0.35f}, .dropJumpRange = {40, 90}},
                   .Fly = {true, {10, 40}}};
const Tuning box{.CountRange = {20, {{5, {80, 150}}, {10, {100, 200}}, {20, {150, 300}}}},
                 .DropOut = {.dropOutScale = {1, 0.35f}, .dropJumpRange = {60, 160}, .delay = 0.1f}};
const Tuning quest{.CountRange = {6, {{3, {60, 100}}, {6, {80, 150}}}},
                   .DropOut = {.dropRadius = 10, .dropOutScale = {1, 0.35f}, .dropJumpRange = {40, 70}}};
// The types that are neither block nor quest get the numbers of the box, but the growing jumps,
// the uneven delays and the box clips are for eCleanBox alone.
const Tuning& Of(RewardAnimType type) {
    return type == RewardAnimType::eCleanBlock ? block : type == RewardAnimType::eQuestReward ? quest : box;
}

// Those from a box come faster and faster, and jump as high as this says.
float BoxCurve(const char* name, float at) {
    return std::ranges::find(ClipInfo::Load("clean_box_bursts").CurveInfos, name, &CurveInfo::NameKey)->At(at);
}
// With one or two icons the division by total - 2 would fail, so they get the fixed 0.1 seconds.
// For more, two curves shape the step, and it is never shorter than 0.016 seconds.
float StepAfter(int i, int total) {
    if (total <= 2) return box.DropOut.delay;
    const float share = float(i) / float(total);
    return std::max(0.016f, 0.1f * BoxCurve("timeWeight", share) * BoxCurve("time", float(i) / float(total - 2)));
}
// More icons jump higher, up to a hundred of them: 20 scale the curves by 0.2, 100 or more by 1.
// The random part adds up to a half, and what exceeds 1 in the end is cut off in
// DropOutAnimHelper::CreateAnim.
float BoxWeight(int i, int total) {
    if (total <= 2) return BoxCurve("heightWeight", float(i) / 100) * BoxCurve("height", 0);
    return BoxCurve("heightWeight", float(i) / float(total)) * float(std::min(total, 100)) * 0.01f *
           BoxCurve("height", float(i) / float(total - 2)) * (0.5f * float(Random::Looks().Unit()) + 1);
}

// In which they fly, in front of all panels.
class RewardLayer : public Widget {
public:
    static RewardLayer& Current();
    void Add(const std::shared_ptr<const RewardAnimVisual::Burst>& burst);
    bool Ghost() const override { return true; }
    void OnDestroy() override {
        for (const int job : jobs) PriorityTimer::Remove(job);
    }

private:
    void Drop(const RewardAnimVisual::Burst& burst, int i, DropSpread& spread);
    std::vector<int> jobs;
    int waiting = 0; // of them
};

RewardLayer& RewardLayer::Current() {
    static const PerLevel<Ref<RewardLayer>> current;
    Object& front = UIManager::GetUIParent(UILayer::MostTop);
    if (!*current) {
        *current = Make<RewardLayer>(front, "RewardAnimVisual", Rect());
        // The captured Ref is tested because the layer may already be gone when the level ends.
        GameRun::Current().Level().AtEnd([layer = *current] {
            if (layer) Scene::Instance().DestroyNow(layer->GetObject());
        });
    }
    (*current)->GetObject().SetOrder(front.Children().size() - 1);
    return **current;
}
void RewardLayer::Add(const std::shared_ptr<const RewardAnimVisual::Burst>& burst) {
    const Tuning& tuning = Of(burst->AnimType);
    const bool isBlock = burst->AnimType == RewardAnimType::eCleanBlock,
               isBox = burst->AnimType == RewardAnimType::eCleanBox;
    const int wave = tuning.CountRange.ShootCount;
    // DropSpread goes once around for each total. For blocks that is a wave, so 45 icons make two
    // full circles of 20 and begin a third; the other types share one circle among all their
    // icons.
    const auto spread = std::make_shared<DropSpread>(isBlock ? std::min(burst->count, wave) : burst->count);
    // Not 0: PriorityTimer would refuse it, the icon would never come, and waiting would never get
    // back to 0.
    float delay = 0.01f;
    for (int i = 0; i < burst->count; ++i) {
        if (!isBox) { // those of a quest follow each other, the others come in waves
            const bool isQuest = burst->AnimType == RewardAnimType::eQuestReward;
            // The division i / wave is one of whole numbers: block icons 0 to 19 come after 0.01
            // seconds, 20 to 39 after 0.31. For a quest it is a fraction, so icon 3 comes after
            // 0.01 + 0.3 * 3 / 6 = 0.16.
            delay = 0.01f + tuning.DropOut.delay * (isQuest ? float(i) / float(wave) : float(i / wave));
        }
        jobs.push_back(PriorityTimer::Add(
            [this, burst, i, spread] {
                // Ids of jobs that have run stay in the list until no burst has any left to come;
                // removing such an id finds nothing.
                if (--waiting == 0) jobs.clear();
                Drop(*burst, i, *spread);
                return 0.f;
            },
            delay));
        if (isBox) delay += StepAfter(i, burst->count);
    }
    waiting += burst->count;
}
void RewardLayer::Drop(const RewardAnimVisual::Burst& burst, int i, DropSpread& spread) {
    const auto place = [](const Rewards::From& at) { return EffectManager::OnScreen(at) * (Screen::UIHeight / 2); };
    const Tuning& tuning = Of(burst.AnimType);
    DropOutData drop = tuning.DropOut;
    drop.dropPos = place(burst.from);
    const Vec2 range = tuning.CountRange.getDropOutRange(burst.count), to = place(burst.to);
    drop.dropOutRadiusMin = range.x;
    drop.dropOutRadius = range.y;
    const bool isBox = burst.AnimType == RewardAnimType::eCleanBox;
    if (isBox) drop.HeightWeight = BoxWeight(i, burst.count);
    // Version 1 matters only where doFly is set, and of the three tunings that is the block.
    const bool isRolling = tuning.Fly.doFly && burst.Version == 1;
    const auto letOut = [&] {
        if (isRolling) return DropFlyAnimHelper::CreateRolling(drop, tuning.Fly, spread);
        if (tuning.Fly.doFly) return DropFlyAnimHelper::CreateAnim(drop, tuning.Fly, spread);
        return DropOutAnimHelper::CreateAnim(drop, spread, isBox);
    };
    RewardClip out = letOut();

    Widget& icon = Widget::Add("RewardAnimObj", Rect());
    icon.Add<Component_UIDrawnObjectIcon>("Image", Vec2{IconSize, IconSize}, burst.reward);
    CurveAnimation& player = icon.GetObject().Add<CurveAnimation>();
    player.Speed = Speed;
    // The callback is copied because the Burst is freed with its last job, while icons are still
    // in the air. It is called for each icon, after the icon has been given up for destruction.
    player.onFinish = [object = &icon.GetObject(), arrived = burst.onArrived] {
        Scene::Instance().Destroy(*object);
        if (arrived) arrived();
    };
    player.AddClip(std::move(out.clip));
    if (isRolling)
        player.AddClip(CollectAnimHelper::CreateAtSpeed(out.end, to));
    else if (burst.AnimType == RewardAnimType::eQuestReward)
        player.AddClip(CollectAnimHelper::CreateTurned(out.end, to));
    else
        player.AddClip(CollectAnimHelper::CreateAnim(out.end, to, isBox));
    player.Play();
}
} // namespace

void RewardAnimVisual::RunAnim(Burst burst) {
    if (burst.count > 0) RewardLayer::Current().Add(std::make_shared<const Burst>(std::move(burst)));
}
void RewardAnimVisual::Install() {
    DevTools::AddCommand("burst", "coins fly out of a box, a block or a quest, or roll: box 45",
                         [](const std::string& text) {
                             using enum RewardAnimType;
                             const auto words = Text::Split(text, ' ');
                             const bool isRolling = words[0] == "roll";
                             // An unknown first word means a quest. The count is the last word,
                             // and one coin flies if that is no whole number.
                             RewardAnimType type = eQuestReward;
                             if (words[0] == "box") type = eCleanBox;
                             if (words[0] == "block" || isRolling) type = eCleanBlock;
                             RunAnim({.AnimType = type,
                                      .reward = "coins",
                                      .count = Text::ToWhole<int>(words.back()).value_or(1),
                                      .Version = isRolling ? 1 : 2,
                                      .to = UIPoint(0.8f, 0.9f)});
                         });
}
