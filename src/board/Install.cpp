#include "board/Install.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"

namespace {
bool PlaceReward(const MatchObjectDefinition& kind, const Rewards::From& from) {
    if (!Board::Current()) return false;
    DrawnObject::FreeCell wish{.particles = "SwordSpinYellow", .allowLootOrb = false};
    if (const auto* point = std::get_if<WorldPoint>(&from)) wish.near = *point;
    return bool(DrawnObject::CreateInFreeCell(kind.PrefabName, wish));
}
} // namespace

void InstallBoard() {
    Rewards::PlaceThing.Answer(PlaceReward);
    ComplexDefinition::IsOnBoard.Answer(
        [](const MatchObjectDefinition* kind) { return !DrawnObject::GetDefObject(kind).empty(); });
}
