#pragma once
#include "bridge/TarvoSdkBase.h"
#include "definitions/RewardItem.h"
#include "engine/Hook.h"
#include "foundation/Clock.h"

// Something that the player wanted to watch a film for when none was ready. Once there is one it is offered again.
struct FilmAgain {
    std::function<std::vector<RewardItem>()> gives; // what the player would get by then; nothing: it's pointless
    std::string term = "Script/RV_Float_Body";      // what is said about it
    std::function<int()> secondsLeft = {};          // of what the film shortens
    std::function<void()> show = {};                // brings that into sight: the player may be elsewhere by then
};

// Films that the player watches to get something. Whoever offers one asks here, and gives the reward himself.
class AdManager : public Singleton<AdManager>, public Living {
public:
    // For what it is watched; reports know the places by these names.
    enum class ADTag : std::int32_t {
        Default,
        Energy,
        WakeUpBramlin,
        FinishLevel,
        BoatAD,
        BottleAD,
        ChestRoomFreeChest,
        SignInAD,
        ADShop,
        FlyAD_Garden,
        FlyAD_Level,
        FlyAD_Event,
        EventFreeCard,
        InAppMessage,
        AutoEnergy,
        AutoInterstitial,
        EnergyEmpty,
        EnergyShop,
        JumpTime,
        BuildJumpTime,
        LevelChestAD,
        LevelAddMoves,
        PayShop,
        Premium,
        CoinShop,
        CycleGift,
        Order
    };

    AdManager();
    // Before this level the main screen and the order board offer none.
    static constexpr int FromLevel = 6;
    // Whether there are films at all on this device. And whether one is ready now: ask this before offering one.
    static bool EnableAllWatchAD();
    static bool CanShowAD_Normal();

    // Shows one, and calls once when it was seen to its end. That may be late: the reward comes all the same, and is
    // saved at once. Without a film the player is told. While one is on, or on its way, nobody gets another.
    static void PlayAd(ADTag tag, std::function<void()> seen, FilmAgain again = {});
    // One that fills the screen, and gives nothing.
    static void PlayFullAd(ADTag tag);

    // The last one that could not be shown. It is forgotten when it was offered again.
    struct ADFailLoadEvent {
        ADTag tag;
        std::function<void()> seen;
        FilmAgain again;
    };
    static void ClearFailEvent() { Instance().missed.reset(); }
    inline static PerRun<Signal<const ADFailLoadEvent&>> OnReadyAgain; // a film is there for it now
    inline static PerRun<Signal<int>> OnSeen; // with the number of what was asked for: 1, or 0 for nothing

    // From the moment it is asked for until it is over, or has failed to come for too long. The world stands still
    // meanwhile.
    static bool AdIsPlaying() { return Instance().isPlaying; }

    // ---- What films may do only now and then, under a key of its own and by the clock of whoever asks
    static std::optional<DateTime> TryGetLastWatchDateTime(const std::string& key);
    static bool JustifyCanWatchADNow(const std::string& key, double interval, DateTime now = QZDate::UtcNow());
    static void SaveAD_DateTime(const std::string& key, DateTime now = QZDate::UtcNow());

    // ---- Nothing uses these yet
    // How often: today by the device's UTC, and in all.
    static int TryGetDayWatchTimes(const std::string& key);
    static int TryGetTotalWatchTimes(const std::string& key);
    static void SaveAD_DateTimeAndWatchTimes(const std::string& key);
    // Only so often a day, too.
    static bool JustifyCanWatchADNow(const std::string& key, double interval, int dayMaxTimes);
    // Who has paid may be spared from films.
    static bool EnableWatchRewardedAD_ForPaidPlayer();
    static void SetEnableWatchRewardedAD_ForPaidPlayer(bool on);
    inline static const Hook<bool()> IsPayUser{[] { return false; }};

private:
    void Ask(ADTag tag, int ofKind, std::function<void()> whenSeen);
    void Hear(TarvoSdk::AdEventType event, int rewardId);
    bool Pay(const std::string& tag, const std::function<void()>& call, int rewardId);
    std::function<void()> TakeSlow(const std::string& tag);
    void Begin(float longest);
    void End();
    std::string placement; // of the last one, also when it is over
    int kind = 0;
    std::function<void()> seen;
    // Earlier ones that nobody believed in any more. They may come all the same, and pay for what they were asked for.
    std::vector<std::pair<std::string, std::function<void()>>> slow;
    std::optional<ADFailLoadEvent> missed;
    bool isPlaying = false, hasBegun = false;
    int waits = 0; // so far: who waits for too long knows whether it is still his
};
