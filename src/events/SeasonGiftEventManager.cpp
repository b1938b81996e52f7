/*
 * Keeps a monthly collection in which decorations the player creates are noted, and each noted one
 * can be exchanged once for a reward. A created board object passes through UpdateDiscover into
 * found, the panel data built by Now shows it, and ReceiveReward marks it in received and sends
 * the reward. The list in gifts comes from the config sheet and the season of the saved month, and
 * its indices serve received and the panel's slots as well. TryClearData loads that list and turns
 * the month over, so IsOpen and UpdateDiscover call it before they look at gifts.
 */
#include "events/SeasonGiftEventManager.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "definitions/Sheet.h"
#include "events/UIPanel_SeasonGiftEvent.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/CommitTogether.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/LiveIcon.h"
#include "quests/QuestFinder.h"
#include "ui/UIManager.h"

namespace {
struct SeasonLook {
    const char *title, *text, *ground;
    char letter; // of its things
    Scenery scenery;
};
const SeasonLook& InSeason() {
    static constexpr SeasonLook looks[] = {
        {"SeasonsEvent/Tips1", "SeasonsEvent/Tips5", "Home_Blossom", 'A', Scenery::Blossom},
        {"SeasonsEvent/Tips2", "SeasonsEvent/Tips6", "Home_Sand", 'B', Scenery::Meadow},
        {"SeasonsEvent/Tips3", "SeasonsEvent/Tips7", "Home_Autumn", 'C', Scenery::Harvest},
        {"SeasonsEvent/Tips4", "SeasonsEvent/Tips8", "Home_Snow", 'D', Scenery::Snow}};
    // The rows stand in the order of the Season values, counted from SPRING. Anything below SPRING
    // falls back to the first row instead of indexing before the table.
    return looks[std::size_t(std::max(Season::SPRING, SeasonGiftEventManager::GetSeason()))];
}

UIPanel_SeasonGiftEvent::Data Now() {
    const SeasonLook& season = InSeason();
    const std::vector<SeasonGiftEventManager::Gift>& gifts = SeasonGiftEventManager::Gifts();
    UIPanel_SeasonGiftEvent::Data data{
        .title = Say(season.title),
        .head = {.area = {season.ground, {}, CloudKind::Sleepy},
                 .desc = Say(season.text),
                 .end = SeasonGiftEventManager::EndTime(),
                 .button = Say("common.button.show"),
                 .play = [] { UIManager::OpenUIPanel("UIPanel_Tip_SeasonGiftEvent", UILayer::Popup); }},
        .take = SeasonGiftEventManager::ReceiveReward};
    // Slots keep the order of gifts, so the slot number the panel hands to take is the index that
    // ReceiveReward expects.
    for (std::size_t i = 0; i < gifts.size(); ++i)
        data.slots.push_back({gifts[i].piece, gifts[i].reward, SeasonGiftEventManager::IsDiscover(int(i)),
                              SeasonGiftEventManager::IsReceivedReward(int(i))});
    if (std::ranges::all_of(data.slots, &UIPanel_SeasonGiftEvent::Slot::isFound)) {
        data.head.desc = Say("screen.pass.done");
        data.head.button.clear();
    }
    constexpr std::size_t shown = 3;
    // Picks every second piece from the finest down: of 8 gifts the indices 7, 5 and 3. The
    // remainder keeps short lists in range, as 3 gifts give 2, 0 and 1. With no gifts the loop
    // doesn't run, so nothing is divided by zero.
    for (std::size_t i = 0; i < std::min(shown, gifts.size()); ++i)
        data.head.area.things.push_back(gifts[gifts.size() - 1 - 2 * i % gifts.size()].piece);
    return data;
}
// To what becomes the next one that he lacks.
void ShowTheWay() {
    const auto& gifts = SeasonGiftEventManager::Gifts();
    // Stops at the first gap, even if finer pieces are found already: with 0, 1 and 3 found it is
    // 2. When all are found it stays on the last one, so the index is valid for any list that
    // isn't empty.
    std::size_t next = 0;
    while (next + 1 < gifts.size() && SeasonGiftEventManager::IsDiscover(int(next))) ++next;
    UIManager::CloseAllUI();
    QuestFinder::Find(GameActionTypeID::Create, gifts[next].piece);
}
UIPanel_Tip_SeasonGiftEvent::Data HowItWorks() {
    const std::string chest = std::string("SN_CH_") + InSeason().letter;
    const auto& gifts = SeasonGiftEventManager::Gifts();
    // Without gifts there is neither a first piece nor a button action, so ShowTheWay, which needs
    // at least one gift, isn't handed out.
    if (gifts.empty()) return {};
    // The later example is the fourth piece, or the last one if there are fewer than four.
    const std::string first = gifts.front().piece, later = gifts[std::min<std::size_t>(3, gifts.size() - 1)].piece;
    return {{{{chest + "_Free", chest + "_Rich"}, Say("SeasonsEvent/Help1")},
             {{first, first, first}, Say("SeasonsEvent/Help2")},
             {{"CH_NPC", "BOX_B2", later}, Say("SeasonsEvent/Help3")}},
            ShowTheWay};
}
} // namespace

// Reads the level limit and the rewards, and pairs the rewards with the end of the season's chain.
// The season comes from month, so month has to be set before this is called. A row that is no
// reward, or more rewards than pieces, throws.
void SeasonGiftEventManager::ReadConfig() {
    const Json document = Json::Parse(Sheets::Config("Seasons_Event"));
    limitLevel = document.GetInt("unlock_lv");
    std::vector<RewardItem> rewards;
    for (const Json& row : document["rewards"].Items()) {
        RewardItem reward(row.GetString("item"));
        if (!reward) throw std::invalid_argument("Seasons_Event: \"" + row.GetString("item") + "\" is no reward");
        reward.Target = DefinitionUtils::ConvertEnumRewardTargetType(Text::Lower(row.GetString("target")));
        rewards.push_back(reward);
    }
    // The chain is found through its twelfth piece, for example SN_A12. If that has no definition
    // the chain is empty, and the size check below throws as soon as the sheet lists a reward.
    const auto* finest = MatchObjectDefinition::GetDefinition(std::string("SN_") + InSeason().letter + "12");
    const auto chain =
        finest ? DiscoveryChain::GetChainListByKeyChain(finest->locKey_Chain) : DiscoveryChain::Members();
    if (chain.size() < rewards.size()) throw std::invalid_argument("Seasons_Event: more rewards than decorations");
    // The old list goes only after the checks above have passed, so a bad sheet leaves it as it
    // was.
    gifts.clear();
    // The rewards are laid against the last pieces of the chain: with 12 pieces and 5 rewards, the
    // first reward belongs to chain[7] and the last to chain[11].
    for (std::size_t i = 0; i < rewards.size(); ++i)
        gifts.push_back({chain[chain.size() - rewards.size() + i]->PrefabName, rewards[i]});
}
// What nobody took of the last month's presents is given. Whoever hears of that asks here again: by then the new month
// has begun.
void SeasonGiftEventManager::Begin(DateTime now) {
    // Gathered before anything is cleared, because IsDiscover and IsReceivedReward read the very
    // lists that are emptied below.
    std::vector<RewardItem> left;
    for (int i = 0; i < int(gifts.size()); ++i)
        if (IsDiscover(i) && !IsReceivedReward(i)) left.push_back(gifts[std::size_t(i)].reward);
    // The record takes the UTC month, not the local one. With it set before the grants, a
    // TryClearData called during them finds the month current and doesn't begin it a second time.
    month = now.Month();
    year = now.Year();
    received.clear();
    found.clear();
    gifts.clear();
    AutoCommit::Soon();
    CommitTogether([&] {
        for (const RewardItem& gift : left)
            if (UIHelper::GetCurrencyIDByString(gift.PrefabName) != CurrencyID::NONE)
                Rewards::Grant({gift}, EnumEconEarnType::REWARDED);
            else
                Rewards::Owe(gift); // comes by balloon
        return !left.empty();
    });
}
// The month lasts until it is over where the player is; the next one begins when it has begun for all.
void SeasonGiftEventManager::TryClearData() {
    const DateTime now = TimerService::UtcNow();
    // In December the division adds the year and the remainder gives January: 12 / 12 = 1 and 12 %
    // 12 + 1 = 1. In the other months the division gives 0.
    const DateTime next(now.Year() + now.Month() / 12, now.Month() % 12 + 1, 1); // a clock that was ahead began it
    const DateTime may[] = {now, Clock::ToLocal(now), next};
    // A record without a year takes that of the first of the three moments whose month matches. If
    // none matches the year stays 0, and the record counts as over.
    if (const auto known = std::ranges::find(may, month, &DateTime::Month); year == 0 && known != std::end(may))
        year = known->Year();
    // The record stays as long as it fits one of the three moments. At 02:00 UTC on 1 June it is
    // still 31 May for a player five hours behind, so his May goes on until his own midnight.
    const bool isOver = std::ranges::none_of(may, [this](DateTime moment) { return IsOf(moment); });
    Guarded("SeasonGiftEventManager", [&] {
        // The list for the saved month has to be there before Begin, which looks up in it what is
        // still owed.
        if (gifts.empty()) ReadConfig();
        // While no sheet tells what he has earned, the next month waits.
        if (!isOver || (gifts.empty() && !found.empty())) return;
        Begin(now);
        // Begin has emptied the list and set the new month, so this reading yields the pieces of
        // the new season.
        ReadConfig();
    });
}
Season SeasonGiftEventManager::GetSeason() {
    // Only the month varies here; year and day are fixed. Before the first month has begun, month
    // is 0 and January stands in for it.
    return ::GetSeason(DateTime(2000, std::max(1, Instance().month), 1));
}
DateTime SeasonGiftEventManager::EndTime() {
    const DateTime now = Clock::ToLocal(TimerService::UtcNow());
    // Reckoned in local time and turned into UTC at the end. In December next is 1, which also
    // adds one to the year.
    const int next = now.Month() % 12 + 1;
    return Clock::ToUtc(DateTime(now.Year() + (next == 1), next, 1));
}
bool SeasonGiftEventManager::IsOpen() {
    SeasonGiftEventManager& event = Instance();
    // Asking has an effect: it may load the gifts or begin a new month, and the conditions below
    // rely on both.
    event.TryClearData();
    // The record must fit the local month too. Where 1 June has begun locally while UTC still has
    // 31 May, the May record is kept but the event is closed until UTC reaches June.
    return !event.gifts.empty() && Game::InAHomeArea() && PlayerLevel() >= event.limitLevel &&
           event.IsOf(Clock::ToLocal(TimerService::UtcNow()));
}

bool SeasonGiftEventManager::IsDiscover(int index) {
    const SeasonGiftEventManager& event = Instance();
    // The index isn't checked, so it has to lie within gifts. Pieces are compared by name, which
    // makes the order of found irrelevant.
    return Contains(event.found, event.gifts[std::size_t(index)].piece);
}
bool SeasonGiftEventManager::IsReceivedReward(int index) {
    const auto& received = Instance().received;
    // The list may be shorter than gifts, as it is empty when a month begins; whatever lies past
    // its end isn't taken. A negative index turns into a huge one and gives false as well.
    return std::size_t(index) < received.size() && received[std::size_t(index)];
}
int SeasonGiftEventManager::CountReady() {
    int ready = 0;
    for (int i = 0; i < int(Gifts().size()); ++i) ready += IsDiscover(i) && !IsReceivedReward(i);
    return ready;
}
void SeasonGiftEventManager::ReceiveReward(int index, const Rewards::From& from) {
    SeasonGiftEventManager& event = Instance();
    // The range check has to come first, since IsDiscover indexes gifts unchecked.
    if (std::size_t(index) >= event.gifts.size() || !IsDiscover(index) || IsReceivedReward(index)) return;
    // Grows the list if needed and never shortens it, so marks already saved are kept.
    event.received.resize(std::max(event.received.size(), event.gifts.size()));
    // Marked before the reward is sent, so a second call for this index is turned away from here
    // on.
    event.received[std::size_t(index)] = true;
    Rewards::Send({event.gifts[std::size_t(index)].reward}, EnumEconEarnType::REWARDED, from);
    Commit();
    MainScreen::Refresh();
}

void SeasonGiftEventManager::UpdateDiscover(const std::string& name) {
    // This runs for each object created, so the cheap test of the prefix comes before the clock
    // and the lists.
    if (!name.starts_with("SN_")) return;
    TryClearData();
    // TryClearData has loaded the current list by now. Pieces without a present are passed over,
    // and a piece made again is noted only once.
    if (!Contains(gifts, name, &Gift::piece) || Contains(found, name)) return;
    found.push_back(name);
    AutoCommit::Soon();
    MainScreen::Refresh();
}

void SeasonGiftEventManager::Install() {
    SavedModules::Add<SeasonGiftEventManager>("mk_seasongift");
    DrawnObject::OnCreated->Connect([](const DrawnObject& made) { Instance().UpdateDiscover(made.GetPrefabName()); });
    UIManager::Add<UIPanel_SeasonGiftEvent>(Now);
    UIManager::Add<UIPanel_Tip_SeasonGiftEvent>(HowItWorks);
    MainScreen::AddIcon({.name = "btn_SeasonGift",
                         .called = [] { return Say(InSeason().title); },
                         .word = "screen.main.gifts",
                         .rank = MainScreen::Events + 50,
                         .open = IsOpen,
                         .ends = [] { return std::optional(EndTime()); },
                         .dot = CountReady,
                         .tap = "UIPanel_SeasonGiftEvent",
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             // Handed over as functions, not as values: each call answers for the
                             // month and list of that moment, with an empty name while there are
                             // no gifts.
                             const auto finest = [] { return Gifts().empty() ? "" : Gifts().back().piece; };
                             const auto land = [] { return InSeason().scenery; };
                             return parent.Add<LiveIcon>(name, {LiveIcon::Side, LiveIcon::Side}, finest, land);
                         }});
}
