/*
 * Turns documents of the server into packs and offers. Read does this for a single row and
 * CanBeSold judges the result; the other functions each fetch a document of their own. What can't
 * be used ends as an empty optional, an empty offer or, for the energy shop, a built-in pack.
 */
#include "purchases/offers/RemotePacks.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "foundation/PartOf.h"

using Product = PremiumCurrencyPackDefinition;

Product RemotePacks::Read(const std::string& saveID, const Json& row) {
    Json items = row["items"];
    // Only a text that begins with "[" is unpacked into a list; any other text goes to ReadGoods
    // as it is.
    if (items.IsText() && Text::Trim(items.ToText()).starts_with('[')) items = PartOf(row, "items");
    // The product may be written "PayID" or "payID", and the first wins if both are there.
    return {.SaveID = saveID,
            .OrvelID = row[row.Find("PayID") ? "PayID" : "payID"].ToText(),
            .Cost = row.GetFloat("price"),
            .BundleItems = ReadGoods(items.IsList() ? items[std::size_t(0)] : items)};
}

bool RemotePacks::CanBeSold(const Product& pack) {
    const auto& goods = pack.BundleItems;
    // The test for emptiness is needed, as all_of would accept a pack without goods.
    return pack.PayID() > 0 && !goods.empty() && std::ranges::all_of(goods, Rewards::IsKnown, &BundleItem::PrefabName);
}

// The last one counts.
Product RemotePacks::EnergyShopPackDefinition() {
    // Stays the answer when the document has no row with members, so the caller gets a pack in any
    // case.
    Product pack{.SaveID = "payenergy1", .OrvelID = "18", .BundleItems = {{"energy", 500}}};
    const Json& document = RemoteConfig::Document("pack_energy");
    for (const auto& [name, written] : document.Members())
        if (const Json row = PartOf(document, name); !row.Members().empty()) pack = Read(name, row);
    return pack;
}
std::optional<Product> RemotePacks::TryGetFindTreasurePack() {
    const Json& document = RemoteConfig::Document("pack_minievent");
    Product pack{.SaveID = "pack_minievent", .OrvelID = document["payID"].ToText()};
    // Without a positive product number there is no offer, and the goods needn't be read.
    if (pack.PayID() < 1) return {};
    const Json items = PartOf(document, "items");
    // All five come from the first entry of the list. Gems are put into their own number and not
    // among the goods, and empty or zero items are skipped.
    for (int i = 1; i <= 5; ++i) {
        const RewardItem item(std::string_view(items[std::size_t(0)].GetString("item_" + Text::Of(i))));
        if (item.PrefabName == "gems")
            pack.NumberOfGems = item.Num;
        else if (item && item.Num > 0)
            pack.BundleItems.push_back(item);
    }
    return pack;
}
std::optional<std::array<RemotePacks::BattlePassLastPayOffer, 2>> RemotePacks::TryGetBattlePassLastPayOffer() {
    const Json& document = RemoteConfig::Document("battle_pass_offer");
    if (!document.IsObject()) return {};
    std::array<BattlePassLastPayOffer, 2> offers{{{.isGoldPass = false}, {.isGoldPass = true}}};
    for (BattlePassLastPayOffer& offer : offers) {
        const Json* row = document.Find(offer.isGoldPass ? "goldpass" : "free");
        // A missing row leaves this offer empty and the other one intact.
        if (!row) continue;
        const Json& items = (*row)["items"];
        if (!row->IsObject() || !(items.IsNull() || items.IsObject())) {
            Log::Error("battle_pass_offer: nobody can read it");
            // A row of the wrong shape discards both offers, also one that was read before it.
            return {};
        }
        // The type decides which of the two is filled; with any other type both price and payID
        // stay empty.
        if (const std::string type = row->GetString("type"); type == "gems")
            offer.price = PrefabItem("Gems", row->GetInt("gems"));
        else if (type == "bill")
            offer.payID = (*row)["payID"].ToText();
        // Keys count from 1 and places from 0: "1" goes to place 0, "12" to place 11. Gaps are
        // kept, so that each reward stays in its place.
        for (std::size_t i = 0; i < offer.rewardItems.size(); ++i)
            offer.rewardItems[i] = RewardItem(std::string_view(items.GetString(Text::Of(i + 1))));
    }
    return offers;
}
