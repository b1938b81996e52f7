#pragma once
#include "engine/Run.h"
#include "liveops/activities/ActivityBase.h"
#include "liveops/activities/CyclePacks.h"

// Gifts in a row that a message brings. They stay for as long as it says, and are what the server says of them
// meanwhile.
class Activity_CycleGift : public ActivityBase, public Singleton<Activity_CycleGift> {
public:
    // Whether a message with that text may begin one.
    static bool CanRead(const std::string& config);
    // The key is that of the server's text. One that goes on ends with it.
    bool SaveNewCycleGiftPack(const std::string& config, const std::string& configKey);

    bool HasCycleGift() const;
    bool CanBuy(int index) const { return HasCycleGift() && gifts.IsNext(index); }
    // True once: now its rewards are his.
    bool ClaimReward(int index);

    const CyclePacks& Gifts() const { return gifts; }
    DateTime EndDate() const { return endDate; }
    const std::string& Title() const { return title; }

private:
    struct Config {
        int duration = 0; // seconds
        std::string title;
        std::vector<CyclePack> packs;
    };
    static std::optional<Config> Read(const std::string& text);
    void Use(const Config& config);
    bool ReadText(const std::string& text) override;
    void Fields(SavedKeys& keys) override;
    std::string title;
    CyclePacks gifts;
    DateTime endDate;
    std::string remoteConfig, remoteConfigKey, displayName;
};
