#pragma once
#include "engine/Pch.h"

// The area that gets a reward.
enum class RewardTargetType : std::int32_t { Garden, Level, Zoo, NpcEvent };

// Something given: how many of what. The name is a currency, "experience" and its kin, or a thing for the board.
// Sheets and documents write it in several ways, see DefinitionUtils; it is always this value.
struct RewardItem {
    std::string PrefabName;
    int Num = 0;
    std::optional<RewardTargetType> Target; // none: where the player is

    RewardItem() = default;
    RewardItem(std::string name, int num, std::optional<RewardTargetType> target = {})
        : PrefabName(std::move(name)), Num(num), Target(target) {}
    // "name,count"; any other text gives nothing.
    explicit RewardItem(std::string_view cell);
    static bool CanRead(std::string_view cell);

    explicit operator bool() const { return !PrefabName.empty(); }
    bool operator==(const RewardItem&) const = default;
    void AddNum(int delta) { Num = std::max(0, Num + delta); }

    // ---- Nothing uses these yet
    std::string GetNumText() const { return Num > 1 ? "x" + std::to_string(Num) : ""; }
    void SubtractNum(int delta) { Num = std::max(0, Num - delta); }
};
// One entry of a pack, and the shown form of a reward.
using BundleItem = RewardItem;
using GiftReward = RewardItem;

// The ways in which sheets write rewards. A count that is no number is 0; what doesn't fit the form gives nothing.
namespace DefinitionUtils {
// "name,count" with a name that may stand for a thing chosen now, see ComplexDefinition.
RewardItem TryParseSplitReward(std::string_view text);
// "name", "name,count" or "name,count,area", such a name too.
BundleItem TryParseSplitBundleItem(std::string_view text);
// "name,count;name,count": parts of another form are passed over.
std::vector<RewardItem> SplitRewards(std::string_view text);
// "name,count" or "name,count,Zoo": the area by its exact name.
GiftReward SplitGiftReward(std::string_view text);
// "event" is an area's word for Level; others than the known ones mean the garden.
RewardTargetType ConvertEnumRewardTargetType(std::string_view word);
// "name,count", or nothing.
std::string ToRewardString(const RewardItem& reward);

// ---- Nothing uses these yet
inline RewardItem SplitReward(std::string_view text) {
    return RewardItem(text);
}
std::vector<GiftReward> SplitGiftRewardsBySign(std::string_view text);
} // namespace DefinitionUtils
