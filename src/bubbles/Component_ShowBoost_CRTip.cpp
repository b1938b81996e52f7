#include "bubbles/Component_ShowBoost_CRTip.h"
#include "definitions/MatchObjectDefinition.h"
#include "ui/Parts.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* TipPanel = "UIPanel_Boost_CRTip";

void Offer(DrawnObject& thing) {
    if (!thing.OriginalDefinition() || !thing.OriginalDefinition()->IsBoostCR() || !Templates::Has(TipPanel)) return;
    Object& root = Board::InWorldNearUI();
    for (const auto& tip : WorldBubble::All<Component_ShowBoost_CRTip>(root))
        if (tip->IsOwnedBy(thing)) return;
    WorldBubble::Over<Component_ShowBoost_CRTip>(root, thing, "WorldUI_Boost_CRTip");
}
} // namespace

void Component_ShowBoost_CRTip::Install() {
    DrawnObject::OnTapped->Connect(Offer);
}
void Component_ShowBoost_CRTip::Awake() {
    size = {84, 76};
    beside = {0, -0.25f};
    Add<PushButton>("tipBtn", Area(), Look::Sky, "?").onClick = [] { UIManager::OpenUIPanel(TipPanel); };
}
