/*
 * Turns an event's JSON document into a definition with its island, rewards and packs, filling
 * many gaps with defaults that depend on the id, the prefix and the kind of event. The constructor
 * does the reading in a fixed order: the id and the kind come first because the later steps use
 * them, and the goals come last because they are made from the fogs and the land. An id that is no
 * plain name, or an island that doesn't match, throws, while many smaller flaws are skipped. The
 * public methods then answer from these fields, some also from the clock or the fog.
 */
#include "events/QZEventDefinition.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/LevelData.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ReadGoods.h"
#include "engine/Files.h"
#include "events/EventNpcHelper.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "foundation/PartOf.h"

namespace {
std::vector<std::string> Texts(const Json& list) {
    std::vector<std::string> texts;
    for (const Json& text : list.Items()) texts.push_back(text.ToText());
    return texts;
}
// Anything but exactly two parts gives nothing, so a position that is absent stays unset instead
// of becoming 0,0.
std::optional<IntVector2> ReadCell(std::string_view text) {
    const auto parts = Text::Split(text, ',');
    if (parts.size() != 2) return {};
    return IntVector2{ConvertExtensions::Int(parts[0]), ConvertExtensions::Int(parts[1])};
}

// Steps for a document that has none. "1" is what the event shows of the zoo, or of its neighbour.
struct DefaultTier {
    // Totals since the event began, not amounts for each step: the second step is reached at 60,
    // which is 45 after the first.
    int points;
    const char *free, *pass;
    int energy; // 0: gems
};
constexpr DefaultTier defaultTiers[] = {
    {15, "CH1_TR,2", "CH1_TR,3", 20},        {60, "{}2,2", "{}3,1", 25},
    {160, "BOX_A1,3,zoo", "BOX_B1,1", 30},   {410, "CH2_TR,3", "CH2_TR,3", 35},
    {910, "Boost_CR2,1", "Boost_CR3,1", 45}, {2160, "CH3_TR,1", "BOX_B2,1,zoo", 35},
    {4810, "Boost_WR,1", "Hard5,2", 45},     {9310, "BOX_A2,3,zoo", "BOX_B3,1,zoo", 45},
    {16810, "BOX_A3,2,zoo", "CH3_TR,1", 80}, {26810, "{}4,1", "{}4,1", 0},
};

QZEventPack ReadPack(const Json& document) {
    QZEventPack pack{.icon = document.GetString("icon"),
                     .title = document.GetString("title"),
                     .description = document.GetString("description"),
                     .saleType = document.GetString("SaleDef_Type"),
                     .saleValue = document.GetString("SaleDef_Value"),
                     .duration = document.GetInt("Duration"),
                     .product = {.OrvelID = document["payID"].ToText()}};
    for (const Json& item : document["items"].Items()) {
        // An item "gems" with num 5 and target "event" becomes "gems,5,event", the same form as
        // the goods of the standard packs.
        const std::string goods = item.GetString("item") + "," + std::to_string(item.GetInt("num")) + ",";
        std::ranges::move(ReadGoods(goods + item.GetString("target")), std::back_inserter(pack.product.BundleItems));
    }
    return pack;
}
} // namespace

// The sign is cut from the id, so id must stay declared before it. In an id without an underscore
// rfind gives npos, adding 1 wraps that to 0, and the sign is the whole id.
QZEventDefinition::QZEventDefinition(const Json& document, const TimeWindow& when)
    : id(document.GetString("id")),
      sign(id.substr(id.rfind('_') + 1)),
      when(when),
      npcEvent(EventNpcHelper::IsEventNpcID(id)) {
    if (!Files::IsPlainName(id)) throw std::invalid_argument("\"" + id + "\" can't be an event's id");
    const auto term = [&](const char* key, const char* window, const char* part) {
        // For "event_tiger" the name falls back to "window.navigation.islandcard.tiger.title", and
        // the message to "window.event.tiger.message".
        return document.GetString(key, std::string(window) + sign + part);
    };
    name = term("name", "window.navigation.islandcard.", ".title");
    description = term("description", "window.navigation.islandcard.", ".description");
    message = term("message", "window.event.", ".message");
    ReadIsland(document);
    if (npcEvent) ReadNeighbour(document);
    ReadRewards(document);
    ReadPacks(document);
    AddGoals();
}

QZEventDefinition::EventState QZEventDefinition::GetEventState() const {
    const DateTime now = TimerService::UtcNow();
    // The start already counts as live and the end as finished, so two turns that meet at one
    // moment are never both live.
    return now < when.start ? EventState::Countdown : now < when.end ? EventState::Live : EventState::Finished;
}

// ---- The island

void QZEventDefinition::ReadIsland(const Json& document) {
    const std::string prefix = document.GetString("eventprefix");
    const Json custom = PartOf(document, "custom_data");
    const auto icon = [&](const char* key, const char* step) {
        // Without a prefix the icon stays empty; a bare "8" would name nothing of this event.
        return custom.GetString(key, prefix.empty() ? "" : prefix + step);
    };
    level = custom.GetString("level_name", id);
    type = custom.GetString("event_type", id);
    mainIcon = icon("event_main_icon", "8");
    bannerIcon = icon("event_banner_icon", "4");
    backdrop = custom.GetString("event_backdrop_sprite_name");
    noticeIcons = Texts(custom["event_notice_icon"]);
    if (noticeIcons.empty() && !prefix.empty()) noticeIcons = {prefix + "3", prefix + "8", prefix + "4"};
    // Whatever it says, only an event's own land is ever begun anew.
    const LevelData* area = Table<LevelData>::Find(level);
    if (!area || area->EventType != Type()) throw std::invalid_argument(id + " has no island \"" + level + "\"");

    startPosition = ReadCell(document.GetString("start_position"));
    for (const auto& [from, to] : PartOf(document, "tile_set").Members()) tileSet[from] = to.ToText();
    for (const Json& fog : PartOf(document, "key_fogs").Items()) {
        const FogGroupID group = ToFogGroupID(fog.GetString("fogid"));
        // The first entry for a group wins, and later ones for the same group are dropped.
        if (group != FogGroupID::NONE && !Contains(fogs, group, &KeyFog::group))
            fogs.push_back({group, fog.GetString("prefab"), ReadCell(fog.GetString("start"))});
    }
    // This asks what the document says, not what was read from it: a list whose entries were all
    // skipped above leaves the event without key fogs.
    if (!npcEvent && document["key_fogs"].IsNullOrEmpty() && !prefix.empty()) fogs = DefaultFogs(prefix);

    for (const auto& [site, price] : PartOf(document, "build_price").Members())
        if (PrefabItem::CanRead(price.ToText())) buildPrice[site] = PrefabItem(price.ToText());
    // One readable price is enough to drop the whole default list. Sites that the document leaves
    // out then cost the flat amount at the end of GetBuildPrice.
    if (!buildPrice.empty()) return;
    // The 0 only fills the neighbours' list up to the same length, so that both arrays have one
    // type and the choice below compiles. The loop leaves it out.
    constexpr std::array<int, 6> ofTheWeek{1, 2, 5, 7, 10, 20}, ofNeighbours{5, 7, 10, 20, 30, 0};
    const auto& prices = npcEvent ? ofNeighbours : ofTheWeek;
    // Index 0 stands for step 3 of the chain. In the event of the week step 3 costs 1 and step 8
    // costs 20; at a neighbour's step 3 costs 5, step 7 costs 30, and step 8 gets no entry.
    for (std::size_t i = 0; i < prices.size(); ++i)
        if (prices[i] > 0) buildPrice[std::to_string(i + 3)] = {npcEvent ? "NpcEventEnergy" : "EventEnergy", prices[i]};
}
std::vector<QZEventDefinition::KeyFog> QZEventDefinition::DefaultFogs(const std::string& prefix) const {
    // Letters become groups by counting on from A4, so 'C' is two values after it. This holds only
    // while the groups for A to G follow each other in the enum.
    constexpr auto A4 = int(FogGroupID::A4);
    const auto fog = [](char letter, std::string prefab) {
        return KeyFog{FogGroupID(A4 + letter - 'A'), std::move(prefab), {}};
    };
    std::vector<KeyFog> all{fog('A', prefix + "3"), fog('B', prefix + "5"), fog('C', prefix + "6")};
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetDefinitionsForCategory(sign)) {
        // A kind with both categories counts as A, so it opens one fog and not two. Position 8
        // opens G for spawnA and F for spawnB, position 7 opens D and E.
        const bool isA = kind->HasCategory("spawnA"), isB = !isA && kind->HasCategory("spawnB");
        if ((isA || isB) && kind->ChainPosition == 8) all.push_back(fog(isA ? 'G' : 'F', kind->PrefabName));
        if ((isA || isB) && kind->ChainPosition == 7) all.push_back(fog(isA ? 'D' : 'E', kind->PrefabName));
    }
    return all;
}

std::vector<std::pair<int, int>> QZEventDefinition::GetEventFindCellStart() const {
    std::vector<std::pair<int, int>> starts;
    const auto add = [&](const std::optional<IntVector2>& start) {
        if (start) starts.emplace_back(start->x, start->y);
    };
    add(startPosition);
    // These starts join only when their fog has gone, while the island's own start above needs no
    // such check. The result changes as the player goes on, so ask again rather than keep it.
    for (const KeyFog& fog : fogs)
        if (!FogDefinition::IsFogged(fog.group)) add(fog.start);
    if (land && !FogDefinition::IsFogged(land->fog)) add(land->start);
    return starts;
}
// The most exact price wins: first the site's own name, then the chain position of what it
// finishes to, then 5. With the default prices of the weekly event, a site that becomes something
// at position 6 costs 7.
PrefabItem QZEventDefinition::GetBuildPrice(const MatchObjectDefinition& site) const {
    if (const auto own = buildPrice.find(site.PrefabName); own != buildPrice.end()) return own->second;
    if (const auto* built = MatchObjectDefinition::GetDefinition(site.DelayFinishTo))
        if (const auto step = buildPrice.find(std::to_string(built->ChainPosition)); step != buildPrice.end())
            return step->second;
    return {npcEvent ? "NpcEventEnergy" : "EventEnergy", 5};
}

// This reaches outside the object: each definition that gets this far registers its goals, even
// one that QZEventManager builds only to compare its tiers. The same LocalID can therefore be
// added more than once in a run.
void QZEventDefinition::AddGoals() const {
    const auto add = [&](GameActionTypeID type, FogGroupID fog, const std::string& prefab) {
        GoalManager::Add({.GoalType = type,
                          .LevelID = level,
                          .LocalID = id + "_" + NameOf(fog),
                          .FogGroup = fog,
                          .PrefabName = prefab,
                          .locKey_text = {}});
    };
    if (land) add(GameActionTypeID::PremiumLand, land->fog, {});
    for (const KeyFog& fog : fogs) add(GameActionTypeID::Create, fog.group, fog.prefab);
}

// ---- The neighbour's alone

void QZEventDefinition::ReadNeighbour(const Json& document) {
    for (const Json& wish : PartOf(document, "task_ob").Items()) {
        std::vector<PrefabItem> things;
        for (const std::string& price : Texts(wish["prefab"]))
            if (PrefabItem::CanRead(price))
                things.emplace_back(price);
            else
                Log::Error(id + ": nobody can ask for \"" + price + "\"");
        const std::string who = wish["obid"].ToText();
        // A wish needs both a name and at least one readable price. If a name comes twice, the
        // later wish replaces the earlier one, unlike the key fogs, where the first stays.
        if (who.empty() || things.empty())
            Log::Error(who + "/" + std::to_string(things.size()) + " : is null");
        else
            obstacles[who] = std::move(things);
    }
    // Both belong together.
    const std::string offer = document.GetString("PaidLand"), told = document.GetString("Land_TitleTipIcon");
    const auto sold = Text::Split(offer, ','), words = Text::Split(told, ',');
    // The offer is fog, price, currency and perhaps a start cell: "A4,10,gems,12,30" begins at
    // 12,30, and "A4,10,gems" has no start. With any other number of parts no land is sold.
    if (words.size() == 3 && (sold.size() == 3 || sold.size() == 5)) {
        PaidLand paid{.fog = ToFogGroupID(sold[0]),
                      .price = ConvertExtensions::Float(sold[1]),
                      .currency = std::string(sold[2]),
                      .title = std::string(words[0]),
                      .message = std::string(words[1]),
                      .icon = std::string(words[2])};
        if (sold.size() == 5) paid.start = {ConvertExtensions::Int(sold[3]), ConvertExtensions::Int(sold[4])};
        // Without a group or a price above zero land stays unset, and AddGoals and
        // GetEventFindCellStart pass over it.
        if (paid.fog != FogGroupID::NONE && paid.price > 0) land = std::move(paid);
    }
    const Json play = PartOf(document, "dialog_play");
    roles = Texts(play["roles"]);
    for (const Json& entry : play["steps"].Items()) {
        // The reference holds only until steps grows again, so the loops below may add to this
        // step's own lists but not to steps.
        DialogStep& step = steps.emplace_back(entry.GetInt("id"), entry.GetString("to"));
        for (const std::string& place : Texts(entry["pos"]))
            if (const auto cell = ReadCell(place)) step.places.push_back(*cell);
        for (const std::string& scale : Texts(entry["scale"]))
            if (const auto parts = Text::Split(scale, ','); parts.size() == 2)
                step.scales.emplace_back(ConvertExtensions::Float(parts[0]), ConvertExtensions::Float(parts[1]));
    }
}

// ---- What there is to win, and to buy

void QZEventDefinition::ReadRewards(const Json& document) {
    for (const Json& tier : PartOf(document, "rewards").Items())
        if (!tier.IsNullOrEmpty())
            tiers.push_back({tier.GetInt("point"), tier.GetString("free_item"), tier.GetString("item"),
                             tier.GetString("step_rewards")});
    const Json* written = document.Find("rewards");
    // The defaults are only for a document where "rewards" is absent or an empty text. An empty
    // list is taken at its word: the event has no steps, and GetEventProgress gives nothing.
    if (written && !(written->IsText() && written->IsNullOrEmpty())) return;
    const std::string prefix =
        npcEvent ? document.GetString("npcprefix", "EN1_A") : document.GetString("zooprefix", "CR_D");
    const auto gift = [&](const std::string& text) {
        // "{}2,2" becomes "CR_D2,2,zoo" in the event of the week and "EN1_A2,2,garden" at a
        // neighbour's, unless the document names another prefix. Other texts pass unchanged.
        return text.starts_with("{}") ? prefix + text.substr(2) + (npcEvent ? ",garden" : ",zoo") : text;
    };
    for (const DefaultTier& tier : defaultTiers)
        tiers.push_back({tier.points, gift(tier.free), gift(tier.pass),
                         tier.energy > 0 ? (npcEvent ? "NpcEventEnergy," : "EventEnergy,") + std::to_string(tier.energy)
                                         : "gems,25"});
    // Replaces both gifts of the first default step. There is a first one here, since the loop
    // above has just added the defaults.
    if (npcEvent) tiers.front().reward = tiers.front().superReward = "SK1_PR,1";
}
// The track holds two gifts for each step, the free one and then the one of the pass; stepReward
// is not part of it.
std::vector<RewardTrack::Step> QZEventDefinition::GetTrackSteps() const {
    std::vector<RewardTrack::Step> track;
    for (const Tier& tier : tiers)
        track.push_back({tier.scoreThreshold,
                         {DefinitionUtils::TryParseSplitBundleItem(tier.reward),
                          DefinitionUtils::TryParseSplitBundleItem(tier.superReward)}});
    return track;
}
// Counts on thresholds that rise from step to step. With the default ones, 20 points give level 1
// with 5 of 45, since the second step runs from 15 to 60; exactly 60 points give level 2 with 0 of
// 100.
std::optional<QZEventDefinition::Progress> QZEventDefinition::GetEventProgress(int points) const {
    if (tiers.empty()) return {};
    std::size_t now = 0; // the step that he is on: the last one has no next
    while (now + 1 < tiers.size() && points >= tiers[now].scoreThreshold) ++now;
    const int before = now > 0 ? tiers[now - 1].scoreThreshold : 0;
    const int span = std::max(0, tiers[now].scoreThreshold - before), gained = points - before;
    // The loop stops at the last step, so only going beyond its threshold adds the final level:
    // 26810 points give level 9 with a full bar, 26811 give level 10. The bar itself never shows
    // more than the span.
    return Progress{int(now) + (gained > span), span, std::min(gained, span)};
}

// Number 12 in "event_tiger" gives "WeekendsEvent_tiger_12". Nothing in it tells the turn, so the
// same event with the same number has the same name when it returns.
std::string QZEventDefinition::PassID(const std::string& payID) const {
    return (npcEvent ? "WeekendsEventNpc_" : "WeekendsEvent_") + sign + "_" + payID;
}
void QZEventDefinition::ReadPacks(const Json& document) {
    goldPrice = document.GetInt("gold_price");
    showPackNeedItem = document.GetString("pack");
    // The store knows the pass by its number.
    if (const std::string payID = document["payID"].ToText(); !payID.empty()) {
        pass = PremiumCurrencyPackDefinition{.SaveID = PassID(payID), .OrvelID = payID, .Cost = 4.99f};
        PremiumCurrencyPackDefinition::Renew(*pass); // letters may bring it once more
    }
    const std::string energy = npcEvent ? "NpcEventEnergy" : "EventEnergy", here = npcEvent ? "npcevent" : "event";
    // Stands in the order of the keys below: the first pack is offered until the event ends, the
    // second for two hours.
    const QZEventPack standard[] = {
        {.icon = "Icon_Event_Pack",
         .title = "window.specialoffer.event.title",
         .description = "window.specialoffer.event.main",
         .saleType = "More",
         .saleValue = "50",
         .product = {.OrvelID = "24", .BundleItems = ReadGoods("coins,500,event;gems,1250,event")}},
        {.icon = npcEvent ? "icon_PurpleEnergy1" : "icon_BlueEnergy1",
         .title = "window.specialoffer.energy.title",
         .description = "window.specialoffer.energy.body",
         .saleType = "More",
         .saleValue = "20",
         .duration = 7200,
         .product = {.OrvelID = "15", .BundleItems = ReadGoods(energy + ",120," + here)}}};
    const char* keys[] = {"event_pack", "event_pack2"};
    for (std::size_t i = 0; i < packs.size(); ++i) {
        // A pack of the document replaces the standard one as a whole. What it leaves out, such as
        // its duration, isn't filled from the standard pack.
        QZEventPack& pack = packs[i] = standard[i];
        if (const Json own = PartOf(document, keys[i]); own.IsObject()) pack = ReadPack(own);
        pack.product.TakeCost();
        // Named only now, because the number may have come from the document: 24 in "event_tiger"
        // gives "offer_event_tiger_24".
        pack.product.SaveID = PackID(pack.product.OrvelID);
    }
}
