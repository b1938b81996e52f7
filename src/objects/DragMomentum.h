#pragma once
#include "board/ObjectPart.h"
#include "foundation/TimeStamp.h"

// What hangs in the air glides on for a moment when it is let go.
class Component_DragMomentum : public ObjectPart {
public:
    static bool IsOf(const MatchObjectDefinition& kind);
    void Dragged(bool on) override;
    void UpdateObject() override;
    bool KeepsAwake() const override { return dragged || active; }

    // ---- Nothing uses it yet
    bool MomentumActive() const { return active; }

private:
    bool dragged = false, active = false;
    Timer residualDragTime{2};
    std::deque<Vec2> displacements; // of the last frames under the finger
    WorldPoint last;
    Vec2 velocity; // a frame
};
