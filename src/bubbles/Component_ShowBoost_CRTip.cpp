/*
 * Hangs a small help button over a tapped object whose definition says IsBoostCR, and opens an
 * explaining panel from it. A tap offers the bubble while there is none of its kind yet. Selecting
 * an object removes those that belong to others, and dragging the owner takes its own away.
 */
#include "bubbles/Component_ShowBoost_CRTip.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
void Offer(DrawnObject& thing) {
    Object& root = Board::InWorldNearUI();
    if (thing.OriginalDefinition() && thing.OriginalDefinition()->IsBoostCR() &&
        WorldBubble::All<Component_ShowBoost_CRTip>(root).empty())
        WorldBubble::Over<Component_ShowBoost_CRTip>(root, thing, "WorldUI_Boost_CRTip");
}
void TakeOthers(DrawnObject& thing) {
    for (const auto& tip : WorldBubble::All<Component_ShowBoost_CRTip>(Board::InWorldNearUI()))
        if (!tip->IsOwnedBy(thing)) tip->Remove();
}
} // namespace

void Component_ShowBoost_CRTip::Install() {
    DrawnObject::OnTapped->Connect(Offer);
    MasterObjectMover::OnSelected->Connect(TakeOthers);
}
void Component_ShowBoost_CRTip::Awake() {
    size = {84, 76};
    beside = {0, -0.25f};
    Add<PushButton>("tipBtn", Area(), Look::Sky, "?").onClick = [] { UIManager::OpenUIPanel("UIPanel_Boost_CRTip"); };
}
void Component_ShowBoost_CRTip::Update() {
    // Thing() can come back empty, so it is tested before IsDragObject gets it.
    if (const Ref<DrawnObject> thing = Thing(); thing && MasterObjectMover::Instance().IsDragObject(*thing)) Remove();
}
