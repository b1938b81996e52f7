/*
 * Decides which kinds count as obstacles, and lets nobody pass through one whose definition says
 * it can't be dragged.
 */
#include "objects/Obstacle.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"

bool Obstacle::IsOf(const MatchObjectDefinition& kind) {
    return ObstacleDefinition::HasKey(kind.Template) || kind.IsSpecialObstacle() || kind.IsCantRemove();
}
bool Obstacle::IsNail() const {
    return !Thing().Definition()->Draggable;
}
