#pragma once
#include "board/DrawnObject.h"

class LootTable;

// Glides there, is there at once, or jumps there.
enum class ObjectPlacementMoveTypeID : std::int32_t { Swoop, Jump, Fly };

// What arrives on the board away from a free place goes to the nearest one: a crop out of its plant, what came out of a
// merge, an order. Without room it goes to the balloon store; nothing is ever lost.
class Drops {
public:
    using Move = ObjectPlacementMoveTypeID;

    // Makes what one roll of the table gives. None when that is nothing, or the board is too full for it: then the
    // player is told.
    static Ref<DrawnObject> TryDrop_CheckFreeCells(const LootTable& table);
    // It jumps out of the thing that gave it, to the nearest free place.
    static void PositionTapSpawn(DrawnObject& spawned, const DrawnObject& owner);
    // Off-grid things go to the nearest empty point.
    static void MoveDropToFreeMetaCell(DrawnObject& object, Move move, bool allowStickyCells = true);
    static void SwoopDropToFreeMetaCell(DrawnObject& object) { MoveDropToFreeMetaCell(object, Move::Swoop); }
    static void JumpDropToFreeMetaCell(DrawnObject& object) { MoveDropToFreeMetaCell(object, Move::Jump); }
    static void FlyDropToFreeMetaCell(DrawnObject& object) { MoveDropToFreeMetaCell(object, Move::Fly); }
    // To a place that was chosen already; an empty one counts as none found.
    static void MoveDropToMetaCell(DrawnObject& object, const MetaCell& place, Move move);
    // Somewhere so many cells away from a house, where the player sees it if possible. False when there is no such
    // place.
    static bool OrderFoodDropToFreeMetaCell(const DrawnObject& npc, DrawnObject& food, int minIndex, int maxIndex);

    // ---- Nothing uses it yet
    static void SwoopDropToMetaCell(DrawnObject& object, const MetaCell& place, WorldPoint from);
};
