#include "waiting/ui/UI_CheckBox.h"
#include "engine/Sequence.h"

void UI_CheckBox::Awake() {
    look = Add<Component_UIDrawnObjectIcon>("CheckBoxSprite", Area());
    Refresh();
}
void UI_CheckBox::Refresh() {
    const Face& face = isChecked ? checked : unchecked;
    look->Set(face.picture, face.isAlive);
    look->tint = face.tint;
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
