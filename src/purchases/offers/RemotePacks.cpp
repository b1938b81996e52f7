#include "purchases/offers/RemotePacks.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"

using Product = PremiumCurrencyPackDefinition;

Product RemotePacks::Read(const std::string& saveID, const Json& row) {
    return {.SaveID = saveID,
            .OrvelID = row[row.Find("PayID") ? "PayID" : "payID"].ToText(),
            .Cost = row.GetFloat("price"),
            .BundleItems = ReadGoods(row["items"].IsList() ? row["items"][std::size_t(0)] : row["items"])};
}

// The last one counts.
Product RemotePacks::EnergyShop() {
    Product pack{.SaveID = "payenergy1", .OrvelID = "18", .BundleItems = {{"energy", 500}}};
    for (const auto& [name, row] : RemoteConfig::Document("pack_energy").Members())
        if (!row.IsNullOrEmpty() && row.IsObject()) pack = Read(name, row);
    return pack;
}
std::optional<Product> RemotePacks::TreasureHunt() {
    Product pack = Read("pack_minievent", RemoteConfig::Document("pack_minievent"));
    if (pack.PayID() < 1) return {};
    std::erase_if(pack.BundleItems, [&](const BundleItem& item) {
        if (item.PrefabName == "gems") pack.NumberOfGems = item.Num;
        return item.PrefabName == "gems";
    });
    return pack;
}
std::optional<RemotePacks::LastOffer> RemotePacks::BattlePassLast(bool isGoldPass) {
    const Json& row = RemoteConfig::Document("battle_pass_offer")[isGoldPass ? "goldpass" : "free"];
    LastOffer offer{.rewards = ReadGoods(row["items"])};
    if (row.GetString("type") == "gems")
        offer.price = PrefabItem("Gems", row.GetInt("gems"));
    else
        offer.pack = {.SaveID = isGoldPass ? "battlePassPayOffer_pay" : "battlePassPayOffer_normal",
                      .OrvelID = row.GetString("payID"),
                      .BundleItems = offer.rewards};
    return offer.rewards.empty() ? std::nullopt : std::optional(offer);
}
