#pragma once
#include "board/ObjectPart.h"

// Rocks, trunks and thickets lie in the way until they are cleared, and some for ever. Nobody walks through one that
// can't be pushed aside.
class Obstacle : public ObjectPart {
public:
    static bool IsOf(const MatchObjectDefinition& kind);
    bool IsNail() const override;
    bool MayMerge() const override { return false; }
};
