#include "fog/balloons/AirBalloonManager.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "engine/Moments.h"
#include "engine/Routine.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/balloons/BalloonView.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/Game.h"
#include "foundation/Geometry.h"
#include "motion/EffectManager.h"
#include "motion/FlyTargets.h"
#include "motion/Tween.h"
#include "objects/Component_ArrowTip.h"
#include "objects/Homecoming.h"
#include "ui/AudioManager.h"
#include "ui/UIManager.h"

namespace {
constexpr float Unit = Screen::UIHeight / 2; // widget units in one of the screen's
constexpr float Side = 210;
constexpr const char* Travel = "btn_travel";

// In the corner, where hardly any panel is: it may stay open for long. Several hang below each other. On a narrow
// screen they are smaller, as panels reach further there.
float CornerScale() {
    constexpr float narrow = 1600;
    return Screen::UIWidth() < narrow ? 0.7f : 1;
}
Vec2 Corner(float rank) {
    const float side = Side * CornerScale();
    Vec2 place{(side - Screen::UIWidth()) / 2, (Screen::UIHeight - side) / 2 - rank * side};
    // The shop counts his gems there: then it waits beside them.
    constexpr float beside = 330;
    if (const Ref<Widget> gems = FlyTargets::Find("icon_Crystals")) {
        const Vec2 at = gems->GetObject().World().position.XY() * Unit;
        if (std::abs(at.x - place.x) < Side / 2 && at.y > Screen::UIHeight / 2 - Side) place.x = at.x + beside;
    }
    return place;
}
} // namespace

// One of them, with all that is owed to its area.
class Courier : public BalloonView {
public:
    using BalloonView::BalloonView;
    bool Ghost() const override { return true; }
    bool Waits() const { return !hasLeft; }
    void Awake() override;
    void Take(const RewardItem& reward, const Rewards::From& from);
    void WaitInCorner(float rank);
    void GoTo(Vec2 place, float scale);
    void Update() override;

private:
    void Refresh() { Set(BringSceneRewards::Instance().GetRewardsByTarget(area)); }
    void Shrink();
    void Descend();
    void LeaveForOthers();
    // Along a curve, to a place that is asked for in each frame.
    void Fly(float seconds, Vec2 over, float scale, Ease ease, std::function<Vec2()> to, std::function<void()> atEnd);
    const std::string bornIn = Game::CurrentLevelID();
    float rest = 0.6f; // before it leaves
    int coming = 0;    // icons that fly into it
    float cornerRank = 0;
    std::optional<Vec2> corner; // it waits there
    bool hasLeft = false;
};

void Courier::Awake() {
    GetObject().SetScale(0.1f);
    Tweens::New(*this).Unscaled().Append(GetObject(), 0.5f, ScaleTo(Vec2{1, 1} * CornerScale()), OutBack);
}
void Courier::WaitInCorner(float rank) {
    cornerRank = rank;
    corner = Corner(rank);
    GetObject().SetPosition(Vec3(*corner));
}
void Courier::GoTo(Vec2 place, float scale) {
    corner.reset();
    Tweens::Instance().KillOf(GetObject());
    Tweens::New(*this)
        .Unscaled()
        .Append(GetObject(), 0.8f, MoveTo(Vec3(place)))
        .Join(GetObject(), 0.8f, ScaleTo({scale, scale}), OutBack);
}
void Courier::Take(const RewardItem& reward, const Rewards::From& from) {
    const int icons = std::min(reward.Num, 5);
    coming += icons;
    EffectManager::Fly({.icon = reward.PrefabName,
                        .count = icons,
                        .from = from,
                        .way = EffectManager::Way::Straight,
                        .onHit =
                            [self = Ref<Courier>(this)] {
                                if (!self) return;
                                --self->coming;
                                self->rest = 0.5f;
                                self->Refresh();
                            }},
                       *this);
}
void Courier::Update() {
    if (Game::CurrentLevelID() != bornIn || Game::State() != GameStateID::InLevel)
        return Scene::Instance().Destroy(GetObject());
    if (corner && UIManager::HasUI()) // another panel may have come
        if (const Vec2 place = Corner(cornerRank); (place - *corner).Length() > 20) {
            GoTo(place, CornerScale());
            corner = place;
        }
    if (hasLeft || coming > 0 || UIManager::HasUI()) return;
    // A tap on the balloon that floats here already lets out all that is owed, also what hangs in this one.
    const bool isUnpacked = BringSceneRewards::Instance().GetRewardsByTarget(area).empty();
    // It is to be seen before it goes, but not for the price of never going.
    constexpr float patience = 4;
    if ((rest -= Time::Step) > (UIPanel_Tip_AirBalloon::IsAwaited() ? -patience : 0) && !isUnpacked) return;
    hasLeft = true;
    if (!AirBalloonManager::AnyWaits()) UIPanel_Tip_AirBalloon::Forget();
    corner.reset(); // a panel that opens now doesn't call it back
    if (isUnpacked) return Shrink();
    Refresh();
    AudioManager::Play(AudioPlayID::Airplane);
    if (area == Rewards::CurrentArea() && AirBalloonManager::MayDeliver(area))
        Descend();
    else
        LeaveForOthers();
}

void Courier::Fly(float seconds, Vec2 over, float scale, Ease ease, std::function<Vec2()> to,
                  std::function<void()> atEnd) {
    Tweens::Instance().KillOf(GetObject());
    const Vec2 from = GetObject().Local().position.XY();
    const float size = GetObject().Local().scale.x;
    Tweens::New(*this)
        .Unscaled()
        .Append(
            GetObject(), seconds,
            [=](Object& object, float t) {
                object.SetPosition(EMath::Bezier_2(Vec3(from), Vec3(over), Vec3(to()), t));
                object.SetScale(std::lerp(size, scale, t));
            },
            ease)
        .OnEnd([this, atEnd = std::move(atEnd)] {
            Scene::Instance().Destroy(GetObject());
            atEnd();
        });
}
// There is nothing to bring any more.
void Courier::Shrink() {
    Tweens::Instance().KillOf(GetObject());
    Tweens::New(*this).Unscaled().Append(GetObject(), 0.25f, ScaleTo({})).OnEnd([this] {
        Scene::Instance().Destroy(GetObject());
    });
}
// Into the one that floats here already, which comes if it can't be seen; else it becomes the one itself.
void Courier::Descend() {
    const Ref<AirBalloon> there = AirBalloon::Current();
    const WorldPoint place =
        there && there->IsInView() ? there->Thing().Position2D() : AirBalloon::PlaceNear(View::Instance().centre);
    const float worldSize = 0.97f * Board::TileW;
    const float scale = worldSize * View::PixelsPerUnit() * Screen::UIHeight / float(Screen::Instance().height) / Side;
    const auto onScreen = [place, worldSize] { return View::ToUI(place + Vec2{0, worldSize * 0.215f + 0.1f}) * Unit; };
    const Vec2 from = GetObject().Local().position.XY(), to = onScreen();
    Fly(1.1f, {(from.x + to.x) / 2, std::max(from.y, to.y) + 120}, scale, InOutQuad, onScreen, [place] {
        if (const Ref<AirBalloon> balloon = AirBalloon::Current()) {
            balloon->ComeIntoView();
            balloon->RefreshShow();
            balloon->ShowCollectFx();
        } else if (!AirBalloon::Cargo().empty())
            AirBalloon::Land(place).ComeIntoView(); // the view may have left meanwhile
    });
}
// To the button that leads there; without one, away over the edge of the screen.
void Courier::LeaveForOthers() {
    const Ref<Widget> button = FlyTargets::Find(Travel);
    const Vec2 edge{-Screen::UIWidth() / 2 - Side, 330};
    Fly(
        1.5f, {-Screen::UIWidth() / 2 + Side, Unit}, 0.47f, InQuad,
        [button, edge] { return button ? button->GetObject().World().position.XY() * Unit : edge; },
        [button] {
            if (button) Tween::PunchScale(button->GetObject(), "Punch", 1, {0.25f, 0.25f});
        });
}

// ---- All of them

namespace {
std::vector<Ref<Courier>> Waiting() {
    std::vector<Ref<Courier>> all;
    UIManager::GetUIParent(UILayer::Tip).AllInChildren(all);
    std::erase_if(all, [](const Ref<Courier>& courier) { return !courier->Waits(); });
    return all;
}
void Take(const RewardItem& reward, const Rewards::From& from) {
    // What is owed while an area is built comes when it stands.
    if (Game::State() != GameStateID::InLevel) return;
    AirBalloonManager::GetUIAirBalloon(reward.Target.value_or(RewardTargetType::Garden)).Take(reward, from);
}
// Animals and their goods that ended up in the garden go to the zoo.
void SendZooThingsThere() {
    if (!Game::InAHomeArea()) return;
    for (const char* category : {"zoo", "zoopack"})
        for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetCategoryObjects(category)))
            if (thing && Rewards::Owe({thing->GetPrefabName(), 1, RewardTargetType::Zoo}, thing->Position2D()))
                thing->DestroyDrawnObject_Immediate();
}
void EnterArea() {
    SendZooThingsThere();
    const bool isOwed = !AirBalloon::Cargo().empty() && AirBalloonManager::MayDeliver(Rewards::CurrentArea());
    if (const Ref<AirBalloon> balloon = AirBalloon::Current()) {
        balloon->RefreshShow();
        balloon->ComeIntoView();
    } else if (isOwed)
        AirBalloonManager::DeliverOwed();
}
} // namespace

Courier& AirBalloonManager::GetUIAirBalloon(RewardTargetType area) {
    const std::vector<Ref<Courier>> all = Waiting();
    const auto mine = std::ranges::find(all, area, [](const Ref<Courier>& courier) { return courier->area; });
    if (mine != all.end()) return **mine;
    Courier& made = Widget::Make<Courier>(UIManager::GetUIParent(UILayer::Tip), "Air_Balloon", Rect(Side, Side), area);
    made.WaitInCorner(float(all.size()));
    return made;
}
void AirBalloonManager::DeliverOwed() {
    if (!AirBalloon::Current() && !AirBalloon::Cargo().empty()) AirBalloon::Land();
}
namespace {
Routine PointAtIt(float seconds) {
    co_await Until{[] { return !UIManager::GetUIParent(UILayer::Tip).GetInChildren<Courier>(); }};
    if (const Ref<AirBalloon> balloon = AirBalloon::Current()) Component_ArrowTip::Point(balloon->Thing(), seconds);
}
} // namespace
void AirBalloonManager::PointWhenDown(float seconds) {
    Routines::Instance().Start(*Board::Current(), PointAtIt(seconds));
}
bool AirBalloonManager::AnyWaits() {
    return !Waiting().empty();
}
void AirBalloonManager::ShowInRow() {
    constexpr float apart = 400, large = 1.7f, up = 90; // below them lies a list of the prizes
    const std::vector<Ref<Courier>> all = Waiting();
    for (std::size_t i = 0; i < all.size(); ++i)
        all[i]->GoTo({(float(i) - float(all.size() - 1) / 2) * apart, up}, large);
}

void AirBalloonManager::Install() {
    AirBalloon::Install();
    Rewards::OnOwed->Connect(Take);
    Moments::Enter("area entry", "balloon", EnterArea);
    Homecoming::OnShown->Connect([] {
        constexpr Vec2 aside{1.5f * Board::TileW, -Board::TileH}; // in the middle stands what he is to see
        if (const Ref<AirBalloon> balloon = AirBalloon::Current()) balloon->ComeIntoView(aside);
    });
}
