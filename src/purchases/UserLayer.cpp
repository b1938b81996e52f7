/*
 * Sorts the player into a layer by what he has paid, and builds the packs that the server defines
 * for a layer or a name. GetUserPack looks for the definition first, then for a pack already
 * registered, and only then creates one from the variant that GetShowUserPack names. That variant,
 * the time the pack was first shown today and the time of payment are saved per pack name. Asking
 * for this state may itself change it: the first call on a new UTC day moves on to the next
 * variant and saves it.
 */
#include "purchases/UserLayer.h"
#include "definitions/Remote.h"
#include "foundation/Clock.h"
#include "foundation/TimeStamp.h"
#include "persistence/Prefs.h"
#include "purchases/InnerMetrics.h"

namespace {
using Pack = PremiumCurrencyPackDefinition;
constexpr double Day = 86400;

// "gems,110", "group_seeds,6": one of a group, by chance. What has another form holds nothing.
void AddGoods(Pack& pack, std::string_view text) {
    const auto parts = Text::Split(text, ',');
    if (parts.size() != 2) return;
    const int count = ConvertExtensions::Int(parts[1], 1);
    std::string name(parts[0]);
    if (name == "gems") {
        // Gems add up, so "gems,110" and "gems,40" together bring 150, while other goods become
        // one bundle item per entry.
        pack.NumberOfGems += count;
        return;
    }
    // The draw happens while the pack is built, so what it holds is settled before it is
    // registered. An empty result adds no item.
    if (name.starts_with("group_")) name = RemoteConfig::TryGetGroupRewardRandom(name);
    if (!name.empty()) pack.BundleItems.emplace_back(name, count, RewardTargetType::Garden);
}
Pack CreateUserPack(const std::string& name, const Json& definition, int itemsIndex) {
    Pack pack{.SaveID = name,
              .OrvelID = definition.GetString("payID"),
              .Cost = ConvertExtensions::Float(definition.GetString("price"), 99.99f),
              .LimitToOne = true};
    if (name.starts_with("daily")) {
        pack.SizzleTextLocKey = "Misc/Sizzle_1Left";
        pack.IsCurrencyPack = true;
        pack.Tags = {"exchage"};
    }
    const Json& goods = definition["items"][std::size_t(itemsIndex)];
    // The fields are numbered from 1, unlike the variants, which count from 0. Unused ones need no
    // check here, as AddGoods passes over them.
    for (int i = 1; i <= 5; ++i) AddGoods(pack, goods.GetString("item_" + std::to_string(i)));
    return pack;
}
} // namespace

int UserLayer::GetUserLayer() {
    int& layer = Instance().localUserLayer;
    // 0 means not known yet, so the server is asked again as long as that is its answer.
    if (layer == 0) layer = RemoteConfig::Int("user_layer", 0, 0);
    const float paid = InnerMetrics::Instance().TotalPurchasePrice;
    // Only layer 1 is moved by payments: 4.99 paid gives 101, exactly 100 still gives 101, and 120
    // gives 100. Other layers are returned as they stand.
    if (layer == 1 && paid > 0) layer = paid > 100 ? 100 : 101;
    return layer;
}
bool UserLayer::IsPayUser() {
    const InnerMetrics& metrics = InnerMetrics::Instance();
    return metrics.NumPurchasesMade > 0 && metrics.TotalPurchasePrice > 0;
}

const Json* UserLayer::FindDefinition(const std::string& name) {
    auto& known = Instance().definitions;
    if (const auto found = known.find(name); found != known.end()) return &found->second;
    const Json& definition = RemoteConfig::Document(name);
    // Only definitions with content are kept, so an empty one is looked for again next time.
    // Pointers to kept ones stay valid, as a map doesn't move its entries.
    return definition.Members().empty() ? nullptr : &known.emplace(name, definition).first->second;
}

// A new day brings what comes next, and it may be bought again.
UserLayer::ShowData UserLayer::GetShowUserPack(const std::string& name) {
    const DateTime now = TimerService::UtcNow();
    const Json saved = PlayerDataPrefs::Instance().GetCustomObject("userPack_" + name);
    ShowData data{.itemsIndex = std::max(0, saved.GetInt("itemsIndex")),
                  .showBeginTime = DateTime::FromTicks(saved.GetLong("showBeginTime")),
                  .payTime = DateTime::FromTicks(saved.GetLong("payTime"))};
    if (data.showBeginTime.Date() == now.Date()) return data;
    const Json* definition = FindDefinition(name);
    const int variants = definition ? int((*definition)["items"].Items().size()) : 0;
    // A pack seen for the first time starts with variant 0. After that each new day on which it is
    // asked for goes one further, however many days have passed: of three variants, 2 is followed
    // by 0.
    if (variants > 0 && !saved.IsNull()) data.itemsIndex = (data.itemsIndex + 1) % variants;
    data.showBeginTime = now;
    data.payTime = {};
    // Must be saved at once: the next call today then returns early and keeps both the variant and
    // the begin time, from which the end is reckoned.
    Save(name, data);
    return data;
}
void UserLayer::Save(const std::string& name, const ShowData& data) {
    PlayerDataPrefs::Instance().SetCustomObject("userPack_" + name,
                                                Json::Object{{"userPackName", name},
                                                             {"itemsIndex", data.itemsIndex},
                                                             {"showBeginTime", data.showBeginTime.Ticks()},
                                                             {"isPay", data.payTime != DateTime()},
                                                             {"payTime", data.payTime.Ticks()}});
}

const Pack* UserLayer::GetUserPack(const std::string& name) {
    const Json* definition = FindDefinition(name);
    if (!definition) return nullptr;
    if (const Pack* known = Pack::GetPackBySaveID(name)) return known;
    const int index = GetShowUserPack(name).itemsIndex;
    // The saved index may lie beyond the list when the server has shortened it since. It is never
    // negative, as GetShowUserPack raises it to 0, so the cast is harmless.
    if (std::size_t(index) < (*definition)["items"].Items().size())
        return Pack::Register(CreateUserPack(name, *definition, index));
    Log::Error("[Exception GetUserPack ]userPackName:" + name);
    return nullptr;
}
const Pack* UserLayer::PackOf(const std::string& prefix, int layer, const char* otherwise) {
    // For the prefix "daily1_", layer 101 and "dailypack" this tries the server's "daily1_101",
    // then its "dailypack"; after the loop the catalogue is asked for "dailypack".
    for (const std::string& name : {prefix + std::to_string(layer), std::string(otherwise)})
        if (const Pack* pack = GetUserPack(name)) return pack;
    return Pack::GetPackBySaveID(otherwise);
}

bool UserLayer::IsOwn(const std::string& name, int layer, const Pack*& pack) {
    // The pack is set in either case, also to the common one; the result only tells whether the
    // layer has a definition.
    pack = PackOf(name + "_", layer, name.c_str());
    return FindDefinition(name + "_" + std::to_string(layer));
}
std::string UserLayer::GetHomePackDiscount(int layer) {
    const Json* definition = FindDefinition("homepack_" + std::to_string(layer));
    return definition ? definition->GetString("discount", "50%") : "-50%";
}

bool UserLayer::IsShowingTime(const std::string& name) {
    return TimerService::UtcNow() < GetUserPackEndTime(name);
}
bool UserLayer::IsPayToday(const std::string& name) {
    // The pack is checked first, so that no state is saved under a name that the server doesn't
    // define.
    return GetUserPack(name) && DateTimeExtensions::IsToday(GetShowUserPack(name).payTime);
}
// "time" are seconds of each day; without them it is always there.
DateTime UserLayer::GetUserPackEndTime(const std::string& name) {
    if (!GetUserPack(name)) return {};
    // The definition can't be null here, since GetUserPack has just found it.
    const int seconds = FindDefinition(name)->GetInt("time");
    if (seconds <= 0) return DateTime::FromTicks(DateTime::MaxTicks);
    const DateTime begin = GetShowUserPack(name).showBeginTime;
    // Whichever comes first, midnight UTC or the end of the seconds: with 7200 a pack first shown
    // at 10:00 ends at 12:00, and one first shown at 23:00 ends at midnight.
    return std::min(begin.Date() + Day, begin + seconds);
}
void UserLayer::OnPaySuccess(const Pack& pack) {
    if (!FindDefinition(pack.SaveID)) return; // perhaps it was paid in another run
    // Reading through GetShowUserPack brings the record up to today first, so the payment isn't
    // wiped by the change of day at the next call.
    ShowData data = GetShowUserPack(pack.SaveID);
    data.payTime = TimerService::UtcNow();
    Save(pack.SaveID, data);
}
