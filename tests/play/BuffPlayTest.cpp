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
    play.Wait(2);            // his own first event begins, and none of them comes before it is over
    play.StayAway(24 * 640); // until the schedule has begun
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
