/*
 * Puts up two kinds of pointing arrows. One is added to a widget as its child and may ask a
 * condition at each update whether to be seen. The others are objects placed elsewhere, which are
 * listed by kind for the level, bounce, and are switched on and off by that kind.
 */
#include "ui/PointerArrows.h"
#include "definitions/GoalManager.h"
#include "engine/ObjectTweens.h"

UI_ArrowAlways& UI_ArrowAlways::Show(Widget& root) {
    constexpr float side = 90;
    // From middle to middle, so that the edges touch: a widget 110 high gives 100, and the arrow
    // ends at 145. With a scale of 0.002, a widget at 0.7 has room above it (0.99), one at 0.8
    // hasn't (1.09), and gets the arrow below, turned round.
    const float away = (root.size.y + side) / 2;
    const auto place = root.GetObject().World();
    const bool hasRoom = place.position.y + (away + side / 2) * place.scale.y <= 1; // below the screen's upper edge
    UI_ArrowAlways& arrow = root.Add<UI_ArrowAlways>("UI_ArrowAlways", {{0, hasRoom ? away : -away}, {side, side}});
    return hasRoom ? arrow : arrow.SetRotation(180);
}
void UI_ArrowAlways::Hide(Widget& root) {
    // Those already destroyed may still be among the children, and are passed over.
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
    // Hidden by alpha alone, the arrow stays active and goes on asking its condition.
    if (GetObject().Local().alpha != alpha) GetObject().SetAlpha(alpha);
}

namespace {
// The list doesn't own the arrows: a Ref may have become empty, so it is tested before use.
PerLevel<std::vector<std::pair<HelpArrowTypeID, Ref<Object>>>> arrows;
}
void BouncingArrow::Add(HelpArrowTypeID type, Object& arrow) {
    if (type == HelpArrowTypeID::NONE) throw std::invalid_argument("an arrow needs a kind by which it is switched on");
    arrows->emplace_back(type, arrow);
    arrow.SetActive(false);
    ObjectTweens::Start(arrow, {.kind = NamedTween::Kind::MoveBy,
                                .name = "bounce",
                                .seconds = 0.4f,
                                .amount = {0, 20},
                                .loop = NamedTween::Loop::PingPong});
    if (type == HelpArrowTypeID::QuestStar) GoalManager::OnGoalInfo->Connect(arrow, [type] { Disable(type); });
}
void BouncingArrow::Enable(HelpArrowTypeID type) {
    const auto found = std::ranges::find(*arrows, type, [](auto& arrow) { return arrow.first; });
    if (found != arrows->end() && found->second) found->second->SetActive(true);
}
void BouncingArrow::Disable(HelpArrowTypeID type) {
    for (auto& [kind, arrow] : *arrows)
        if (kind == type && arrow) arrow->SetActive(false);
}
