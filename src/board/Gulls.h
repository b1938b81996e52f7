#pragma once
#include "engine/Object.h"

// Gulls glide high over land and sea. They are nearer to the eye than the land, so they pass faster when the view
// moves.
class Gulls : public Component {
public:
    // Over the middle of the land; they are everywhere.
    static void Spread(Object& parent, WorldPoint middle);
    void Update() override;
};
