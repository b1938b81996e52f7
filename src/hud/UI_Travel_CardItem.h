#pragma once
#include "fog/balloons/BalloonView.h"
#include "levels/AreaView.h"
#include "ui/Parts.h"

// One area where the player can go, or will be able to: its land, and what the way there needs.
class UI_Travel_CardItem : public Pane {
public:
    struct Data {
        std::string name, desc;
        AreaLook area;
        bool isHere = false;
        std::string locked;                      // why he can't go yet: "Level 9"
        DateTime start, end;                     // of an event: the one that lies ahead counts
        std::vector<std::string> news;           // pictures of what waits for him there
        std::optional<RewardTargetType> balloon; // brings something there
        std::vector<BundleItem> cargo;           // that, if it hasn't come down yet
        std::function<void()> go = [] {};        // or tells why he can't
        std::function<void()> changed;           // the event has begun, or is over
    };
    explicit UI_Travel_CardItem(Data data);
    static float HeightOf(float width);
    void Awake() override;
    // What a balloon brings is there before the player: it flies into the picture, and then he may go.
    void TakeIn(std::function<void()> go);

private:
    const Data data;
    Ref<BalloonView> balloon;
};
