#include "board/Install.h"
#include "board/Board.h"
#include "board/CameraManager.h"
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
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "foundation/DevTools.h"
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
    if (const auto animator = icon->GetObject().Get<Component_SkeletonAnimator>()) animator->PlayIdleUI();
}

void SaveGuids() {
    PlayerDataPrefs::Instance().SetLong("guid_counter", std::int64_t(*DrawnObject::s_guidCounter));
}
void LoadGuids() {
    *DrawnObject::s_guidCounter =
        std::uint64_t(std::max<std::int64_t>(1, PlayerDataPrefs::Instance().GetLong("guid_counter")));
}

// "24,6"
std::pair<int, int> ReadCell(std::string_view text) {
    const auto cell = Text::Split(text, ',');
    const auto x = Text::ToWhole<int>(cell.front()), y = Text::ToWhole<int>(cell.back());
    if (cell.size() != 2 || !x || !y) throw std::invalid_argument("a cell is written as 24,6");
    return {*x, *y};
}
// "PR_C1 24,6"
void PutThing(const std::string& text) {
    const std::string name = text.substr(0, text.find(' '));
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
    if (!kind) throw std::invalid_argument("there is no thing \"" + name + "\"");
    const auto [x, y] = ReadCell(std::string_view(text).substr(name.size()));
    const MetaCell place(x, y, kind->WidthInTiles, kind->HeightInTiles);
    if (!place || !place.MeetsRequirements(PlaceSearch())) throw std::runtime_error("the place isn't free");
    const Ref<DrawnObject> thing = DrawnObject::Create(name);
    thing->SetRootPosition(place.Center());
    if (kind->RequiresCellPlacement) thing->OccupyMetaCell(place);
}
void TakeThing(const std::string& text) {
    const auto [x, y] = ReadCell(text);
    const Ref<Cell> cell = Board::Current()->GetCell(x, y);
    if (!cell || !cell->Occupied()) throw std::runtime_error("nothing stands there");
    cell->Occupant()->DestroyDrawnObject(DeathReasonID::CheatUsed);
}
void ClearFog(const std::string& group) {
    const FogGroupID id = ToFogGroupID(group);
    if (id == FogGroupID::NONE) throw std::invalid_argument("no part of the fog is called \"" + group + "\"");
    Board::Current()->ClearFog(id);
}
// All that live do the same, or an effect is seen in the middle of the screen.
void PlayMotion(const std::string& name) {
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (const auto animator = thing->GetObject().Get<Component_SkeletonAnimator>()) animator->PlayAnimation(name);
}
void PlayEffect(const std::string& name) {
    Effects::Play(name, View::Instance().centre);
}
// "24,6 2". Areas have no such land today, so its levels come with it.
void KillLand(const std::string& text) {
    if (Cell::DeadLevels->empty())
        *Cell::DeadLevels = {{1, {.HP = 10, .RevivalScore = 1}},
                             {2, {.HP = 25, .RevivalScore = 3}},
                             {3, {.HP = 60, .RevivalScore = 8}},
                             {10, {.HP = 1000, .RevivalScore = 0}}};
    const auto words = Text::Split(text, ' ');
    const auto [x, y] = ReadCell(words.front());
    const Ref<Cell> cell = Board::Current()->GetCell(x, y);
    const auto level = words.size() == 2 ? Text::ToWhole<int>(words.back()) : 1;
    if (!cell || !level || !Cell::DeadLevels->contains(*level)) throw std::invalid_argument("no such land or level");
    cell->Die(*level);
}
void HealLand(const std::string& text) {
    const auto words = Text::Split(text, ' ');
    const auto [x, y] = ReadCell(words.front());
    const Ref<Cell> cell = Board::Current()->GetCell(x, y);
    const auto strength = Text::ToWhole<int>(words.back());
    if (!cell || !cell->Dead() || words.size() != 2 || !strength) throw std::invalid_argument("there is no dead land");
    cell->HitByLifeParticle(*strength);
}
// Something great, or five, ten or more at once: when what came of them has popped up, there are words about it.
void Praise(const DrawnObject::Merge& merge) {
    if (merge.inputs == 5) ++ArchievementDefinition::Instance().MergeFiveCount;
    const MatchObjectDefinition& made = *MatchObjectDefinition::GetDefinition(merge.outputName);
    const bool isGrand = ParticleManager::IsGrand(made.ChainPosition);
    if (!isGrand && (merge.inputs < 5 || merge.inputs % 5 != 0)) return;
    Tweens::After(*Board::Current(), 0.35f, [=, &made, at = merge.leader->Position2D(), inputs = merge.inputs] {
        if (isGrand)
            ParticleManager::Celebrate(at, made.Name(), made.ChainPosition);
        else
            ParticleManager::CreateMergeFiveOrOverParticle(at, inputs);
        AudioManager::PlaySound("MergeBonus");
    });
}
void ReportAnimal(const DrawnObject::Merge& merge) {
    if (!Game::InAnZooArea() || !merge.kind->HasCategory(CategoryID::creature) || !merge.kind->Rarity) return;
    const std::string rarity(EnumNames<RarityID>::Of(merge.kind->Rarity->Rareness));
    QZAnalyticsHelper::AdjustEventTrack("zoo_match_" + Text::Lower(rarity) + "_level",
                                        {{"label", merge.kind->PrefabName},
                                         {"rareness", rarity},
                                         {"value", std::to_string(merge.kind->ChainPosition)}});
}
Json TellThings() {
    Json::List things;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        things.push_back(Json::Object{{"name", thing->GetPrefabName()},
                                      {"cell", Json::List{thing->GetMetaCell().X(), thing->GetMetaCell().Y()}},
                                      {"state", EnumNames<MatchStateID>::Of(thing->State())}});
    return things;
}
} // namespace

void InstallBoard() {
    Component_FilledWithDeath::Install();
    Moments::Enter("load", "LevelData", Table<GroundLook>::LoadData);
    SavedModules::Add({.key = "guid_counter", .saveValues = SaveGuids, .loadValues = LoadGuids});
    SavedModules::Add({.key = "f_tap",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_tap", *DrawnObject::IsTapConfirm); },
                       .loadValues = [] { DrawnObject::SetTapConfirm(PlayerDataPrefs::Instance().GetBool("f_tap")); }});
    Popups::InTheWay.Enter("a thing in the hand",
                           [] { return MasterObjectMover::Instance().State() != ObjectMovementStateID::None; });
    // A panel that opens takes the board away from the finger: what it holds goes down first.
    UIManager::OnOpening->Connect([] {
        if (MasterObjectMover::IsDraggingObject()) MasterObjectMover::Instance().DeselectActiveObject();
    });
    DrawnObject::OnMerged->Connect(Praise);
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge&) { VibrateSystem::Haptic(HapticType::Selection); });
    DrawnObject::OnMerged->Connect(ReportAnimal);
    DrawnObject::OnTapped->Connect([](DrawnObject& thing) {
        if (const auto animator = thing.GetObject().Get<Component_SkeletonAnimator>()) animator->OnTouchPlay();
        Flasher::Flash(thing.GetObject(), {.light = 0.4f});
    });
    Templates::AddFamily([](const std::string& name) -> Templates::Build {
        if (!MatchObjectDefinition::ContainsKey(name)) return {};
        return [name](Object& object) { ShowThing(name, object); };
    });
    ComplexDefinition::IsOnBoard.Answer(
        [](const MatchObjectDefinition* kind) { return !DrawnObject::GetDefObject(kind).empty(); });
    FogDefinition::IsFogged.Answer([](FogGroupID group) {
        const Ref<Board> board = Board::Current();
        return board && board->Fog().Has(group);
    });
    Board::LandSeeds->push_back(FogDefinition::GetUnlockLandStartCells);
    DevTools::AddCommand("put", "a thing on a cell: PR_C1 24,6", PutThing);
    DevTools::AddCommand("take", "away what stands on a cell: 24,6", TakeThing);
    DevTools::AddCommand("fog", "a part of it goes: A4", ClearFog);
    DevTools::AddCommand("dead", "land that has to be healed, of level 1, 2, 3, or 10 for good: 24,6 2", KillLand);
    DevTools::AddCommand("heal", "dead land by so much: 24,6 14", HealLand);
    DevTools::AddCommand("sort", "gathers equal things", [] { Board::Current()->DrawnObjectAutoSort(); });
    DevTools::AddCommand("play", "a motion of all that live: hop", PlayMotion);
    DevTools::AddCommand("zoom", "so many tenths of a cell are seen above the middle: 70",
                         [](int tenths) { CameraManager::SetZoom(float(tenths) / 10); });
    DevTools::AddCommand("look", "the middle of the screen goes to a cell: 24,6", [](const std::string& text) {
        const auto [x, y] = ReadCell(text);
        CameraManager::SetPosition(Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}));
    });
    DevTools::AddCommand("effect", "in the middle of the screen: ConfettiBlastRainbow", PlayEffect);
    DevTools::AddState("objects", TellThings);
}
