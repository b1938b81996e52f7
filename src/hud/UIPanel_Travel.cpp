/*
 * Collects the areas that can be travelled to, shows those not yet over as cards, and sends the
 * player to the one he picks. Features enter areas and news; AllOpen asks for the areas anew at
 * each call, and the cards, the count and the beckoning button all build on it. A tap on a card
 * goes through Go, which checks level and time, then the card's TakeIn, then SetOut, which enters
 * the level. Meanwhile readyGo holds off a second trip, a rebuild and the close button.
 */
#include "hud/UIPanel_Travel.h"
#include "board/Board.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/LevelData.h"
#include "engine/Moments.h"
#include "engine/Registry.h"
#include "engine/Routine.h"
#include "fog/balloons/BalloonView.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "hud/UI_Travel_CardItem.h"
#include "levels/Level.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "persistence/Player.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"

namespace {
using AreaInfo = UIPanel_Travel::AreaInfo;
using News = UIPanel_Travel::News;
constexpr const char *ButtonName = "btn_travel", *Balloon = "Air_Balloon";
constexpr float BetweenCalls = 25;
// Functions instead of fixed entries, so an area can change or be absent from one call to the
// next.
PerRun<std::vector<std::function<std::optional<AreaInfo>()>>> areas;
const Registry<News> allNews{"news of other areas"};

std::vector<AreaInfo> AllOpen() {
    std::vector<AreaInfo> open;
    // Areas without a time stay; the others drop out at the very moment of their end. One that has
    // yet to begin is kept and gets its card.
    for (const auto& find : *areas)
        if (auto area = find(); area && (!area->when || TimerService::UtcNow() < area->when->end))
            open.push_back(std::move(*area));
    return open;
}
bool HasBegun(const AreaInfo& area) {
    // AllOpen has already dropped what is over, so for its areas a no here means not yet begun.
    return !area.when || area.when->IsOn(TimerService::UtcNow());
}
bool HasLevel(const AreaInfo& area) {
    return PlayerLevel() >= area.level;
}
bool MayEnter(const AreaInfo& area) {
    return HasLevel(area) && HasBegun(area);
}
// What features have to say of an area, and what balloons will bring.
std::vector<std::string> NewsOf(const AreaInfo& area) {
    std::vector<std::string> pictures;
    if (!BringSceneRewards::Instance().GetRewardsByTarget(area.owed).empty()) pictures.push_back(Balloon);
    for (const auto& [key, news] : allNews)
        if (news.levelId == area.levelId && news.waits()) pictures.push_back(news.picture);
    return pictures;
}
bool IsCalled() {
    return std::ranges::any_of(AllOpen(), [](const AreaInfo& area) {
        return MayEnter(area) && Game::CurrentLevelID() != area.levelId && !NewsOf(area).empty();
    });
}
Routine Beckon() {
    while (true) {
        co_await Seconds{BetweenCalls};
        // Looked up anew each round, as the button may have gone or been replaced during the 25
        // seconds.
        const Ref<Widget> button = FlyTargets::Find(ButtonName);
        if (button && Game::InAHomeArea() && !UIManager::HasUI() && !GuideGate::IsTutoring() && IsCalled())
            Tween::PunchScale(button->GetObject(), "Punch", 1, {0.2f, 0.2f});
    }
}
} // namespace

void UIPanel_Travel::AddArea(AreaInfo area) {
    AddArea([area = std::move(area)] { return std::optional(area); });
}
void UIPanel_Travel::AddArea(std::function<std::optional<AreaInfo>()> area) {
    areas->push_back(std::move(area));
}
void UIPanel_Travel::AddNews(News news) {
    // Area and picture together make the key, so one area can have several news if their pictures
    // differ.
    std::string key = news.levelId + " " + news.picture;
    allNews.Enter(std::move(key), std::move(news));
}
int UIPanel_Travel::CountOpen() {
    return int(std::ranges::count_if(AllOpen(), MayEnter));
}

void UIPanel_Travel::InitPanel() {
    readyGo = false; // built anew, as on a turned screen, it has lost the balloon that was about to leave
    constexpr float widest = 440, around = 186;
    const std::vector<AreaInfo> open = AllOpen();
    const float count = float(open.size());
    // Each card takes its width plus one gap. Solved for the card, this makes the window at most
    // 100 narrower than the panel; with few areas the 440 limits it first.
    const float card = std::min(widest, (size.x - 100 - 2 * Skin::Padding) / count - Skin::Cards);
    Rect room =
        AddWindow({count * (card + Skin::Cards) + 2 * Skin::Padding, UI_Travel_CardItem::HeightOf(card) + around},
                  Look::Leaf, Say("screen.travel.title"));
    Container().Add<Label>("label_DescDown", room.CutBottom(36, 14), Say("screen.travel.hint"),
                           Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    const std::vector<Rect> places = room.Columns(int(open.size()), Skin::Cards);
    for (std::size_t i = 0; i < open.size(); ++i) AddCard(places[i], open[i]);
}
void UIPanel_Travel::AddCard(const Rect& place, const AreaInfo& area) {
    const bool isHere = Game::CurrentLevelID() == area.levelId, isLocked = !HasLevel(area);
    // The go handler copies the area, because the list it comes from ends with InitPanel.
    UI_Travel_CardItem::Data card{.name = Say(area.title),
                                  .desc = Say(isLocked && area.asleep ? area.asleep : area.desc),
                                  .area = area.look,
                                  .isHere = isHere,
                                  .go = [this, area] { Go(area); },
                                  .changed = [this] { LookAgain(); }};
    if (area.when) card.start = area.when->start, card.end = area.when->end;
    if (isLocked) card.locked = Say("common.message.level", area.level);
    using Fog = AreaLook::Fog;
    // A missing level outweighs the time: a locked area lies in thick fog even if its event is
    // running.
    card.area.fog = isLocked ? Fog::Thick : HasBegun(area) ? Fog::None : Fog::Lifting;
    if (!isHere && MayEnter(area)) {
        card.news = NewsOf(area);
        // The erase must stand first. Behind the || it would be skipped when an aircraft exists,
        // and the balloon would show among the news as well as on the card.
        const bool isBrought = std::erase(card.news, Balloon) > 0 || Level::IsAircraftExist(area.levelId);
        if (isBrought) card.balloon = area.owed;
        card.cargo = BringSceneRewards::Instance().GetRewardsByTarget(area.owed);
        if (!area.sign.empty()) card.news.push_back(area.sign);
        if (Globals::IsEnergyCanUsed(area.levelId))
            card.news.emplace_back(UIHelper::GetPrefabNameByCurrencyID(*Globals::EnergyOf(area.levelId)));
    }
    // Named by its levelId, by which Go finds the card again.
    auto& item = Container().Add<UI_Travel_CardItem>(area.levelId, place, std::move(card));
    if (isLocked && area.preview)
        item.onClick = [panel = area.preview] { UIManager::OpenUIPanel(panel, UILayer::Popup); };
}

// An event has begun, or is over.
void UIPanel_Travel::LookAgain() {
    // A rebuild now would destroy the card whose balloon is about to leave, and InitPanel would
    // clear the flag.
    if (readyGo) return;
    for (Object* part : Container().GetObject().Children()) Scene::Instance().Destroy(*part);
    InitPanel();
}

// Once: the board is saved and leaves meanwhile.
void UIPanel_Travel::Go(const AreaInfo& area) {
    if (!HasLevel(area)) return Toast::ShowTip(Say(area.locked, area.level, Say(area.title)), InfoTextColorID::Red);
    if (readyGo) return;
    if (!HasBegun(area))
        return Toast::ShowTip(Say("message.error.fogLock") + Say("window.wait.message"), InfoTextColorID::Red);
    // Set before the card starts, so a second tap ends at the check above.
    readyGo = true;
    const Ref<Object> card = Container().GetObject().Find(area.levelId);
    card->Get<UI_Travel_CardItem>()->TakeIn([this, id = area.levelId] { SetOut(id); });
}
void UIPanel_Travel::SetOut(const std::string& levelId) {
    // If the level isn't entered the flag falls back to false, and the player can choose again or
    // close the panel.
    readyGo = Level::EnterLevelAndChargeEnergy(levelId);
}
void UIPanel_Travel::CloseBtnClickedEvent() {
    if (!readyGo) PopupUIBase::CloseBtnClickedEvent();
}

void UIPanel_Travel::Install() {
    Templates::Add<UIPanel_Travel>();
    AddArea({.levelId = std::string(Level::LevelHomeID),
             .title = "window.navigation.islandcard.MainIsland.title",
             .desc = "window.navigation.islandcard.MainIsland.description",
             .look = {"Cell_Grass", {"A7", "NPC_A", "PR_C5"}, CloudKind::Sleepy}});
    // Home is itself in the list, so more than one means there is somewhere to go. In an away
    // level the button shows whatever the count.
    MainScreen::AddIcon({.icon = "icon_Travel",
                         .name = ButtonName,
                         .title = "screen.main.travel",
                         .place = MainScreen::Place::LowerLeft,
                         .rank = 10,
                         .area = MainScreen::Everywhere,
                         .open = [] { return Game::InAwayLevel() || CountOpen() > 1; },
                         .tap = "UIPanel_Travel"});
    Moments::Enter("main screen", "calls from elsewhere",
                   [] { Routines::Instance().Start(*Board::Current(), Beckon()); });
}
