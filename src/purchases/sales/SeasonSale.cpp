#include "purchases/sales/SeasonSale.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "purchases/offers/RemotePacks.h"

std::vector<SeasonPack> SeasonPacks::Read(const Sale& sale, const std::string& saveIDs) {
    std::vector<SeasonPack> packs;
    Json values = Json::Object();
    for (const Json& entry : RemoteConfig::Document(sale.document).Items())
        for (const auto& [name, pack] : entry.Members()) {
            if (!sale.inherits) values = Json::Object();
            for (const auto& [member, value] : pack.Members()) values.Set(member, value);
            SeasonPack next{.product = RemotePacks::Read(saveIDs + name, values),
                            .treat = ReadGoods(pack["free_items"]),
                            .discount = values.GetString("discount"),
                            .level = values.GetInt("level"),
                            .limit = values.GetInt("limit")};
            next.product.BundleItems = ReadGoods(pack["items"]); // never those of another
            next.window.start = DateTime::Parse(values.GetString("startTime")).value_or(DateTime());
            next.window.end = next.window.start + double(values.GetLong("count_down"));
            next.window.cycleDays = values.GetInt("cycle");
            if (next.product.PayID() < 1 || next.product.BundleItems.empty()) {
                Log::Error(std::string(sale.document) + ": nobody can buy " + next.product.SaveID);
                return packs;
            }
            packs.push_back(std::move(next));
        }
    return packs;
}
TimeWindow SeasonPacks::WindowOf(const std::vector<SeasonPack>& packs) {
    const auto first = std::ranges::min_element(packs, {}, [](auto& pack) { return pack.window.end; });
    return first == packs.end() ? TimeWindow() : first->window;
}

// {"sk_christmas_pay": {"Christmas_Event_Pack_1": {"saveId": ..., "payTimes": 1, ...}}}
Json SeasonPacks::Write(const Sale& sale, const SeasonRecords& records, DateTime end) {
    Json::Object all;
    for (const auto& [saveID, record] : records)
        all.emplace_back(saveID, Json::Object{{"saveId", saveID},
                                              {"payTimes", record.payTimes},
                                              {"collected", record.collected},
                                              {"lastTime", record.lastTime.ToString()}});
    return Json::Object{{sale.records, std::move(all)}, {sale.end, Text::Of(end.Ticks())}};
}
SeasonRecords SeasonPacks::ReadRecords(const Sale& sale, const Json& saved, DateTime& end) {
    SeasonRecords records;
    for (const auto& [saveID, record] : saved[sale.records].Members())
        records[saveID] = {.payTimes = record.GetInt("payTimes"),
                           .collected = record.GetBool("collected"),
                           .lastTime = DateTime::Parse(record.GetString("lastTime")).value_or(DateTime())};
    end = DateTime::FromTicks(saved.GetLong(sale.end));
    return records;
}
