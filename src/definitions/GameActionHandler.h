#pragma once
#include "definitions/GameActionTypeID.h"
#include "engine/Pch.h"
#include "foundation/FogGroupID.h"

class MatchObjectDefinition;

// Something that the player did, for everybody who counts: goals of areas, quests, daily goals, passes.
struct GameAction {
    GameActionTypeID type = GameActionTypeID::None;
    const MatchObjectDefinition* kind = nullptr; // of what it was done with, if with anything
    int amount = 1;
    FogGroupID fog = FogGroupID::NONE; // that was cleared
};

// The one place where it is told, and heard.
struct GameActionHandler {
    inline static PerRun<Signal<const GameAction&>> OnAction;
    static void RegisterAction(const GameAction& action) { OnAction->Raise(action); }
};
