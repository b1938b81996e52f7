#include "board/Install.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/GroundLook.h"
#include "definitions/ArchievementDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "persistence/SavedModules.h"

namespace {
bool PlaceReward(const MatchObjectDefinition& kind, const Rewards::From& from) {
    if (!Board::Current()) return false;
    DrawnObject::FreeCell wish{.particles = "SwordSpinYellow", .allowLootOrb = false};
    if (const auto* point = std::get_if<WorldPoint>(&from)) wish.near = *point;
    return bool(DrawnObject::CreateInFreeCell(kind.PrefabName, wish));
}

void SaveGuids() {
    PlayerDataPrefs::Instance().SetLong("guid_counter", std::int64_t(*DrawnObject::s_guidCounter));
}
void LoadGuids() {
    *DrawnObject::s_guidCounter =
        std::uint64_t(std::max<std::int64_t>(1, PlayerDataPrefs::Instance().GetLong("guid_counter")));
}
} // namespace

void InstallBoard() {
    Moments::Enter("load", "LevelData", Table<GroundLook>::LoadData);
    SavedModules::Add({.key = "guid_counter", .saveValues = SaveGuids, .loadValues = LoadGuids});
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge& merge) {
        if (merge.inputs >= 5) ++ArchievementDefinition::Instance().MergeFiveCount;
    });
    Rewards::PlaceThing.Answer(PlaceReward);
    ComplexDefinition::IsOnBoard.Answer(
        [](const MatchObjectDefinition* kind) { return !DrawnObject::GetDefObject(kind).empty(); });
}
