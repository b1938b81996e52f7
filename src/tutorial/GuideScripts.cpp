#include "tutorial/GuideScripts.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/FogMap.h"
#include "bubbles/Component_ShowNpcOrder.h"
#include "bubbles/WorldBubble.h"
#include "definitions/GameActionHandler.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "fog/Component_FogArea.h"
#include "foundation/IntVector2.h"
#include "motion/Tween.h"
#include "objects/Component_ArrowTip.h"
#include "objects/LootBundle.h"
#include "objects/NPCObject.h"
#include "objects/ThingMark.h"
#include "objects/Worker.h"
#include "objects/WorkerObject.h"
#include "purchases/market/UIPanel_Market.h"
#include "purchases/UIPanel_Worker.h"
#include "tutorial/GuideViews.h"
#include "tutorial/LessonStep.h"
#include "tutorial/Opening.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"
#include "zoo/ZooAnimalObject.h"

namespace {
using Thing = Ref<DrawnObject>;
using Places = std::vector<IntVector2>;

Ref<Cell> At(IntVector2 place) {
    const Ref<Board> board = Board::Current();
    return board ? board->GetCell(place.x, place.y) : nullptr;
}
bool IsOf(const Thing& thing, std::string_view kind) {
    return thing && thing->GetPrefabName() == kind && thing->OnLivingLand();
}
// The first of a kind that the player can use and that is right.
template <class Test = std::identity> Thing Find(const std::string& kind, Test isRight = {}) {
    for (const Thing& thing : DrawnObject::GetDefObject(kind))
        if (thing->OnLivingLand() && isRight(thing)) return thing;
    return {};
}
Thing FindOn(const Places& places, std::string_view kind) {
    for (const IntVector2 place : places)
        if (const Ref<Cell> cell = At(place); cell && IsOf(cell->Occupant(), kind)) return cell->Occupant();
    return {};
}
// The player may have looked elsewhere. Below a thing is room for the hand, above it for what hangs there.
void LookAt(WorldPoint at) {
    const float height = float(Screen::Instance().height);
    const PixelPoint shown = View::ToPixels(at);
    if (!WorldBubble::FreeScreen().Contains(shown) || shown.y < height * 0.2f || shown.y > height * 0.7f)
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

// Now and then the one that is to be moved hops, so that no finger takes another.
void Beckon(DrawnObject& thing) {
    if (thing.IsRightMetaCell()) Tween::PunchScale(thing.GetObject(), "Beckon", 0.6f, {0.2f, 0.2f});
}
// The hand draws the way while the thing rests, from wherever it lies.
void ShowWay(const DrawnObject& thing, const Ref<Cell>& to) {
    const bool rests = thing.IsRightMetaCell();
    if (rests == (UI_HandControl::IndicateType() == UI_HandControl::HandType::SlideByTwoCell)) return;
    if (rests)
        UI_HandControl::Slide(thing.GetMetaCell().Anchor(), to, thing.GetPrefabName());
    else
        UI_HandControl::Close();
}

// So many alike are lit, or will be. One of them is to be dragged onto the others.
struct MergeScript {
    const char* name;
    const char* kind;
    int count;
    Places from; // the first of these that has one; none: what the merge before has made
    IntVector2 to;
    const char* output;
    int outputs = 1;
    Places more{};          // lit, too
    const char* other = ""; // the others are of this kind
};
const Places Middle{{29, 10}, {29, 9}, {30, 10}, {30, 9}};
const MergeScript Merges[] = {
    {"Guide_NewStart_0", "NPC_A1", 3, {{32, 8}}, {30, 7}, "NPC_A"},
    {"Guide_Dialog1End_0", "PR_C1", 3, {{29, 8}}, {28, 10}, "PR_C2"},
    {"Guide_Dialog1End_1", "PR_C2", 3, {}, {27, 9}, "PR_C3", 1, {{27, 9}, {28, 9}}},
    {"Guide_Dialog1End_2", "PR_C2", 3, {{30, 9}}, {32, 10}, "PR_C3"},
    {"Guide_Dialog1End_4", "PR_C3", 3, {{27, 9}, {28, 9}}, {29, 10}, "PR_C4", 1, Middle},
    {"Guide_FiveToTwo_0", "PR_C3", 5, {{27, 9}, {28, 9}, {27, 10}, {28, 10}}, {31, 9}, "PR_C4", 2},
    {"Guide_Boost_0", "Boost_CR3", 3, {{31, 20}}, {29, 17}, "Boost_CR"},
    {"Guide_Boost_1", "Boost_CR", 3, {{29, 17}, {29, 16}}, {30, 16}, "Boost_WR", 1, {}, "Boost_WR4"},
    {"Guide_Zoo0_0", "CR_E1", 3, {{34, 47}}, {33, 49}, "CR_E2"},
    {"Guide_Zoo0_1", "CR_E2", 3, {}, {32, 48}, "CR_E3", 1, {{32, 48}, {33, 48}}},
};
Thing FindToDrag(const MergeScript& script, const LessonStage::Things& justMade) {
    if (!script.from.empty()) return FindOn(script.from, script.kind);
    for (const Thing& made : justMade)
        if (IsOf(made, script.kind)) return made;
    // It was made before the game ended, and lies beside the others.
    return Find(script.kind, [&](const Thing& thing) {
        return std::ranges::none_of(script.more, [&](IntVector2 at) { return At(at) && At(at)->Occupant() == thing; });
    });
}
void AwaitMerge(LessonStep step, const MergeScript& script) {
    LessonStage& stage = step.Stage();
    const Thing thing = FindToDrag(script, stage.newDrawnObjects);
    if (!thing) return step.EndLesson();
    if (script.from.empty()) stage.Close();
    stage.Light(thing->GetMetaCell().Anchor());
    for (const IntVector2 place : script.more) stage.Light(At(place));

    LessonStage::Things all;
    for (const Thing& lit : stage.highLightObject)
        if (IsOf(lit, script.kind) || IsOf(lit, script.other)) LessonStage::AddOnce(all, lit);
    if (int(all.size()) != script.count) return step.EndLesson();
    stage.highLightPiece = {thing};
    stage.CanSelectObject = {thing};
    if (!stage.CanEndPos) stage.CanEndPos = stage.highLightCell;
    stage.newDrawnObjects.clear();
    LookAt(thing->Position2D());
    UI_HandControl::Close();
    step.Until(
        [=, &script, to = At(script.to), next = Time::Now() + 1]() mutable {
            constexpr double apart = 2.2;
            if (thing) {
                ShowWay(*thing, to);
                if (Time::Now() >= next) {
                    next = Time::Now() + apart;
                    Beckon(*thing);
                }
                return false;
            }
            LessonStage::Things made = step.Stage().newDrawnObjects;
            std::erase_if(made, [&](const Thing& one) { return !IsOf(one, script.output); });
            if (int(made.size()) < script.outputs)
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

// What stands there is to be moved, and nothing comes of it.
void AwaitMove(LessonStep step) {
    LessonStage& stage = step.Stage();
    const Thing thing = FindOn({{32, 10}, {32, 9}}, "PR_C3");
    if (!thing) return step.EndLesson();
    LessonStage::Cells right = stage.highLightCell;
    std::erase_if(right, [](const Ref<Cell>& cell) { return !cell || cell == At({29, 10}) || cell->XIndex() == 32; });
    stage.Light(thing->GetMetaCell().Anchor());
    stage.highLightPiece = {thing};
    stage.CanSelectObject = {thing};
    stage.CanEndPos = right;
    UI_HandControl::Close();
    step.Until([=] {
        if (!thing) return false;
        if (thing->IsRightMetaCell() && std::ranges::find(right, thing->GetMetaCell().Anchor()) != right.end())
            return true;
        ShowWay(*thing, At({30, 10}));
        return false;
    });
}

// The helper is dropped onto what he is to build.
void SendHelper(LessonStep step) {
    LessonStage& stage = step.Stage();
    const Thing helper = Find("Boost_WR"), site = Find("A7Fake");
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

// In its harvest are three alike, as many as a merge needs.
Thing FindRipeBed() {
    Ref<LootBundle> loot;
    const Thing bed =
        Find("PR_C4", [&](const Thing& one) { return (loot = one->Part<LootBundle>()) && loot->HasLoot(); });
    if (!bed) return bed;
    const std::string goods = loot->PrefabLoot.front();
    loot->Clear();
    for (int i = 0; i < 3; ++i) loot->AddPrefabLoot(goods);
    return bed;
}
Thing FindHighest(const std::string& kind) {
    Thing highest;
    const auto row = [](const Thing& thing) { return thing->GetMetaCell().Anchor()->YIndex(); };
    for (const Thing& thing : DrawnObject::GetDefObject(kind))
        if (thing->OnLivingLand() && thing->GetMetaCell() && (!highest || row(thing) > row(highest))) highest = thing;
    return highest;
}
// Who is hungry says so, if there is food.
Thing FindHungry() {
    for (const Ref<ZooAnimalObject>& animal : DrawnObject::GetAllParts<ZooAnimalObject>())
        if (animal->GetShowZooAnimalNeed() && animal->Thing().OnLivingLand()) return animal->Thing();
    return {};
}
constexpr IntVector2 WorkersPlace{22, 14}, SitesPlace{22, 18};
struct TapScript {
    const char* name;
    Thing (*find)();
};
const TapScript Taps[] = {
    {"Guide_RingLevel", Opening::RingBlock},
    {"Guide_RingLevel2", Opening::RingBlock2},
    {"Guide_CollectOrder", FindRipeBed},
    {"Guide_ClickBuilding", [] { return Find("A7"); }},
    {"Guide_ClickOrder1", [] { return FindHighest("PR_C5"); }},
    {"Guide_ClickOrder2", [] { return Find("RC_I"); }},
    {"Guide_ZooLevel5_1", [] { return Find("Z_PR_A5"); }},
    {"Guide_ZooLevel5_2", FindHungry},
    {"Guide_Worker_2", [] { return FindOn({WorkersPlace}, "Boost_WR"); }},
};

// The bubble over the mayor's house, in which something else may lie.
void AwaitAsking(LessonStep step, const char* inBubble) {
    constexpr Vec2 bubble{0, 0.6f};
    const Ref<NPCObject> mayor = NPCObject::TryGetNPC("NPC_A");
    if (!mayor) return step.EndLesson();
    Ref<LootMark> mark;
    Ref<Component_ShowNpcOrder> wish;
    if (inBubble) {
        for (Object* part : mayor->Thing().GetObject().Children())
            if (const Ref<Component_ShowNpcOrder> found = part->Get<Component_ShowNpcOrder>()) wish = found;
        mark = ThingMark::Hang<LootMark>(mayor->Thing(), inBubble, true);
    }
    if (wish) wish->SetEnabled(false);
    AwaitTapOn(step, mayor->Thing(), Vec2{0, ThingMark::Above(mayor->Thing())} + bubble);
    step.AtEnd([=]() mutable {
        ThingMark::TakeDown(mark);
        if (wish) wish->SetEnabled(true);
    });
}
// The balloon with dew hangs over the land, and is seen from near.
void TakeDew(LessonStep step) {
    constexpr float near = 4.8f, seconds = 1;
    const Thing balloon = Find("Mist_Balloon");
    if (!balloon) return step.EndLesson();
    AwaitTapOn(step, balloon, {0, ThingMark::Above(*balloon) / 2});
    CameraManager::Instance().MoveAndScaleCamera(balloon->Position2D(), CameraManager::Zoom(), near, seconds, {});
}
// The helper and his site are there, and then the house that comes of them.
void ShowWorker(LessonStep step) {
    const Thing helper = FindOn({WorkersPlace}, "Boost_WR"), site = FindOn({SitesPlace}, "A6Fake");
    if (!helper || !site) return step.EndLesson();
    step.Stage().Light(helper);
}
void AwaitHouse(LessonStep step) {
    step.Until([=] { return bool(FindOn({SitesPlace}, "A6")); },
               [] { return At(SitesPlace) && At(SitesPlace)->Occupied(); });
    step.AtEnd([=] { step.Stage().Light(FindOn({SitesPlace}, "A6")); });
}
// The chest is seen, and what lies on it is to be touched.
void OpenFirstChest(LessonStep step) {
    if (const Thing chest = Find("CH1_A")) step.Stage().Light(chest->GetMetaCell().Anchor());
    AwaitTapOn(step, Opening::RingBlock3());
}

// ---- The zoo

// What the first tree bears; nothing when he has taken that already.
void TakeFromTree(LessonStep step) {
    const Ref<Cell> cell = At({39, 54});
    const Thing tree = cell ? cell->Occupant() : nullptr;
    if (!tree || !tree->OnLivingLand()) return step.EndLesson();
    const Ref<LootBundle> loot = tree->Part<LootBundle>();
    if (loot && loot->HasShowLoot()) AwaitTapOn(step, tree);
}

// ---- Buttons

struct ButtonScript {
    const char* name;
    const char* widget;
    float angle = 0;
};
const ButtonScript Buttons[] = {
    {"Guide_Market_0", "UIPanel_HollowbyMainPanel/21_OpenChest", -90},
    {"Guide_ZooInit_0", "UIPanel_Travel/Level_Zoo/btn_Go"},
};
// What isn't there can't be clicked.
void AwaitButton(LessonStep step, const std::string& widget, float angle = 0) {
    if (!WidgetRoot::Find(widget)) return step.EndLesson();
    // It is seen with the card that it stands on.
    const std::string card = widget.substr(0, widget.rfind('/'));
    if (card.find('/') != std::string::npos) {
        step.Stage().shownUI = {card};
        step.AtEnd([stage = &step.Stage()] { stage->shownUI.clear(); });
    }
    UI_HandControl::Follow(widget, angle);
    step.AwaitClick(widget);
}
void TakeFromMarket(LessonStep step, const std::string& item) {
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
            if (const Thing thing = Find(item)) Component_ArrowTip::Point(*thing, seconds);
        });
    });
}
// Where the lesson leads to is what it is named after.
void GoToEvent(LessonStep step) {
    constexpr std::pair<std::string_view, const char*> cards[] = {
        {"Tiger", "Level_Event_Tiger"}, {"Cousion", "Level_Event_Cousion"}, {"Cousin1", "Level_Event_NPC_"}};
    const auto card =
        std::ranges::find(cards, UI_TutorManager::Running(), &std::pair<std::string_view, const char*>::first);
    if (card == std::end(cards)) return step.EndLesson();
    AwaitButton(step, "UIPanel_Travel/" + std::string(card->second) + "/btn_Go");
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

// The chest that the market gave him leads on to the land that it helps to open.
void ShowLandAfterFreeChest() {
    static const PerRun<bool> wasLed;
    UI_TutorManager::followUps.Enter("Market", [] { *wasLed = true; });
    GameActionHandler::OnAction->Connect([](const GameAction& action) {
        if (action.type != GameActionTypeID::OpenChest || !action.kind || action.kind->PrefabName != "CH_Free") return;
        if (std::exchange(*wasLed, false))
            UIManager::AddActionAfterUIandTutor([] { UI_GuideAction::AciveGuide_FogGuide(ToFogGroupID("D4")); });
    });
}

// ---- One lesson leads to another

struct ChainScript {
    const char* name;
    TutorStep next;
    std::optional<float> after; // none: when the game next has a moment for it
};
constexpr ChainScript Chains[] = {
    {"Guider_NpcChest_0", TutorStep::NpcChest_2, {}},  {"Guider_NpcChest_1", TutorStep::NpcChest_3, 0.f},
    {"Guider_NpcChest_2", TutorStep::NpcChest_4, 0.f}, {"Guider_NpcChest_3", TutorStep::NpcChest_5, {}},
    {"Guider_NpcSkin", TutorStep::NpcSkin2, 0.5f},     {"Guider_NpcSkin2", TutorStep::NpcSkin3, 0.5f},
};
void LeadOn(LessonStep step, const ChainScript& script) {
    UI_TutorManager::SetAutoStartTutor(script.next);
    step.EndLesson();
    if (script.after) UI_TutorManager::TryAutoStartTutor(*script.after);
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
    for (const MergeScript& script : Merges)
        LessonStep::Add(script.name, [&script](LessonStep step) { AwaitMerge(step, script); });
    for (const TapScript& script : Taps)
        LessonStep::Add(script.name, [&script](LessonStep step) { AwaitTapOn(step, script.find()); });
    for (const ButtonScript& script : Buttons)
        LessonStep::Add(script.name, [&script](LessonStep step) { AwaitButton(step, script.widget, script.angle); });
    for (const ChainScript& script : Chains)
        LessonStep::Add(script.name, [&script](LessonStep step) { LeadOn(step, script); });
    // The album opens at her coats, also after a restart.
    UI_TutorManager::needs.Enter("NpcSkin3", [] {
        *GuideGate::LockNpcName = "NPC_A";
        return true;
    });
    LessonStep::Add("Guide_Dialog1End_3", AwaitMove);
    LessonStep::Add("Guide_FirstWorker", SendHelper);
    LessonStep::Add("Guide_MakeOrder", [](LessonStep step) { AwaitAsking(step, nullptr); });
    LessonStep::Add("Guide_UnlockOrder", [](LessonStep step) { AwaitAsking(step, "RingBlock2"); });
    LessonStep::Add("Guide_FirstChest", OpenFirstChest);
    LessonStep::Add("Guide_Tiger_0", GoToEvent);
    constexpr std::pair<const char*, const char*> gifts[] = {
        {"Guide_Market_1", "CH_Free"}, {"Guide_ZooLevel4_0", "BOX_B2"}, {"Guide_ZooLevel5a1_0", "Z_SK_PR_Free"}};
    for (const auto& [name, item] : gifts)
        LessonStep::Add(name, [item](LessonStep step) { TakeFromMarket(step, item); });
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
    for (const char* name : {"test", "Guide_Worker_3", "Guide_NpcEvent", "Guide_NpcEvent_0", "Guide_WaitCameraTween"})
        LessonStep::Add(name, [](LessonStep) {});
    ShowLandAfterFreeChest();
}
