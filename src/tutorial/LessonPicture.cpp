/*
 * Keeps one picture on the tutorial layer: Play makes it or reuses the one that is there, and Hide
 * destroys it. Each Update takes a pose from the motions of the "neighbour" skeleton and sets
 * place, stretch, angle and transparency from it.
 */
#include "tutorial/LessonPicture.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "motion/SkeletonAnimator.h"
#include "ui/UIManager.h"

namespace {
constexpr float Side = 300;
PerRun<Ref<LessonPicture>> shown;
} // namespace

void LessonPicture::Play(const std::string& picture, int motion, const std::string& over, float delay) {
    if (picture.empty() || motion < 0) return;
    if (!*shown) *shown = Widget::Make<LessonPicture>(UIManager::GetUIParent(UILayer::UITutor), Name, Rect(Side, Side));
    LessonPicture& self = **shown;
    self.picture = picture;
    self.over = over;
    self.motion = motion;
    // Time starts below zero: with a delay of 0.5 it runs up from -0.5, and the picture stays
    // invisible in its first pose until 0.
    self.seconds = -delay;
    self.Update();
}
void LessonPicture::Hide() {
    if (const Ref<LessonPicture> gone = std::exchange(*shown, nullptr)) Scene::Instance().Destroy(gone->GetObject());
}

void LessonPicture::Draw(const Brush& brush) {
    brush.Picture(picture, {}, Side);
}
void LessonPicture::Update() {
    seconds += Time::Delta();
    const auto& motions = Skeleton::Find("neighbour").animations;
    // A number past the last motion wraps round: of 3 motions, 4 gives the one at 1.
    const Skeleton::Animation& one = motions[std::size_t(motion) % motions.size()];
    const Pose pose = one.at(std::fmod(std::max(seconds, 0.f), one.seconds) / one.seconds);
    Vec2 middle;
    if (const auto below = over.empty() ? std::nullopt : WidgetRoot::Find(over)) {
        const float unit = Screen::UIHeight / float(Screen::Instance().height);
        const float apart = below->Area().extents.y * unit + Side / 2;
        middle = Screen::ToUI(below->centre) * (Screen::UIHeight / 2);
        const float widest = (Screen::UIWidth() - Side) / 2;
        middle.x = std::clamp(middle.x, -widest, widest);
        // It stands above the widget if its upper edge still fits on the screen there, otherwise
        // below.
        middle.y += middle.y + apart + Side / 2 < Screen::UIHeight / 2 ? apart : -apart;
    }
    Object& object = GetObject();
    object.SetPosition(Vec3(middle + pose.shift * Side));
    object.SetScale(pose.stretch);
    object.SetAngle(pose.angle);
    object.SetAlpha(seconds < 0 ? 0 : 1);
}
