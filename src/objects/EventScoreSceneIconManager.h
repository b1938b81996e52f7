#pragma once
#include "engine/Hook.h"

class DrawnObject;
enum class GameActionTypeID : std::int32_t;

// While the treasure hunt runs, all things at home that earn points for what it asks now bear its mark: chests, or
// sites.
class EventScoreSceneIconManager {
public:
    // What the hunt asks for; none while it doesn't run.
    inline static const Hook<std::optional<GameActionTypeID>()> Mission{
        [] { return std::optional<GameActionTypeID>(); }};
    static bool AllowHasEventIcon(const DrawnObject& thing);
    // Called by the hunt when it begins, asks for something else, or ends.
    static void ReloadDrawnObject();
    static void Install();
};
