#pragma once
#include "engine/widgets/Touches.h"

// The sign in the water before the home island, with the player's name on it. Whoever taps it comes to where he can
// change that.
class Component_WorldUITextForNameBoard : public TouchArea {
public:
    static void Install();
    // None in other areas.
    static Ref<Component_WorldUITextForNameBoard> Current() { return *current; }

    // Points at it: there is something to do.
    void SetArrowState(bool isActive);
    bool GetArrowState() const { return arrowRange->GetObject().Active(); }

    void Awake() override;
    bool Feels(PixelPoint at) const override;
    void Press(bool down) override;
    void Click() override;

private:
    inline static PerLevel<Ref<Component_WorldUITextForNameBoard>> current;
    Ref<Widget> arrowRange;
};
