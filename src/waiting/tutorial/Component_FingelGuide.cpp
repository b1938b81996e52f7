/*
 * Darkens the screen around a hole over the board and shows a gliding hand or an arrow there for
 * one step of a lesson. StartPlay takes the settings, locks the camera, notes which lesson and
 * step are running, and makes the widgets anew. From then on Update moves them, and Draw paints
 * the dark from the same corners that Feels tests. OnDisable unlocks the camera again, so the lock
 * lasts until the guide is disabled.
 */
#include "waiting/tutorial/Component_FingelGuide.h"
#include "board/CameraManager.h"
#include "engine/Contains.h"
#include "engine/drawing/Raster.h"
#include "engine/Ease.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Views.h"
#include "foundation/NumberText.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/Skin.h"
#include "ui/UIManager.h"

namespace {
Vec3 OnScreen(WorldPoint at) {
    return Vec3(View::ToUI(at) * (Screen::UIHeight / 2));
}
} // namespace

Component_FingelGuide& Component_FingelGuide::Open() {
    return Make<Component_FingelGuide>(UIManager::GetUIParent(UILayer::UITutor), "Component_FingelGuide",
                                       {Screen::UIWidth(), Screen::UIHeight});
}
void Component_FingelGuide::StartPlay(How to) {
    how = std::move(to);
    if (how.corners.size() == 4) polys = how.corners;
    CameraManager::Instance().isLocked = true;
    left = 60;
    passed = 0;
    lesson = UI_TutorManager::Running();
    step = UI_TutorManager::CurrentRunningDataIndex();
    // hasTarget keeps that there was a thing at the start. An empty target alone wouldn't tell a
    // guide without one from a guide whose thing has gone, and just the latter makes Update go on
    // with the lesson.
    const auto there = std::ranges::find_if(how.objList, [](const Ref<Object>& one) { return bool(one); });
    hasTarget = there != how.objList.end();
    if (hasTarget) target = *there;

    for (const Ref<Widget>& old : {fingel, arrow, Ref<Widget>(trail)})
        if (old) Scene::Instance().Destroy(old->GetObject());
    fingel = arrow = nullptr;
    trail = nullptr;
    if (how.from && how.to) {
        trail = Add<TrailEffect>("trail", Rect(40, 40));
        fingel = Add<Sprite>("fingel", Rect(200, 200), "GuideHand");
    } else if (target && how.arrow != Arrow::None) {
        arrow = Add<Sprite>("arrow", Rect(90, 90), "ArrowTip");
        if (how.arrow == Arrow::DoubleTap)
            arrow->Add<Label>("twice", {{70, 0}, {80, 50}}, NumberText::Times(2), Skin::OverMap(Skin::Speech));
    }
    Update();
}

// Counts the edges to the right of the point: an odd number means inside. For the square (0,0),
// (2,0), (2,2), (0,2) and the point (1,1), only the edge at x = 2 counts, so it is inside. Level
// edges fail the first test, which also keeps the division from a zero height.
bool Component_FingelGuide::IsPointInPolygon(float x, float y, const std::vector<WorldPoint>& corners) {
    bool isInside = false;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const WorldPoint &a = corners[i], &b = corners[(i + 1) % corners.size()];
        if ((a.y <= y) != (b.y <= y) && x < a.x + (b.x - a.x) * ((y - a.y) / (b.y - a.y))) isInside = !isInside;
    }
    return isInside;
}
// True outside the hole, where this area takes the touch itself. Without corners that is
// everywhere.
bool Component_FingelGuide::Feels(PixelPoint at) const {
    const WorldPoint there = View::ToWorld(at);
    return !IsPointInPolygon(there.x, there.y, polys);
}

void Component_FingelGuide::Update() {
    left -= Time::Delta();
    if (hasTarget && !target) return GoOnWithout();
    if (arrow) arrow->GetObject().SetPosition(OnScreen(WorldPoint(target->World().position.XY() + Vec2{0, 0.75f})));
    if (fingel) Glide();
}
void Component_FingelGuide::Glide() {
    constexpr float way = 2, round = 2.1f, times = 100;
    passed += Time::Delta();
    const Input& input = Input::Instance();
    const bool isPressed = input.mousePressed || Contains(input.touches, Touch::Phase::Began, &Touch::phase);
    // The hand goes after 100 rounds, which is 210 seconds, or as soon as a press lands within the
    // hole.
    if (passed > round * times ||
        (isPressed && !Feels(input.touches.empty() ? input.mouse : input.touches[0].position))) {
        for (const Ref<Widget>& one : {fingel, Ref<Widget>(trail)}) one->Show(false);
        return;
    }
    // A round is 2 seconds of way and 0.1 of rest at its end. After 5.2 seconds, now is 1.0 in the
    // third round, and OutQuad gets 0.5.
    const float now = std::fmod(passed, round);
    const float share = OutQuad(std::min(1.f, now / way));
    const Vec2 at = *how.from + (*how.to - *how.from) * share;
    const Vec3 tip = OnScreen(WorldPoint(at));
    trail->GetObject().SetPosition(tip);
    fingel->GetObject().SetPosition(tip + Vec3(28, -88)); // the picture's tip lies at its upper left
    // Switched on in the first frame after a round has wrapped, and off during the rest, so the
    // jump back to the start draws no line.
    if (now < Time::Delta() || now >= way) trail->SetEffectActive(now < way);
}
// What it is about has gone: the lesson doesn't wait for it.
void Component_FingelGuide::GoOnWithout() {
    // If another lesson or step is running by now, going on would skip a part of that one.
    const bool isItsTurn = UI_TutorManager::IsTutoring() && UI_TutorManager::IsRunning(lesson) &&
                           UI_TutorManager::CurrentRunningDataIndex() == step;
    Show(false);
    if (!isItsTurn) return;
    Log::Error("HaveTargetErrorNull error!name:" + lesson);
    UI_TutorManager::GoNextTutor();
}
void Component_FingelGuide::OnDisable() {
    TouchArea::OnDisable();
    CameraManager::Instance().isLocked = false;
}

void Component_FingelGuide::Draw(const Brush& brush) {
    std::vector<Vec2> hole;
    std::string key = "board guide";
    for (const WorldPoint& corner : how.digHoleMask ? polys : std::vector<WorldPoint>()) {
        const PixelPoint at = View::ToPixels(corner);
        // Counted from the other edge of the canvas: with a height of 1000, a y of 200 becomes
        // 800.
        hole.push_back({at.x, brush.canvas.Height() - at.y});
        key += " " + std::to_string(int(hole.back().x)) + " " + std::to_string(int(hole.back().y));
    }
    const auto paint = [hole](Raster& on) {
        const Figure figure = Figure::Polygon(hole);
        for (int y = 0; y < on.Height(); ++y)
            for (int x = 0; x < on.Width(); ++x) {
                // Softens the rim over one pixel: the ink's alpha is 0 at a distance of -0.5, 0.3
                // at 0 and 0.6 from 0.5 on.
                const float out = hole.empty() ? 1 : std::clamp(figure.Distance(float(x), float(y)) + 0.5f, 0.f, 1.f);
                on.Row(y)[x] = Ink{0, 0, 0, 0.6f * out};
            }
    };
    brush.Baked(key, Area(), paint);
}
