#pragma once
#include "engine/Run.h"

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
    // A film is ready: only then one is offered.
    static bool CanShowAD_Normal();
    // Shows one, and calls once when it was seen to its end. Without any the player is told. A newer one takes the
    // place of an older one.
    static void PlayAd(ADTag tag, std::function<void()> seen);

private:
    void End();
    std::string placement; // empty: none is shown
    std::function<void()> seen;
    int films = 0; // so far
};
