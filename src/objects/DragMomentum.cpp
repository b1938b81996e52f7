/*
 * Remembers the last three moves under the finger and, on release, lets the thing glide on at
 * their average. Dragged switches between the two phases, and UpdateObject does one step of
 * whichever is on.
 */
#include "objects/DragMomentum.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Time.h"

bool Component_DragMomentum::IsOf(const MatchObjectDefinition& kind) {
    return kind.Draggable && !kind.RequiresCellPlacement;
}

void Component_DragMomentum::Dragged(bool on) {
    dragged = on;
    Thing().WakeUp(); // while the finger only rested on it, it fell asleep
    active = !on && !displacements.empty();
    if (on) {
        displacements.clear();
        last = Thing().Position2D();
    } else {
        velocity = {};
        // Moves of 0.1, 0.2 and 0.3 along one line give a speed of 0.2 a frame.
        for (const Vec2 move : displacements) velocity += move * (1 / float(displacements.size()));
        residualDragTime.Reset();
    }
}
void Component_DragMomentum::UpdateObject() {
    const WorldPoint at = Thing().Position2D();
    if (dragged) {
        displacements.push_back(at - last);
        if (displacements.size() > 3) displacements.pop_front();
        last = at;
        return;
    }
    if (!active) return;
    // The factor itself shrinks as the timer runs down, and it multiplies what is left of the
    // speed, so the glide fades faster than 0.9 a frame alone would make it.
    velocity = velocity * (0.9f * std::max(0.f, residualDragTime.PercentLeft()));
    residualDragTime.Update(Time::Delta());
    // It doesn't leave the board, and gives way to whatever else moves it.
    const WorldPoint to = at + velocity;
    active = Thing().Idle() && velocity.Length() > 0.0025f && Board::Current()->InWideBounds_WorldSpace(to);
    if (active) Thing().SetRootPosition(to);
}
