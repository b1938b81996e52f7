#include "hud/UIPanel_Travel.h"
#include "board/Board.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "engine/Moments.h"
#include "engine/Registry.h"
#include "engine/Routine.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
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
constexpr int LittleEnergy = 4;
const Registry<AreaInfo> areas{"areas to travel to"};
const Registry<News> allNews{"news of other areas"};

std::vector<const AreaInfo*> AllOpen() {
    std::vector<const AreaInfo*> open;
    for (const auto& [level, area] : areas)
        if (!area.open || area.open()) open.push_back(&area);
    return open;
}
bool MayEnter(const AreaInfo& area) {
    return QZUserModel::Player::Instance().curentLevel >= area.level;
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
    return std::ranges::any_of(AllOpen(), [](const AreaInfo* area) {
        return MayEnter(*area) && Game::CurrentLevelID() != area->levelId && !NewsOf(*area).empty();
    });
}
Routine Beckon() {
    while (true) {
        co_await Seconds{BetweenCalls};
        const Ref<Widget> button = FlyTargets::Find(ButtonName);
        if (button && Game::InAHomeArea() && !UIManager::HasUI() && !GuideGate::IsTutoring() && IsCalled())
            Tween::PunchScale(button->GetObject(), "Punch", 1, {0.2f, 0.2f});
    }
}
} // namespace

void UIPanel_Travel::AddArea(AreaInfo area) {
    std::string level = area.levelId;
    areas.Enter(std::move(level), std::move(area));
}
void UIPanel_Travel::AddNews(News news) {
    std::string key = news.levelId + " " + news.picture;
    allNews.Enter(std::move(key), std::move(news));
}
int UIPanel_Travel::CountOpen() {
    return int(std::ranges::count_if(AllOpen(), [](const AreaInfo* area) { return MayEnter(*area); }));
}

void UIPanel_Travel::InitPanel() {
    constexpr float widest = 420;
    const std::vector<const AreaInfo*> open = AllOpen();
    const float count = float(open.size());
    Rect room = AddWindow({count * (widest + Skin::Cards) + 2 * Skin::Padding, 800}, Look::Leaf,
                          ScriptLocalization::Get("screen.travel.title"));
    Container().Add<Label>("label_DescDown", room.CutBottom(44, 12), ScriptLocalization::Get("screen.travel.hint"),
                           Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    const std::vector<Rect> places = room.Columns(int(open.size()), Skin::Cards);
    for (std::size_t i = 0; i < open.size(); ++i) AddCard(places[i], *open[i]);
}
void UIPanel_Travel::AddCard(const Rect& place, const AreaInfo& area) {
    const bool isHere = Game::CurrentLevelID() == area.levelId, isLocked = !MayEnter(area);
    const Look look = isHere ? Look::CardGold : isLocked ? Look::CardOff : Look::Card;
    Pane& card = Container().Add<Pane>(area.levelId, place, Skin::Style(look));
    Rect inside = card.Area().Inside(20, 18);
    inside.CutBottom(8);
    const Rect foot = inside.CutBottom(84, 14);
    const char* word = isHere     ? "screen.travel.here"
                       : isLocked ? "window.navigation.button.locked"
                                  : "screen.travel.go";
    card.Add<Label>("label_Name", inside.CutTop(52, 6), ScriptLocalization::Get(area.title), Skin::Dark(Skin::Speech));
    card.Add<Label>("label_Desc", inside.CutBottom(96, 6), ScriptLocalization::Get(area.desc),
                    Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    Thing& picture = card.Add<Thing>("sprite_Icon", inside, area.icon);
    picture.hasGlow = !isLocked;
    picture.tint.grey = isLocked ? 0.85f : 0;
    if (!isHere && !isLocked) AddCorner(card, inside, area);
    if (isHere)
        card.Add<Label>("label_Here", foot, ScriptLocalization::Get(word), Skin::Dark(Skin::Value));
    else
        card.Add<PushButton>("btn_Go", foot, isLocked ? Look::Off : Look::Leaf, ScriptLocalization::Get(word)).onClick =
            [this, &area] { Go(area); };
}

void UIPanel_Travel::AddCorner(Pane& card, Rect room, const AreaInfo& area) {
    constexpr float side = 84, gap = 8;
    std::vector<std::string> news = NewsOf(area);
    if (std::ranges::find(news, Balloon) == news.end() && Level::IsAircraftExist(area.levelId)) news.push_back(Balloon);
    if (area.levelId == Level::LevelHomeID && Currencies::GetCurrencyAmount(CurrencyID::Energy) > LittleEnergy)
        news.push_back("icon_Energy");
    Rect column = room.AtRight(side);
    for (const std::string& picture : news) {
        Pane& plate = card.Add<Pane>(picture, column.CutTop(side, gap), Skin::Style(Look::Round));
        plate.Add<Thing>("picture", plate.Area().Inside(12), picture);
    }
}

// Once: the board is saved and leaves meanwhile.
void UIPanel_Travel::Go(const AreaInfo& area) {
    if (!MayEnter(area)) {
        if (area.locked) Toast::ShowTip(ScriptLocalization::Get(area.locked, area.level), InfoTextColorID::Red);
        return;
    }
    if (readyGo) return;
    readyGo = Level::EnterLevelAndChargeEnergy(area.levelId);
}
void UIPanel_Travel::CloseBtnClickedEvent() {
    if (!readyGo) PopupUIBase::CloseBtnClickedEvent();
}

void UIPanel_Travel::Install() {
    Templates::Add<UIPanel_Travel>();
    AddArea({.levelId = std::string(Level::LevelHomeID),
             .title = "window.navigation.islandcard.MainIsland.title",
             .desc = "window.navigation.islandcard.MainIsland.description",
             .icon = "A6"});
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
