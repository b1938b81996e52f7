/*
 * Turns the server's document of a seasonal sale into packs, finds the time in which they are sold
 * together, and carries the player's records to and from JSON. Nothing is kept here: SeasonSale
 * holds the packs after the first Read() and owns the records. The Sale that is handed in names
 * the document and the keys, and chooses how packs inherit and when the sale ends. Write() and
 * ReadRecords() have to agree on each key, or what was saved is lost.
 */
#include "purchases/sales/SeasonSale.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "foundation/PartOf.h"
#include "purchases/offers/RemotePacks.h"

namespace {
std::vector<RewardItem> DrawItems(const Json& items) {
    std::vector<RewardItem> goods;
    const auto add = [&](const Json& item) {
        // What can't be parsed, or has a count of zero or less, is left out without a word.
        if (BundleItem drawn = DefinitionUtils::TryParseSplitBundleItem(item.ToText()); drawn && drawn.Num > 0)
            goods.push_back(std::move(drawn));
    };
    // The goods may stand in a list or under names; the names themselves play no part.
    for (const Json& item : items.Items()) add(item);
    for (const auto& [name, item] : items.Members()) add(item);
    return goods;
}
} // namespace

std::vector<SeasonPack> SeasonPacks::Read(const Sale& sale, const std::string& saveIDs) {
    std::vector<SeasonPack> packs;
    Json values = Json::Object();
    for (const Json& entry : RemoteConfig::Document(sale.document).Items())
        for (const auto& [name, written] : entry.Members()) {
            const Json pack = PartOf(entry, name);
            // With inherits, values lives on from pack to pack, also across entries. If the first
            // says level 5 and limit 2, and the next only limit 3, the next has level 5 and limit
            // 3. The treat is read from the pack itself and isn't handed on.
            if (!sale.inherits) values = Json::Object();
            for (const auto& [member, value] : pack.Members()) values.Set(member, value);
            SeasonPack next{.product = RemotePacks::Read(saveIDs + name, values),
                            .treat = ReadGoods(pack["free_items"]),
                            .discount = values.GetString("discount"),
                            .level = values.GetInt("level"),
                            .limit = values.GetInt("limit")};
            // Never those of another.
            next.product.BundleItems = sale.drawsItems ? DrawItems(PartOf(pack, "items")) : ReadGoods(pack["items"]);
            next.window.start = DateTime::Parse(values.GetString("startTime")).value_or(DateTime());
            // The length is in seconds: a count_down of 172800 ends the window two days after its
            // start.
            next.window.end = next.window.start + double(values.GetLong("count_down"));
            next.window.cycleDays = values.GetInt("cycle");
            if (!RemotePacks::CanBeSold(next.product)) {
                Log::Error(std::string(sale.document) + ": nobody can buy " + next.product.SaveID);
                // The first pack that can't be sold ends the list. If it is the third of five, two
                // are returned.
                return packs;
            }
            packs.push_back(std::move(next));
        }
    return packs;
}
TimeWindow SeasonPacks::WindowOf(const Sale& sale, const std::vector<SeasonPack>& packs) {
    if (packs.empty()) return {};
    const auto first = [&](DateTime TimeWindow::* moment) {
        return std::ranges::min_element(packs, {}, [=](auto& pack) { return pack.window.*moment; })->window;
    };
    // Take one pack sold from day 1 to 3, and after it one from day 2 to 5. Without endsWithLast
    // the window of the first holds, 1 to 3. With it, end and cycle come from the last in the list
    // and the start from the earliest: 1 to 5.
    if (!sale.endsWithLast) return first(&TimeWindow::end);
    TimeWindow window = packs.back().window;
    window.start = first(&TimeWindow::start).start;
    return window;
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
    // Written as ticks in a text, unlike lastTime, which is a readable date.
    end = DateTime::FromTicks(saved.GetLong(sale.end));
    return records;
}
