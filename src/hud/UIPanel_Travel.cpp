#include "hud/UIPanel_Travel.h"
#include "engine/Registry.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "levels/Level.h"
#include "persistence/Player.h"
#include "ui/Toast.h"

namespace {
using AreaInfo = UIPanel_Travel::AreaInfo;
const Registry<AreaInfo> areas{"areas to travel to"};

std::vector<const AreaInfo*> AllOpen() {
    std::vector<const AreaInfo*> open;
    for (const auto& [level, area] : areas)
        if (!area.open || area.open()) open.push_back(&area);
    return open;
}
bool MayEnter(const AreaInfo& area) {
    return QZUserModel::Player::Instance().curentLevel >= area.level;
}
} // namespace

void UIPanel_Travel::AddArea(AreaInfo area) {
    std::string level = area.levelId;
    areas.Enter(std::move(level), std::move(area));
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
    if (isHere)
        card.Add<Label>("label_Here", foot, ScriptLocalization::Get(word), Skin::Dark(Skin::Value));
    else
        card.Add<PushButton>("btn_Go", foot, isLocked ? Look::Off : Look::Leaf, ScriptLocalization::Get(word)).onClick =
            [this, &area] { Go(area); };
}

// Once: the board is saved and leaves meanwhile.
void UIPanel_Travel::Go(const AreaInfo& area) {
    if (!MayEnter(area)) {
        if (area.locked) Toast::ShowTip(ScriptLocalization::Get(area.locked, area.level));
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
                         .name = "btn_travel",
                         .title = "screen.main.travel",
                         .place = MainScreen::Place::LowerLeft,
                         .rank = 10,
                         .area = MainScreen::Everywhere,
                         .open = [] { return Game::InAwayLevel() || CountOpen() > 1; },
                         .tap = "UIPanel_Travel"});
}
