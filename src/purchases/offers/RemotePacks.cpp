#include "purchases/offers/RemotePacks.h"
#include "definitions/ReadGoods.h"

using Product = PremiumCurrencyPackDefinition;

Product RemotePacks::Read(const std::string& saveID, const Json& row) {
    return {.SaveID = saveID,
            .OrvelID = row[row.Find("PayID") ? "PayID" : "payID"].ToText(),
            .Cost = row.GetFloat("price"),
            .BundleItems = ReadGoods(row["items"].IsList() ? row["items"][std::size_t(0)] : row["items"])};
}
