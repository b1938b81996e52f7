/*
 * Reads the levels of the pass from the sheet and changes them in one of two ways: Override lays
 * settings from the cloud over a level, TakeSold brings back what was bought. The cloud document
 * never reaches the levels directly. Install keeps its override and version in the local prefs and
 * calls onChanged, and whoever rebuilds the levels fetches it with TryGetLocalOverrideData.
 */
#include "events/passes/BattlePassData.h"
#include "bridge/CloudDocument.h"
#include "definitions/ComplexDefinition.h"
#include "foundation/Clock.h"
#include "foundation/PartOf.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char *KeptVersion = "battlepass_net_version", *Kept = "battlepass_net_override";

RewardItem ReadReward(const SheetRow& cell, const char* name, const char* count, const char* area) {
    RewardItem reward;
    cell(name, reward.PrefabName);
    cell(count, reward.Num);
    // A count below 1 means no prize, and the name is dropped with it.
    if (reward.Num < 1) return {};
    reward.PrefabName = ComplexDefinition::TryGetParsePrefabNameSafe(reward.PrefabName);
    reward.Target = DefinitionUtils::ConvertEnumRewardTargetType(cell.GetString(area));
    return reward;
}
} // namespace

void BattlePassData::Read(const SheetRow& cell) {
    cell("Level", level);
    cell.OrNone("Objective Type", levelTaskType);
    cell("Object Target Category", levelTargetCategory);
    cell("Count", levelTimesToComplete, 0, INT_MAX);
    cell("Key - Text", levelTasklocKeyText);
    cell("Icon Prefab", IconPrefab);
    normalRewardMonthly = ReadReward(cell, "FreeItem", "FreeItemCount", "FreeType");
    payRewardMonthly = ReadReward(cell, "BattlePassItem", "BattlePassItemCount", "BattlePassType");
}
void BattlePassData::Override(const Json& row) {
    // Without a type the level keeps its own, but an unknown one turns into None. The target and
    // the count fall back on the present values when they are missing.
    if (const Json* type = row.Find("type"))
        levelTaskType = EnumNames<GameActionTypeID>::Find(type->ToText()).value_or(GameActionTypeID::None);
    levelTargetCategory = row.GetString("target", levelTargetCategory);
    levelTimesToComplete = row.GetInt("count", levelTimesToComplete);
    for (const auto& [name, reward] : {std::pair("free", &normalRewardMonthly), {"pay", &payRewardMonthly}})
        if (const Json* text = row.Find(name)) *reward = DefinitionUtils::TryParseSplitBundleItem(text->ToText());
}
void BattlePassData::TakeSold(const BattlePassData& sold) {
    const bool mayRunOut =
        sold.levelTaskType == GameActionTypeID::HitTree || sold.levelTaskType == GameActionTypeID::KillTree;
    // A sold task of 50 that now takes 30 stays at 30, and only the sold prizes come back. If it
    // now takes 80, the whole sold level returns with its 50. Tree tasks always keep the present
    // task.
    const bool isLessNow = sold.levelTaskType == levelTaskType && levelTimesToComplete < sold.levelTimesToComplete;
    if (!mayRunOut && !isLessNow) {
        *this = sold;
        return;
    }
    normalRewardMonthly = sold.normalRewardMonthly;
    payRewardMonthly = sold.payRewardMonthly;
}

void BattlePassOverride::Request() {
    CloudDocument::Read("configs_buff", "battlepass_v2");
}
Json BattlePassOverride::TryGetLocalOverrideData() {
    return LocalCachePrefs::Instance().GetCustomObject(Kept);
}
void BattlePassOverride::Install(std::function<void()> onChanged) {
    CloudDocument::Add("configs_buff", "battlepass_v2", [onChanged](const Json& document) {
        LocalCachePrefs& kept = LocalCachePrefs::Instance();
        const Json setting = PartOf(document, "battlepass");
        if (setting.IsNullOrEmpty()) return Log::Warning("BattlePassOverride setting is null!");
        const int version = setting.GetInt("version");
        const DateTime from = DateTime::Parse(setting.GetString("active_time")).value_or(DateTime());
        // Settings that aren't active yet are not stored, so they must be read again later. With
        // version 3 kept, another 3 is passed over and a 4 is taken.
        if (from > TimerService::UtcNow() || version <= kept.GetInt(KeptVersion)) return;
        if (setting["override"].Items().empty()) return;
        kept.SetCustomObject(Kept, setting["override"]);
        kept.SetInt(KeptVersion, version);
        // Comes after both values are stored, because the levels are rebuilt from the prefs.
        onChanged();
    });
}
