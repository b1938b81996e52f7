/*
 * Reads single rewards from text and writes them back. The constructor knows only the plain pair;
 * the functions of DefinitionUtils build on it, let ComplexDefinition choose the name, add an
 * area, or leave whole lists to ReadGoods.
 */
#include "definitions/RewardItem.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/ReadGoods.h"
#include "foundation/Convert.h"

RewardItem::RewardItem(std::string_view cell) {
    const auto parts = Text::Split(cell, ',');
    // Exactly two parts are needed: "gems" and "gems,100,Zoo" both leave the item empty.
    if (parts.size() != 2) return;
    PrefabName = parts[0];
    Num = ConvertExtensions::Int(parts[1]);
}

bool RewardItem::CanRead(std::string_view cell) {
    const auto parts = Text::Split(cell, ',');
    // Stricter than the constructor, which reads "gems,abc" as gems with a count of 0.
    return parts.size() == 2 && !parts[0].empty() && Text::ToWhole<int>(parts[1]);
}

RewardItem DefinitionUtils::TryParseSplitReward(std::string_view text) {
    RewardItem reward(text);
    reward.PrefabName = ComplexDefinition::TryGetParsePrefabNameSafe(reward.PrefabName);
    return reward;
}

BundleItem DefinitionUtils::TryParseSplitBundleItem(std::string_view text) {
    const auto parts = Text::Split(text, ',');
    if (text.empty() || parts.size() > 3) return {};
    // A bare "CH_NPC" counts as one. The area is set in every case, so such an item never means
    // "where the player is".
    return {ComplexDefinition::TryGetParsePrefabNameSafe(std::string(parts[0])),
            parts.size() > 1 ? ConvertExtensions::Int(parts[1]) : 1,
            ConvertEnumRewardTargetType(parts.size() > 2 ? Text::Trim(parts[2]) : "")};
}

std::vector<RewardItem> DefinitionUtils::SplitRewards(std::string_view text) {
    return ReadGoods(text);
}

GiftReward DefinitionUtils::SplitGiftReward(std::string_view text) {
    const auto parts = Text::Split(text, ',');
    // Two parts go to the constructor, and the area stays open.
    if (parts.size() != 3) return GiftReward(text);
    return {std::string(parts[0]), ConvertExtensions::Int(parts[1]),
            ConvertExtensions::GetEnumValue<RewardTargetType>(parts[2])};
}

std::vector<GiftReward> DefinitionUtils::SplitGiftRewardsBySign(std::string_view text) {
    return ReadGoods(text);
}

RewardTargetType DefinitionUtils::ConvertEnumRewardTargetType(std::string_view word) {
    if (Text::SameLetters(word, "event")) return RewardTargetType::Level;
    // Unlike AreaCalled in ReadGoods, which leaves an unknown word without an area.
    return EnumNames<RewardTargetType>::Find(word, true).value_or(RewardTargetType::Garden);
}

std::string DefinitionUtils::ToRewardString(const RewardItem& reward) {
    // The area isn't written, so it is lost on the way through this text.
    return reward ? reward.PrefabName + "," + std::to_string(reward.Num) : "";
}
