#include "bubbles/Component_ShowBoost_CRTip.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
// It goes when another thing is touched.
void Offer(DrawnObject& thing) {
    Object& root = Board::InWorldNearUI();
    bool isOffered = false;
    for (const auto& tip : WorldBubble::All<Component_ShowBoost_CRTip>(root))
        if (tip->IsOwnedBy(thing))
            isOffered = true;
        else
            tip->Remove();
    if (!isOffered && thing.OriginalDefinition() && thing.OriginalDefinition()->IsBoostCR())
        WorldBubble::Over<Component_ShowBoost_CRTip>(root, thing, "WorldUI_Boost_CRTip");
}
} // namespace

void Component_ShowBoost_CRTip::Install() {
    DrawnObject::OnTapped->Connect(Offer);
}
void Component_ShowBoost_CRTip::Awake() {
    size = {84, 76};
    beside = {0, -0.25f};
    Add<PushButton>("tipBtn", Area(), Look::Sky, "?").onClick = [] { UIManager::OpenUIPanel("UIPanel_Boost_CRTip"); };
}
void Component_ShowBoost_CRTip::Update() {
    if (const Ref<DrawnObject> thing = Thing(); thing && MasterObjectMover::Instance().IsDragObject(*thing)) Remove();
}
