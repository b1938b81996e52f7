#include "waiting/ui/UI_CheckBox.h"
#include "engine/Sequence.h"
#include "engine/widgets/Brush.h"
#include "motion/SkeletonAnimator.h"

class UI_CheckBox::Shown : public Component_UIDrawnObjectIcon {
public:
    float fillAmount = 1;
    FillOrigin fillOrigin = FillOrigin::Left;
    void Draw(const Brush& brush) override {
        const Rect all = Area();
        const float width = all.Width() * fillAmount, height = all.Height() * fillAmount;
        const Brush::Clip clip(brush, fillOrigin == FillOrigin::Left     ? all.AtLeft(width)
                                      : fillOrigin == FillOrigin::Right  ? all.AtRight(width)
                                      : fillOrigin == FillOrigin::Bottom ? all.AtBottom(height)
                                                                         : all.AtTop(height));
        Component_UIDrawnObjectIcon::Draw(brush);
    }
};

void UI_CheckBox::Awake() {
    look = Add<Shown>("CheckBoxSprite", Area());
    Refresh();
}
void UI_CheckBox::Refresh() {
    const Face& face = isChecked ? checked : unchecked;
    look->Set(face.picture, face.isAlive);
    look->tint = face.tint;
    look->fillAmount = face.fillAmount;
    look->fillOrigin = face.fillOrigin;
    const Ref<Object> thing = look->DrawnObj();
    const auto figure =
        thing ? thing->GetInChildren<Component_SkeletonAnimator>(true) : Ref<Component_SkeletonAnimator>();
    if (!figure) return;
    figure->SetNotChange(false);
    if (face.unscaledTime) figure->PlayIdleUI();
    if (!face.animation.empty()) figure->Play(face.animation, face.loop);
    figure->SetNotChange(face.freeze);
}
void UI_CheckBox::Set(bool value, bool sendEvent) {
    if (std::exchange(isChecked, value) == value) return;
    if (value && group && ActiveAndEnabled()) group->NotifyToggleOn(*this);
    Refresh();
    if (sendEvent && onValueChanged) onValueChanged(value);
}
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
        if (box && box->isChecked) active.push_back(box);
    return active;
}
void UI_CheckBoxGroup::NotifyToggleOn(const UI_CheckBox& box) {
    if (allowSwitchOff) return;
    for (const Ref<UI_CheckBox>& other : ActiveToggles())
        if (other.Get() != &box) other->Set(false);
}
void UI_CheckBoxGroup::SetAllTogglesOff() {
    for (const Ref<UI_CheckBox>& box : ActiveToggles()) box->Set(false);
}
