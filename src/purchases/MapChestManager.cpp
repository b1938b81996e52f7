/*
 * Sells two kinds of chest that stand on the home land. ClickMapChest draws an offer from the
 * remote document when a chest is first asked about and keeps it in dataDic under the chest's
 * Guid; the price mark, the panels' opening and Buy all go by that entry. Buy sends the Guid along
 * with the order, and Paid uses it to find the chest again. If the chest can't be reached then,
 * the emptied createTime stays in the saved entry, and MapChest::UpdateObject takes the chest away
 * later. Removed drops the entry.
 */
#include "purchases/MapChestManager.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bubbles/Component_LifeClock.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "definitions/Season.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "objects/ThingMark.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/Billing.h"
#include "purchases/market/MarketDraws.h"
#include "purchases/PackSeller.h"
#include "purchases/StorePrices.h"
#include "purchases/UIPanel_ChooseChest.h"
#include "purchases/UserDayAction.h"
#include "ui/UIManager.h"

namespace {
// One row ties a chest on the land to the pack that the store sells, to its list of offers and to
// the event that is reported after a purchase.
struct Kind {
    const char *thing, *pack, *offers, *report; // offers: in the document
};
// The pack names must begin with "mapchest_": by that prefix Install claims their orders for Paid.
// A row with another prefix would sell a pack whose order does not come here.
constexpr Kind kinds[] = {
    {"CH_EnergyPlot_1", "mapchest_choosechest", "optionalpack", "mapchest_buychoosechest"},
    {"CH_EnergyPlot_2", "mapchest_countdown", "valuepack", "mapchest_buysurprisechest"},
};
const Kind* KindOf(std::string_view thing) {
    // The projection makes the search compare texts, not pointers. The result points into the
    // constant table, so it can be kept.
    const auto kind = std::ranges::find(kinds, thing, &Kind::thing);
    return kind == std::end(kinds) ? nullptr : kind;
}

// What a name of the document stands for today. Who has no zoo yet gets energy in place of its animals.
ChestInfo::Gift Draw(RewardItem item) {
    constexpr int zooNeeds = 10;
    ChestInfo::Gift gift{std::move(item)};
    // Each step works on the name that the step before has left, so their order counts. The
    // fallback to Soft5 has to follow the season's letter, since a seasonal name without its
    // letter is not known yet and would be lost.
    gift.PrefabName = ComplexDefinition::TryGetParsePrefabNameSafe(gift.PrefabName);
    if (const auto drawn = EnumNames<RandomType>::Find(gift.PrefabName))
        gift.PrefabName = MarketDraws::GetAidName(*drawn);
    if (gift.PrefabName.find("SN_CH") != gift.PrefabName.npos &&
        !Rewards::IsKnown(gift.PrefabName)) { // one of the season
        // The season's number becomes a letter, counted from A: with 0 the name ends in "_A", with
        // 2 in "_C".
        gift.PrefabName += "_";
        gift.PrefabName += char('A' + int(GetSeason()));
    }
    // Whatever is still unknown becomes Soft5, so an unknown name in the document doesn't reach
    // the player. The test for the zoo comes last and looks at the final name: at level 9 an
    // animal turns into E_Energy_5, at level 10 it stays.
    if (!Rewards::IsKnown(gift.PrefabName)) gift.PrefabName = "Soft5";
    if (Rewards::IsForZoo(gift.PrefabName) && PlayerLevel() < zooNeeds) gift.PrefabName = "E_Energy_5";
    return gift;
}
std::vector<ChestInfo::Gift> ReadGifts(const Json& items) {
    std::vector<ChestInfo::Gift> gifts;
    for (RewardItem& item : ReadGoods(items)) gifts.push_back(Draw(std::move(item)));
    return gifts;
}

// The last one that costs no more than the player spent on a day of the last month, else the first.
std::optional<ChestInfo> DrawOffer(const Kind& kind) {
    const Json& all = RemoteConfig::Document("chest_energyplot");
    const float spent = UserDayAction::Instance().GetTotalPrice(30);
    // Points into the document; what the offer needs is read out before the function returns.
    const Json* best = nullptr;
    // Offers without a PayID or without items are passed over, even as the first. The document's
    // order decides, not the highest price: with prices 2, 5 and 10 and 6 spent, 2 is taken as the
    // first, 5 replaces it and 10 does not. With nothing spent, 2 stays.
    for (const auto& [name, offer] : all[kind.offers].Members())
        if (offer.GetInt("PayID") > 0 && !ReadGoods(offer["items"]).empty() &&
            (!best || offer.GetFloat("price") <= spent))
            best = &offer;
    if (!best) return {};
    // tapPosition carries the price, which PackOf turns into the pack's Cost. createTime starts
    // the hour now, when the chest is first asked about.
    return ChestInfo{.tapPosition = best->GetFloat("price"),
                     .chooseRewardItems = ReadGifts((*best)["optional_items"]),
                     .regularRewardItems = ReadGifts((*best)["items"]),
                     .createTime = TimerService::UtcNow(),
                     .payID = best->GetInt("PayID"),
                     .text_Value = (*best)["value"].ToText(),
                     .text = (*best)["text"].ToText()};
}

void TakeAway(DrawnObject& chest) {
    // Listeners are told while the chest still exists; after the next line there would be nothing
    // to look at.
    LootBundle::OnEmptied->Raise(chest);
    chest.DestroyDrawnObject(DeathReasonID::ReachedTarget);
}

// The order brings the goods along. The chest that he went to buy goes, if it still is there: at once, or when he comes
// home.
bool Paid(PaidPack& pack) {
    // When the goods can't be given, nothing else happens: the chest stays, is not marked as sold,
    // and the panels stay open.
    if (!pack.Give()) return false;
    // Marked before the search, because the search may find nothing, for instance away from home.
    // The mark leaves payID alone, which the comparison below still needs.
    MapChestManager::Instance().NoteSold(pack.turn);
    for (const Kind& kind : kinds) {
        if (pack.SaveID != kind.pack) continue;
        // Loops over a copy, since destroying a chest can change the list that is being walked.
        for (const Ref<DrawnObject>& chest : std::vector(DrawnObject::GetDefObject(kind.thing))) {
            // Gives null away from home, and then the chest is left for UpdateObject. With a turn,
            // only the chest of that Guid fits; without one, the first chest with the same PayID
            // goes.
            const ChestInfo* info = MapChestManager::Instance().ClickMapChest(*chest);
            if (!info || info->payID != pack.PayID() || (!pack.turn.empty() && pack.turn != Text::Of(chest->Guid())))
                continue;
            TakeAway(*chest);
            break;
        }
        QZAnalyticsHelper::AdjustEventTrack(kind.report, {{"buy_level", Text::Of(pack.Cost)}});
    }
    // Both panels are closed, whichever kind was sold.
    for (const std::string_view panel : {TypeName<UIPanel_ChooseChest>(), TypeName<UIPanel_CountDownChest>()})
        UIManager::CloseUIPanel(panel);
    return true;
}
template <class Panel> void Open(DrawnObject& chest) {
    if (MapChestManager::Instance().ClickMapChest(chest)) UIManager::OpenUIPanel<Panel>({chest}, UILayer::Popup);
}
} // namespace

void MapChestManager::Install() {
    SavedModules::Add<MapChestManager>("mk_mapchest");
    ObjectParts::Enter<MapChest>("map chest",
                                 [](const MatchObjectDefinition& kind) { return KindOf(kind.PrefabName) != nullptr; });
    TapCalls::Add("CustomCall_MapChooseChestTapped", Open<UIPanel_ChooseChest>);
    TapCalls::Add("CustomCall_MapCountDownChestTapped", Open<UIPanel_CountDownChest>);
    Templates::Add<UIPanel_ChooseChest>();
    Templates::Add<UIPanel_CountDownChest>();
    Templates::Add<UIPanel_Choose>();
    // Paid gets the orders whose pack name has this prefix, for both rows of kinds.
    PackSeller::Add("map chest",
                    {.owns = PackSeller::Begins("mapchest_"), .paid = Paid, .isLaidDown = true, .hasSizes = true});
}

const ChestInfo* MapChestManager::ClickMapChest(const DrawnObject& chest) {
    const Kind* kind = KindOf(chest.GetPrefabName());
    if (!kind || !Game::InAHomeArea()) return nullptr;
    const auto known = dataDic.find(chest.Guid());
    // An offer once drawn is kept, even if the remote document changes, so the player buys at the
    // price and with the gifts he was shown. The pointer leads into a std::map and holds until the
    // entry is erased.
    if (known != dataDic.end()) return &known->second;
    std::optional<ChestInfo> offer;
    // If the reading fails, offer stays empty and nothing is stored, so the next call tries again.
    Guarded("MapChestManager ReadConfig", [&] { offer = DrawOffer(*kind); });
    return offer ? &(dataDic[chest.Guid()] = std::move(*offer)) : nullptr;
}
PremiumCurrencyPackDefinition MapChestManager::PackOf(const DrawnObject& chest, const ChestInfo& info,
                                                      const std::vector<RewardItem>& chosen) {
    // The chest must be of a known kind, as the pointer is used without a test. Buy and
    // UpdateObject come here after ClickMapChest has given an offer, which proves it.
    PremiumCurrencyPackDefinition pack{.SaveID = KindOf(chest.GetPrefabName())->pack,
                                       .OrvelID = std::to_string(info.payID),
                                       .Cost = info.tapPosition,
                                       .BundleItems = {info.regularRewardItems.begin(), info.regularRewardItems.end()}};
    pack.TakeCost();
    pack.BundleItems.insert(pack.BundleItems.end(), chosen.begin(), chosen.end());
    // Runs after the chosen gifts were added, so that they are sent to the zoo as well.
    for (BundleItem& item : pack.BundleItems)
        if (Rewards::IsForZoo(item.PrefabName)) item.Target = RewardTargetType::Zoo;
    return pack;
}
void MapChestManager::Buy(const DrawnObject& chest, const std::vector<RewardItem>& chosen) {
    const ChestInfo* info = ClickMapChest(chest);
    if (!info) return;
    // The Guid travels as text with the order and comes back in Paid as pack.turn.
    Billing::TryMakePurchase(PackOf(chest, *info, chosen), Text::Of(chest.Guid()));
}

void MapChestManager::NoteSold(const std::string& chest) {
    // The keys are numbers and the order brings a text, so each key is written out to compare. An
    // empty time is the sign for "sold" that UpdateObject looks for; a text that fits no chest
    // changes nothing.
    for (auto& [guid, info] : dataDic)
        if (Text::Of(guid) == chest) info.createTime = {};
}

void MapChest::Removed() {
    MapChestManager::Instance().dataDic.erase(Thing().Guid());
}
void MapChest::UpdateObject() {
    // Until the chest is at home and on living land this returns early and tries again at the next
    // update. After that the rest runs once.
    if (hasClock || !Game::InAHomeArea() || !Thing().OnLivingLand()) return;
    const ChestInfo* info = MapChestManager::Instance().ClickMapChest(Thing());
    // Set even when there is no offer, so that KeepsAwake lets the chest rest and the question
    // isn't repeated at each update.
    hasClock = true;
    if (!info) return;
    // Sold while it could not be reached. It returns at once, because the chest is destroyed and
    // must get neither mark nor clock.
    if (info->createTime == DateTime()) return TakeAway(Thing());
    // The pack is captured by value, so the mark doesn't depend on the entry that Removed erases.
    // The price is asked for whenever the text is needed, and is empty while purchases are locked.
    ThingMark::Hang<PriceMark>(Thing(), [pack = MapChestManager::PackOf(Thing(), *info)] {
        return Game::CanMakePurchase() ? StorePrices::GetBillingIdPrice(pack) : std::string();
    });
    // The end counts from createTime, not from this call: a chest drawn at 12:00 and seen again
    // after loading at 12:40 has 20 minutes left. It stands last because the chest may be gone
    // afterwards.
    Component_LifeClock::StartDestoryCountDown(Thing(), MapChestManager::EndOf(*info)); // which may be now
}
