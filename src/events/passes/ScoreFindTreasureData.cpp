/*
 * Turns the document of a hunt into data that can be played, and makes sure that its ticket exists
 * as a pack. What can't be played throws before a pack is registered. Another check tells whether
 * saved data is complete enough to be kept.
 */
#include "events/passes/ScoreFindTreasureData.h"
#include "definitions/Catalogue.h"

ScoreFindTreasureData ScoreFindTreasureData::Read(const Json& document) {
    constexpr int usualPrice = 600;
    const auto mission = EnumNames<GameActionTypeID>::Find(document.GetString("mission"));
    if (!mission) throw std::invalid_argument("there is no mission " + document.GetString("mission"));
    ScoreFindTreasureData data{.ID = document.GetString("id"),
                               .NameKey = document.GetString("name"),
                               .EventIconName = document.GetString("icon_name"),
                               .TipLocKey = document.GetString("tip"),
                               .MissionType = *mission,
                               .TargetType = document.GetString("target"),
                               .GoldPassPrice = document.GetInt("gold_price")};
    // A missing or senseless price must not make the ticket free.
    if (data.GoldPassPrice < 1) data.GoldPassPrice = usualPrice;
    for (const Json& tier : document["rewards"].Items()) {
        const auto item = [&](const char* name) {
            return DefinitionUtils::TryParseSplitBundleItem(tier.GetString(name));
        };
        data.Rewards.push_back({tier.GetInt("point"), item("free_item"), item("item"), item("step_rewards")});
    }
    if (data.Rewards.empty()) throw std::invalid_argument("the hunt " + data.ID + " has no rewards");
    // The code for points takes the last tier as the highest and measures each step from the one
    // before, so the order must rise. Tiers with equal needs stay as the document has them.
    std::ranges::stable_sort(data.Rewards, {}, &FindTreasureReward::needCount);
    // A ticket that is paid with money: no button sells it, but letters may bring one.
    using Pack = PremiumCurrencyPackDefinition;
    // The prefix is what Install looks for when an order is paid: product "7" becomes
    // "EventScore_SaveID_7".
    if (const std::string product = document.GetString("payID"); !product.empty())
        Pack::Register({.SaveID = "EventScore_SaveID_" + product, .OrvelID = product});
    else if (!Pack::GetPackBySaveID(UsualPack))
        Pack::Register({.SaveID = UsualPack, .OrvelID = "19", .Cost = 4.99f});
    return data;
}
bool ScoreFindTreasureData::IsSecurityScoreData() const {
    return !ID.empty() && MissionType != GameActionTypeID::None && !Rewards.empty() &&
           std::ranges::all_of(Rewards, [](const FindTreasureReward& tier) {
               // Older saves lack some items. Format 1 has no stepItem, so this fails, and a new
               // document replaces the data even for one who has the ticket.
               return tier.needCount > 0 && tier.freeItem && tier.goldItem && tier.stepItem;
           });
}
