#pragma once
#include "definitions/RewardItem.h"
#include "ui/Parts.h"

// "Well done!": what was asked for, with a tick, and what it brings. It grows into sight, and then the player may go
// on.
class TaskDoneCard : public Panel {
public:
    static constexpr Vec2 Size{820, 560};
    static constexpr float ShowTime = 0.8f, HideTime = 0.3f;
    struct Data {
        std::string name, picture;
        std::string progress; // "5/5"
        std::vector<RewardItem> rewards;
    };
    explicit TaskDoneCard(Data data) : data(std::move(data)) {}
    void Awake() override;
    // Where a reward stands, as it flies from there.
    Vec2 PlaceOf(std::size_t reward) const;
    // Beside whoever brings the news, on every screen.
    static Rect Place(float screenWidth) { return {{std::min(180.f, screenWidth / 2 - 490), 20}, Size}; }

private:
    Data data;
    std::vector<Ref<Thing>> label_Rewards;
};
