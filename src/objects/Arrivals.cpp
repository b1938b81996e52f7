/*
 * Keeps a list of new things that lie outside the view and shows them together once Popups grants
 * a turn. PlaceReward creates a reward in a free cell and passes it to LookFor, which queues it;
 * the first one queued asks for the turn. Show then empties the list, picks the best spot for the
 * camera and sets the arrows.
 */
#include "objects/Arrivals.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "motion/Effects.h"
#include "objects/Component_ArrowTip.h"
#include "ui/GuiManager.h"
#include "ui/Popups.h"

namespace {
PerLevel<std::vector<Ref<DrawnObject>>> hidden;

// It may still be on its way there.
WorldPoint PlaceOf(const DrawnObject& thing) {
    return thing.GetMetaCell() ? thing.GetMetaCell().Center() : thing.Position2D();
}
bool IsInSight(const DrawnObject& thing) {
    return GuiManager::IsSeen(PlaceOf(thing));
}
bool Show() {
    constexpr float lookTime = 2.5f;
    // Emptied before anything else, so that a thing arriving later finds the list empty and asks
    // for a new turn.
    std::vector<Ref<DrawnObject>> things = std::exchange(*hidden, {});
    // Things may have vanished or come into view while the request waited.
    std::erase_if(things, [](const Ref<DrawnObject>& thing) { return !thing || IsInSight(*thing); });
    if (things.empty()) return false;
    // From there he sees most of them.
    const auto seenAround = [&](const Ref<DrawnObject>& middle) {
        // Instead of moving the camera, everything is shifted the other way: with the camera at 10
        // and the middle at 30, a thing at 32 is tested at 12.
        const auto back = CameraManager::Position() - PlaceOf(*middle);
        return std::ranges::count_if(things, [&](const auto& one) { return GuiManager::IsSeen(PlaceOf(*one) + back); });
    };
    const Ref<DrawnObject> best = *std::ranges::max_element(things, {}, seenAround);
    CameraManager::Instance().SwoopTo(PlaceOf(*best));
    constexpr std::size_t few = 5; // more arrows would cover what they stand over
    for (const Ref<DrawnObject>& thing : things)
        if (thing == best || things.size() <= few) Component_ArrowTip::Point(*thing);
    Popups::LeaveSeen(lookTime);
    return true;
}
bool PlaceReward(const MatchObjectDefinition& kind, const Rewards::From& from) {
    if (!Board::Current()) return false;
    DrawnObject::FreeCell wish{.particles = ParticleSystemConfig::DrawnObjectCreatePos, .allowLootOrb = false};
    // Only a reward that comes from a point of the world wishes for a cell near it.
    if (const auto* point = std::get_if<WorldPoint>(&from)) wish.near = *point;
    const Ref<DrawnObject> made = DrawnObject::CreateInFreeCell(kind.PrefabName, wish);
    if (made) Arrivals::LookFor(*made);
    return bool(made);
}
} // namespace

void Arrivals::LookFor(DrawnObject& thing) {
    if (thing.State() == MatchStateID::Death || IsInSight(thing)) return; // without room a balloon brings it
    if (hidden->empty()) Popups::Ask("things out of sight", Show);
    hidden->push_back(thing);
}
void Arrivals::Forget() {
    // A request that is still waiting then finds nothing and returns false.
    hidden->clear();
}
void Arrivals::Install() {
    Rewards::PlaceThing.Answer(PlaceReward);
}
