#include "ui/PointerArrows.h"

UI_ArrowAlways& UI_ArrowAlways::Show(Widget& root) {
    constexpr float side = 90;
    const float away = (root.size.y + side) / 2;
    const auto place = root.GetObject().World();
    const bool hasRoom = place.position.y + (away + side / 2) * place.scale.y <= 1; // below the screen's upper edge
    UI_ArrowAlways& arrow = root.Add<UI_ArrowAlways>("UI_ArrowAlways", {{0, hasRoom ? away : -away}, {side, side}});
    return hasRoom ? arrow : arrow.SetRotation(180);
}
void UI_ArrowAlways::Hide(Widget& root) {
    for (Object* child : root.GetObject().Children())
        if (const Ref<UI_ArrowAlways> arrow = child->Destroyed() ? nullptr : child->Get<UI_ArrowAlways>())
            return Hide(*arrow);
}
void UI_ArrowAlways::Hide(UI_ArrowAlways& arrow) {
    Scene::Instance().Destroy(arrow.GetObject());
}
UI_ArrowAlways& UI_ArrowAlways::SetRotation(float degrees) {
    GetObject().SetAngle(degrees);
    return *this;
}
UI_ArrowAlways& UI_ArrowAlways::SetShowByCondition(std::function<bool()> holds) {
    condition = std::move(holds);
    Update(); // before the first picture
    return *this;
}
void UI_ArrowAlways::Update() {
    if (!condition) return;
    const float alpha = condition() ? 1 : 0;
    if (GetObject().Local().alpha != alpha) GetObject().SetAlpha(alpha);
}
