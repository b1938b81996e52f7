#pragma once
#include "bubbles/Component_WorldPopup.h"

// A thing that is held still shows its whole chain, until the finger is lifted or moves: each step with an arrow to the
// next, its own one marked, and those that the player hasn't found yet pale.
class Component_WorldUIMatchChain : public Component_WorldPopup {
public:
    static constexpr int columnLimit = 6;
    static void Install();

    explicit Component_WorldUIMatchChain(const MatchObjectDefinition& held) : Component_WorldPopup(0.1f), held(held) {
        staysOnScreen = true;
        below = Apart;
    }
    void Awake() override;
    void Update() override;

protected:
    WorldPoint Settle(WorldPoint at, Vec2 half) override; // where the finger doesn't hide it

private:
    static constexpr float Apart = 1.4f; // from the thing
    const MatchObjectDefinition& held;
};
