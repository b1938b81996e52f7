/*
 * Sends a gift balloon when a wave of wind ends, if place, level, clock, chance and the day's
 * count allow it, and pays for a watched film with one of its gifts. A tap opens the panel, a
 * card's button starts the film, and its callback gives the gift, counts the film and removes the
 * balloon. The place is looked up anew at each of these steps, and picks the rules, the ad tag and
 * the saved counters. The gifts drawn for a place stay in the singleton, so chance check, tap and
 * panel see the same ones.
 */
#include "energy_ads/FlyADSystem.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Sheet.h"
#include "engine/Random.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "levels/WindLoot.h"
#include "objects/TapCalls.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "ui/AdManager.h"
#include "ui/GiveReward.h"
#include "ui/Messages.h"
#include "ui/UIManager.h"

namespace {
using Tag = AdManager::ADTag;
constexpr const char* Balloon = "FlyAD_Root";

// Where it flies, who reads what it brings, and what is kept there: how many films were watched, and on which day.
struct Route {
    Tag tag;
    const char *document, *reader, *count, *day;
};
// The order matters: GetRewardItems compares with the address of the second entry to choose
// between its two lists, and Here returns the entries by index.
constexpr Route routes[] = {
    {Tag::FlyAD_Garden, "ad_float_garden", "Deserialize_FlyAD_InGarden", "FlyADData_TodayWatchCountInGarden",
     "FlyADData_LastRefreshDateTimeInGarden"},
    {Tag::FlyAD_Event, "ad_float_event", "Deserialize_FlyAD_InEvent", "FlyADData_TodayWatchCountInEvent",
     "FlyADData_LastRefreshDateTimeInEvent"},
};
// None: it doesn't come here.
const Route* Here() {
    // The event's area is asked about first, and its switch closes only that route. A null result
    // stops balloons from being sent, films from starting and views from being counted.
    if (Game::InAnEventArea()) return GameNetConfig::ConfigSetting().GetBool("open_flyad_data") ? &routes[1] : nullptr;
    return Game::InHomeCampArea() ? &routes[0] : nullptr;
}
// With nothing in it, what the server sends counts as nothing.
Json Rules(const char* document) {
    Json rules = RemoteConfig::Document(document);
    // The sheet replaces an empty document as a whole; nothing is merged. If the server sends a
    // weight but no limit, the sheet's limit is not used.
    if (rules.Members().empty()) ConvertExtensions::TryDeserializeObject(Sheets::Config(document), rules);
    return rules;
}
// The saved count is never set back by itself; it simply stops counting when its day is over. A 3
// from yesterday reads as 0, and so does a count without a saved day.
int WatchedToday(const Route& place) {
    const DateTime day = DateTime::FromTicks(ConvertExtensions::Long(SaveUtils::GetString(place.day, "0")));
    return TimerService::IsToday(day) ? SaveUtils::GetInt(place.count) : 0;
}

void Watch(const std::vector<RewardItem>& gifts, const Ref<DrawnObject>& balloon, const Rewards::From& from) {
    const Route* here = Here();
    if (!here) return;
    QZAnalyticsHelper::AdjustEventTrack("b_ad_clicked", {{"label", "reward"}});
    // The film's callback holds its own copies of the gifts and of the reference to the balloon,
    // since the arguments here may be gone by the time it runs.
    AdManager::PlayAd(here->tag, [=] { FlyADSystem::Give(gifts, balloon, from); },
                      {.gives = [gifts] { return gifts; }});
}

// What a gift is good for.
const char* Explain(const RewardItem& gift) {
    // The first category that fits decides. An empty term marks boosters, whose text depends on
    // the start of their name: "Boost_WR" leads to one, all others to the second.
    static constexpr std::pair<const char*, const char*> kinds[] = {
        {"chest", "chest"},    {"coins", "soft"},         {"mana", "mana"},
        {"gems", "hard"},      {"booster", ""},           {"character", "npc_artefact"},
        {"building", "piece"}, {"product", "ingredients"}};
    const auto* thing = MatchObjectDefinition::GetDefinition(gift.PrefabName);
    for (const auto& [category, term] : kinds)
        if (thing && thing->HasCategory(category))
            return *term ? term : gift.PrefabName.starts_with("Boost_WR") ? "boost_wr" : "boost_cr";
    // Gifts that matched no category above may still be money. Null means there is nothing to
    // explain, and the card then gets no "?" button.
    const CurrencyID money = UIHelper::GetCurrencyIDByString(gift.PrefabName);
    if (money == CurrencyID::Premium) return "hard";
    return money == CurrencyID::Emblems ? "soft" : nullptr;
}
// Money is called as what grows into it.
std::string NameOf(const RewardItem& gift) {
    if (const auto* thing = MatchObjectDefinition::GetDefinition(gift.PrefabName)) return thing->Name();
    const CurrencyID money = UIHelper::GetCurrencyIDByString(gift.PrefabName);
    const char* heap = money == CurrencyID::Premium ? "Hard4" : money == CurrencyID::Emblems ? "Soft4" : "";
    const auto* thing = MatchObjectDefinition::GetDefinition(heap);
    return thing ? thing->ChainName() : "";
}
} // namespace

// ---- The balloon

bool FlyADSystem::CanShowFlyADNow() {
    constexpr double apart = 80;
    constexpr int fromLevel = 6;
    const Route* here = Here();
    // Taking the absolute value keeps a clock that was set back from blocking balloons: after a
    // jump of one hour back the difference is -3600 seconds, which without it would count as too
    // soon until the clock caught up. Exactly 80 seconds is still too soon.
    if (!here || PlayerLevel() < fromLevel || TimerService::IsRemoteTimeDirty() ||
        std::abs(TimerService::UtcNow() - Instance().lastFlyDateTime) <= apart || !AdManager::CanShowAD_Normal())
        return false;
    const Json rules = Rules(here->document);
    // Each call draws anew, so two calls in a row may disagree. With a weight of 0.3 about three
    // in ten pass; with a limit of 3, two films today still allow a balloon and three don't. The
    // last condition also draws the gifts if there are none yet.
    return Random::Play().Range(0.f, 1.f) <= rules.GetFloat("weight") && WatchedToday(*here) < rules.GetInt("limit") &&
           !GetRewardItems().empty();
}
void FlyADSystem::CreateFlyADItem() {
    const bool maySail = GameNetConfig::ConfigSetting().GetBool("open_fly_adselet", true);
    if (Game::State() != GameStateID::InLevel || !maySail || !CanShowFlyADNow()) return;
    // The pause runs from the sending, whether or not the balloon is ever tapped.
    Instance().lastFlyDateTime = TimerService::UtcNow();
    WindLoot::Send(Balloon);
}
const std::vector<RewardItem>& FlyADSystem::GetRewardItems() {
    const Route* here = Here();
    // The comparison serves as the index: 1 on the island, otherwise 0, also where no balloon
    // comes.
    std::vector<RewardItem>& rewards = Instance().rewards[here == &routes[1]];
    // A filled list is kept, even after its gifts were given; an empty one is tried again at the
    // next call.
    if (!rewards.empty() || !here) return rewards;
    const Json rules = Rules(here->document);
    const Json::List& sets = rules["items"].Items();
    if (sets.empty()) return rewards;
    return rewards = DrawGoods(sets[std::size_t(Random::Play().Range(0, int(sets.size()) - 1))], "item_", here->reader);
}
void FlyADSystem::Seen(const Ref<DrawnObject>& balloon) {
    if (const Route* here = Here()) {
        // The count must be read before the new day is written. With 4 films from yesterday this
        // saves 1; the other way round the 4 would pass for today's and become 5.
        SaveUtils::SetInt(here->count, WatchedToday(*here) + 1);
        SaveUtils::SetString(here->day, std::to_string(TimerService::UtcNow().Ticks()));
    }
    if (balloon && !balloon->Dead()) balloon->DestroyDrawnObject(DeathReasonID::Tapped);
}
// Closing the panel takes the other cards away too, so a balloon yields only the gift whose film
// was watched.
void FlyADSystem::Give(const std::vector<RewardItem>& gifts, const Ref<DrawnObject>& balloon,
                       const Rewards::From& from) {
    UIGlobal::GiveReward_WithTip(gifts, from);
    Seen(balloon);
    UIManager::CloseUIPanel("UIPanel_AdSelect");
}
Json FlyADSystem::RulesElsewhere() {
    return Rules("ad_float_level");
}

namespace {
void Tapped(DrawnObject& balloon) {
    const UIPanel_AdSelect::Data data{FlyADSystem::GetRewardItems(), balloon};
    if (data.rewards.empty()) return;
    QZAnalyticsHelper::AdjustEventTrack("b_ad_displayed");
    UIManager::OpenUIPanel<UIPanel_AdSelect>(data, UILayer::Popup);
}
} // namespace

void FlyADSystem::Install() {
    TapCalls::Add("CustomCall_FlyADTapped", Tapped);
    Templates::Add<UIPanel_AdSelect>();
    WindLoot::OnWaveEnds->Connect(CreateFlyADItem);
}

// ---- What it carries

void UIPanel_AdSelect::InitPanel() {
    room = AddOffer({.title = Say("window.flyingAd.title"),
                     .text = Say("window.flyingAd.message"),
                     .hero = Balloon,
                     .isAloft = true},
                    Wide);
}
void UIPanel_AdSelect::OnRefresh() {
    std::vector<Pack> packs;
    // Each button keeps its own gift and passes on a list of just that one, so a film pays for one
    // card and not for the whole balloon.
    for (const RewardItem& gift : data.rewards) {
        packs.push_back(
            {.name = NameOf(gift),
             .rewards = {gift},
             .button = "<sprite name=icon_AD>" + Say("common.button.ad"),
             .buttonLook = Look::Sky,
             .takeFrom = [gift, balloon = data.balloon](const Rewards::From& from) { Watch({gift}, balloon, from); }});
    }
    // The cards have to be there before the loop looks them up by name. Names count from 1, gifts
    // from 0: the gift at index 0 is on card 1.
    ShowPacks(room, packs, "UI_AdSelect_CardItem_");
    for (std::size_t i = 0; i < packs.size(); ++i) {
        const char* what = Explain(data.rewards[i]);
        if (!what) continue;
        const Ref<Object> card = Container().GetObject().Find("UI_AdSelect_CardItem_" + std::to_string(i + 1));
        PackCard& shown = *card->Get<PackCard>();
        constexpr float side = 60, aboveEdge = 152; // beside the number, over the button
        // Positions are measured from the card's middle. On a card 300 wide and 400 high the
        // button's middle is at x = 150 - 30 - 12 = 108 and y = 152 - 200 = -48, which leaves 12
        // free at the right edge.
        const Vec2 place{shown.size.x / 2 - side / 2 - 12, aboveEdge - shown.size.y / 2};
        // A refresh finds the button that an earlier one made and only sets its click anew, so
        // they don't pile up.
        shown.GetOrAdd<PushButton>("btn_Quest", {place, {side, side}}, Look::Sky, "?").onClick =
            [term = "window.flyingAd.description." + std::string(what)] {
                UIPanel_EasyPopup::Open({.title = Say("window.market.description.title"), .content = Say(term)});
            };
    }
}
