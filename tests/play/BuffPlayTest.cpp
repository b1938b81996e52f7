#include "definitions/EnergyPace.h"
#include "motion/FlyTargets.h"
#include "objects/BuildSite.h"
#include "objects/Plant.h"
#include "play/driver/GamePlay.h"

// Each of them comes twice in twenty days, for two days.
TEST(Buffs, ComeAndGoByTheirDates) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Set("NPC_A", "26,5");
    play.Set("NPC_B", "28,5"); // neither comes before the second neighbour
    play.Wait(2);              // his own first event begins, and none of them comes before it is over
    play.StayAway(24 * 640);   // until the schedule has begun
    std::map<std::string, int> times;
    for (int i = 0; i < 10; ++i) {
        play.StayAway(48);
        play.Wait(2);
        const std::pair<const char*, bool> effects[] = {
            {"btn_BuffHarvest", Plant::IsHarvestBuff()},
            {"btn_BuffBuild", BuildSite::IsBuildBuff()},
            {"btn_BuffPrice", TimedJob::IsTimerPriceBuff()},
            {"btn_BuffEnergy", EnergyPace::Share(TimerService::UtcNow()) < 1}};
        for (const auto& [button, isOn] : effects) {
            times[button] += isOn;
            play.ClosePanels();
            EXPECT_EQ(bool(FlyTargets::Find(button)), isOn) << button;
            if (!isOn) continue;
            play.Tap(button);
            play.Wait(1);
            EXPECT_EQ(play.Value("panels[0]"), "UIPanel_BuffEvent");
        }
    }
    for (const auto& [button, count] : times) EXPECT_EQ(count, 2) << button;
}

// The bees leave when the many hands come. Both are told of in the same second.
TEST(Buffs, AreSeenForAsLongAsTheyLast) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Set("NPC_A", "26,5");
    play.Set("NPC_B", "28,5"); // neither comes before the second neighbour
    play.Wait(2);
    play.StayAway(24 * 590);
    play.ClosePanels();
    const DateTime change(2025, 12, 27, 8);
    play.Sleep(change - TimerService::UtcNow() - 4);
    for (const bool isOver : {false, true}) {
        play.Wait(3);
        EXPECT_EQ(isOver, TimerService::UtcNow() > change);
        EXPECT_EQ(Plant::IsHarvestBuff(), !isOver);
        EXPECT_EQ(bool(FlyTargets::Find("btn_BuffHarvest")), !isOver);
        EXPECT_EQ(BuildSite::IsBuildBuff(), isOver);
        EXPECT_EQ(bool(FlyTargets::Find("btn_BuffBuild")), isOver);
    }
}
