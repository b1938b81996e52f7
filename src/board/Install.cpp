/*
 * Ties the board to the registries, signals and questions of the other parts. InstallBoard hands
 * each of them a function, and the helpers above it are the longer ones of these: two for the
 * saved counter, one that builds a thing's picture, and two that listen to merges. Merges and taps
 * come in through DrawnObject's signals, and go out as particles, sound, vibration, flashes and
 * reports. The definitions ask their questions about the board through answers entered here.
 */
#include "board/Install.h"
#include "board/Board.h"
#include "board/Commands.h"
#include "board/Component_FilledWithDeath.h"
#include "board/DrawnObject.h"
#include "board/GroundLook.h"
#include "board/MasterObjectMover.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/ArchievementDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/FogDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rarity.h"
#include "engine/Moments.h"
#include "engine/Sequence.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "motion/ParticleManager.h"
#include "motion/SkeletonAnimator.h"
#include "persistence/SavedModules.h"
#include "ui/AudioManager.h"
#include "ui/Flasher.h"
#include "ui/Popups.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"
#include "ui/VibrateSystem.h"

namespace {
// By itself, as in a panel: it isn't on the board, and does always the same.
void ShowThing(const std::string& name, Object& parent) {
    const Ref<DrawnObject> icon = DrawnObject::CreateIcon_ForInWorld(name);
    Showcase::Move(icon->Root(), &parent);
    // A thing without a skeleton animator is shown all the same, just without the idle animation.
    if (const auto animator = icon->GetObject().Get<Component_SkeletonAnimator>()) animator->PlayIdleUI();
}

void SaveGuids() {
    PlayerDataPrefs::Instance().SetLong("guid_counter", std::int64_t(*DrawnObject::s_guidCounter));
}
// Whatever was stored, the counter comes back as at least 1: a stored 0 becomes 1, and 57 stays
// 57.
void LoadGuids() {
    *DrawnObject::s_guidCounter =
        std::uint64_t(std::max<std::int64_t>(1, PlayerDataPrefs::Instance().GetLong("guid_counter")));
}

// Something great, or five, ten or more at once: when what came of them has popped up, there are words about it.
void Praise(const DrawnObject::Merge& merge) {
    // Exactly five: a merge of ten is praised below but doesn't count here.
    if (merge.inputs == 5) ++ArchievementDefinition::Instance().MergeFiveCount;
    const MatchObjectDefinition& made = *MatchObjectDefinition::GetDefinition(merge.outputName);
    const bool isGrand = ParticleManager::IsGrand(made.ChainPosition);
    // Seven at once aren't praised, as 7 % 5 is 2; ten are. The test for less than 5 matters for
    // 0, which 5 divides too.
    if (!isGrand && (merge.inputs < 5 || merge.inputs % 5 != 0)) return;
    // Place and count are copied now, as the merge needn't exist any more when the delay is over.
    // The definition is only referred to, so it has to outlive the 0.35 seconds.
    Tweens::After(*Board::Current(), 0.35f, [=, &made, at = merge.leader->Position2D(), inputs = merge.inputs] {
        // Greatness goes before number: a grand merge of five gets the celebration and not the
        // words for five.
        if (isGrand)
            ParticleManager::Celebrate(at, made.Name(), made.ChainPosition);
        else
            ParticleManager::CreateMergeFiveOrOverParticle(at, inputs);
        AudioManager::PlaySound("MergeBonus");
    });
}
void ReportAnimal(const DrawnObject::Merge& merge) {
    // The last test also guards the use of Rarity in the next line, so it must stay ahead of it.
    if (!Game::InAnZooArea() || !merge.kind->HasCategory(CategoryID::creature) || !merge.kind->Rarity) return;
    const std::string rarity(EnumNames<RarityID>::Of(merge.kind->Rarity->Rareness));
    // A rarity named "Rare" would be sent as "zoo_match_rare_level". The level is that of the kind
    // that was merged, not of what came of it.
    QZAnalyticsHelper::AdjustEventTrack("zoo_match_" + Text::Lower(rarity) + "_level",
                                        {{"label", merge.kind->PrefabName},
                                         {"rareness", rarity},
                                         {"value", std::to_string(merge.kind->ChainPosition)}});
}
} // namespace

void InstallBoard() {
    Component_FilledWithDeath::Install();
    Moments::Enter("load", "LevelData", Table<GroundLook>::LoadData);
    SavedModules::Add({.key = "guid_counter", .saveValues = SaveGuids, .loadValues = LoadGuids});
    SavedModules::Add({.key = "f_tap",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_tap", *DrawnObject::IsTapConfirm); },
                       .loadValues = [] { DrawnObject::SetTapConfirm(PlayerDataPrefs::Instance().GetBool("f_tap")); }});
    // Every state but None counts, not just a drag.
    Popups::InTheWay.Enter("a thing in the hand",
                           [] { return MasterObjectMover::Instance().State() != ObjectMovementStateID::None; });
    // A panel that opens takes the board away from the finger: what it holds goes down first.
    UIManager::OnOpening->Connect([] {
        if (MasterObjectMover::IsDraggingObject()) MasterObjectMover::Instance().DeselectActiveObject();
    });
    // Three listeners of their own: Praise returns early for small merges, and that must not keep
    // the vibration or the report from happening.
    DrawnObject::OnMerged->Connect(Praise);
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge&) { VibrateSystem::Haptic(HapticType::Selection); });
    DrawnObject::OnMerged->Connect(ReportAnimal);
    DrawnObject::OnTapped->Connect([](DrawnObject& thing) {
        if (const auto animator = thing.GetObject().Get<Component_SkeletonAnimator>()) animator->OnTouchPlay();
        Flasher::Flash(thing.GetObject(), {.light = 0.4f});
    });
    // An empty builder says that the name is none of this family. The name is copied into the
    // builder, which may run after the reference is gone.
    Templates::AddFamily([](const std::string& name) -> Templates::Build {
        if (!MatchObjectDefinition::ContainsKey(name)) return {};
        return [name](Object& object) { ShowThing(name, object); };
    });
    ComplexDefinition::IsOnBoard.Answer(
        [](const MatchObjectDefinition* kind) { return !DrawnObject::GetDefObject(kind).empty(); });
    // Without a board nothing counts as fogged.
    FogDefinition::IsFogged.Answer([](FogGroupID group) {
        const Ref<Board> board = Board::Current();
        return board && board->Fog().Has(group);
    });
    // The function itself is entered, not its result. Each call of InstallBoard adds it once more.
    Board::LandSeeds->push_back(FogDefinition::GetUnlockLandStartCells);
    InstallBoardCommands();
}
