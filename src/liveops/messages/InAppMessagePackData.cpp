/*
 * Turns a message into a pack that can be used, and a pack into JSON and back for keeping. Parse()
 * reads the plain members, lets ParseActionStr() take the rest from the action's link, follows
 * that once to a text of the remote config, and ends with Check(), which throws for what can't be
 * used. The tables at the top say which words a link may use and what each one stands for or
 * fills. Write() and Read() share ForEachMember(), so both know the same members.
 */
#include "liveops/messages/InAppMessagePackData.h"
#include "definitions/Currencies.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "foundation/Convert.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "liveops/messages/ActionLink.h"
#include "liveops/RemoteConfigSystem.h"

namespace {
using Pack = InAppMessagePackData;
using Type = InAppMessagePackType;
// The first is 16384 bytes for the whole text; MostGoods counts the entries of the rewards, not
// how many of each.
constexpr std::size_t LongestMessage = 16 << 10, MostGoods = 8;
constexpr int MostMoney = 100'000, MostThings = 100;
constexpr int Longest = 100 * 86400; // seconds; all others wait for it

// A name that isn't in the table gives T(): for the tables of members that is a null pointer,
// which TakeGeneral() tests. Case counts: "Gems" isn't "gems".
template <class T, std::size_t N> T Find(const std::pair<const char*, T> (&rows)[N], std::string_view name) {
    const auto row = std::ranges::find(rows, name, [](const auto& one) { return std::string_view(one.first); });
    return row == std::end(rows) ? T() : row->second;
}
constexpr std::pair<const char*, Type> Targets[] = {{"crosspromotion", Type::CrossPromotion},
                                                    {"cross_promotion", Type::CrossPromotion},
                                                    {"cyclegift", Type::CycleGift},
                                                    {"cycle_gift", Type::CycleGift},
                                                    {"event", Type::Event}};
// These are for the "type" of a link whose target isn't in Targets.
constexpr std::pair<const char*, Type> Kinds[] = {{"gem", Type::Gems},   {"gems", Type::Gems},
                                                  {"coin", Type::Coins}, {"coins", Type::Coins},
                                                  {"gold", Type::Coins}, {"iap", Type::Pay},
                                                  {"ad", Type::AD},      {"free", Type::Free},
                                                  {"ui", Type::UI},      {"remote_config", Type::remote_config}};
// Pointers to members: a new word needs a row here and no new branch.
constexpr std::pair<const char*, int Pack::*> Numbers[] = {
    {"num", &Pack::costNum}, {"lt", &Pack::lifeTime}, {"sort", &Pack::sort}};
constexpr std::pair<const char*, std::string Pack::*> Texts[] = {
    {"area", &Pack::packArea},        {"payid", &Pack::payID},         {"flag", &Pack::flagType},
    {"uiname", &Pack::uiType},        {"itemid", &Pack::itemid},       {"config_key", &Pack::remoteConfigKey},
    {"icon", &Pack::ExtraParameter1}, {"hero", &Pack::ExtraParameter2}};

// A name that stands for a group is exchanged for one thing of it right here, so that what is
// checked and what is kept are the same thing; the number stays.
std::vector<RewardItem> GoodsIn(const std::string& text) {
    std::vector<RewardItem> goods = ReadGoods(text);
    for (RewardItem& item : goods)
        if (const std::string one = RemoteConfig::TryGetGroupRewardRandom(item.PrefabName); !one.empty())
            item.PrefabName = one;
    return goods;
}
bool IsOffer(Type type) {
    return type == Type::Gems || type == Type::Coins || type == Type::Pay || type == Type::AD || type == Type::Free;
}
} // namespace

RewardTargetType Pack::Area() const {
    return DefinitionUtils::ConvertEnumRewardTargetType(packArea);
}

// ---- A message

Pack Pack::Parse(const std::string& text) {
    // Before parsing, so that an overlong text costs no more work.
    if (text.size() > LongestMessage) throw std::invalid_argument("it is too long");
    const Json message = Json::Parse(text);
    if (!message.IsObject()) throw std::invalid_argument("this is no message");
    // A name that isn't there gives an empty text, but an explicit null is refused.
    const auto read = [&](const char* name) {
        const Json* value = message.Find(name);
        if (value && value->IsNull()) throw std::invalid_argument(std::string(name) + " is missing");
        return value ? value->ToText() : "";
    };
    Pack pack;
    pack.id = read("id");
    pack.catalog = read("catalog");
    pack.titleStr = read("title");
    pack.bodyStr = read("body");
    // An image with another kind of address is left out, and the message still counts.
    if (std::string image = read("image"); image.starts_with("https://")) pack.imageStr = std::move(image);
    pack.ParseActionStr(read("action"));
    // It may point to another action, and that one to no third.
    if (pack.packType == Type::remote_config)
        pack.ParseActionStr(RemoteConfigSystem::GetRemoteConfig_String(pack.remoteConfigKey));
    // Last, since the second action may have replaced the type and the goods; if that one is
    // remote_config again, it is refused here.
    pack.Check();
    return pack;
}
void Pack::ParseActionStr(const std::string& action) {
    actionStr = action;
    const ActionLink link(action);
    // Set anew for each action: no type is left over from the first one, though other members may
    // be.
    packType = Find(Targets, link.target);
    switch (packType) {
    case Type::CrossPromotion:
        // The last one that isn't empty wins, so "pkg" goes before "package".
        for (const char* name : {"package", "pkg"})
            if (std::string package = link[name]; !package.empty()) crossPromotion_packageID = std::move(package);
        break;
    case Type::CycleGift:
        // Here too the last one wins: "config_key" counts most and "remote_key" least.
        for (const char* name : {"remote_key", "remote_config_key", "config_key"})
            if (std::string key = link[name]; !key.empty()) cycleGift_RemoteConfigKey = std::move(key);
        // A copy of the text as it is now; Check() reads it, and Write() keeps it beside the key.
        cycleGift_RemoteConfig = RemoteConfigSystem::GetRemoteConfig_String(cycleGift_RemoteConfigKey);
        break;
    case Type::Event:
        link.DemandEachOnce();
        break;
    default:
        TakeGeneral(link);
    }
}
void Pack::TakeGeneral(const ActionLink& link) {
    // In the order of the link: of two pairs with one name the later counts here, while
    // ActionLink's own operator gives the first. Unknown names are passed over.
    for (const auto& [name, value] : link.pairs) {
        if (name == "type")
            packType = Find(Kinds, value);
        else if (name == "rewards")
            rewards = GoodsIn(value);
        else if (name == "discount") {
            // "1.5" is taken; "1" or "0.8" leaves the discount as it was.
            if (const float factor = ConvertExtensions::Float(value); factor > 1) discount = factor;
        } else if (const auto number = Find(Numbers, name))
            this->*number = ConvertExtensions::Int(value);
        else if (const auto member = Find(Texts, name))
            this->*member = value;
    }
}

void Pack::Check() const {
    const auto demand = [this](bool holds, const std::string& why) {
        if (!holds) throw std::invalid_argument("the message " + id + " can't be used: " + why);
    };
    demand(!id.empty() || packType == Type::Event, "it has no id"); // what is only heard isn't kept
    demand(packType != Type::None && packType != Type::remote_config, "nobody knows what it wants: " + actionStr);
    if (packType == Type::CrossPromotion) demand(!crossPromotion_packageID.empty(), "it names no game");
    if (packType == Type::CycleGift)
        demand(Activity_CycleGift::CanRead(cycleGift_RemoteConfig), "its gifts are missing");
    demand(lifeTime <= Longest, "it would stay for too long");
    // Types that are no offer need no goods: a UI message may come without rewards.
    if (!IsOffer(packType)) return;
    demand(!rewards.empty() && rewards.size() <= MostGoods, "it holds nothing, or too much");
    for (const RewardItem& item : rewards) {
        // The limit depends on the kind: 500 of a currency pass, 500 of another thing don't.
        const bool isMoney = UIHelper::GetCurrencyIDByString(item.PrefabName) != CurrencyID::NONE;
        demand(Rewards::IsKnown(item.PrefabName), "nobody knows " + item.PrefabName);
        demand(item.Num <= (isMoney ? MostMoney : MostThings), "nobody has room for so many " + item.PrefabName);
    }
    if (packType == Type::Gems || packType == Type::Coins) demand(costNum > 0, "it has no price");
    // The member is a text, but it must read as a number above 0.
    if (packType == Type::Pay) demand(ConvertExtensions::Int(payID) > 0, "the store doesn't sell it");
}

// ---- As it is kept

template <class P, class Each> void Pack::ForEachMember(P& pack, const Each& each) {
    // The names are the keys of what is kept, and some differ from the member, as "CR_PackageID"
    // does: with a changed name the old value is no longer found. A new member needs a line here
    // and, if its type is new, a Written() and a Take().
    each("id", pack.id);
    each("catalog", pack.catalog);
    each("packType", pack.packType);
    each("costNum", pack.costNum);
    each("discount", pack.discount);
    each("payID", pack.payID);
    each("titleStr", pack.titleStr);
    each("bodyStr", pack.bodyStr);
    each("imageStr", pack.imageStr);
    each("lifeTime", pack.lifeTime);
    each("itemid", pack.itemid);
    each("uiType", pack.uiType);
    each("remoteConfigKey", pack.remoteConfigKey);
    each("rewards", pack.rewards);
    each("packArea", pack.packArea);
    each("flagType", pack.flagType);
    each("sort", pack.sort);
    each("hasShow", pack.hasShow);
    each("ShowEndDate", pack.ShowEndDate);
    each("ExtraParameter1", pack.ExtraParameter1);
    each("ExtraParameter2", pack.ExtraParameter2);
    each("actionStr", pack.actionStr);
    each("CR_PackageID", pack.crossPromotion_packageID);
    each("CG_RemoteConfig", pack.cycleGift_RemoteConfig);
    each("CG_RemoteConfigKey", pack.cycleGift_RemoteConfigKey);
}

namespace {
Json Written(const std::string& text) {
    return text;
}
Json Written(int number) {
    // Zero gives null, which Write() leaves out; Read() then leaves the member as a new pack has
    // it.
    return number == 0 ? Json() : Json(number);
}
Json Written(float number) {
    return number == 0 ? Json() : Json(Text::Of(number));
}
Json Written(bool flag) {
    return flag ? Json(true) : Json();
}
Json Written(Type type) {
    // Kept as its number, so the order of the enum must not change.
    return int(type);
}
Json Written(DateTime time) {
    return time == DateTime() ? Json() : Json(time.Ticks());
}
Json Written(const std::vector<RewardItem>& goods) {
    return goods.empty() ? "" : WriteGoods(goods, "inappmessage");
}

void Take(const Json& value, std::string& text) {
    text = value.ToText();
}
void Take(const Json& value, int& number) {
    number = ConvertExtensions::Int(value.ToText(), number);
}
void Take(const Json& value, float& number) {
    number = ConvertExtensions::Float(value.ToText(), number);
}
void Take(const Json& value, bool& flag) {
    flag = Text::IsTrue(value.ToText());
}
void Take(const Json& value, Type& type) {
    const int number = ConvertExtensions::Int(value.ToText());
    // Event must stay the last type: a higher number is read as None.
    type = number < 0 || number > int(Type::Event) ? Type::None : Type(number);
}
void Take(const Json& value, DateTime& time) {
    time = DateTime::FromTicks(ConvertExtensions::Long(value.ToText()));
}
void Take(const Json& value, std::vector<RewardItem>& goods) {
    goods = ReadGoods(value);
}
} // namespace

Json Pack::Write() const {
    Json kept = Json::Object{{"version", 2}};
    ForEachMember(*this, [&](const char* name, const auto& member) {
        if (Json value = Written(member); !value.IsNullOrEmpty()) kept.Set(name, std::move(value));
    });
    return kept;
}
std::optional<Pack> Pack::Read(const Json& kept) {
    // Any whole number will do as the version, but one must be there.
    if (!Text::ToWhole<int>(kept["version"].ToText())) return {};
    Pack pack;
    ForEachMember(pack, [&](const char* name, auto& member) {
        // Keys that aren't there change nothing, so a pack that was kept before a member was added
        // can still be read.
        if (const Json* value = kept.Find(name)) Take(*value, member);
    });
    return pack.IsValid() ? std::optional(pack) : std::nullopt;
}
