#include "quests/TaskDoneCard.h"
#include "foundation/Terms.h"
#include "ui/GiveReward.h"

void TaskDoneCard::Awake() {
    const Rect window = Area();
    Add<Rays>("completeTaskEffect", Rect(1300, 1300));
    Add<Box>("GoalBG", window, Skin::Style(Look::Window));
    Add<Ribbon>("label_Title", Rect(560, Ribbon::Height).Moved(0, window.Top() - 4), Look::Sun,
                ScriptLocalization::Get("screen.tasks.done"));
    Rect room = window.Inside(Skin::Padding);
    room.CutTop(56);
    Add<Label>("label_Name", room.CutTop(50), data.name, Skin::Dark(Skin::Speech));
    if (!data.rewards.empty()) {
        constexpr float width = 190, height = 160;
        const int count = int(data.rewards.size());
        const Rect line = room.CutBottom(height, Skin::Tabs).Middle(float(count) * width, height);
        for (const Rect& place : line.Columns(count, Skin::Cards)) {
            const RewardItem& reward = data.rewards[label_Rewards.size()];
            Add<Box>("card", place, Skin::Style(Look::Card));
            const std::string amount = "+" + std::to_string(reward.Num);
            label_Rewards.push_back(Add<Thing>("label_Rewards", place.Inside(14), reward.PrefabName, amount));
        }
    }
    if (!data.progress.empty())
        Add<ProgressBar>("label_Progress", room.CutBottom(44, Skin::Cards).Middle(420, 44)).Set(1, data.progress);
    Thing& icon = Add<Thing>("icon", room, data.picture);
    icon.hasGlow = icon.isDone = true;
    Tweens::New(*this).Unscaled().Append(
        *this, ShowTime,
        [](Panel& card, float t) { card.motion = {.scale = 0.1f + 0.9f * t, .alpha = std::min(1.f, t)}; }, OutBack);
}
Vec2 TaskDoneCard::PlaceOf(std::size_t reward) const {
    const Widget* place = this;
    if (reward < label_Rewards.size()) place = label_Rewards[reward].Get();
    return place->GetObject().World().position.XY();
}
