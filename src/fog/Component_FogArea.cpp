/*
 * Makes one object for each fog group on the board, which shows what the fog waits for and sees it
 * off when it opens. LayAll builds them from the fog map and keeps them in areas, and Look works
 * out whether one is seen and what its lock says. A tap goes through Tapped and AskToClear to
 * ToClearFog, which charges and calls Unfog. Unfog clears the map, and FogMap::OnCleared then
 * brings Leave, also when the fog was cleared from elsewhere. Once Leave has set isGoing, looks,
 * taps and further clearing do nothing.
 */
#include "fog/Component_FogArea.h"
#include "board/CameraManager.h"
#include "board/GroundLook.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bubbles/ActionPopup.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "fog/FogClouds.h"
#include "fog/PremiumLand.h"
#include "fog/PremiumLandFogManager.h"
#include "fog/ZooFog.h"
#include "foundation/Game.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "motion/Tween.h"
#include "objects/Component_ArrowTip.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "ui/AudioManager.h"
#include "ui/GiveReward.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/Toast.h"

namespace {
// Must outlast the bursts in Leave, which are timed on this same object: the last of the five
// starts after 0.25 + 0.18 * 4 = 0.97 seconds.
constexpr float SecondsToLeave = 1.75f;

// Leave takes an entry out just before its object is destroyed. Until then LayAll makes no second
// area for the group.
PerLevel<std::map<FogGroupID, Ref<Component_FogArea>>> areas;

bool OnEventIsland() {
    return Game::InAnEventArea() || Game::InAnNpcEventArea();
}
CloudKind KindOf(const Component_FogArea& area) {
    // The first that fits wins: in an event area even sold land wears the island's clouds, and at
    // home sold land is golden even on a neighbour's shore.
    if (Game::InAnEventArea()) return *GroundLook::Here ? (*GroundLook::Here)->clouds : CloudKind::Rosy;
    if (area.PremiumLand()) return CloudKind::Golden;
    if (Game::InAHomeArea() && IslandNeighbour::IsLandFog(area.Group())) return CloudKind::Rosy;
    return Game::InAnZooArea() ? CloudKind::Hazy : CloudKind::Sleepy;
}
const char* BurstOf(const Component_FogArea& area) {
    if (area.IsKeyed()) return "ParticleRoot_FogCleared_CloudDungeon";
    return area.PremiumLand() ? "ParticleRoot_PremiumFogCleared" : ParticleSystemConfig::FogClearParticlePrefabName;
}
void ReportOpened(FogGroupID group) {
    const Board& board = *Board::Current();
    const Board::LandCellCountStats land = board.GetLandCellCountStats();
    const char* area = Game::InAHomeArea()     ? "home"
                       : Game::InAnZooArea()   ? "zoo"
                       : Game::InAnEventArea() ? "event"
                                               : "";
    // Counts the groups of the map as it was drawn. Less those still on the board, that gives the
    // opened ones: 20 drawn and 17 left report 3.
    const std::size_t drawn = FogMap(board.Map()).Groups().size();
    QZAnalyticsHelper::OnLandCellCountUpdate(area, land.unlocked, land.shown);
    QZAnalyticsHelper::OnUnFogCountUpdate(area, int(drawn - board.Fog().Groups().size()));
    QZAnalyticsHelper::AdjustEventTrack("event_fogs", {{"label", NameOf(group)}});
}
void PointAt(const Ref<DrawnObject>& thing) {
    // The callers pass on whatever a search found, so null is allowed and nothing is pointed at.
    if (!thing) return;
    Component_ArrowTip::Point(*thing, Component_ArrowTip::Seconds, ArrowState::CanTilt);
    CameraManager::Instance().SwoopTo(thing->Position2D());
}
// The neighbour whom the fog waits for is merged from what lies on the board.
void PointAtMakings(const MainFogDefinition& row) {
    const MatchObjectDefinition* neighbour = MatchObjectDefinition::GetDefinition(row.NPCName);
    if (neighbour && !row.HasNeighbour()) PointAt(DrawnObject::GetSceneObjTopLevelByBranchID(neighbour->ChainLocID()));
}
} // namespace

Ref<Component_FogArea> Component_FogArea::Of(FogGroupID group) {
    const auto found = areas->find(group);
    return found == areas->end() ? nullptr : found->second;
}
std::vector<Ref<Component_FogArea>> Component_FogArea::All() {
    // A list of its own, so that a loop over it isn't disturbed when areas changes meanwhile.
    std::vector<Ref<Component_FogArea>> all;
    for (const auto& [group, area] : *areas)
        if (area) all.push_back(area);
    return all;
}

// Picks the visible, unsold fog that is unlocked and whose price is over above and at most atMost:
// with 10 and 50, a price of 10 is out and one of 50 is in. Null if none fits.
Ref<Component_FogArea> Component_FogArea::Next(int above, int atMost) {
    Ref<Component_FogArea> found;
    std::pair<int, int> least;
    for (const Ref<Component_FogArea>& area : All()) {
        const MainFogDefinition* row = MainFogDefinition::GetDefinition(area->Group());
        const Goal* price = GoalManager::OfFog(area->Group());
        if (!row || !price || !row->IsMainFogUnlock() || !area->IsVisible() || area->PremiumLand() ||
            price->TimesToComplete <= above || price->TimesToComplete > atMost)
            continue;
        // The level counts before the price: level 4 for 50 goes before level 5 for 20.
        const std::pair rank(row->Level, price->TimesToComplete);
        // least starts as a pair of zeros, which no real rank would undercut, so the first find is
        // taken unasked.
        if (!found || rank < least) found = area, least = rank;
    }
    return found;
}
// A fog that can't be seen yet doesn't count, so false doesn't mean that the map is bare.
bool Component_FogArea::AnyLeft() {
    return std::ranges::any_of(
        All(), [](const Ref<Component_FogArea>& area) { return area->IsVisible() && !area->PremiumLand(); });
}

void Component_FogArea::LayAll() {
    Board& board = *Board::Current();
    // A group gets in only together with a ground cell, so no area has an empty list. Awake
    // divides by its size and Leave picks bursts from it, and both rely on that.
    std::map<FogGroupID, Cells> covered;
    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y)
            if (const FogGroupID group = board.Fog().GetFogGroupId(x, y);
                group != FogGroupID::NONE && board.IsGround(x, y) && !areas->contains(group))
                covered[group].push_back({x, y});
    // The clouds must be there before UpdateAll, as Look uses FogClouds::Current without a check.
    if (FogClouds::Current())
        FogClouds::Current()->LookAgain();
    else
        FogClouds::Lay(board);
    for (auto& [group, cells] : covered)
        Scene::Instance().Instantiate([&]() -> Object& {
            Object& object = board.GetObject().AddChild("Component_FogArea_" + NameOf(group));
            (*areas)[group] = object.Add<Component_FogArea>(group, std::move(cells));
            return object;
        });
    UpdateAll();
}
void Component_FogArea::UpdateAll() {
    for (const Ref<Component_FogArea>& area : All())
        if (area) Guarded("Component_FogArea.Look", [&] { area->Look(); });
}

Component_FogArea::Component_FogArea(FogGroupID group, Cells cells) : group(group), cells(std::move(cells)) {}
// It stands on the cell that is nearest to the middle of all.
void Component_FogArea::Awake() {
    const auto at = [](const auto& cell) {
        return Board::MapGridToWorld({float(cell.first) + 0.5f, float(cell.second) + 0.5f});
    };
    Vec2 sum;
    for (const auto& cell : cells) sum = sum + at(cell);
    // The average alone may lie outside a bent or ring-shaped group, so the nearest of its own
    // cells is taken.
    const WorldPoint middle(sum * (1 / float(cells.size())));
    const auto away = [&](const auto& cell) { return (at(cell) - middle).Length(); };
    GetObject().SetWorldPosition(Vec3(at(*std::ranges::min_element(cells, {}, away))));
    FogMap::OnCleared->Connect(*this, [this](FogGroupID cleared) {
        // A large thing may have taken the last of it along.
        if (cleared == group || !Board::Current()->Fog().Has(group)) Leave();
    });
}

// The number of the sold land, or 0 if it isn't for sale. It is also 0 until the goal is known,
// and for a fog that opens with a key.
int Component_FogArea::PremiumLand() const {
    return goal && !IsKeyed() ? goal->PremiumLand() : 0;
}

// ---- What it shows

bool Component_FogArea::BordersOpenLand() const {
    const Ref<Board> board = Board::Current();
    // Counted on from A4, which holds only while the enum runs through the letters without a gap.
    constexpr auto R4 = FogGroupID(int(FogGroupID::A4) + 'R' - 'A');
    const int reach = group == R4 ? 4 : 3; // over water
    // Walks straight out from a cell. Fog or the map's edge ends it with no, a place without a
    // cell is stepped over, and a cell ends it with yes. With a reach of 3, land at x = 8 is found
    // from x = 5 over a gap at 6 and 7, but land at 9 is not.
    const auto isOpen = [&](int x, int y, int dx, int dy) {
        for (int step = 1; step <= reach; ++step) {
            const int i = x + dx * step, j = y + dy * step;
            if (!board->Fog().VerifyIndex(i, j) || board->Fog().FoggedAt(i, j)) return false;
            if (board->GetCell(i, j)) return true;
        }
        return false;
    };
    return std::ranges::any_of(cells, [&](const auto& cell) {
        const auto [x, y] = cell;
        return isOpen(x, y, -1, 0) || isOpen(x, y, 1, 0) || isOpen(x, y, 0, -1) || isOpen(x, y, 0, 1);
    });
}
bool Component_FogArea::MayBeSeen() const {
    if (OnEventIsland() || PremiumLand()) return true;
    // A neighbour's land stays hidden until that neighbour's land is seen. Its piece fogs must
    // then also border open land, as other fogs at home do.
    if (Game::InAHomeArea() && IslandNeighbour::IsLandFog(group)) {
        if (!IsNpcLandSeen(group)) return false;
        if (!IslandNeighbour::IsPieceFog(group)) return true; // it lies behind a shore of its own
    }
    return Game::InAnZooArea() ? ZooFog::MayBeSeen(group) : BordersOpenLand();
}

// May be called again and again: the balloon and the thin clouds are made once, the rest is worked
// out anew.
void Component_FogArea::Look() {
    if (isGoing) return;
    if (!goal) goal = GoalManager::OfFog(group); // those of an event may come later
    isVisible = MayBeSeen();
    Wishes wishes;
    if (isVisible) wishes = Game::InAHomeArea() ? AtHome() : Game::InAnZooArea() ? ZooFog::Look(*this) : OnIsland();
    if (isGoing) return; // it opened by itself
    // The last one at home is a surprise until the player has had a look.
    const bool isAnnounced = Game::InAHomeArea() && PremiumLand() <= 3;
    if (PremiumLand() && isVisible && !balloon && (isAnnounced || !PremiumLandFogManager::IsCovered(*this)))
        RaiseBalloon();
    // For a fog that isn't seen the wishes are empty, the same that Leave passes on the way out.
    Component_MainFogLock::Show(lock, *this, wishes);
    // Comes after the wishes, because AtHome and OnIsland may set isThin on their way.
    FogClouds::Current()->SetLook(group, KindOf(*this), isThin);
}
Component_FogArea::Wishes Component_FogArea::AtHome() {
    const MainFogDefinition* row = MainFogDefinition::GetDefinition(group);
    if (!row || !goal) return {};
    const bool isReady = row->IsMainFogUnlock();
    // Cover stands first so that it is called for each fog that gets here, ready or not. Where it
    // covers the land, ShowThin is held back.
    if (!PremiumLandFogManager::Cover(*this, isReady) && (isReady || PremiumLand())) ShowThin();
    if (isReady) goal->UpdateHomeMainFogsCount(PremiumLand() > 0);
    if (PremiumLand()) {
        if (isReady && PremiumLandFogManager::IsCovered(*this)) return {}; // he is asked to have a look first
        // That it is sold is to be seen from the start. Its panel tells from which level on.
        const std::string price = PremiumLand::PriceOf(PremiumLand::Of(PremiumLand()));
        // Without a price text there is no sign at all, rather than a shop icon with nothing
        // beside it.
        return price.empty() ? Wishes() : Wishes{.all = {{"icon_Shop", price}}};
    }
    if (isReady) return {.price = goal->TimesToComplete, .paid = goal->TimesDoneSoFar};
    Wishes wishes;
    // Level 0 sets no condition. Reaching the level is enough: a fog of level 12 is ticked off for
    // a player at 12.
    if (row->Level > 0)
        wishes.all.push_back({"icon_Lock", Say("Script/ObjectLevelLabel_WithNumber_Short", std::to_string(row->Level)),
                              PlayerLevel() >= row->Level});
    if (!row->NPCName.empty()) wishes.all.push_back({row->NPCName, "", row->HasNeighbour()});
    return wishes;
}
Component_FogArea::Wishes Component_FogArea::OnIsland() {
    if (!goal) return {};
    if (PremiumLand()) {
        // Sold land has no task on an island, so its count is filled up at once and the lock gets
        // no wishes.
        goal->TimesDoneSoFar = goal->TimesToComplete;
        ShowThin();
        return {};
    }
    return {.all = {{goal->PrefabName, goal->CountLabelText(), goal->m_completed}}};
}

// A tap on it is one on the land. What the land costs, or waits for, stands below it.
void Component_FogArea::RaiseBalloon() {
    balloon = DrawnObject::Create("QiQiuLand");
    if (const Ref<Picture> picture = balloon->GetPicture()) picture->layer = SortingLayer::Effects; // over the clouds
    constexpr float aboveLock = 1.55f;
    // Off the event islands the lock's sign stands at the same spot, so the balloon hangs above
    // it. On an island sold land has no wishes, and the balloon can take the place itself.
    balloon->SetRootPosition(Position2D() + Vec2{0, OnEventIsland() ? 0 : aboveLock});
    Tween::MoveBy(balloon->LocalPositionAnimTarget(), "Floating", 1.5f, {0, 0.2f}, Tween::Loop::PingPong,
                  Tween::InOutQuad);
}

// Grey, as nobody can use it yet.
void Component_FogArea::ShowThin() {
    // Look comes by often, but the cells must be loaded only the first time.
    if (std::exchange(isThin, true)) return;
    for (const auto& [x, y] : cells) Board::Current()->LoadCellDuringGameplay_SetIsolated(x, y);
}

std::string Component_FogArea::WaitsFor() const {
    return lock ? lock->Text() : "";
}

// ---- A finger on it

std::string Component_FogArea::Tip() const {
    if (Game::InAHomeArea()) {
        const MainFogDefinition* row = MainFogDefinition::GetDefinition(group);
        return row ? row->GetMainFogTouchTipContent() : "";
    }
    if (Game::InAnZooArea()) return ZooFog::Tip(group);
    if (!goal || goal->m_completed || !MatchObjectDefinition::GetDefinition(goal->PrefabName)) return "";
    return Say("message.error.fogPiece", "<sprite name=" + goal->PrefabName + ">");
}
void Component_FogArea::Tapped(bool onBalloon) {
    if (GuideGate::IsTutoring() || isGoing || !isVisible) return;
    if (const std::string tip = Tip(); !tip.empty()) Toast::ShowScreenFlyTip(tip);
    // Sold land goes its own way from here, so neither the wands nor the question below concern
    // it.
    if (PremiumLand()) return PremiumLand::Tapped(*this, onBalloon);
    if (Game::InAnZooArea()) ZooFog::Touched(group);
    const bool isReady = OnEventIsland() && goal && goal->m_completed;
    FogClouds::Current()->Breathe(group, isReady);
    // Null away from home, so all that follows the check of row further down is for home only.
    const MainFogDefinition* row = Game::InAHomeArea() ? MainFogDefinition::GetDefinition(group) : nullptr;
    if (row) PointAtMakings(*row);
    if (!goal || IsKeyed()) return;
    if (isReady) AskToClear();
    if (!row || !row->IsMainFogUnlock()) return; // no light would open it yet
    // With a price of 30, 30 wands bring the question, while 29 lead to where light can be had and
    // raise the signal.
    if (Currencies::GetCurrencyAmount(CurrencyID::MagicWand) >= goal->TimesToComplete) return AskToClear();
    PointAtLight();
    OnLacksLight->Raise(*this);
}
void Component_FogArea::AskToClear() {
    // Only event islands keep their question. While it is open, another tap brings it into view
    // instead of asking twice.
    if (question && !question->IsGoing()) return question->ComeIntoView();
    // At home goal is read unchecked, so whoever calls this there must have made sure of it, as
    // Tapped does.
    const int price = Game::InAHomeArea() ? goal->TimesToComplete : 0;
    const auto asked =
        ActionPopup::Ask(*this, "WorldUI_ClearFog",
                         {.title = Say("quest.clear.fog.title"),
                          .answers = {{.name = "clearButton",
                                       .text = price > 0 ? "<sprite name=icon_Mana>" + NumberText::Whole(price)
                                                         : Say("dialog.logout.confirmation.title"),
                                       .act = [this] { ToClearFog(); }}}});
    if (!asked || !OnEventIsland()) return;
    // It stays until it is answered or Leave hides it.
    asked->RemoveAutoClose();
    question = asked;
}
// Where some can be had: the best piece of it on the board, or who would give some.
void Component_FogArea::PointAtLight() const {
    Toast::ShowScreenFlyTip(Say("quest.help.ClearFog"), InfoTextColorID::Blue);
    Ref<DrawnObject> source = DrawnObject::GetSceneObjTopLevelByBranchID("window.codex.branch.Mana");
    if (!source) source = FindMaker();
    PointAt(source);
}
void Component_FogArea::GoalComplete(bool isShown) {
    if (!OnEventIsland() || isGoing) return;
    // Looks first, so that the lock shows the goal as done before the question comes up.
    Look();
    if (isShown) CameraManager::Instance().SwoopTo(Position2D(), {}, 0.045f);
    FogClouds::Current()->Breathe(group, true);
    AskToClear();
}

// ---- The way out

bool Component_FogArea::ToClearFog() {
    if (isGoing) return false;
    if (Game::InAHomeArea() && !PremiumLand() && goal) {
        // Checked again, as wands may have been spent while the question was open. On false
        // nothing has been charged or cleared.
        if (Currencies::GetCurrencyAmount(CurrencyID::MagicWand) < goal->TimesToComplete) return false;
        Currencies::Charge(CurrencyID::MagicWand, goal->TimesToComplete, EnumEconSpendType::CLEAR_FOG);
    }
    Unfog();
    return true;
}
// Opens the fog without asking a price, which is ToClearFog's part. A fitting key comes here
// directly.
void Component_FogArea::Unfog() {
    if (isGoing) return;
    Board::Current()->ClearFog(group);
    // The reward drops here and not in Leave, so a fog whose clearing began elsewhere gives none
    // through this object.
    if (const FogDefinition* row = Definition()) row->DropReward(Position2D());
    Commit();
}
// May be null, when the group has no row in the table of this kind of area. The callers check for
// it.
const FogDefinition* Component_FogArea::Definition() const {
    if (Game::InAHomeArea()) return MainFogDefinition::GetDefinition(group);
    if (Game::InAnZooArea()) return ZooFogDefinition::GetDefinition(group);
    return EventFogDefinition::GetDefinition(group);
}
std::vector<RewardItem> Component_FogArea::Contents() const {
    std::vector<RewardItem> things;
    for (const auto& [x, y] : cells)
        if (const MatchObjectDefinition* kind = Board::Current()->EntityOf(x, y))
            UIGlobal::AddTo(things, {kind->PrefabName, 1});
    if (const FogDefinition* row = Definition())
        for (const RewardItem& reward : row->Rewards) UIGlobal::AddTo(things, reward);
    return things;
}
// What counts is told now: whoever leaves, or is thrown out, keeps it. The clouds take their time.
void Component_FogArea::Leave() {
    // The signal can come more than once, for this group and for others cleared after it, but the
    // farewell must run once.
    if (std::exchange(isGoing, true)) return;
    isVisible = false;
    Component_MainFogLock::Show(lock, *this, {});
    if (question) question->OnHide();
    if (balloon) balloon->DestroyDrawnObject_Immediate();
    if (goal) goal->ForceComplete();
    GameActionHandler::RegisterAction({.type = GameActionTypeID::ClearFog, .fog = group});

    AudioManager::Play(AudioPlayID::NewArea);
    constexpr std::size_t bursts = 5;
    for (std::size_t i = 0; i < bursts; ++i) {
        // Spreads the five bursts evenly over the list: of 12 cells it takes 0, 2, 4, 7 and 9.
        // With fewer than five some cells get two, as 0, 0, 1, 1 and 2 of three.
        const auto [x, y] = cells[i * cells.size() / bursts];
        const WorldPoint at = Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
        Tweens::After(*this, 0.25f + 0.18f * float(i), [this, at] { Effects::Play(BurstOf(*this), at); });
    }
    Popups::LeaveSeen(SecondsToLeave + 1);
    Tweens::After(*this, SecondsToLeave, [this] {
        // Taken out before the others look again. The land that is now open may border them, so
        // some may come into view.
        areas->erase(group);
        UpdateAll();
        ReportOpened(group);
        Scene::Instance().Destroy(GetObject());
        OnDestroyFog->Raise(group);
    });
}
