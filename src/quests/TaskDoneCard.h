#pragma once
#include "definitions/RewardItem.h"
#include "ui/Parts.h"

// "Well done!": what was asked for, with a tick, and what it brings; several have a line each. It grows into sight, and
// then the player may go on.
class TaskDoneCard : public Panel {
public:
    static constexpr Vec2 Size{820, 560};
    static constexpr float ShowTime = 0.8f, HideTime = 0.3f;
    struct Data {
        std::string name, picture;
        std::string progress; // "5/5"
        std::vector<RewardItem> rewards;
    };
    static constexpr std::size_t Most = 3;
    explicit TaskDoneCard(Data data) : tasks{std::move(data)} {}
    // In a smaller scale its words stay large enough to be read.
    explicit TaskDoneCard(std::vector<Data> tasks, float scale = 1) : tasks(std::move(tasks)), scale(scale) {}
    void Awake() override;
    // Where a reward stands, as it flies from there: counted through all tasks.
    Vec2 PlaceOf(std::size_t reward) const;
    // Beside whoever brings the news, on every screen.
    static Rect Place(float screenWidth) { return {{std::min(180.f, screenWidth / 2 - 490), 20}, Size}; }

private:
    void LayOne(Rect room);
    void LayLine(const Data& task, Rect room);
    void AddRewards(const Data& task, const std::vector<Rect>& places);
    float Readable(float text) const { return std::max(text, Skin::Tiny / scale); }
    std::vector<Data> tasks;
    float scale = 1;
    std::vector<Ref<Thing>> label_Rewards;
};
