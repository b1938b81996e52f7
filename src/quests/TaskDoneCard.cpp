/*
 * Builds the card once, in Awake, from the tasks handed to its constructor: one alone gets a large
 * picture with its rewards in a row beneath, several get a line each. Either way the rewards go
 * through AddRewards, which appends to one list for the whole card, task after task. PlaceOf looks
 * up that list, so the order of laying out decides which index belongs to which reward.
 */
#include "quests/TaskDoneCard.h"
#include "foundation/Terms.h"
#include "ui/GiveReward.h"

void TaskDoneCard::Awake() {
    const Rect window = Area();
    Add<Rays>("completeTaskEffect", Rect(1300, 1300));
    Add<Box>("GoalBG", window, Skin::Style(Look::Window));
    Add<Ribbon>("label_Title", Rect(560, Ribbon::Height).Moved(0, window.Top() - 4), Look::Sun,
                Say("screen.tasks.done"));
    Rect room = window.Inside(Skin::Padding);
    room.CutTop(56);
    if (tasks.size() == 1)
        LayOne(room);
    else
        for (std::size_t i = 0; const Rect& line : room.Rows(int(tasks.size()), Skin::Cards)) LayLine(tasks[i++], line);
    // OutBack runs a little past 1 before it settles: the scale may overshoot, but the alpha is
    // held at 1.
    Tweens::New(*this).Unscaled().Append(
        *this, ShowTime,
        [](Panel& card, float t) { card.motion = {.scale = 0.1f + 0.9f * t, .alpha = std::min(1.f, t)}; }, OutBack);
}
void TaskDoneCard::AddRewards(const Data& task, const std::vector<Rect>& places) {
    for (std::size_t i = 0; i < task.rewards.size(); ++i) {
        Add<Box>("card", places[i], Skin::Style(Look::Card));
        const std::string amount = "+" + std::to_string(task.rewards[i].Num);
        label_Rewards.push_back(Add<Thing>("label_Rewards", places[i].Inside(14),
                                           UIGlobal::GetGiftRewardShowPrefabName(task.rewards[i]), amount));
        label_Rewards.back()->count.style.size = Readable(Skin::Body);
    }
}
void TaskDoneCard::LayOne(Rect room) {
    const Data& data = tasks.front();
    Add<Label>("label_Name", room.CutTop(50), data.name, Skin::Dark(Readable(Skin::Speech)));
    if (!data.rewards.empty()) {
        constexpr float width = 190, height = 160;
        const int count = int(data.rewards.size());
        const Rect line = room.CutBottom(height, Skin::Tabs).Middle(float(count) * width, height);
        AddRewards(data, line.Columns(count, Skin::Cards));
    }
    // Cut after the rewards, so the bar stands above them, and the picture takes whatever room is
    // left.
    if (!data.progress.empty())
        Add<ProgressBar>("label_Progress", room.CutBottom(44, Skin::Cards).Middle(420, 44)).Set(1, data.progress);
    Thing& icon = Add<Thing>("icon", room, data.picture);
    icon.hasGlow = icon.isDone = true;
}
void TaskDoneCard::LayLine(const Data& task, Rect room) {
    constexpr float side = 118;
    Add<Thing>("icon", room.CutLeft(side, Skin::Cards), task.picture).isDone = true;
    std::vector<Rect> places;
    // Places are cut from the right edge inwards, so each goes to the front: of two rewards, the
    // first stands left of the second.
    for (std::size_t i = 0; i < task.rewards.size(); ++i)
        places.insert(places.begin(), room.CutRight(side, Skin::Cards).Middle(side, std::min(side, room.Height())));
    AddRewards(task, places);
    Add<Label>("label_Name", room, task.name, Skin::Dark(Readable(Skin::Value), TextStyle::Align::Left));
}
Vec2 TaskDoneCard::PlaceOf(std::size_t reward) const {
    // An index beyond the list gives the middle of the card itself.
    const Widget* place = this;
    if (reward < label_Rewards.size()) place = label_Rewards[reward].Get();
    return place->GetObject().World().position.XY();
}
