#pragma once
#include "purchases/OfferPanel.h"

// A few gifts for films, new every day: each for one or several, and only so often.
class ADShopSystem : public Singleton<ADShopSystem> {
public:
    struct ADShop_Task {
        std::string taskKey;
        std::vector<RewardItem> rewardItems;
        int needwatchTimes = 0, limitCollectTimes = 0;
        int todayTotalWatchADTimes = 0, todayTotalCollectTimes = 0;
        bool IsFinished() const { return todayTotalCollectTimes >= limitCollectTimes; }
    };
    static void Install();
    static const std::vector<ADShop_Task>& Tasks();
    static bool IsShowADShop();                        // there is something left today
    static DateTime NextFilm(const ADShop_Task& task); // past: it may be watched now
    static void Watch(const std::string& taskKey, const Rewards::From& from = {});

private:
    static void Seen(DateTime day, ADShop_Task offered, const Rewards::From& from);
    void RefreshData();
    void LoadData();
    void SaveData() const;
    ADShop_Task* Find(const std::string& taskKey);
    std::vector<ADShop_Task> tasks;
    struct Counted {
        int watched = 0, collected = 0;
    };
    std::map<std::string, Counted> saved; // as long as the list isn't known
    DateTime lastWatchDateTime;           // the day that the numbers are of
};

class UIPanel_ADShop : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> tasks;       // up to nine
        std::vector<std::string> keys; // theirs
        DateTime end;                  // then there are others
    } data;
    static Data Now();
    void InitPanel() override;
    void OnRefresh() override;

private:
    Ref<LongList<PackCard>> list;
};
