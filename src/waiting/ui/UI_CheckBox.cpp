/*
 * Runs a two-state box, alone or in a group. Press animates the picture, while Click goes to Set,
 * which changes the state, has the group uncheck the others, and lets Refresh hand the matching
 * face to Shown. Shown draws that face, cut by a clip for straight fills and pixel by pixel
 * through IsFilled for round ones.
 */
#include "waiting/ui/UI_CheckBox.h"
#include "engine/Drawable.h"
#include "engine/drawing/Raster.h"
#include "engine/Sequence.h"
#include "engine/widgets/Brush.h"
#include "motion/SkeletonAnimator.h"
#include <numbers>

namespace {
using Face = UI_CheckBox::Face;
using enum UI_CheckBox::FillMethod;

// Whether a point is seen of a face that fills round. From -1 to 1 across and up; angles go clockwise from the top.
bool IsFilled(const Face& face, Vec2 at) {
    struct Origin {
        Vec2 pivot;
        float from; // clockwise
    };
    // A row is chosen by the method and an entry by fillOrigin, whose last two bits keep the index
    // from 0 to 3.
    static constexpr Origin corners[] = {{{-1, -1}, 0}, {{-1, 1}, 90}, {{1, 1}, 180}, {{1, -1}, 270}},
                            sides[] = {{{0, -1}, 270}, {{-1, 0}, 0}, {{0, 1}, 90}, {{1, 0}, 180}},
                            middles[] = {{{}, 180}, {{}, 90}, {{}, 0}, {{}, 270}};
    const float whole = face.fillMethod == Radial90 ? 90 : face.fillMethod == Radial180 ? 180 : 360;
    const auto& [pivot, from] = (face.fillMethod == Radial90    ? corners
                                 : face.fillMethod == Radial180 ? sides
                                                                : middles)[face.fillOrigin & 3];
    const Vec2 way = at - pivot;
    const float angle = std::atan2(way.x, way.y) * 180 / std::numbers::pi_v<float>;
    // The 720 keeps the value positive before the remainder is taken. Around the middle from the
    // bottom (180), the point at the left has -90, so passed is 90: a clockwise quarter just
    // reaches it. The point at the right has 270, and is reached by a quarter the other way.
    const float passed = std::fmod(angle - from + 720, 360.f);
    return (face.clockwise ? passed : whole - passed) <= whole * face.fillAmount;
}
} // namespace

class UI_CheckBox::Shown : public Component_UIDrawnObjectIcon {
public:
    // Points into the box's own constant faces; Refresh sets it before anything is drawn.
    const Face* face = nullptr;
    void Draw(const Brush& brush) override {
        const Rect all = Area();
        if (face->fillMethod == Horizontal || face->fillMethod == Vertical) {
            const float width = all.Width() * face->fillAmount, height = all.Height() * face->fillAmount;
            const bool isFromEnd = face->fillOrigin == 1;
            const Brush::Clip clip(brush, face->fillMethod == Horizontal
                                              ? isFromEnd ? all.AtRight(width) : all.AtLeft(width)
                                          : isFromEnd ? all.AtTop(height)
                                                      : all.AtBottom(height));
            return DrawAll(brush);
        }
        const auto cut = [this](Raster& picture) {
            const Vec2 size{float(picture.Width()), float(picture.Height())};
            // Pixels are judged by their centres, and rows count downwards while the angles need
            // up as positive. In a picture 4 wide, x runs from -0.75 to 0.75.
            for (int y = 0; y < picture.Height(); ++y)
                for (int x = 0; x < picture.Width(); ++x)
                    if (!IsFilled(*face, {(2 * float(x) + 1) / size.x - 1, 1 - (2 * float(y) + 1) / size.y}))
                        picture.Row(y)[x] = {};
        };
        // Holds all that IsFilled reads of the face, so another fill has another key; the address
        // keeps boxes apart.
        const std::string key = "check box " + std::to_string(std::uintptr_t(this)) + (face->clockwise ? "+" : "-") +
                                std::to_string(int(face->fillMethod)) + std::to_string(face->fillOrigin) + " " +
                                std::to_string(face->fillAmount);
        brush.canvas.DrawThrough(key, brush.ToPixels(all), [&] { DrawAll(brush); }, cut);
    }

private:
    void DrawAll(const Brush& brush) {
        if (face->preserveAspect || DrawnObj()) return Component_UIDrawnObjectIcon::Draw(brush);
        // Stretches the picture by the shorter side: an area of 200 by 100 gives a side of 100 and
        // the factors 2 and 1.
        const float side = std::min(size.x, size.y);
        brush.canvas.DrawPicture(name, brush.ToPixels(Vec2()), side * brush.Scale(), tint, brush.Alpha(), 0, false,
                                 {size.x / side, size.y / side});
    }
};

// Set and Press use look, so they need this to have run.
void UI_CheckBox::Awake() {
    look = Add<Shown>("CheckBoxSprite", Area());
    Refresh();
}
void UI_CheckBox::Refresh() {
    const Face& face = isChecked ? checked : unchecked;
    look->Set(face.picture, face.isAlive);
    look->tint = face.tint;
    look->face = &face;
    const Ref<Object> thing = look->DrawnObj();
    const Ref<Picture> picture = thing ? thing->GetInChildren<Picture>(true) : Ref<Picture>();
    if (picture) picture->name = face.skin.empty() ? face.picture : face.skin;
    const auto figure =
        thing ? thing->GetInChildren<Component_SkeletonAnimator>(true) : Ref<Component_SkeletonAnimator>();
    if (!figure) return;
    // A freeze from the face before is lifted first and the new one set last, around the calls
    // that change the figure.
    figure->SetNotChange(false);
    figure->SetTimeScale(face.timeScale);
    if (face.unscaledTime) figure->PlayIdleUI();
    if (!face.animation.empty()) figure->Play(face.animation, face.loop);
    figure->SetNotChange(face.freeze);
}
// The state changes before the group is told, and the group before the own event. So the others
// report false before this one reports true, even if sendEvent is false here.
void UI_CheckBox::Set(bool value, bool sendEvent) {
    if (std::exchange(isChecked, value) == value) return;
    if (value && group && ActiveAndEnabled()) group->NotifyToggleOn(*this);
    Refresh();
    if (sendEvent && onValueChanged) onValueChanged(value);
}
// Boxes start checked, so of several active ones that join in turn, the last stays checked, unless
// the group lets several be on.
void UI_CheckBox::SetToggleGroup(Ref<UI_CheckBoxGroup> to) {
    if (group == to) return;
    if (group) std::erase(group->boxes, Ref<UI_CheckBox>(this));
    group = to;
    if (!group) return;
    group->boxes.push_back(this);
    if (isChecked) group->NotifyToggleOn(*this);
}
void UI_CheckBox::Press(bool down) {
    TouchArea::Press(down);
    // A quick tap would otherwise leave two tweens pulling at the same scale.
    Tweens::Instance().KillOf(look->GetObject());
    Tweens::New(*this).Append(look->GetObject(), 0.3f, ScaleTo(down ? Vec2{0.8f, 0.8f} : Vec2{1, 1}));
}
void UI_CheckBox::Click() {
    TouchArea::Click();
    if (!group || !isChecked) Set(!isChecked);
}

std::vector<Ref<UI_CheckBox>> UI_CheckBoxGroup::ActiveToggles() const {
    std::vector<Ref<UI_CheckBox>> active;
    for (const Ref<UI_CheckBox>& box : boxes)
        if (box && box->ActiveAndEnabled() && box->isChecked) active.push_back(box);
    return active;
}
// The box is already checked when this is called and so stands in the list itself, hence the
// comparison.
void UI_CheckBoxGroup::NotifyToggleOn(const UI_CheckBox& box) {
    if (allowSwitchOff) return;
    for (const Ref<UI_CheckBox>& other : ActiveToggles())
        if (other.Get() != &box) other->Set(false);
}
// Goes through a list of its own, so a listener may move boxes between groups meanwhile. Boxes
// that are switched off keep their check.
void UI_CheckBoxGroup::SetAllTogglesOff() {
    for (const Ref<UI_CheckBox>& box : ActiveToggles()) box->Set(false);
}
