/*
 * Offers a short daily list of gifts for watching films, counts the films and gifts of each, and
 * shows them as a row of cards. The list is built when needed from the remote document and the
 * saved counts; RefreshData drops both when the day changes, so whoever reads the list goes
 * through it first. A tap runs Watch, which checks the offer and starts the film. Seen then counts
 * the film, gives what is due and refreshes the panel. Loading fills the saved counts alone, and
 * saving lays the live ones over them.
 */
#include "energy_ads/ADShopSystem.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "foundation/Convert.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/LiveIcon.h"
#include "ui/AdManager.h"
#include "ui/GiveReward.h"
#include "ui/TimePill.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Key = "adshop";
std::string FilmKey(const std::string& task) {
    return "ADShop_" + task;
}
} // namespace

// ---- The list, and how far the player is

void ADShopSystem::RefreshData() {
    const DateTime now = TimerService::UtcNow();
    // While the remote time is dirty no new day begins, so the old counts stay in force until
    // then.
    const bool isNewDay = !TimerService::IsRemoteTimeDirty() && !TimerService::IsToday(lastWatchDateTime);
    if (isNewDay) {
        saved.clear();
        tasks.clear();
        lastWatchDateTime = now;
    }
    // Once the list is built, the live counts are in the tasks. Building it again from saved would
    // bring back older numbers. An empty list is tried again at the next call.
    if (!tasks.empty()) return;
    static constexpr int most = 9;
    for (int number = 0; number < most; ++number) {
        const std::string key = "item" + std::to_string(number);
        const Json& row = RemoteConfig::Document("ad_shop")[key];
        ADShop_Task task{
            .taskKey = key, .needwatchTimes = row.GetInt("time"), .limitCollectTimes = row.GetInt("limit")};
        // Besides leaving out rows that offer nothing, this keeps needwatchTimes from being 0
        // where Seen and Now divide by it.
        if (task.needwatchTimes < 1 || task.limitCollectTimes < 1) continue;
        task.todayTotalWatchADTimes = saved[key].watched;
        task.todayTotalCollectTimes = saved[key].collected;
        tasks.push_back(std::move(task));
    }
}
// Some gifts are drawn by chance. That is done when somebody looks at them.
const std::vector<ADShopSystem::ADShop_Task>& ADShopSystem::Tasks() {
    ADShopSystem& my = Instance();
    my.RefreshData();
    for (ADShop_Task& task : my.tasks)
        if (task.rewardItems.empty())
            task.rewardItems =
                DrawGoods(RemoteConfig::Document("ad_shop")[task.taskKey], "bonus", "Deserialize_AD_SHOP");
    // A task without gifts leaves the list, but its counts stay in saved, so SaveData still writes
    // them.
    std::erase_if(my.tasks, [](const ADShop_Task& task) { return task.rewardItems.empty(); });
    return my.tasks;
}
// Goes through Tasks(), so the day is checked and the gifts are drawn before the search. The
// pointer leads into the vector: it is good until the list is next cleared or thinned out, and
// must not be kept.
ADShopSystem::ADShop_Task* ADShopSystem::Find(const std::string& taskKey) {
    Tasks();
    const auto task = std::ranges::find(tasks, taskKey, &ADShop_Task::taskKey);
    return task == tasks.end() ? nullptr : &*task;
}
bool ADShopSystem::IsShowADShop() {
    Instance().RefreshData();
    // An empty list counts as finished, so the answer is then no.
    return !std::ranges::all_of(Instance().tasks, &ADShop_Task::IsFinished);
}

// {"task": ["item1;1;0"], "date": "638..."}: films seen, gifts taken, and the day.
void ADShopSystem::SaveData() const {
    // Starts from what was loaded, so that saving before the list is built, or with a task missing
    // from it, doesn't lose counts.
    std::map<std::string, Counted> counted = saved;
    for (const ADShop_Task& task : tasks)
        counted[task.taskKey] = {task.todayTotalWatchADTimes, task.todayTotalCollectTimes};
    Json::List rows;
    for (const auto& [key, count] : counted)
        rows.push_back(key + ";" + std::to_string(count.watched) + ";" + std::to_string(count.collected));
    PlayerDataPrefs::Instance().SetString(
        Key, Json(Json::Object{{"task", rows}, {"date", std::to_string(lastWatchDateTime.Ticks())}}).Write());
}
void ADShopSystem::LoadData() {
    const std::string text = PlayerDataPrefs::Instance().GetString(Key);
    if (text.empty()) return;
    const Json record = Json::Parse(text);
    lastWatchDateTime = DateTime::FromTicks(ConvertExtensions::Long(record["date"].ToText()));
    // Fills saved and not the tasks; the numbers reach them when RefreshData builds the list. A
    // row without exactly three parts is skipped, and a negative count becomes 0.
    for (const Json& row : record["task"].Items()) {
        const std::string written = row.ToText();
        const auto parts = Text::Split(written, ';');
        if (parts.size() != 3) continue;
        saved[std::string(parts[0])] = {std::max(0, ConvertExtensions::Int(parts[1])),
                                        std::max(0, ConvertExtensions::Int(parts[2]))};
    }
}

// ---- Films

DateTime ADShopSystem::NextFilm(const ADShop_Task& task) {
    // An interval of 1 or less is replaced by 300 seconds.
    const int wanted = RemoteConfig::Int("ad_shop_cd", 300, 300), interval = wanted > 1 ? wanted : 300;
    const DateTime now = TimerService::UtcNow();
    if (AdManager::JustifyCanWatchADNow(FilmKey(task.taskKey), interval, now)) return {};
    // Reading the time without a check relies on a refusal above meaning that a last film is on
    // record.
    return *AdManager::TryGetLastWatchDateTime(FilmKey(task.taskKey)) + interval;
}
void ADShopSystem::Watch(const std::string& taskKey, const Rewards::From& from) {
    // Shared by both callbacks: gives writes the day and a copy of the task, and Seen gets them
    // after the film, even if the list was rebuilt meanwhile.
    const auto offered = std::make_shared<std::pair<DateTime, ADShop_Task>>(); // when the film begins
    const auto gives = [=]() -> std::vector<RewardItem> {
        const ADShop_Task* task = Instance().Find(taskKey);
        if (!task || task->IsFinished() || NextFilm(*task) > TimerService::UtcNow()) return {};
        *offered = {TimerService::Today(), *task};
        return task->rewardItems;
    };
    if (gives().empty()) return;
    AdManager::PlayAd(AdManager::ADTag::ADShop, [=] { Seen(offered->first, offered->second, from); }, {.gives = gives});
}
// A film that ends on the next day brings what it was watched for, and counts for the day before.
void ADShopSystem::Seen(DateTime day, ADShop_Task offered, const Rewards::From& from) {
    AdManager::SaveAD_DateTime(FilmKey(offered.taskKey), TimerService::UtcNow());
    // On another day the copy is counted instead. The gift can still be given, but the new day's
    // numbers stay as they are.
    ADShop_Task* task = day == TimerService::Today() ? Instance().Find(offered.taskKey) : nullptr;
    if (!task) task = &offered;
    ++task->todayTotalWatchADTimes;
    // The notice of a film shows him the gift alone, not how many films it takes.
    const auto isOpen = [](const char* panel) { return bool(UIManager::GetUIByPrefabName(panel)); };
    const bool isPromised = isOpen("UIPanel_TopNoticeBar") && !isOpen("UIPanel_ADShop");
    // With 3 films for a gift, the third makes 3 / 3 = 1, more than 0 taken, and the gift comes;
    // the fourth still makes 1 and brings nothing. A promised gift comes after the first film and
    // is counted as taken, so the next one is due at the sixth.
    if (!task->IsFinished() &&
        (isPromised || task->todayTotalCollectTimes < task->todayTotalWatchADTimes / task->needwatchTimes)) {
        ++task->todayTotalCollectTimes;
        UIGlobal::GiveReward_WithTip(task->rewardItems, from);
    }
    OfferPanel::ShowWhatIsTrue<UIPanel_ADShop>();
}

void ADShopSystem::Install() {
    SavedModules::Add(
        {.key = Key, .saveValues = [] { Instance().SaveData(); }, .loadValues = [] { Instance().LoadData(); }});
    UIManager::Add<UIPanel_ADShop>(UIPanel_ADShop::Now);
    MainScreen::AddIcon({.name = "btn_ADShop",
                         .title = "screen.ad.title",
                         .word = "screen.main.films",
                         .rank = MainScreen::Always + 40,
                         .open =
                             [] {
                                 return PlayerLevel() >= AdManager::FromLevel &&
                                        GameNetConfig::ConfigSetting().GetBool("open_adshop_task") &&
                                        AdManager::EnableAllWatchAD() && IsShowADShop();
                             },
                         .ends = [] { return std::optional(TimerService::Tomorrow()); },
                         .tap = "UIPanel_ADShop",
                         .make = LiveIcon::Maker("icon_ADShop", Scenery::Dusk)});
}

// ---- The panel

UIPanel_ADShop::Data UIPanel_ADShop::Now() {
    Data data{.offer = {.title = Say("screen.ad.title"), .hero = "icon_ADShop", .scenery = Scenery::Dusk},
              .end = TimerService::Tomorrow()};
    // The panel that is already open tells which cards he has seen, so this must be read before
    // its data is replaced.
    const Ref<UIPanel_ADShop> open = UIManager::TryGetUI<UIPanel_ADShop>();
    for (const ADShopSystem::ADShop_Task& task : ADShopSystem::Tasks()) {
        // What is used up stays under his eyes, but isn't there when he comes again.
        if (task.IsFinished() && (!open || !Contains(open->data.keys, task.taskKey))) continue;
        data.keys.push_back(task.taskKey);
        // Shows the films towards the next gift: with 3 needed, 4 watched reads 1/3. A finished
        // task shows 3/3, where the remainder could be 0.
        const int need = task.needwatchTimes, watched = task.IsFinished() ? need : task.todayTotalWatchADTimes % need;
        std::string names; // money has none
        for (const RewardItem& gift : task.rewardItems)
            if (const auto* thing = MatchObjectDefinition::GetDefinition(gift.PrefabName))
                names += (names.empty() ? "" : ", ") + thing->Name();
        Pack pack{.name = std::move(names),
                  .note = Say("window.RVShop.WatchNum") + " " + std::to_string(watched) + "/" + std::to_string(need),
                  .rewards = task.rewardItems};
        if (const DateTime next = ADShopSystem::NextFilm(task); task.IsFinished())
            pack.state = Pack::State::Taken;
        else if (next > TimerService::UtcNow())
            pack.time = {.end = next, .atEnd = ShowWhatIsTrue<UIPanel_ADShop>};
        else {
            pack.button = "<sprite name=icon_AD>" + Say("common.button.ad");
            pack.buttonLook = Look::Sky;
            pack.dot = "!";
            pack.takeFrom = [key = task.taskKey](const Rewards::From& from) { ADShopSystem::Watch(key, from); };
        }
        data.tasks.push_back(std::move(pack));
    }
    return data;
}
void UIPanel_ADShop::InitPanel() {
    const Rect room = AddOffer(data.offer, {Wide.x, 710});
    constexpr float least = 224, widest = 320; // of a card: a few share the room
    const auto count = float(std::max<std::size_t>(1, data.tasks.size()));
    // Solves the total width below for the card, then keeps it within bounds. If the gap were 10
    // and the room 1000, four cards would get 990 / 4 - 10 = 237.5; five would get 188, which is
    // raised to 224, and the row scrolls.
    const float card = std::clamp((room.Width() - Skin::Cards) / count - Skin::Cards, least, widest);
    const float all = count * (card + Skin::Cards) + Skin::Cards;
    // Few cards make the view narrower than the room, which keeps them in the middle. Cards read
    // data.tasks when they are shown, so a refresh need only set the count.
    list = Container().Add<LongList<PackCard>>(
        "scrollView", room.Middle(std::min(room.Width(), all), room.Height()), Vec2{card, 0},
        [this](PackCard& card, int i) { ShowPack(card, data.tasks[std::size_t(i)]); }, ScrollView::Along::Horizontal);
}
void UIPanel_ADShop::OnRefresh() {
    list->SetCount(data.tasks.size());
    const Countdown::How day{.end = data.end, .form = MainScreen::TimeLeft, .atEnd = [this] { Refresh(); }};
    const Rect foot = Rect(stage).CutBottom(TimePill::Height);
    Countdown::On(Container().GetOrAdd<TimePill>("countDownLabel", foot, day), day);
}
