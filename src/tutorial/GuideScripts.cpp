#include "tutorial/GuideScripts.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "board/FogMap.h"
#include "board/MasterObjectMover.h"
#include "bubbles/Component_ShowNpcOrder.h"
#include "bubbles/WorldBubble.h"
#include "definitions/LevelData.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "events/EventNpcHelper.h"
#include "events/QZEventManager.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/balloons/AirBalloonManager.h"
#include "fog/Component_FogArea.h"
#include "foundation/EnumNames.h"
#include "motion/Tween.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/NPCObject.h"
#include "objects/ThingMark.h"
#include "objects/Worker.h"
#include "objects/WorkerObject.h"
#include "persistence/Commit.h"
#include "purchases/market/UIPanel_Market.h"
#include "purchases/UIPanel_Worker.h"
#include "rings/RingSenceManager.h"
#include "tutorial/GuideViews.h"
#include "tutorial/LessonStep.h"
#include "tutorial/Opening.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"
#include "ui/GuiManager.h"
#include "zoo/ZooAnimalObject.h"

namespace {
using Thing = Ref<DrawnObject>;
using Cells = LessonStage::Cells;

bool IsOf(const Thing& thing, std::string_view kind) {
    return thing && thing->GetPrefabName() == kind && thing->OnLivingLand();
}
// The first of a kind that the player can use and that is right.
template <class Test = std::identity> Thing Find(const std::string& kind, Test isRight = {}) {
    for (const Thing& thing : DrawnObject::GetDefObject(kind))
        if (thing->OnLivingLand() && isRight(thing)) return thing;
    return {};
}
Thing FindOn(const Cells& cells, std::string_view kind) {
    for (const Ref<Cell>& cell : cells)
        if (IsOf(cell->Occupant(), kind)) return cell->Occupant();
    return {};
}
Ref<Cell> First(const Cells& cells) {
    return cells.empty() ? nullptr : cells.front();
}
// The player may have looked elsewhere. Below a thing is room for the hand, above it for what hangs there.
void LookAt(WorldPoint at) {
    const float height = float(Screen::Instance().height);
    const PixelPoint shown = View::ToPixels(at);
    if (!GuiManager::FreeScreen().Contains(shown) || shown.y < height * 0.2f || shown.y > height * 0.7f)
        CameraManager::Instance().SwoopTo(at);
}

// He has done it: what came of it is lit until the next step has something to do for him.
void Clear(LessonStep step, const LessonStage::Things& made = {}) {
    LessonStage& stage = step.Stage();
    stage.Close();
    stage.CanSelectObject.emplace();
    for (const Thing& one : made) stage.Light(one);
}

// ---- Dragging

bool Rests(const DrawnObject& thing) {
    return thing.IsRightMetaCell() && !MasterObjectMover::IsDraggingObject(); // nor another one
}
// Now and then the one that the hand means hops.
void Beckon(DrawnObject& thing) {
    if (Rests(thing)) Tween::PunchScale(thing.GetObject(), "Beckon", 0.6f, {0.2f, 0.2f});
}
// The hand draws the way while the thing rests, from wherever it lies.
void ShowWay(const DrawnObject& thing, const Ref<Cell>& to) {
    const bool rests = Rests(thing);
    if (rests == (UI_HandControl::IndicateType() == UI_HandControl::HandType::SlideByTwoCell)) return;
    if (rests)
        UI_HandControl::Slide(thing.GetMetaCell().Anchor(), to, thing.GetPrefabName());
    else
        UI_HandControl::Close();
}

// So many alike are lit, or will be. Any of them is to be dragged onto another; the hand shows it by one.
struct Merge {
    explicit Merge(LessonStep step)
        : kind(step.Name("kind")),
          other(step.Name("with")),
          made(step.Name("makes")),
          to(First(step.CellsOf("to"))),
          from(step.CellsOf("from")),
          more(step.CellsOf("lit")),
          isFromBefore(!step.Has("from")),
          count(step.Has("count") ? step.Whole("count") : 3),
          many(std::max(step.Whole("many"), 1)) {}

    std::string kind, other, made; // the others may be of another kind
    Ref<Cell> to;
    Cells from;        // the first of these that has one
    Cells more;        // lit, too
    bool isFromBefore; // it is what the merge before has made
    int count, many;

    Thing FindToDrag(const LessonStage::Things& justMade) const {
        if (!isFromBefore) return FindOn(from, kind);
        for (const Thing& one : justMade)
            if (IsOf(one, kind)) return one;
        // It was made before the game ended, and lies beside the others.
        return Find(kind, [&](const Thing& thing) {
            return std::ranges::none_of(more, [&](const Ref<Cell>& cell) { return cell->Occupant() == thing; });
        });
    }
};
void AwaitMerge(LessonStep step) {
    const Merge merge(step);
    LessonStage& stage = step.Stage();
    const Thing thing = merge.FindToDrag(stage.newDrawnObjects);
    if (!thing) return step.EndLesson();
    if (merge.isFromBefore) stage.Close();
    stage.Light(thing->GetMetaCell().Anchor());
    for (const Ref<Cell>& cell : merge.more) stage.Light(cell);

    LessonStage::Things all;
    for (const Thing& lit : stage.highLightObject)
        if (IsOf(lit, merge.kind) || IsOf(lit, merge.other)) LessonStage::AddOnce(all, lit);
    if (int(all.size()) != merge.count) return step.EndLesson();
    stage.highLightPiece = all;
    stage.CanSelectObject = {thing};
    for (const Thing& one : all)
        if (IsOf(one, merge.kind)) LessonStage::AddOnce(*stage.CanSelectObject, one);
    if (!stage.CanEndPos) stage.CanEndPos = stage.highLightCell;
    stage.newDrawnObjects.clear();
    LookAt(thing->Position2D());
    UI_HandControl::Close();
    step.Until(
        [=, next = Time::Now() + 1]() mutable {
            constexpr double apart = 2.2;
            if (thing) {
                ShowWay(*thing, merge.to);
                if (Time::Now() >= next) {
                    next = Time::Now() + apart;
                    Beckon(*thing);
                }
                return false;
            }
            LessonStage::Things made = step.Stage().newDrawnObjects;
            std::erase_if(made, [&](const Thing& one) { return !IsOf(one, merge.made); });
            if (int(made.size()) < merge.many)
                step.EndLesson();
            else
                Clear(step, made);
            return true;
        },
        [=] {
            return thing && step.Stage().MaySelect(*thing) &&
                   std::ranges::all_of(all, [](const Thing& one) { return bool(one); });
        });
}

// What stands there is to be moved to one of the cells, and nothing comes of it.
void AwaitMove(LessonStep step) {
    LessonStage& stage = step.Stage();
    const Thing thing = FindOn(step.CellsOf("from"), step.Name("kind"));
    const Cells right = step.CellsOf("to");
    if (!thing || right.empty()) return step.EndLesson();
    stage.Light(thing->GetMetaCell().Anchor());
    stage.highLightPiece = {thing};
    stage.CanSelectObject = {thing};
    stage.CanEndPos = right;
    UI_HandControl::Close();
    step.Until([=] {
        if (!thing) return false;
        if (thing->IsRightMetaCell() && Contains(right, thing->GetMetaCell().Anchor())) return true;
        ShowWay(*thing, right.front());
        return false;
    });
}

// The helper is dropped onto what he is to build.
void SendHelper(LessonStep step) {
    LessonStage& stage = step.Stage();
    const Thing helper = Find(step.Name("kind")), site = Find(step.Name("onto"));
    const Ref<WorkerObject> work = helper ? helper->Part<WorkerObject>() : nullptr;
    if (!work || !site) return step.EndLesson();
    for (const Thing& one : {helper, site}) stage.Light(one->GetMetaCell().Anchor());
    stage.highLightPiece = {helper, site};
    stage.CanSelectObject = {helper};
    stage.CanEndPos = {{site->GetMetaCell().Anchor()}};
    LookAt(site->Position2D());
    UI_HandControl::Close();
    step.Until([=] {
        if (!helper || work->IsWorking()) return true;
        ShowWay(*helper, site ? site->GetMetaCell().Anchor() : nullptr);
        return false;
    });
}

// ---- Tapping

// The hand is over a thing, and only that one feels the finger, until it was touched.
void AwaitTapOn(LessonStep step, const Thing& thing, Vec2 above = {}) {
    if (!thing) return step.EndLesson();
    LessonStage& stage = step.Stage();
    stage.Light(thing->GetMetaCell().Anchor());
    stage.Light(thing);
    stage.CanSelectObject = {thing};
    LookAt(thing->Position2D());
    UI_HandControl::Follow(thing, 0, above);
    step.AwaitTap(thing);
    step.AtEnd([=] { Clear(step); });
}

// In each harvest are three alike, as many as a merge needs.
Thing FindRipe(const std::string& kind) {
    Thing first;
    for (const Thing& bed : DrawnObject::GetDefObject(kind)) {
        const Ref<LootBundle> loot = bed->OnLivingLand() ? bed->Part<LootBundle>() : nullptr;
        if (!loot || !loot->HasLoot()) continue;
        if (!first) first = bed;
        const std::string goods = loot->PrefabLoot.front();
        loot->Clear();
        for (int i = 0; i < 3; ++i) loot->AddPrefabLoot(goods);
    }
    return first;
}
// The ring on the lawn has a light around its feet, too.
Thing FindRing(const std::string&) {
    const Thing ring = Opening::RingBlock();
    if (ring) UI_TutorManager::Stage().highLightPiece = {ring};
    return ring;
}
Thing FindHighest(const std::string& kind) {
    Thing highest;
    const auto row = [](const Thing& thing) { return thing->GetMetaCell().Anchor()->YIndex(); };
    for (const Thing& thing : DrawnObject::GetDefObject(kind))
        if (thing->OnLivingLand() && thing->GetMetaCell() && (!highest || row(thing) > row(highest))) highest = thing;
    return highest;
}
// Who is hungry says so, if there is food.
Thing FindHungry(const std::string&) {
    for (const Ref<ZooAnimalObject>& animal : DrawnObject::GetAllParts<ZooAnimalObject>())
        if (animal->IsAsking() && animal->Thing().OnLivingLand()) return animal->Thing();
    return {};
}
Thing FindAny(const std::string& kind) {
    return Find(kind);
}
// What is to be tapped, of the kind that the step names.
const std::pair<const char*, Thing (*)(const std::string& kind)> Taps[] = {
    {"Guide_RingLevel", FindRing},      {"Guide_RingLevel2", [](const std::string&) { return Opening::RingBlock2(); }},
    {"Guide_CollectOrder", FindRipe},   {"Guide_ClickBuilding", FindAny},
    {"Guide_ClickOrder1", FindHighest}, {"Guide_ClickOrder2", FindAny},
    {"Guide_ZooLevel5_1", FindAny},     {"Guide_ZooLevel5_2", FindHungry},
    {"Guide_Worker_2", FindAny},
};

// The bubble over a neighbour's house, in which something else may lie.
void AwaitAsking(LessonStep step) {
    constexpr Vec2 bubble{0, 0.6f};
    const Ref<NPCObject> neighbour = NPCObject::TryGetNPC(step.Name("kind"));
    if (!neighbour) return step.EndLesson();
    Ref<LootMark> mark;
    Ref<Component_ShowNpcOrder> wish;
    if (const std::string inBubble = step.Name("holds"); !inBubble.empty()) {
        for (Object* part : neighbour->Thing().GetObject().Children())
            if (const Ref<Component_ShowNpcOrder> found = part->Get<Component_ShowNpcOrder>()) wish = found;
        mark = ThingMark::Hang<LootMark>(neighbour->Thing(), inBubble, true);
        if (!std::exchange(RingSenceManager::Instance().IsGuidedOrderBtn, true)) AutoCommit::Soon();
    }
    if (wish) wish->SetEnabled(false);
    AwaitTapOn(step, neighbour->Thing(), Vec2{0, ThingMark::Above(neighbour->Thing())} + bubble);
    step.AtEnd([=]() mutable {
        ThingMark::TakeDown(mark);
        if (wish) wish->SetEnabled(true);
    });
}
// The balloon with dew hangs over the land, and is seen from near.
void TakeDew(LessonStep step) {
    constexpr float near = 4.8f, seconds = 1;
    const Thing balloon = Find(step.Name("kind"));
    if (!balloon) return step.EndLesson();
    AwaitTapOn(step, balloon, {0, ThingMark::Above(*balloon) / 2});
    CameraManager::Instance().MoveAndScaleCamera(balloon->Position2D(), CameraManager::Zoom(), near, seconds, {});
}
// The helper and his site are there, and then the house that comes of them.
void ShowWorker(LessonStep step) {
    const Thing helper = FindOn(step.CellsOf("from"), step.Name("kind"));
    const Thing site = FindOn(step.CellsOf("to"), step.Name("onto"));
    if (!helper || !site) return step.EndLesson();
    step.Stage().Light(helper);
    step.Stage().Light(site);
}
// A helper who has built something in lesson "Worker" waits where the lesson goes on; otherwise one that waits begins.
void HelperIsFree(WorkerObject& helper) {
    constexpr float seconds = 0.2f;
    if (UI_TutorManager::IsRunning("Worker")) {
        if (const MetaCell place(22, 9, 1, 1); place && place.CanBeOccupiedBy(helper.Thing()))
            Drops::MoveDropToMetaCell(helper.Thing(), place, Drops::Move::Swoop);
    } else if (!UI_TutorManager::IsTutoring())
        Tweens::New(*Board::Current()).Wait(seconds).Call([] {
            if (!MasterObjectMover::Instance().ActiveObject() && !UIManager::HasUI()) // it would take that away
                UI_TutorManager::TryAutoStartTutor(0);
        });
}
void AwaitHouse(LessonStep step) {
    const Cells place = step.CellsOf("to");
    const std::string house = step.Name("makes");
    step.Until([=] { return bool(FindOn(place, house)); }, [=] { return !place.empty() && place.front()->Occupied(); });
    step.AtEnd([=] { step.Stage().Light(FindOn(place, house)); });
}
// The chest is seen, and what lies on it is to be touched.
void OpenFirstChest(LessonStep step) {
    if (const Thing chest = Find("CH1_A")) step.Stage().Light(chest->GetMetaCell().Anchor());
    AwaitTapOn(step, Opening::RingBlock3());
}

// ---- The zoo

// What a tree bears; nothing when he has taken that already.
void TakeFromTree(LessonStep step) {
    const Ref<Cell> cell = First(step.CellsOf("from"));
    const Thing tree = cell ? cell->Occupant() : nullptr;
    if (!tree || !tree->OnLivingLand()) return step.EndLesson();
    const Ref<LootBundle> loot = tree->Part<LootBundle>();
    if (loot && loot->HasShowLoot()) AwaitTapOn(step, tree);
}

// ---- Buttons

// What isn't there can't be clicked.
void AwaitButton(LessonStep step, const std::string& widget) {
    if (!WidgetRoot::Find(widget)) return step.EndLesson();
    const std::string card = widget.substr(0, widget.rfind('/'));
    if (card.find('/') != std::string::npos) step.ShowCard(card);
    UI_HandControl::Follow(widget, step.Number("angle"));
    step.AwaitClick(widget);
}
// Of the card of an area on the travel map, whichever it is of its kind.
std::string TravelButton(const std::string& area) {
    const auto cards = WidgetRoot::Find("UIPanel_Travel/Container");
    const auto kind = EnumNames<SceneType>::Find(area);
    if (!cards || !kind) return "";
    for (const Object* card : cards->widget->GetObject().Children())
        if (Globals::GetSceneTypeByLevelID(card->Name()) == *kind) return "UIPanel_Travel/" + card->Name() + "/btn_Go";
    return "";
}
void TakeFromMarket(LessonStep step) {
    const std::string item = step.Name("kind");
    const auto isGiven = [&](const MarketManager::Product& product) {
        return product->Weight_Uid == item && product->IsOnSale() &&
               (product->IsFree() || MarketManager::IsPresent(*product));
    };
    if (std::ranges::none_of(MarketManager::Instance().GetMarkets(), isGiven)) return step.EndLesson();
    if (const Ref<UIPanel_Market> market = UIManager::TryGetUI<UIPanel_Market>()) market->Reveal(item);
    AwaitButton(step, "UIPanel_Market/" + item + "/btn");
    // He has to find it among all that lies there.
    step.AtEnd([item] {
        UIManager::AddActionAfterUIandTutor([item] {
            constexpr float seconds = 8;
            if (Contains(AirBalloon::Cargo(), item, &BundleItem::PrefabName))
                Game::InAnZooArea() ? AirBalloonManager::PointWhenDown() : AirBalloonManager::PointWhenDown(seconds);
            else if (const Thing thing = Find(item))
                Component_ArrowTip::Point(*thing, seconds);
        });
    });
}
void ShowNeighboursLand() {
    EventNpcHelper::SetNpcLandActive(QZEventManager::AreNpcEventUnlockedForPlayer() &&
                                     !UI_TutorManager::GetTutorState(TutorStep::Cousin1));
}
// ---- The fog

class FogArrow : public WorldBubble {
public:
    explicit FogArrow(FogGroupID group) : group(group) {
        size = {120, 120};
        beside = {0, 0.5f}; // over what the fog waits for
    }
    void Awake() override {
        FogMap::OnTapped->Connect(*this, [this](FogGroupID touched) {
            if (touched == group) Remove();
        });
    }
    void Draw(const Brush& brush) override {
        brush.Picture("ArrowTip", {0, 8 * float(std::sin(Time::Now() * 5))}, 120);
    }

protected:
    // Its price may stand elsewhere, to be seen.
    WorldPoint Settle(WorldPoint at, Vec2 half) override {
        for (const Ref<Component_MainFogLock>& price : All<Component_MainFogLock>(Board::InWorldUIRoot()))
            if (price->IsOwnedBy(*Owner()))
                return WorldPoint(price->GetObject().World().position.XY()) + Vec2{0, half.y * 1.7f};
        return at;
    }

private:
    FogGroupID group;
};

// ---- One lesson leads to another

void LeadOn(LessonStep step) {
    const auto next = EnumNames<TutorStep>::Find(step.Name("next"));
    if (next) UI_TutorManager::SetAutoStartTutor(*next);
    step.EndLesson();
    if (next && step.Has("after")) UI_TutorManager::TryAutoStartTutor(step.Number("after"));
}
} // namespace

void UI_GuideAction::AciveGuide_FogGuide(FogGroupID group) {
    const Ref<Component_FogArea> area = Component_FogArea::Of(group);
    if (!area) return;
    CameraManager::Instance().SwoopTo(area->Position2D());
    PointAtFog(*area);
}
// One land at a time.
void UI_GuideAction::PointAtFog(Component_FogArea& area) {
    for (const Ref<FogArrow>& earlier : WorldBubble::All<FogArrow>(Board::InWorldNearUI())) earlier->Remove();
    WorldBubble::Over<FogArrow>(Board::InWorldNearUI(), area, "ArrowItem", area.Group());
}

void UI_GuideAction::Install() {
    for (const char* name :
         {"Guide_NewStart_0", "Guide_Dialog1End_0", "Guide_Dialog1End_1", "Guide_Dialog1End_2", "Guide_Dialog1End_4",
          "Guide_FiveToTwo_0", "Guide_Boost_0", "Guide_Boost_1", "Guide_Zoo0_0", "Guide_Zoo0_1"})
        LessonStep::Add(name, AwaitMerge);
    for (const auto& [name, find] : Taps)
        LessonStep::Add(name, [find](LessonStep step) { AwaitTapOn(step, find(step.Name("kind"))); });
    for (const char* name : {"Guide_Market_0", "Guide_ZooInit_0", "Guide_Tiger_0"})
        LessonStep::Add(name, [](LessonStep step) {
            AwaitButton(step, step.Has("area") ? TravelButton(step.Name("area")) : step.Name("ControlName_"));
        });
    for (const char* name : {"Guide_Market_1", "Guide_ZooLevel4_0", "Guide_ZooLevel5a1_0"})
        LessonStep::Add(name, TakeFromMarket);
    for (const char* name : {"Guide_MakeOrder", "Guide_UnlockOrder"}) LessonStep::Add(name, AwaitAsking);
    for (const char* name : {"Guider_NpcChest_0", "Guider_NpcChest_1", "Guider_NpcChest_2", "Guider_NpcChest_3",
                             "Guider_NpcSkin", "Guider_NpcSkin2"})
        LessonStep::Add(name, LeadOn);
    // The album opens at her coats, also after a restart.
    UI_TutorManager::needs.Enter("NpcSkin3", [] {
        *GuideGate::LockNpcName = "NPC_A";
        return true;
    });
    LessonStep::Add("Guide_Dialog1End_3", AwaitMove);
    LessonStep::Add("Guide_FirstWorker", SendHelper);
    LessonStep::Add("Guide_FirstChest", OpenFirstChest);
    LessonStep::Add("Guide_Mist_0", TakeDew);
    LessonStep::Add("Guide_Worker_0", ShowWorker);
    LessonStep::Add("Guide_Worker_1", AwaitHouse);
    LessonStep::Add("Guide_ZooLevel5_0", TakeFromTree);
    LessonStep::Add("Guide_Worker_3days", [](LessonStep) {
        *GuideGate::isNextFreeWorker = true;
        if (Worker::WorkerCount() >= Worker::WorkerLimit) UI_TutorManager::EndCurrentTutor(); // he comes later
    });
    UIPanel_Worker::OnFreeOffer->Connect([] {
        UI_TutorManager::EndCurrentTutor(); // it led here, and does so again if the game ends before he is taken on
        UI_TutorManager::UpdateTutorState(TutorStep::Worker_3days, true);
        UI_TutorManager::SetAutoStartTutor(TutorStep::Worker_3days);
        UI_TutorManager::RunTutorWithTutorStep(TutorStep::Worker_3days2);
    });
    UI_TutorManager::followUps.Enter("Worker_3days2", [] {
        if (!*GuideGate::isNextFreeWorker) UI_TutorManager::UpdateTutorState(TutorStep::Worker_3days, false);
    });
    // These leave everything to the steps around them.
    for (const char* name : {"test", "Guide_Worker_3", "Guide_NpcEvent", "Guide_WaitCameraTween"})
        LessonStep::Add(name, [](LessonStep) {});
    LessonStep::Add("Guide_NpcEvent_0", [](LessonStep) { ShowNeighboursLand(); });
    WorkerObject::OnFree->Connect(HelperIsFree);
}
