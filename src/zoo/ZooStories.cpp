#include "zoo/ZooStories.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "levels/WindLoot.h"
#include "objects/LootBundle.h"
#include "persistence/Player.h"
#include "quests/UIPanel_DialogAbout.h"
#include "ui/UIManager.h"
#include "zoo/ZooSystem.h"

namespace {
// It opens with the first blue crate. Whoever keeps that one closed has it anyway, before he needs nuts.
void OpenMarket() {
    if (ZooSystem::UnlockMarket()) return;
    ZooSystem::UnlockZooMarket();
    UIPanel_DialogAbout::AddDialogOnce("447");
}
void LookAtLevel(int level) {
    constexpr int grown = 4;
    if (level > grown) OpenMarket();
}
void Enter() {
    if (!Game::InAnZooArea()) return;
    if (ZooSystem::ZooExperience() == 0) UIPanel_DialogAbout::AddDialogOnce("445");
    LookAtLevel(ZooSystem::ZooLevel());
}
// One of the garden's butterflies is on its way here now and then.
void SendButterfly() {
    const int perCent = GameNetConfig::Least("wind_wave_greenbutterfly", 10);
    if (Game::InHomeCampArea() && PlayerLevel() > 8 && RandomUtil::RandomInt(0, 100) <= perCent)
        WindLoot::Send("lv_product_zoo", WindLoot::Mark::Glow);
}
} // namespace

void InstallZooStories() {
    Moments::Enter("area entry", "area tasks", Enter);
    LootBundle::OnEmptied->Connect([](DrawnObject& crate) {
        if (crate.GetPrefabName() == "BOX_B2" && Game::InAnZooArea()) OpenMarket();
    });
    WindLoot::OnWaveEnds->Connect(SendButterfly);
    ZooSystem::onLevelUp->Connect([](int level) {
        QZAnalyticsHelper::AdjustEventTrack("zoo_level", {{"label", std::to_string(level)}});
        AnalyticsUtils::TrackMainLine("zoo_level", level);
        // Not over the window that celebrates it.
        UIManager::AddActionAfterUIandTutor([level] {
            if (Game::InAnZooArea()) LookAtLevel(level);
        });
    });
}
