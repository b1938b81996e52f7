/*
 * Waits until the player has rested on a quiet board, then picks the merge that serves his quests
 * best and draws a hand that drags a faint copy of the thing onto its equal. Rest is stepped by
 * Game::OnUpdate and does the waiting: it counts the seconds, creates the guide, and destroys it
 * when the player acts or something else wants him. The guide also ends by itself, after its
 * passes or when its merge is no longer possible. A PossibleMerge carries the choice from
 * FindMerge to the drawing, and current tells Rest that a guide is up.
 */
#include "tutorial/Component_FingelGuide.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DragMarks.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "bubbles/ActionPopup.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "engine/Canvas.h"
#include "engine/Ease.h"
#include "engine/Input.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include "objects/Component_ArrowTip.h"
#include "persistence/Player.h"
#include "quests/MainGoalsManager.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"
#include "ui/GuiManager.h"
#include "ui/OpenThings.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"
#include "zoo/UISubPanel_ZooPackContainer.h"

namespace {
// In seconds. The hand arrives after 2 and a pass lasts 2.1, so the fade of 0.15 at the end begins
// just before it arrives.
constexpr float Way = 2, Pass = 2.1f, Fade = 0.15f;

// ---- When it comes

bool PlayerActs() {
    const Input& input = Input::Instance();
    return input.IsTouched() || input.mouseReleased || input.wheel != 0;
}
// Being on the screen is not enough: a thing at a pixel that Touches covers is refused too.
// FindMerge uses the same test for what it may offer.
bool InView(const DrawnObject& thing) {
    const WorldPoint at = thing.Position2D();
    return GuiManager::IsWorldPositionInScreen(at) && !Touches::Covers(View::ToPixels(at));
}
bool SomethingPoints() {
    return std::ranges::any_of(
               DrawnObject::GetAllParts<Component_ArrowTip>(),
               [](const Ref<Component_ArrowTip>& tip) { return tip->IsShown() && InView(tip->Thing()); }) ||
           UIManager::CommonUIRoot().GetObject().GetInChildren<UI_ArrowAlways>();
}
bool SomethingWantsHim() {
    return Game::State() != GameStateID::InLevel || !Board::Current() || Game::IsSimulationPaused() ||
           GuideGate::IsTutoring() || Component_ModalMarker::AreAnyPopupsShowing() ||
           MasterObjectMover::Instance().ActiveObject() || *DrawnObject::autoSorting ||
           UISubPanel_ZooPackContainer::IsUIZooPackShow() || !InputManager::Instance().allowDrag ||
           CameraManager::Instance().CurrentState() != CameraStateID::Idle;
}

// The waits are 15, 30 and 45 seconds. After the third finger inVain is 3, and none comes until
// the player acts.
class Rest : public Singleton<Rest> {
public:
    void Update() {
        const bool acts = PlayerActs();
        // Only an act of the player clears inVain. A popup or a moving camera starts the seconds
        // again but keeps the longer wait.
        if (acts) inVain = 0;
        if (acts || SomethingWantsHim()) {
            seconds = 0;
            if (const auto shown = Component_FingelGuide::Current()) Scene::Instance().Destroy(shown->GetObject());
            return;
        }
        if (inVain >= Component_FingelGuide::Patience || Component_FingelGuide::Current()) return;
        seconds += Time::Step;
        if (seconds < Component_FingelGuide::RestSeconds * float(1 + inVain)) return;
        // Set back before the checks below, so that a bubble, an arrow or a board without a merge
        // costs a new wait, not a search in each update. inVain does not grow then.
        seconds = 0;
        if (!WorldBubble::All<ActionPopup>(Board::InWorldNearUI()).empty() || SomethingPoints()) return;
        const auto merge = Component_FingelGuide::FindMerge();
        if (!merge) return;
        ++inVain;
        Scene::Instance().Create("FingelGuide").Add<Component_FingelGuide>(*merge);
    }

private:
    float seconds = 0;
    int inVain = 0;
};

// ---- What helps

// How much the player's quests gain by it; below 0 when one of them needs the things as they are.
int UseForQuests(const MatchObjectDefinition& kind) {
    // None where it is drawn from many.
    const auto* output = MatchObjectDefinition::GetDefinition(kind.MatchRecipe()->GetOutputName());
    // The best goal counts, not the sum: 3 when the merge makes what is wanted, 2 when it leads up
    // the chain to it, 1 when a goal just asks for merging.
    int use = 0;
    for (const Ref<MainGoals>& goal : MainGoalsManager::GetActiveGoals()) {
        const MainGoalDefinition* row = goal->GoalDefinition;
        if (!row || goal->Complete()) continue;
        const bool isMaking = row->ObjectiveType == GameActionTypeID::Create;
        const auto* wanted = MatchObjectDefinition::GetDefinition(row->ObjectTargetPrefabName);
        // A goal that wants this very kind for something other than making or merging would lose
        // its things, so it overrules whatever the other goals gain.
        if (wanted == &kind && row->ObjectiveType != GameActionTypeID::Match && !isMaking) return -1;
        if (row->ObjectiveType == GameActionTypeID::Match && (!wanted || wanted == &kind)) use = std::max(use, 1);
        if (!isMaking || !wanted) continue;
        // An output whose DelayFinishTo names the wanted thing counts as much as the thing itself.
        if (output && (wanted == output || wanted->PrefabName == output->DelayFinishTo)) use = std::max(use, 3);
        if (wanted->HasChain && wanted->ChainLocID() == kind.ChainLocID() && wanted->ChainPosition > kind.ChainPosition)
            use = std::max(use, 2);
    }
    return use;
}
// The first lessons need all the young carrots that there are.
bool IsForLesson(const MatchObjectDefinition& kind) {
    return kind.PrefabName.starts_with("PR_C") && RunSettings::Instance().stories && PlayerLevel() < 3 &&
           UI_TutorManager::GetTutorState(TutorStep::FiveToTwo);
}
} // namespace

std::optional<PossibleMerge> Component_FingelGuide::FindMerge() {
    std::optional<PossibleMerge> best;
    std::tuple<int, bool, int> most;
    for (PossibleMerge& merge : PossibleMerge::FindAll(InView)) {
        const MatchObjectDefinition& kind = *merge.thing->Definition();
        const int use = UseForQuests(kind);
        if (use < 0 || IsForLesson(kind)) continue;
        // Compared from left to right: use for quests, then whether five or more go in, then the
        // place in the chain. So (1, false, 2) beats (0, true, 9), and on a tie the one found
        // first stays.
        const std::tuple value{use, merge.Inputs() >= 5, kind.ChainPosition};
        if (best && value <= most) continue;
        most = value;
        best = std::move(merge);
    }
    return best;
}
void Component_FingelGuide::Install() {
    Game::OnUpdate->Connect([] { Rest::Instance().Update(); });
}

// ---- The finger

namespace {
// The ground below those that it is about.
class LitGround : public Drawable {
public:
    explicit LitGround(std::vector<Ref<DrawnObject>> things) : things(std::move(things)) {
        layer = SortingLayer::Ground;
        order = 10;
    }
    void Draw(Canvas& canvas) override {
        // A thing can go while the finger is up, so each Ref is tested before it is used.
        for (const Ref<DrawnObject>& thing : things)
            if (thing) DragMarks::DrawFootprint(canvas, *thing->Definition(), thing->Position2D(), Rgb(0xFFF3A0), 0.8f);
    }
    Bounds WorldBounds() const override { return Board::Current() ? Board::Current()->GetBounds() : Bounds(); }

private:
    const std::vector<Ref<DrawnObject>> things;
};
} // namespace

Component_FingelGuide::Component_FingelGuide(PossibleMerge merge) : merge(std::move(merge)) {
    layer = SortingLayer::Above;
}
void Component_FingelGuide::Awake() {
    *current = *this;
    // It sits on the guide's own object, so destroying that takes the lit ground along.
    GetObject().Add<LitGround>(merge.partners);
}
// The board goes on by itself: plants grow, things fall out of others.
bool Component_FingelGuide::IsPossible() const {
    const auto stands = [](const Ref<DrawnObject>& one) { return one && one->IsRightMetaCell(); };
    return stands(merge.thing) && std::ranges::all_of(merge.partners, stands);
}
void Component_FingelGuide::Update() {
    seconds += Time::Delta();
    // Three passes of 2.1 make 6.3 seconds.
    if (seconds >= Pass * float(Passes) || !IsPossible()) Scene::Instance().Destroy(GetObject());
}
void Component_FingelGuide::Draw(Canvas& canvas) {
    // A thing may have gone since the last Update, and the positions below are read through these
    // Refs.
    if (!IsPossible()) return;
    // At 4.7 seconds two passes are over and now is 0.5: a quarter of the time, which OutQuad
    // turns into about 0.44 of the way.
    const float now = std::fmod(seconds, Pass), way = OutQuad(std::min(1.f, now / Way));
    // Rises over the first 0.15 seconds of a pass and falls over the last: 0.06 seconds in, it is
    // 0.4.
    const float alpha = std::clamp(std::min(now, Pass - now) / Fade, 0.f, 1.f);
    const WorldPoint from = merge.thing->Position2D(), to = merge.onto->Position2D();
    const WorldPoint at = from + (to - from) * way;
    if (const Ref<Picture> picture = merge.thing->GetPicture())
        canvas.DrawPicture(picture->name, View::ToPixels(WorldPoint(at + picture->offset)),
                           picture->size * View::PixelsPerUnit(), {}, 0.6f * alpha);
    // The hand keeps its share of the screen's height at any zoom, while the copy of the thing
    // grows with the view.
    const float side = 150 * float(canvas.Height()) / Screen::UIHeight;
    canvas.DrawPicture("GuideHand", View::ToPixels(at) + Vec2{0.14f, -0.44f} * side, side, {}, alpha);
}
Bounds Component_FingelGuide::WorldBounds() const {
    return Board::Current() ? Board::Current()->GetBounds() : Bounds();
}
