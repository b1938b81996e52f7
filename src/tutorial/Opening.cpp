#include "tutorial/Opening.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "engine/Sequence.h"
#include "fog/Component_FogArea.h"
#include "foundation/DevTools.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/TimerSystem.h"
#include "objects/BuildObject.h"
#include "objects/LootBundle.h"
#include "objects/NPCObject.h"
#include "objects/TapCalls.h"
#include "orders/OrderPage.h"
#include "orders/OrderWarehourse.h"
#include "persistence/Commit.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_DialogAbout.h"
#include "rings/RingSenceManager.h"
#include "tutorial/GuideManager.h"
#include "tutorial/Lesson.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
using Lessons = UI_TutorManager;
using enum TutorStep;

// ---- The ring puzzles

const PerLevel<std::map<std::string, Ref<DrawnObject>>> rings; // that lie there

// Off the grid they lie in front of what stands there.
Ref<DrawnObject> Lay(const char* kind, const MetaCell& place) {
    Ref<DrawnObject>& ring = (*rings)[kind];
    if (ring || !place) return ring;
    ring = DrawnObject::Create(kind);
    ring->SetRootPosition(place.Center());
    if (ring->RequiresCellPlacement())
        ring->OccupyMetaCell(place);
    else
        ring->SetRootPosition(place.Center() + Vec2{0, -0.5f});
    return ring;
}
MetaCell PlaceOfRing(const char* lesson) {
    const auto* row = Table<UI_TutorAtomData>::Find(lesson);
    return row && row->ring ? MetaCell(row->ring->x, row->ring->y, 1, 1) : MetaCell();
}
// Without puzzles the game goes on all the same.
void PlayRingLevel(int level, const std::function<void()>& then) {
    if (!RunSettings::Instance().stories || !RingSenceManager::StartRingLevel(level, level == 1, then, true)) then();
}
// Then a lesson, whether he has done the puzzle or left the game before.
void Play(int level, TutorStep next) {
    Lessons::SetAutoStartTutor(next);
    PlayRingLevel(level, [=] { Lessons::StartAfter(next, 0); });
}

// At the very beginning there is nothing to see but the first puzzle.
void ShowThings(bool on) {
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (!thing->OriginalDefinition()->locKey_Chain.empty()) thing->GetObject().SetActive(on);
}
void LeadToFirstRing() {
    ShowThings(false);
    const Ref<DrawnObject> ring = Opening::RingBlock();
    if (ring &&
        (CameraManager::Position() - ring->Position2D()).Length() > 3) { // he was here before, and looked elsewhere
        CameraManager::SetZoom(CameraManager::StartingZoom);
        CameraManager::SetPosition(ring->Position2D());
    }
    Lessons::Start(RingLevel);
}

// A tap on one: the lesson that led there has done its part.
void TakeRing(DrawnObject& ring) {
    Lessons::EndCurrentTutor();
    ring.DestroyDrawnObject_Immediate();
}
void TapFirstRing(DrawnObject& ring) {
    TakeRing(ring);
    PlayRingLevel(2, [] {
        ShowThings(true);
        for (const Ref<DrawnObject>& seeds : DrawnObject::GetDefObject("PR_C1")) // the next puzzle's prize
            seeds->GetObject().SetActive(false);
        Lessons::Start(NewStart);
    });
}
void TapSecondRing(DrawnObject& ring) {
    TakeRing(ring);
    ShowThings(true);
    Play(3, Dialog1End);
}
void TapChestRing(DrawnObject& ring) {
    TakeRing(ring);
    Lessons::UpdateTutorState(FirstChest, false); // also for who was faster than the lesson
    PlayRingLevel(5, MainGoalsManager::RefreshActiveGoals);
}

// ---- What has to be there first

// And finds room: else the player has to merge first.
bool IsHarvestRipe() {
    return Board::Current()->EmptyLivingCells().size() >= 3 && !GuideManager::IsLegal_Local(SoftGuideType::lockOrder) &&
           std::ranges::any_of(DrawnObject::GetDefObject("PR_C4"), [](const Ref<DrawnObject>& bed) {
               const Ref<LootBundle> harvest = bed->Part<LootBundle>();
               return harvest && harvest->HasLoot();
           });
}
bool MayorWantsSomething() {
    const Ref<NPCObject> mayor = NPCObject::TryGetNPC("NPC_A");
    const Ref<OrderPage> order = mayor ? OrderPage::FindOrder(*mayor) : nullptr;
    return order && order->State() == OrderStateID::Init;
}
// Until its lesson leads there, nobody asks for anything; unless nothing is left that could lead there.
bool AreOrdersHidden() {
    if (!Lessons::GetTutorState(UnlockOrder)) return false;
    return std::ranges::any_of(std::array{RingLevel2, Dialog1End, FiveToTwo}, Lessons::IsNext) ||
           (DrawnObject::IsExists("PR_C4") &&
            std::ranges::any_of(std::array{CollectOrder, ClickOrder1, UnlockOrder}, Lessons::IsNext));
}
// Who has filled an order knows how.
void ForgetOrders(const MainGoals& done) {
    if (done.GoalID != "1_2_CompleteOrder") return;
    for (const TutorStep lesson : {CollectOrder, ClickOrder1, UnlockOrder, MakeOrder})
        if (!Lessons::IsRunning(EnumNames<TutorStep>::Of(lesson))) Lessons::UpdateTutorState(lesson, false);
}

Ref<DrawnObject> FirstChestHere() {
    const auto& chests = DrawnObject::GetDefObject("CH1_A");
    const auto here = std::ranges::find_if(chests, [](const auto& chest) { return chest->OnLivingLand(); });
    return here == chests.end() ? nullptr : *here;
}
// Who was faster than the lesson gets the quest without it.
bool IsChestClosed() {
    if (!RingSenceManager::Instance().IsGuidedFirstChest && Opening::RingBlock3()) return true;
    RingSenceManager::Instance().PackFirstChest();
    Lessons::UpdateTutorState(FirstChest, false);
    MainGoalsManager::RefreshActiveGoals();
    return false;
}

// The first one. Whoever has sent it by himself knows how.
bool IsLaneForCastle() {
    return std::ranges::any_of(DrawnObject::GetDefObject("A7"), [](const Ref<DrawnObject>& lane) {
        const auto castle = lane->FindEater(DrawnObject::GetAllDrawnObjects()).As<BuildObject>();
        return lane->OnLivingLand() && castle && castle->GetCurrentSourceCout() == 0;
    });
}

// At home, where the trunk arrives.
bool BringTrunkQuest() {
    if (!Game::InAHomeArea()) return false;
    MainGoalsManager::AddFreeTask("515_OpenChest_CH_NPC");
    return true;
}

bool IsMayorHere() {
    return !DrawnObject::GetAllParts<NPCObject>().empty();
}
// The mayor brings the quests. That of the first chest waits until the player was led there.
bool MayBegin(const MainGoalDefinition& quest) {
    if (quest.IsEventNpcGoal()) return true;
    if (Lessons::GetTutorState(NewStart) || Lessons::IsNext(NewStart)) return IsMayorHere();
    if (quest.GoalID != "10_OpenChest") return true;
    if (Lessons::IsRunning("FirstChest") || RingSenceManager::IsPlayRing()) return false; // it comes afterwards
    if (!Lessons::GetTutorState(FirstChest) || !FirstChestHere()) return true;
    Lessons::StartAfter(FirstChest, 0.2f);
    return false;
}

void GoOn() {
    if (!Game::InAHomeArea() || !Lessons::GetTutorState(NewStart)) return Lessons::Resume();
    if (IsMayorHere()) {
        Lessons::UpdateTutorState(NewStart, false);
        MainGoalsManager::RefreshActiveGoals();
    } else if (Lessons::GetTutorState(RingLevel)) {
        PlayRingLevel(1, LeadToFirstRing);
    } else
        LeadToFirstRing();
}
} // namespace

Ref<DrawnObject> Opening::RingBlock() {
    return Lay("RingBlock", PlaceOfRing("RingLevel"));
}
Ref<DrawnObject> Opening::RingBlock2() {
    return Lay("RingBlock2", PlaceOfRing("RingLevel2"));
}
Ref<DrawnObject> Opening::RingBlock3() {
    const Ref<DrawnObject> chest = FirstChestHere();
    return Lay("RingBlock3", chest ? chest->GetMetaCell() : MetaCell());
}

void Opening::Skip() {
    Lessons::ClearAutoTutor();
    for (int i = 0; i < TutorStepCount; ++i) Lessons::UpdateTutorState(TutorStep(i), false);
    for (const auto& [kind, ring] : *rings)
        if (ring) ring->DestroyDrawnObject_Immediate();
    ShowThings(true);
    if (Board::Current()->LookForIslands()) Component_FogArea::LayAll();
    MainGoalsManager::RefreshActiveGoals();
    Commit();
}

void Opening::Install() {
    TapCalls::Add("CustomCall_RingBlockTapped", TapFirstRing);
    TapCalls::Add("CustomCall_RingBlockTapped2", TapSecondRing);
    TapCalls::Add("CustomCall_RingBlockTapped3", TapChestRing);
    const std::pair<const char*, bool (*)()> needs[] = {
        {"RingLevel", [] { return bool(RingBlock()); }},
        {"RingLevel2", [] { return bool(RingBlock2()); }},
        {"CollectOrder", IsHarvestRipe},
        {"ClickOrder1",
         [] { return DrawnObject::IsExists("PR_C5") || OrderWarehourse::GetMaterialCount("PR_C5") > 0; }},
        {"UnlockOrder", MayorWantsSomething},
        {"MakeOrder", MayorWantsSomething},
        {"FirstChest", IsChestClosed},
        {"ClickBuilding", IsLaneForCastle},
        {"NpcChest_5", BringTrunkQuest},
    };
    for (const auto& [lesson, call] : needs) Lessons::needs.Enter(lesson, call);
    const auto follow = [](const char* lesson, std::function<void()> call) {
        Lessons::followUps.Enter(lesson, std::move(call));
    };
    follow("NewStart", RingBlock2);
    follow("UnlockOrder", [] { Play(4, MakeOrder); });
    follow("FirstChest", [] { Tweens::New().Wait(1).Call(MainGoalsManager::RefreshActiveGoals); });
    GuideGate::isRunFiveTwo.Answer(AreOrdersHidden);
    MainGoalsManager::MayBegin.Answer(MayBegin);
    MainGoalsManager::OnComplete->Connect(ForgetOrders);
    TimerSystem::Instance().OnUpdatePerSecond.Connect([] {
        // None takes away what the player holds in his hand, or gets ahead of who wants to speak. In another's garden
        // there is nothing to learn.
        if (Game::State() == GameStateID::InLevel && !UIManager::HasUI() && !MasterObjectMover::IsDraggingObject() &&
            !UIPanel_DialogAbout::MaybeHasMiss())
            Lessons::TryAutoStartTutor(0);
        else if (UIManager::HasUI())
            Lessons::LeaveOutWhatHeFound();
    });
    Moments::Enter("area entry", "lessons", GoOn);

    DevTools::AddCommand("lessons-had", "none of a new player's lessons comes any more", Skip);
    DevTools::AddPlace("home", "the early home board, lessons behind", {"first", "lessons-had", "peace 0"});
}
