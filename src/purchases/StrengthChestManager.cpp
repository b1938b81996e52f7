/*
 * Puts chests on the home board where something is cleared away, and sells what they hold for
 * gems. The constructor reads the offer for each chest level into infoDic; Install ties the
 * manager to taps, removals, destroyed things and emptied loot, and an emptied obstacle leads to
 * MainAction, which decides whether a chest comes. A chest gets its own copy of the offer in
 * dataDic, under its Guid, when it is created or first asked about. That copy is saved and is what
 * Open charges and grants, so a later change to the remote offers doesn't touch a chest that has
 * one.
 */
#include "purchases/StrengthChestManager.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "definitions/DialogDefinition.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "hud/RemoveTool.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/UIPanel_Chest.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
constexpr std::string_view ChestName = "CH_Energy_";

DrawnObject& Uncover(const std::string& name, const DrawnObject& cleared) {
    DrawnObject& found = *DrawnObject::Create(name);
    Drops::PositionTapSpawn(found, cleared);
    return found;
}
void PointAt(const Ref<DrawnObject>& energy) {
    if (!energy) return;
    CameraManager::Instance().SwoopTo(energy->Position2D());
    Component_ArrowTip::CreateGuideArrow(*energy);
    if (const DialogDefinition* story = DialogDefinition::GetDefinition("546")) Toast::TellStory(*story);
}
} // namespace

// Only whole offers count.
StrengthChestManager::StrengthChestManager() {
    const Json& offers = RemoteConfig::Document("chest_energy");
    // When closed, infoDic stays empty and MainAction makes no new chests. Those that already have
    // an entry in dataDic can still be looked up and opened.
    if (!offers.GetBool("open", true)) return;
    constexpr const char* names[] = {"chest_1", "chest_2", "chest_3"};
    const Json& all = offers["chest_energy"];
    for (const auto& [name, offer] : all.Members()) {
        const auto known = std::ranges::find(names, name);
        if (known == std::end(names) && all.Find(names[0])) continue;
        // "chest_3" stands at index 2 and so gives level 3. Other names count only if there is no
        // "chest_1", and then as level 1. As emplace keeps what is there, the first usable one of
        // them wins.
        const int level = known == std::end(names) ? 1 : int(known - names) + 1; // any other name is the first
        ChestInfo info{.gemsNum = offer.GetInt("diamond_price")};
        // Items with unknown prefab names are left out one by one. The offer stands as long as one
        // item is left and it has a price above zero.
        for (RewardItem& item : ReadGoods(offer["items"]))
            if (Rewards::IsKnown(item.PrefabName)) info.regularRewardItems.push_back({std::move(item)});
        if (info.gemsNum > 0 && !info.regularRewardItems.empty()) infoDic.emplace(level, std::move(info));
    }
}
void StrengthChestManager::Install() {
    SavedModules::Add<StrengthChestManager>("mk_strengthchest");
    TapCalls::Add("CustomCall_StrengthChestTapped", [](DrawnObject& chest) {
        if (Instance().ClickStrengthChest(chest)) UIManager::OpenUIPanel<UIPanel_Chest>({chest}, UILayer::Popup);
    });
    RemoveTool::OnRemove->Connect([](DrawnObject& thing) {
        if (const std::string name = thing.GetPrefabName(); name.starts_with(ChestName))
            QZAnalyticsHelper::AdjustEventTrack("strengthchest_remove", {{"chestname", name}});
    });
    // Most are merged or dug away. When the area is left they stay.
    DrawnObject::OnObjectDestroy->Connect([](DrawnObject& thing) {
        if (thing.DeathReason() != DeathReasonID::None) Instance().dataDic.erase(thing.Guid());
    });
    LootBundle::OnEmptied->Connect([](DrawnObject& thing) {
        const MatchObjectDefinition& kind = *thing.OriginalDefinition();
        // A thing with no row for its template and level never gets as far as MainAction. Open
        // raises this same event for the chest it opens.
        if (const auto* row = ObstacleDefinition::GetDefinition(kind.Template, kind.ItemLevel))
            Instance().MainAction(row->ProSTChest, thing);
    });
}

// ---- How they come

void StrengthChestManager::MainAction(float chance, const DrawnObject& cleared) {
    constexpr int patience = 40; // after so many in vain there may be a little energy instead
    // CreateStrengthChest takes the offer with infoDic.at(1), which throws if it is missing, so
    // nothing goes on without level 1.
    if (!infoDic.contains(1) || !Game::InAHomeArea()) return;
    // Until the first chest has come, nothing is counted and the chance isn't used.
    if (!isCreatedFirstStrengthChest) return TryCreateFirstStrengthChest(cleared);
    // The 41st clearing in vain is the first that can bring energy, on a roll of 1. The energy
    // doesn't reset the count, so later ones can bring it too, and the same clearing may still
    // yield a chest.
    if (++collectdNum > patience && RandomUtil::RandomInt(1, 10) == 1) Uncover("E_Energy_1", cleared);
    // With a chance of 0.25, a roll of 25 goes on and 26 ends here. A chance of 0 never passes, as
    // the lowest roll is 1.
    if (chance * 100 < float(RandomUtil::RandomInt(1, 100))) return;
    collectdNum = 0;
    CreateStrengthChest(cleared, false);
}
// It comes when energy is short, with some to go on.
void StrengthChestManager::TryCreateFirstStrengthChest(const DrawnObject& cleared) {
    constexpr int firstLevel = 6, littleEnergy = 10;
    // Returning here leaves the flag unset, so the next clearing tries again.
    if (PlayerLevel() < firstLevel || Currencies::GetCurrencyAmount(CurrencyID::Energy) > littleEnergy) return;
    isCreatedFirstStrengthChest = true;
    DrawnObject& energy = Uncover("E_Energy_1", cleared);
    // The pointing happens later, and the energy may be gone by then. It is therefore held by a
    // Ref, which PointAt checks before using it.
    Tweens::After(energy, 1, [energy = Ref<DrawnObject>(energy)] {
        UIManager::AddActionAfterUIandTutor([energy] { PointAt(energy); });
    });
    CreateStrengthChest(cleared, true);
    QZAnalyticsHelper::AdjustEventTrack("strengthchest_firstchest", {});
}
void StrengthChestManager::CreateStrengthChest(const DrawnObject& cleared, bool isFirst) {
    DrawnObject& chest = Uncover(std::string(ChestName) + "1", cleared);
    chest.MainInitialization(); // it has its number then
    // This copies the level 1 offer, and info refers to the copy in dataDic. Marking it below
    // leaves infoDic unchanged.
    ChestInfo& info = dataDic[chest.Guid()] = infoDic.at(1);
    // A tapPosition below zero marks the first chest. Open reads it just for the "isfree" value it
    // reports; the gems are charged all the same.
    if (isFirst)
        info.tapPosition = -1;
    else
        QZAnalyticsHelper::AdjustEventTrack("strengthchest_createchest", {{"buy_level", std::to_string(info.gemsNum)}});
}

// ---- What becomes of them

const ChestInfo* StrengthChestManager::ClickStrengthChest(const DrawnObject& chest) {
    const std::string name = chest.GetPrefabName();
    if (!name.starts_with(ChestName) || !Game::InAHomeArea()) return nullptr;
    const auto offer = infoDic.find(chest.OriginalDefinition()->ItemLevel);
    // try_emplace leaves an existing entry alone, so the first chest keeps its mark and each chest
    // its price. Chests of higher levels, which CreateStrengthChest doesn't make, get their entry
    // here. The pointer returned below is good until that entry is erased.
    if (offer != infoDic.end()) dataDic.try_emplace(chest.Guid(), offer->second);
    const auto found = dataDic.find(chest.Guid());
    return found == dataDic.end() ? nullptr : &found->second;
}
bool StrengthChestManager::Open(DrawnObject& chest) {
    const ChestInfo* offer = ClickStrengthChest(chest);
    if (!offer || !chest.InTappableState()) return false;
    // This has to be a copy: offer points into dataDic, and the entry is erased before the rewards
    // are granted and reported.
    const ChestInfo info = *offer;
    // Charging comes before any change, so a refusal leaves the chest and its entry as they were.
    if (!PrefabItem("Gems", info.gemsNum).Charge(EnumEconSpendType::StrengthChest, chest.OriginalDefinition()))
        return false;
    // The place is read while the chest still exists, as the rewards are granted after it is
    // destroyed.
    const WorldPoint at = chest.Position2D();
    // Destroying the chest makes the handler from Install erase this Guid again, which does
    // nothing for a missing key.
    dataDic.erase(chest.Guid());
    LootBundle::OnEmptied->Raise(chest);
    chest.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    Rewards::Grant({info.regularRewardItems.begin(), info.regularRewardItems.end()}, EnumEconEarnType::StrengthChest,
                   at);
    Commit();
    QZAnalyticsHelper::AdjustEventTrack(
        "strengthchest_buychest",
        {{"buy_level", std::to_string(info.gemsNum)}, {"isfree", info.tapPosition < 0 ? "true" : "false"}});
    return true;
}
