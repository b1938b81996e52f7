#include "tutorial/StoryReactor.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "books/NpcSkinManager.h"
#include "bubbles/NameBoard.h"
#include "definitions/Currencies.h"
#include "definitions/DialogDefinition.h"
#include "definitions/GameActionHandler.h"
#include "definitions/LiveEvent.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "engine/Quiet.h"
#include "engine/RunSettings.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "events/EventNpcHelper.h"
#include "events/EventTrack.h"
#include "events/QZEventManager.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/balloons/AirBalloonManager.h"
#include "fog/Component_FogArea.h"
#include "fog/MistLandManager.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/RemoveTool.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/ObstacleObject.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/market/MarketManager.h"
#include "purchases/PremiumLands.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_DialogAbout.h"
#include "tutorial/GuideManager.h"
#include "tutorial/GuideScripts.h"
#include "tutorial/UI_TutorManager.h"
#include "tutorial/UIPanel_Guide.h"
#include "ui/GuiManager.h"
#include "ui/PointerArrows.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
constexpr float SlowSwoop = 0.05f;

void QueueDialog(const std::string& id) {
    UIPanel_DialogAbout::AddDialogOnce(id);
}
// Its end may be due, and then the main screen changes.
void LookAgain(SoftGuideType lock) {
    GuideManager::IsLegal_Local(lock);
}
void WhenFree(std::function<void()> call) {
    UIManager::AddActionAfterUIandTutor(std::move(call));
}
void StartOnce(TutorStep step) {
    UI_TutorManager::StartOnce(step);
}

// Arrows over the first two of a kind; the player sees the first.
void PointAt(const char* kind, const char* group) {
    const std::vector<Ref<DrawnObject>> things = DrawnObject::GetDefObject(kind);
    for (const Ref<DrawnObject>& thing : things) {
        if (Component_ArrowTip::GetCountForGroup(group) > 1) return;
        Component_ArrowTip::Add(*thing, group);
        if (thing == things.front())
            Tweens::After(*thing, 0.5f,
                          [thing] { CameraManager::Instance().SwoopTo(thing->Position2D(), {}, SlowSwoop); });
    }
}

// The player sees a thing on grey land, and an arrow over what is in the way.
void PointAtWayTo(const char* kind) {
    for (const Ref<DrawnObject>& thing : DrawnObject::GetDefObject(kind)) {
        const Ref<Cell> nail = thing->Isolated() ? thing->GetMetaCell().GetNearNailCell() : nullptr;
        if (!nail || !nail->Occupied()) continue;
        Component_ArrowTip::Add(*nail->Occupant(), kind);
        return CameraManager::Instance().SwoopTo(thing->Position2D(), {}, SlowSwoop);
    }
}

// ---- A quest begins

void ShowMine() {
    const std::vector<Ref<DrawnObject>> mines = DrawnObject::GetDefObject("MN_A1");
    if (mines.empty()) return;
    const Ref<DrawnObject> mine = mines.front();
    CameraManager::Instance().SwoopTo(mine->Position2D(), {}, SlowSwoop);
    if (const auto arrow = Component_ArrowTip::Add(*mine, "MN_A1")) arrow->IsTwinkle = true;
    Tweens::After(*mine, 2, [mine] { mine->Tapped(); });
}
void ShowCastlePart() {
    const std::vector<Ref<DrawnObject>> parts = DrawnObject::GetDefObject("A7");
    if (!parts.empty()) Component_ArrowTip::Add(*parts.front(), "A7");
}
// The board by the shore waits for the garden's name, as long as a quest does.
void PointAtNameBoard() {
    const Ref<Component_WorldUITextForNameBoard> board = Component_WorldUITextForNameBoard::Current();
    if (board)
        board->SetArrowState(std::ranges::any_of(MainGoalsManager::GetActiveGoals(), [](const Ref<MainGoals>& goal) {
            return goal->GoalType() == GameActionTypeID::UserName && !goal->Complete();
        }));
}
void OpenMarket() {
    LookAgain(SoftGuideType::lockMarket);
    LookAgain(SoftGuideType::lockLevelUI);
    MarketManager::Instance().Refresh();
    if (PlayerLevel() <= 6)
        UI_TutorManager::StartAfter(TutorStep::Market, 0);
    else
        UI_TutorManager::UpdateTutorState(TutorStep::Market, false);
}
const std::pair<std::string_view, void (*)()> OnGoal[] = {
    {"1_CreatePiece_PR_C4",
     [] {
         LookAgain(SoftGuideType::lockLevel);
         LookAgain(SoftGuideType::lockWorker);
         UI_TutorManager::StartAfter(TutorStep::RingLevel2, 0);
     }},
    {"10_OpenChest",
     [] {
         LookAgain(SoftGuideType::lockBook);
         // He has opened the only one already.
         const auto isHere = [](const Ref<DrawnObject>& chest) { return chest->OnLivingLand(); };
         if (std::ranges::none_of(DrawnObject::GetDefObject("CH1_A"), isHere))
             DrawnObject::CreateInFreeCell("CH1_A", {});
     }},
    {"12_UseMine", [] { WhenFree(ShowMine); }},
    {"21_OpenChest", OpenMarket},
    {"43_CreatePiece_AM", ShowCastlePart},
    {"92_CreatePiece_NPC_C4",
     [] {
         LookAgain(SoftGuideType::lockTask);
         UI_TutorManager::StartAfter(TutorStep::Daily, 0);
     }},
};

// ---- Somebody has spoken. Which lesson or talk follows stands with the talk; here is what else happens.

// The helpers who wait on the new land join in.
void TakeInHelpers() {
    for (const Ref<DrawnObject>& helper : std::vector(DrawnObject::GetDefObject("Worker1")))
        if (helper && helper->OnLivingLand()) helper->Tapped();
}
// The first of the dens that wait in the mist for somebody to live there.
void ShowDen() {
    constexpr float lookTime = 2.5f;
    const std::vector<Ref<DrawnObject>> dens = DrawnObject::GetDefObject("HB_F");
    if (dens.empty()) return;
    CameraManager::Instance().SwoopTo(dens.front()->Position2D(), {}, 0.045f);
    Popups::LeaveSeen(lookTime);
}
const std::pair<std::string_view, void (*)()> AfterDialog[] = {
    {"3", TakeInHelpers},
    {"443",
     [] {
         if (UI_TutorManager::GetTutorState(TutorStep::BuyEventPass_Inner)) StartOnce(TutorStep::BuyEventPass);
     }},
    {"446",
     [] {
         PointAt("BOX_A1", "zoo_highObstacle");
         AirBalloonManager::DeliverOwed(); // he knows by now what lies on the land
     }},
    {"448", ShowDen},
    {"473", [] { PointAtWayTo("EN2_CH1"); }},
    {"noplot_1", PremiumLands::TrySearchAreaToPopup},
    {"event_2",
     [] {
         if (!UI_TutorManager::GetTutorState(TutorStep::BuyEventPass)) return;
         StartOnce(TutorStep::BuyEventPass_Inner);
         if (!UI_TutorManager::GetTutorState(TutorStep::BuyEventPass_Inner))
             UI_TutorManager::UpdateTutorState(TutorStep::BuyEventPass, false);
     }},
};

// ---- Somebody invites to an event

// The first event of the week shows how events go, with a golden ticket for nothing.
bool IsTicketThere() {
    const QZEventDefinition* event = QZEventManager::GetCurrentEvent();
    return event && event->IsLive() && QZEventManager::IsFirstTime() && !QZEventManager::TrackOf(*event).hasPass;
}
bool MayHaveTicket() {
    return IsTicketThere() && UI_TutorManager::GetTutorState(TutorStep::BuyEventPass_Inner);
}
// Who has been there knows it.
bool MayInviteTo(const QZEventDefinition* event) {
    return event && event->IsLive() && !PlayerDataPrefs::Instance().HasLevelData(event->level);
}
void Invite() {
    if (!Game::InAHomeArea()) return;
    const QZEventDefinition* event = QZEventManager::GetCurrentEvent();
    if (MayInviteTo(event) && QZEventManager::IsFirstTime()) QueueDialog("event_1");
    if (MayHaveTicket() && EventTrack::CountReady(*event) > 1) QueueDialog("443");
    EventNpcHelper::StartGuideEventNpc();
    EventNpcHelper::Invite();
}
void AskToInvite() {
    Popups::Ask("events", [] {
        Invite();
        return false; // the talk has a turn of its own
    });
}
void InviteToZoo() {
    constexpr int fromLevel = 9;
    if (PlayerLevel() >= fromLevel && Game::InAHomeArea()) QueueDialog("444");
}
// An event that begins while he plays, as with a new level, leaves him time for what is new at home.
void InviteLater() {
    constexpr float seconds = 60;
    Tweens::New().Wait(seconds).Call(AskToInvite);
}
// One about land that is there already, or about islands where he has been, is pointless.
bool IsStillNews(TutorStep lesson, bool isNews) {
    if (!isNews) UI_TutorManager::UpdateTutorState(lesson, false);
    return isNews;
}
void FindNeighboursLand() {
    if (Game::InAHomeArea() && RunSettings::Instance().stories)
        IsStillNews(TutorStep::Cousin, EventNpcHelper::IsPlayCousinGuide());
}
// Over the prizes that the ticket is about.
void ShowTicket() {
    if (!RunSettings::Instance().stories || !MayHaveTicket() || UI_TutorManager::IsTutoring()) return;
    QueueDialog("event_2");
    UIManager::OpenUIPanel<UIPanel_DialogAbout>({}, UILayer::Popup, ShowUIType::AddFirst, false);
}
void ShowFirstPrize(const QZEventDefinition& event, int level) {
    if (level != 1) return;
    if (event.npcEvent) return UI_TutorManager::SetAutoStartTutor(TutorStep::NpcChest_1); // about the trunk that it is
    if (!QZEventManager::IsFirstTime() || !RunSettings::Instance().stories) return;
    Popups::Ask("events", [&event] { return EventTrack::CountReady(event) > 0 && EventTrack::Open(event); });
}

// What gives most for its energy stands behind the greatest obstacles of the open land. On his first island two arrows
// say so.
bool IsGreat(const ObstacleObject& obstacle) {
    constexpr int steps = 3;
    const Ref<Cell> cell = obstacle.Thing().GetMetaCell().Anchor();
    return obstacle.Steps() == steps && cell &&
           FogMap(Board::Current()->Map()).IsClearAt(cell->XIndex(), cell->YIndex());
}
bool IsOnFirstIsland() {
    return Game::InAnEventArea() && QZEventManager::IsFirstTime();
}
void PointAtObstacles() {
    constexpr const char* group = "event_highObstacle";
    constexpr int enough = 2;
    if (!IsOnFirstIsland()) return;
    for (const Ref<ObstacleObject>& one : DrawnObject::GetAllParts<ObstacleObject>())
        if (Component_ArrowTip::GetCountForGroup(group) < enough && one->CurentIndex() == 0 && IsGreat(*one))
            Component_ArrowTip::Add(one->Thing(), group);
}
// And one at what the first step has uncovered.
void PointAtFind(ObstacleObject& cleared) {
    constexpr const char* group = "event_tilt";
    if (!IsOnFirstIsland() || cleared.CurentIndex() != 1 || !cleared.HasLoot() || !IsGreat(cleared)) return;
    Component_ArrowTip::RemoveGroup(group);
    Component_ArrowTip::Add(cleared.Thing(), group, ArrowState::CanTilt);
}

// ---- The player reaches a level

PerLevel<Ref<Component_FogArea>> landToShow;
// The view goes there, and back to his work, behind a panel as soon as he opens one: a touch that was on its way there
// doesn't keep him. Who goes on there stays, and so does who was led on: fog that he touches shows him what it lacks.
Routine LookAt(Ref<Component_FogArea> land) {
    constexpr float lookTime = 3, onItsWay = 1.5f;
    const WorldPoint from = CameraManager::Position(), there = land->Position2D();
    CameraManager::Instance().SwoopTo(there);
    Popups::LeaveSeen(lookTime);
    const double until = Time::Now() + lookTime;
    co_await Until{[until] { return Time::Now() >= until || UIManager::HasUI(); }};
    const bool isLedOn = !(CameraManager::Instance().SentTo() == there) || UI_TutorManager::IsTutoring();
    const bool goesOn = Quiet::SinceTouch() < lookTime - onItsWay && !UIManager::HasUI();
    if (isLedOn || goesOn || Popups::IsQuestionOpen()) co_return;
    CameraManager::Instance().SwoopTo(from, [] { // what was brought meanwhile came down there
        const Ref<AirBalloon> balloon = AirBalloon::Current();
        if (balloon && !GuiManager::IsSeen(balloon->Thing().Position2D())) balloon->ComeIntoView();
    });
}
// With an arrow over it. Mostly that is out of sight: then he is shown it when he rests.
void ShowNextLand() {
    *landToShow = Component_FogArea::Next();
    if (!*landToShow) return;
    UI_GuideAction::PointAtFog(**landToShow);
    Popups::Ask("things out of sight", [] {
        const Ref<Component_FogArea> land = std::exchange(*landToShow, nullptr);
        const bool isLedThere = Popups::Waits("next land");
        if (!land || isLedThere || GuiManager::IsSeen(land->Position2D())) return false;
        land->StartRoutine(LookAt(land));
        return true;
    });
}
// The chest that the market gave him leads on to the land that it helps to open.
void ShowLandAfterFreeChest() {
    static const PerRun<bool> wasLed;
    UI_TutorManager::followUps.Enter("Market", [] { *wasLed = true; });
    GameActionHandler::OnAction->Connect([](const GameAction& action) {
        if (action.type != GameActionTypeID::OpenChest || !action.kind || action.kind->PrefabName != "CH_Free") return;
        if (std::exchange(*wasLed, false)) ShowNextLand();
    });
}
const std::pair<int, void (*)()> OnLevel[] = {
    {3, ShowNextLand},
    {4, ShowNextLand},
    {5,
     [] {
         LookAgain(SoftGuideType::lockBattlePass);
         StartOnce(TutorStep::BattlePass);
     }},
    {6, [] { StartOnce(TutorStep::Worker_3days); }},
    {8,
     [] {
         MainGoalsManager::AddFreeTask("447_UserName");
         if (QZUserModel::Player::Instance().Name.empty()) StartOnce(TutorStep::RenameGarden);
     }},
    {QZEventManager::OPEN_NPC_EVENT_LEVEL, InviteLater}, // announced before
};
// The first level that nobody has answered yet. That comes at home, once the level was celebrated, or after the next
// start.
constexpr const char* Unanswered = "level_waits";
void AnswerLevels() {
    if (!SaveUtils::HasKey(Unanswered)) return;
    Popups::Ask("lessons", [] {
        if (!Game::InAHomeArea()) return false;
        const int first = SaveUtils::GetInt(Unanswered, INT_MAX);
        SaveUtils::DeleteKey(Unanswered);
        for (const auto& [level, answer] : OnLevel)
            if (first <= level && level <= PlayerLevel()) answer();
        return false; // an arrow is in nobody's way
    });
}

// ---- The steward's ledger lies below the obstacles that close the way to the castle

constexpr std::pair<int, int> fogs_level4[] = {{33, 14}, {31, 16}, {32, 16}, {33, 16}, {34, 15}, {38, 16},
                                               {37, 17}, {35, 18}, {33, 20}, {32, 20}, {34, 19}};
bool IsOfLevel4(const DrawnObject& obstacle) {
    const Ref<Cell> cell = obstacle.GetMetaCell().Anchor();
    return cell && Contains(fogs_level4, std::pair(cell->XIndex(), cell->YIndex()));
}
void TryGiveNpcPiece(ObstacleObject& cleared) {
    const Ref<Board> board = Board::Current();
    if (!cleared.ProgressEmpty() || !Game::InAHomeArea() || board->Fog().Has(ToFogGroupID("C4")) ||
        board->Fog().Has(ToFogGroupID("D4")) || !DrawnObject::GetDefObject("NPC_B").empty())
        return;
    for (const Ref<ObstacleObject>& one : DrawnObject::GetAllParts<ObstacleObject>())
        if (!(one == &cleared) && IsOfLevel4(one->Thing())) return;
    DrawnObject::CreateAtPointAndSwoopToFreeCell("NPC_B3", cleared.Thing().Position2D());
}

// One sentence about what nobody finds by himself, when he could first use it.
bool IsNews(const char* hint) {
    if (!RunSettings::Instance().stories || SaveUtils::HasKey(hint)) return false;
    SaveUtils::SetInt(hint, 1);
    return true;
}
constexpr const char *HoldHint = "hint_hold", *SpadeHint = "hint_spade";
// He taps something that only merges, and wonders.
void TellOfHolding(DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    const bool isDumb = !kind.TapBehavior && kind.Matchable() && kind.HasChain && !thing.Part<LootBundle>();
    if (isDumb && thing.OnLivingLand() && !UI_TutorManager::IsTutoring() && PlayerLevel() > 1 && IsNews(HoldHint))
        Toast::ShowTip(Say("hint.hold"), InfoTextColorID::White);
}
// Once he has one.
void TellOfSpade() {
    const GuideTarget spade{.widget = "imgRemove"};
    if (!spade.Place()) return;
    Popups::Ask("lessons", [spade] {
        if (!spade.Place() || !IsNews(SpadeHint)) return false;
        return bool(UIPanel_Guide::ReallyOpen({{.RightTip = Say("window.remove.hint.message"),
                                                .TitleTip = Say("window.remove.hint.title"),
                                                .highLights = {spade},
                                                .gesture = {spade}}}));
    });
}

// What can wait comes in a calm minute, and not to who has found it by himself meanwhile. Lessons say `canWait`.
const struct {
    bool (*isFound)();
    void (*tell)();
} canWait[] = {
    {[] { return PlayerDataPrefs::Instance().HasLevelData("Level_Zoo"); }, InviteToZoo},
    {[] { return SaveUtils::HasKey(SpadeHint); }, TellOfSpade},
};
void TellWhatCanWait() {
    if (!RunSettings::Instance().stories || !Popups::IsCalm()) return;
    for (const auto& [isFound, tell] : canWait)
        if (!isFound()) tell();
}

void Created(DrawnObject& thing) {
    const std::string name = thing.GetPrefabName();
    // The first dew is on its way.
    if (name == "Mist_Balloon" && MistLandManager::GetMistManaCount() == 0) StartOnce(TutorStep::Mist);
    // The first dish stands there, and nothing but it brings light.
    if (name.starts_with("RC_") && Game::InAHomeArea() && Board::Current()->Fog().Has(FogGroupID::A4))
        UI_TutorManager::StartAfter(TutorStep::ClickOrder2, 0);
}
// There is still something to do each day, and somebody says so.
void TellWhatGoesOn() {
    if (Game::InAHomeArea() && MainGoalsManager::IsAllDone()) QueueDialog("home_everyday");
}
// What was in his first chest is in the album, with a gift for each.
void GoalDone(const MainGoals& goal) {
    PointAtNameBoard();
    TellWhatGoesOn();
    if (goal.GoalID == "10_OpenChest" && RunSettings::Instance().stories)
        GuideManager::ShowAction::RunActionByName(GuideManager::SpecialAction::TaskEnd_10_OpenChest);
}
} // namespace

void StoryReactor::GoalAdded(const MainGoals& goal) {
    PointAtNameBoard();
    if (!RunSettings::Instance().stories) return;
    for (const auto& [id, answer] : OnGoal)
        if (id == goal.GoalID) answer();
}
void StoryReactor::DialogFinished(const std::string& id) {
    if (const DialogDefinition* talk = DialogDefinition::GetDefinition(id)) {
        if (const auto lesson = EnumNames<TutorStep>::Find(talk->Lesson)) StartOnce(*lesson);
        if (!talk->Then.empty()) QueueDialog(talk->Then);
    }
    for (const auto& [known, answer] : AfterDialog)
        if (known == id) answer();
}
void StoryReactor::LevelReached() {
    if (!SaveUtils::HasKey(Unanswered)) SaveUtils::SetInt(Unanswered, PlayerLevel());
    AnswerLevels();
}
// When fog has gone, and in each area that is entered: the game may have ended in between. All of it comes once.
void StoryReactor::LookAtLand() {
    const FogMap drawn(Board::Current()->Map());
    const auto isOpen = [&](const char* land) {
        return drawn.Has(ToFogGroupID(land)) && !Board::Current()->Fog().Has(ToFogGroupID(land));
    };
    if (Game::InAHomeArea()) {
        LookAgain(SoftGuideType::firstMana);
        LookAgain(SoftGuideType::lockShovel);
        if (isOpen("E4")) UI_TutorManager::StartAfter(TutorStep::Boost, 0);
    }
    if (!Game::InAnZooArea()) return;
    if (isOpen("A4")) QueueDialog("448");
    if (isOpen("D4")) QueueDialog("450");
}

void StoryReactor::Install() {
    MainGoalsManager::OnAddGoal->Connect(GoalAdded);
    MainGoalsManager::OnComplete->Connect(GoalDone);
    UIPanel_DialogAbout::onDialogFinish->Connect(DialogFinished);
    UIPanel_DialogAbout::onRemove->Connect([] { WhenFree([] { UI_TutorManager::TryAutoStartTutor(0.2f); }); });
    Component_FogArea::OnDestroyFog->Connect([](FogGroupID) { LookAtLand(); });
    Moments::Enter("area entry", "lessons", LookAtLand);
    Moments::Enter("level-up", "tutorial", LevelReached);
    Moments::Enter("area entry", "lessons", AnswerLevels);
    Moments::Enter("area entry", "lessons", TellWhatGoesOn); // also who had done all of them before
    Moments::Enter("area entry", "lessons", PointAtNameBoard);
    Moments::Enter("area entry", "lessons", PointAtObstacles);
    ObstacleObject::OnStepDone->Connect(TryGiveNpcPiece);
    ObstacleObject::OnStepDone->Connect(PointAtFind);
    Moments::Enter("area entry", "lessons", FindNeighboursLand);
    Moments::Enter("area entry", "lessons", AskToInvite);
    EventNpcHelper::IsGuideToCome.Answer([] { return UI_TutorManager::GetTutorState(TutorStep::Cousin); });
    UI_TutorManager::followUps.Enter("Cousin", EventNpcHelper::ShowEventNpcCellLand);
    ShowLandAfterFreeChest();
    UI_TutorManager::needs.Enter("Cousin", [] { return Game::InAHomeArea() && EventNpcHelper::IsPlayCousinGuide(); });
    UI_TutorManager::needs.Enter("Cousin1", [] {
        return IsStillNews(TutorStep::Cousin1, !EventNpcHelper::HasNpcEventData()) &&
               MayInviteTo(QZEventManager::GetCurrentNpcEvent());
    });
    TimerSystem::Instance().OnUpdatePerSecond.Connect(TellWhatCanWait);
    // They lead to an island that is there for a week only.
    UI_TutorManager::needs.Enter("Tiger", [] { return MayInviteTo(QZEventManager::GetCurrentEvent()); });
    for (const char* lesson : {"BuyEventPass", "BuyEventPass_Inner"})
        UI_TutorManager::needs.Enter(lesson, IsTicketThere);
    LiveEvent::OnChanged->Connect([](EventTypeID) { InviteLater(); });
    QZEventManager::OnEventLevelUp->Connect(ShowFirstPrize);
    EventTrack::OnOpen->Connect(ShowTicket);
    DrawnObject::OnCreated->Connect(Created);
    DrawnObject::OnTapped->Connect(TellOfHolding);
    MasterObjectMover::OnHeld->Connect([](DrawnObject&) { SaveUtils::SetInt(HoldHint, 1); }); // he knows
    RemoveTool::OnTouched->Connect([] { SaveUtils::SetInt(SpadeHint, 1); });
    NpcSkinManager::OnFirst->Connect([] { UI_TutorManager::StartAfter(TutorStep::NpcSkin, 0); });
    // Who feeds an animal before he was told how needs no lesson, and who has taken the zoo's free sack of nuts isn't
    // led to it.
    GameActionHandler::OnAction->Connect([](const GameAction& action) {
        if (action.type == GameActionTypeID::ZooFeed) UI_TutorManager::UpdateTutorState(TutorStep::ZooLevel5, false);
    });
    MarketManager::OnSold->Connect([](const MarketProduct& sold) {
        if (sold.Weight_Uid == "Z_SK_PR_Free") UI_TutorManager::UpdateTutorState(TutorStep::ZooLevel5a1, false);
    });
}
