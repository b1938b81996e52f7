#pragma once
#include "foundation/FogGroupID.h"

class Component_FogArea;

// What the steps "guide_执行事件" do, by their names in GuideActions.h. What they are about stands in guide.json: the
// kind of thing, the cells "from" and "to", and what the player makes of it.
class UI_GuideAction {
public:
    static void Install();
    // Outside of lessons: an arrow hangs over a part of the fog until the player touches it.
    static void PointAtFog(Component_FogArea& area);

    // ---- Nothing uses these yet

    // The view goes there, too.
    static void AciveGuide_FogGuide(FogGroupID group);
};
