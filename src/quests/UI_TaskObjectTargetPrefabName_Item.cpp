/*
 * Shows one step of a chain: an arrow at the left, then the picture of the thing with a question
 * mark over it until it is discovered. Awake makes the parts, and PageRefresh sets them by what is
 * known.
 */
#include "quests/UI_TaskObjectTargetPrefabName_Item.h"
#include "definitions/MatchObjectDefinition.h"
#include "ui/Skin.h"

UI_TaskObjectTargetPrefabName_Item::UI_TaskObjectTargetPrefabName_Item(const MatchObjectDefinition& thing, bool isFirst)
    : matchObject(&thing), isFirst(isFirst) {}

void UI_TaskObjectTargetPrefabName_Item::Awake() {
    Rect room = Area();
    const Rect before = room.CutLeft(ArrowWidth);
    Sprite& arrow = Add<Sprite>("icon_Arrow", before, "ArrowTip");
    arrow.GetObject().SetAngle(90);
    arrow.Show(!isFirst);
    drawnObjectIcon = Add<Component_UIDrawnObjectIcon>("drawnObjectIcon", room);
    questionIcon = Add<Label>("questionIcon", room, "?", Skin::OverMap(Skin::Heading));
    PageRefresh();
}
// Needs the parts made in Awake; calling it again picks up a discovery made since.
void UI_TaskObjectTargetPrefabName_Item::PageRefresh() {
    const bool isKnown = matchObject->IsDiscovered();
    drawnObjectIcon->Set(matchObject->PrefabName);
    drawnObjectIcon->GetObject().SetAlpha(isKnown ? 1 : 0.3f);
    questionIcon->Show(!isKnown);
}
