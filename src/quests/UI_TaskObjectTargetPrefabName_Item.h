#pragma once
#include "ui/Icons.h"

class MatchObjectDefinition;

// One step on the way to what a quest asks for. What the player hasn't met yet is pale, with a question mark over it.
class UI_TaskObjectTargetPrefabName_Item : public Widget {
public:
    static constexpr float ArrowWidth = 26;
    // The first one has no arrow before it.
    UI_TaskObjectTargetPrefabName_Item(const MatchObjectDefinition& thing, bool isFirst);
    void Awake() override;
    void PageRefresh();

private:
    const MatchObjectDefinition* matchObject;
    bool isFirst;
    Ref<Component_UIDrawnObjectIcon> drawnObjectIcon;
    Ref<Label> questionIcon;
};
