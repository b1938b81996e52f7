/*
 * Keeps a bubble over each special obstacle, showing what it wants and how much of that is there.
 * Update counts again a few times a second and rebuilds the face when the numbers change; the face
 * is a small badge or, unfolded, a row of wishes with a button. A tap folds or unfolds it, or
 * tries to unlock the obstacle once all is there, and meanwhile an arrow points at the full
 * bubble, from the screen's edge if need be. Ask opens a panel from which the player can be led to
 * a source.
 */
#include "events/Component_SpecialObstacle.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "events/EventIslands.h"
#include "events/QZEventManager.h"
#include "foundation/Terms.h"
#include "objects/Component_ArrowTip.h"
#include "objects/ObstacleObject.h"
#include "quests/QuestFinder.h"
#include "ui/GuiManager.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
constexpr float High = 152, Folded = 92;
constexpr const char* LedTo = "npc_eventchaintip"; // the arrows over what he looks for

// Points down at the bubble, or from the side where the screen is wider; from its edge when the bubble is out of sight.
class TapArrow : public WorldBubble {
public:
    explicit TapArrow(float wide) : wide(wide) { size = {90, 90}; }
    void Draw(const Brush& brush) override {
        brush.Picture("ArrowTip", {0, 8 * float(std::sin(Time::Now() * 5))}, size.x);
    }

protected:
    WorldPoint Settle(WorldPoint at, Vec2 half) override {
        const float unit = 2 * half.y / size.y;
        // With both feet on the same point, the bubble's middle is (152 - 90) / 2 = 31 units above
        // the arrow's.
        const WorldPoint bubble = at + Vec2{0, (High - size.y) / 2 * unit};
        const Bounds free = GuiManager::FreeScreen();
        const WorldPoint low = View::ToWorld(PixelPoint(free.Left(), free.Bottom())) + half;
        const WorldPoint high = View::ToWorld(PixelPoint(free.Right(), free.Top())) + half * -1;
        // The place nearest to the bubble at which the whole arrow still fits into the free
        // screen.
        const WorldPoint seen(std::clamp(bubble.x, low.x, high.x), std::clamp(bubble.y, low.y, high.y));
        const Vec2 way = bubble - seen;
        const float edge = wide / 2 * unit;
        // Comparing with 0 is exact here, as clamp hands back a value within the limits unchanged.
        // Sideways the bubble's middle may lie outside by less than half its width and still count
        // as in sight.
        const bool isInSight = std::abs(way.x) < edge && way.y == 0; // beside it there is room
        constexpr float degrees = 57.29578f, down = -90;
        if (!isInSight) {
            // The picture points down at angle 0, so a bubble straight to the right gives 0 + 90,
            // a quarter turn.
            GetObject().SetAngle(std::atan2(way.y, way.x) * degrees - down);
            return seen;
        }
        const float middle = (low.x + high.x) / 2;
        // A bubble wholly in the left half gets the arrow on its right, one in the right half on
        // its left; one across the middle gets it on top.
        const float side = bubble.x + edge < middle ? 1.f : bubble.x - edge > middle ? -1.f : 0.f;
        GetObject().SetAngle(side * down);
        return side == 0 ? at + Vec2{0, High * unit} : bubble + Vec2{side * (edge + half.x), 0};
    }

private:
    const float wide; // the bubble
};

std::vector<Wish> Count(const MatchObjectDefinition& obstacle) {
    constexpr std::size_t most = 3;
    std::vector<Wish> wishes;
    for (const PrefabItem& wish : Component_SpecialObstacle::WishesOf(obstacle)) {
        const auto counts = [](const Ref<DrawnObject>& one) { return ObstacleObject::MayBeGiven(*one); };
        // Wishes past the third are neither counted nor shown.
        if (wishes.size() < most)
            wishes.push_back(
                {wish.name, int(std::ranges::count_if(DrawnObject::GetDefObject(wish.name), counts)), wish.num});
    }
    return wishes;
}
// The best that becomes the thing, or where some comes from. What he has of it already he would only tap away.
bool Search(const std::string& thing) {
    const auto* kind = MatchObjectDefinition::GetDefinition(thing);
    if (!kind) return false;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(kind->ChainLocID());
    // Goes through the chain from its end and stops at the first step that is found, so one search
    // leads to one thing. For a wish at place 4 that means 3, then 2, then 1; a way to create it
    // is looked for only when these fail.
    return std::any_of(chain.rbegin(), chain.rend(),
                       [&](const MatchObjectDefinition* step) {
                           return step->ChainPosition < kind->ChainPosition &&
                                  QuestFinder::FindPrefab(step->PrefabName, LedTo);
                       }) ||
           QuestFinder::Find(GameActionTypeID::Create, thing);
}
} // namespace

std::vector<PrefabItem> Component_SpecialObstacle::WishesOf(const MatchObjectDefinition& obstacle) {
    const QZEventDefinition* event = QZEventManager::Here();
    if (!event) return {};
    const auto wishes = event->obstacles.find(obstacle.PrefabName);
    return wishes == event->obstacles.end() ? std::vector<PrefabItem>() : wishes->second;
}

// One that comes from a save counts as met, so its bubble does not unfold by itself at first sight
// as a new one does.
Component_SpecialObstacle::Component_SpecialObstacle(ObstacleObject& obstacle)
    : obstacle(obstacle), isMet(obstacle.Thing().LoadedFromSave()) {}

void Component_SpecialObstacle::Update() {
    if (!obstacle || obstacle->Thing().State() == MatchStateID::Dying) {
        // The arrow is a bubble of its own and would otherwise stay behind.
        if (arrow) arrow->Remove();
        return Remove();
    }
    constexpr double again = 0.2;
    if (Time::Now() < lookAgain) return;
    lookAgain = Time::Now() + again;
    // Has to be asked before the new count replaces wishes, or the moment of becoming full would
    // be missed.
    const bool wasFull = IsAllFull();
    std::vector<Wish> now = Count(*obstacle->Thing().OriginalDefinition());
    const bool isChanged = now != wishes;
    wishes = std::move(now);
    const bool isHere = obstacle->Thing().IsInLandToPlay();
    // Opens by itself at the first meeting and when the last missing thing arrives. With 3 needed,
    // going from 2 to 3 opens it; staying at 3 does not, so a bubble that the player folded stays
    // folded. The exchange comes after the other conditions, so that the first meeting is not used
    // up while the land is closed. Unfold builds the face itself, hence the else.
    if (isHere && isFolded && !wishes.empty() && (!std::exchange(isMet, true) || (IsAllFull() && !wasFull)))
        Unfold(true);
    else if (isChanged)
        Build();
    if (face) face->Show(!isFolded || !HidesWhatHeLooksFor());
}
bool Component_SpecialObstacle::HidesWhatHeLooksFor() const {
    const WorldPoint at(GetObject().World().position.XY());
    // The size is in units of the screen, so the view's size turns it into a length in the world:
    // the reach changes with the zoom.
    const float reach = size.y * View::Instance().size / Screen::UIHeight + Board::TileW / 4;
    return bool(Component_ArrowTip::GetArrow([&](const Component_ArrowTip& arrow) {
        return arrow.Group() == LedTo && (arrow.Thing().Position2D() - at).Length() < reach;
    }));
}
void Component_SpecialObstacle::Tap() {
    if (!isFolded && IsAllFull()) return void(obstacle->TryUnlock());
    Unfold(isFolded);
    // Unfold has flipped isFolded by now and put a new tween into growing, so the view moves only
    // when the bubble is fully grown.
    if (!isFolded) growing->OnEnd([this] { ComeIntoView(); });
}
void Component_SpecialObstacle::Unfold(bool on) {
    constexpr float seconds = 0.15f;
    isFolded = !on;
    // Two tweens must not work on the bubble at once. A killed one may have left grown part way,
    // which is why folding sets it to 1.
    if (growing) growing->Kill();
    if (isFolded && face) {
        grown = 1;
        Object& board = face->GetObject();
        // Shrinks the old face towards the badge's place: (92 - 152) / 2 moves its middle 30 down,
        // so the foot stays put. The badge waits for the end, because Build destroys the face that
        // is still shrinking.
        growing = Tweens::New(*this)
                      .Append(board, seconds, ScaleTo({0.2f, 0.25f}))
                      .Join(board, seconds, MoveTo({0, (Folded - size.y) / 2}))
                      .Call([this] { Build(); });
        return;
    }
    Build();
    growing = Tweens::New(*this).Append(
        *this, seconds, [](Component_SpecialObstacle& bubble, float t) { bubble.grown = t; }, OutBack);
}

void Component_SpecialObstacle::Build() {
    if (face) Scene::Instance().Destroy(face->GetObject());
    face = nullptr;
    if (wishes.empty()) return;
    if (isFolded)
        BuildFolded();
    else
        BuildUnfolded();
    const bool isReady = !isFolded && IsAllFull();
    // Relies on the width that BuildUnfolded has just put into size.
    if (isReady && !arrow)
        arrow = WorldBubble::Over<TapArrow>(Board::InWorldNearUI(), obstacle->Thing(), "SceneWorldUI_Tap", size.x);
    if (!isReady && arrow) arrow->Remove();
}
// The first that is missing.
void Component_SpecialObstacle::BuildFolded() {
    // Set before the panel is made, since Area is taken from it.
    size = {Folded, Folded};
    face = Add<Panel>("_hideStateGO", Area());
    const auto missing = std::ranges::find_if_not(wishes, &Wish::IsMet);
    Pane& badge = face->Add<Pane>("badge", Area(), Skin::Style(Look::Round));
    badge.onClick = [this] { obstacle->Thing().Tapped(); };
    badge.Add<class Thing>("_icon", badge.Area().Moved(0, 4).Inside(18),
                           (missing == wishes.end() ? wishes.front() : *missing).thing);
}
void Component_SpecialObstacle::BuildUnfolded() {
    constexpr float wish = 112, button = 84, margin = 18;
    const bool isFull = IsAllFull();
    const float answer = isFull ? 132 : button;
    // Two wishes that are not yet met make 2 * 112 + 84 + 36 = 344 and two gaps. Once the wishes
    // are cut from the left, just the answer's width remains in the room.
    size = {float(wishes.size()) * (wish + Skin::Tabs) + answer + 2 * margin, High};
    face = Add<Panel>("_showStateGO", Area());
    Pane& bg = face->Add<Pane>("bg1", Area(), Skin::Style(isFull ? Look::CardGold : Look::Bubble));
    bg.onClick = [this] { obstacle->Thing().Tapped(); };
    Rect room = Area().Moved(0, 3).Inside(margin, 14);
    for (const Wish& one : wishes) {
        auto& thing = bg.Add<class Thing>("UI_NpcEventFood", room.CutLeft(wish, Skin::Tabs), one.thing, one.Text());
        thing.isDone = one.IsMet();
    }
    room = room.Middle(answer, button);
    if (isFull)
        bg.Add<PushButton>("okLabel", room, Look::Leaf, Say("common.button.ok")).onClick = [this] { Tap(); };
    else
        bg.Add<PushButton>("QuestionBtn", room.Middle(72, 72), Look::Sky, "?", Skin::Speech).onClick = [this] {
            Ask();
        };
}

void Component_SpecialObstacle::Ask() {
    const std::string name = obstacle->Thing().GetPrefabName();
    // The panel may outlast the bubble, so this holds a Ref and tests it before folding.
    const auto search = [bubble = Ref(*this)](const std::string& thing) {
        if (!Search(thing)) return false;
        if (bubble) bubble->Unfold(false); // it may stand before what he is led to
        return true;
    };
    UIPanel_NPCEventChainTip::Data data{.obstacle = LookOf(*QZEventManager::Here()), .search = search};
    data.obstacle.things = {name};
    for (const Wish& wish : wishes) {
        UIPanel_NPCEventChainTip::Need& need = data.needs.emplace_back(wish);
        const auto* kind = MatchObjectDefinition::GetDefinition(wish.thing);
        if (!kind || !kind->HasChain) continue;
        // For a wish at place 3 these are the steps at 1 and 2, shown as what it can be made from.
        for (const auto* step : DiscoveryChain::GetChainListByKeyChain(kind->ChainLocID()))
            if (step->ChainPosition < kind->ChainPosition) need.from.push_back(step->PrefabName);
    }
    UIManager::OpenUIPanel<UIPanel_NPCEventChainTip>(std::move(data), UILayer::Popup);
}

void Component_SpecialObstacle::Install() {
    ObstacleObject::Wishes.Answer(WishesOf);
    DrawnObject::OnObjectSpawn->Connect([](DrawnObject& thing) {
        const Ref<ObstacleObject> obstacle = thing.Part<ObstacleObject>();
        if (obstacle && obstacle->IsSpecial())
            WorldBubble::Over<Component_SpecialObstacle>(Board::InWorldUIRoot(), thing, "WorldUI_SpecialObstacleClear",
                                                         *obstacle);
    });
    ObstacleObject::OnAsk->Connect([](ObstacleObject& obstacle) {
        // Finds the bubble by its owner; for an obstacle without one, nothing happens.
        for (const auto& bubble : WorldBubble::All<Component_SpecialObstacle>(Board::InWorldUIRoot()))
            if (bubble->IsOwnedBy(obstacle.Thing())) bubble->Tap();
    });
    Templates::Add<UIPanel_NPCEventChainTip>();
}
