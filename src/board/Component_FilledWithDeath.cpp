/*
 * Heals dead land over time and makes sparks out of healing that is left over. A hit lowers the
 * cell's HP at once, while the component's own HP runs after it and sets the level that is seen.
 * When the shown value arrives at zero the cell is revived, otherwise the component goes once its
 * flash is over and the next hit makes a new one. A LifeParticle that is let go over dead land
 * starts this through the cell, and a surplus ends as new LifeParticles.
 */
#include "board/Component_FilledWithDeath.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Ground.h"
#include "board/MasterObjectMover.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Canvas.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "ui/FloatingText.h"
#include "ui/Templates.h"

namespace {
constexpr float SecondsForHPChange = 0.75f, FlashFrame = 0.25f;
constexpr int MostLifeParticles = 40; // what comes then is a single one for all that is left
// Land of this level turns away sparks that are dropped on it and has its own text. The check is
// in LifeParticle::Dragged; a direct hit on the cell isn't held back.
constexpr int ImmuneLevel = 10;
constexpr const char* DynamicLifeParticle = "Life_Particle_Dynamic_Root";

// The strongest one that isn't stronger than that.
const MatchObjectDefinition* SparkFor(int strength) {
    // The last kind that fits wins, so this relies on the list running from weak to strong. A kind
    // with a strength below 1 is refused, because it would take nothing off the surplus.
    const MatchObjectDefinition* best = nullptr;
    for (const char* name : PrefabDB::kPrefabNames_LifeParticles)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(name); kind && int(kind->Strength) <= strength)
            best = kind;
    return best && best->Strength >= 1 ? best : nullptr;
}
void SpringOut(DrawnObject& spark, WorldPoint from) {
    Random& chance = Random::Looks();
    spark.SetRootPosition(from);
    spark.SwoopOffGridTo(from + Vec2{chance.Range(-1.6f, 1.6f), chance.Range(-0.9f, 0.9f)});
}
void CreateLifeParticles(int overheal, WorldPoint from) {
    // Sparks that are already about count against the limit. With 35 of them allowed is 5: up to
    // four ordinary sparks are made, and the last place is kept for one that carries the rest.
    // From 39 on, the whole surplus goes into that one.
    int allowed = std::max(1, MostLifeParticles - int(DrawnObject::GetCategoryObjects("LifeParticles").size()));
    for (; overheal > 0 && allowed > 1; --allowed) {
        const MatchObjectDefinition* kind = SparkFor(overheal);
        if (!kind) return;
        SpringOut(*DrawnObject::Create(kind->PrefabName), from);
        overheal -= int(kind->Strength);
    }
    if (overheal <= 0 || !MatchObjectDefinition::GetDefinition(DynamicLifeParticle)) return;
    const Ref<DrawnObject> rest = DrawnObject::Create(DynamicLifeParticle);
    rest->Add<LifeParticle>().SetStrength(overheal);
    SpringOut(*rest, from);
}

// What the player learns of land that he touches.
void TellOf(const Cell& cell) {
    const DeadLand& land = *cell.Death();
    const std::string text = land.level == ImmuneLevel
                                 ? Say("screen.land.immune")
                                 : Say("Script/HealingLandLabel") + " " +
                                       std::to_string(land.maxHP - std::clamp(land.HP, 0, land.maxHP)) + "/" +
                                       std::to_string(land.maxHP);
    FloatingText::Create(text, cell.Center() + Vec2{0, 0.4f}, {.tilt = 0, .grow = 0.8f});
}
} // namespace

// ---- The land

Component_FilledWithDeath::Component_FilledWithDeath(Cell& cell) : cell(cell), HP(float(cell.Death()->HP)) {
    layer = SortingLayer::Ground;
}
void Component_FilledWithDeath::HitByLifeParticle(int strength, int itemLevel) {
    // HP may fall below 0 here; ReturnToLife reads the surplus from that.
    cell->death->HP -= strength;
    // The speed is set anew so that the shown value arrives 0.75 seconds after the latest hit.
    // From 25 down to 11 that is about 18.7 HP a second.
    perSecond = (HP - float(std::max(0, cell->death->HP))) / SecondsForHPChange;
    sinceHit = 0;
    // Level 1 plays one effect, level 8 fifteen.
    for (int i = 0; i < 2 * itemLevel - 1; ++i) Effects::Play("ParticleRoot_LifeParticleHit", cell->Center());
}
void Component_FilledWithDeath::Update() {
    if (Game::IsSimulationPausedNew()) return;
    if (!cell || !cell->Dead()) return Scene::Instance().Destroy(GetObject()); // healed by something quicker
    const auto goal = float(std::max(0, cell->death->HP));
    // Stops exactly at the goal, which the comparison below relies on.
    HP = std::max(goal, HP - perSecond * Time::Delta());
    sinceHit += Time::Delta();
    int now = cell->death->level;
    for (const auto& [level, full] : *Cell::DeadLevels)
        if (float(full.HP) < HP) now = level;
    if (std::exchange(cell->death->level, now) != now) cell->ShowDeath();
    if (HP > goal) return;
    if (goal <= 0)
        ReturnToLife();
    else if (sinceHit > FlashFrame * float(cell->death->level + 1))
        Scene::Instance().Destroy(GetObject());
}
void Component_FilledWithDeath::ReturnToLife() {
    const WorldPoint at = cell->Center();
    // Position and surplus are read first, as TryInstantHeal resets the death they are taken from.
    // HP of -4 means 4 left over.
    const int overheal = -cell->death->HP;
    cell->TryInstantHeal();
    Scene::Instance().Destroy(GetObject());
    // Asked after the healing, so this cell no longer counts among the dead ones.
    if (Game::State() == GameStateID::InLevel || !Board::Current()->HasDeadCells()) CreateLifeParticles(overheal, at);
}

// From its living colours back through those of each level.
void Component_FilledWithDeath::Draw(Canvas& canvas) {
    const Ref<Ground> ground = cell ? Board::Current()->GetObject().GetInChildren<Ground>() : nullptr;
    if (!ground || !cell->Dead()) return;
    // Every quarter of a second the next level's colours are drawn, and a step without a level
    // shows the living ones. With levels from 1 up, land of level 2 flashes alive, then 1, then 2.
    // After that nothing is drawn over the ground.
    const int step = int(sinceHit / FlashFrame);
    if (step > cell->death->level) return;
    const auto level = Cell::DeadLevels->find(step);
    const Colour living = ground->GrassColour(cell->XIndex(), cell->YIndex());
    ground->DrawTile(canvas, cell->XIndex(), cell->YIndex(),
                     level == Cell::DeadLevels->end() ? living : level->second.Dim(living));
}
Bounds Component_FilledWithDeath::WorldBounds() const {
    return {cell ? cell->Center() : WorldPoint(), Vec2{Board::TileW, Board::TileH} * 0.5f};
}

// ---- Sparks

bool LifeParticle::IsOf(const MatchObjectDefinition& kind) {
    return kind.HasCategory(CategoryID::LifeParticles);
}
void LifeParticle::Dragged(bool on) {
    const Ref<Board> board = Board::Current();
    // Picking the spark up leaves cell empty, so only letting go can heal.
    const Ref<Cell> cell = on || !board ? nullptr : board->GetCell(Thing().Position2D());
    if (!cell || !cell->Dead() || cell->Fogged() || cell->Death()->level == ImmuneLevel) return;
    constexpr auto& kinds = PrefabDB::kPrefabNames_LifeParticles;
    const auto kind = std::ranges::find(kinds, Thing().GetPrefabName());
    // The place in the list gives the spark's level, starting at 1. A spark that isn't in the
    // list, such as the dynamic one, is found at the end and capped to the highest level.
    cell->HitByLifeParticle(Strength(), std::min(int(kind - kinds.begin()) + 1, int(kinds.size())));
    Thing().TrySetToSetToDying(DeathReasonID::PurposeFulfilled, 0.2f);
}
int LifeParticle::Strength() const {
    return int(Thing().Strength());
}
void LifeParticle::SetStrength(int to) {
    Thing().SetStrength(float(to));
    Resize();
}
void LifeParticle::Resize() {
    // Size grows with the logarithm, so large strengths stay drawable: 1 gives a factor of 3.5,
    // 100 gives 5.5. The strength must be above 0.
    Thing().ScaleRestingScale(std::log10(Thing().Strength()) + 3.5f);
    Thing().RestoreLocalScale();
}
void LifeParticle::ApplyRecord(SaveData_DrawnObject&) {
    // A loaded spark gets its size back from its strength. Strength 0 is left out because it has
    // no logarithm.
    if (Thing().OriginalDefinition()->UsesDynamicStrength && Strength() > 0) Resize();
}

void Component_FilledWithDeath::Install() {
    ObjectParts::Enter<LifeParticle>("LifeParticle", LifeParticle::IsOf);
    MasterObjectMover::OnDeadLandTouched->Connect(TellOf);
}
