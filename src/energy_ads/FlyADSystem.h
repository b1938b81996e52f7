#pragma once
#include "purchases/OfferPanel.h"

class DrawnObject;

// Now and then the wind brings a balloon with gifts over the garden, or over an event's island. A film for each gift.
class FlyADSystem : public Singleton<FlyADSystem> {
public:
    static void Install();
    // One may come: not soon after the last, only so many that were watched a day, and by chance.
    static bool CanShowFlyADNow();
    static void CreateFlyADItem();
    // What the balloon carries: the same as long as the game runs.
    static const std::vector<RewardItem>& GetRewardItems();
    // The film was seen: the gifts are the player's, at home, and the balloon goes.
    static void Give(const std::vector<RewardItem>& gifts, const Ref<DrawnObject>& balloon, const Rewards::From& from);
    // That alone: it counts, and the balloon goes.
    static void Seen(const Ref<DrawnObject>& balloon);

    // ---- Nothing uses it yet
    // Of balloons in areas that are neither home nor an event's: weight, limit, items. Without the server's none come.
    static Json RulesElsewhere();

private:
    DateTime lastFlyDateTime;
    std::vector<RewardItem> rewards[2]; // at home, on the island
};

// One of its gifts, for a film.
class UIPanel_AdSelect : public OfferPanel {
public:
    struct Data {
        std::vector<RewardItem> rewards;
        Ref<DrawnObject> balloon;
    } data;
    void InitPanel() override;
    void OnRefresh() override;

private:
    Rect room;
};
