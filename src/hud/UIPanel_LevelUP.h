#pragma once
#include "definitions/RewardItem.h"
#include "ui/Parts.h"
#include "ui/PopupUIBase.h"

// A new level of the player, or of his zoo, is celebrated: two workers come running, and what the level brings flies to
// its counters.
class UIPanel_LevelUP : public PopupUIBase {
public:
    struct Data {
        int level = 1;
        int rewardID = -1; // see BringSceneRewards::UIRewardManager
        bool isOfZoo = false;
        std::vector<std::string> dishes; // that neighbours ask for from now on, by their pictures
    } data;
    // Levels that are reached in one moment share a page.
    static void Open(int level, int rewardID, bool isOfZoo = false);
    // Whoever has news of the level gives them away here, and needs no panel of his own.
    inline static const Hook<std::vector<std::string>()> TakeNewDishes{[] { return std::vector<std::string>(); }};
    // With what the level brings. It arrives also when no panel can open now.
    static void Celebrate(int level, std::vector<RewardItem> rewards, bool isOfZoo = false);
    static void Install();
    // Testers have no time for celebrations.
    inline static const PerRun<bool> IsHurried;

    void InitPanel() override;
    void OnOpened() override;
    void CloseBtnClickedEvent() override;
    void OnRemove() override { Give(); }

private:
    void AddRewards(float height);
    void AddDishes();
    // Once, also when the panel has to go before its time.
    void Give();
    void Run(Widget& worker, float to, float seconds);
    float Aside() const;
    Ref<Widget> leftWorker, rightWorker, GoalBG;
    Ref<Widget> BGContainer; // the level and its prizes
    Ref<Widget> dishes;      // none where there is no new one
    Ref<Label> label_continue;
    std::vector<Ref<Thing>> label_Rewards;
    bool allowClose = false;
};
