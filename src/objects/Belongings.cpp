/*
 * Trades belongings of a neighbour who is already there for what they are worth. Each thing that
 * spawns or becomes alive passes through LookAround: a belonging is checked by itself, while the
 * neighbour's own arrival sets off a check of his whole chain. ExchangeSoon waits for a free
 * moment, and Exchange makes the swap. Houses are never swapped by this path; Offer only raises a
 * question about them.
 */
#include "objects/Belongings.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Random.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "ui/Toast.h"

namespace {
// The neighbour himself stands at the end of the chain.
const MatchObjectDefinition* OwnerOf(const MatchObjectDefinition* kind) {
    if (!kind || !kind->HasChain || !kind->HasCategory(CategoryID::character)) return nullptr;
    return DiscoveryChain::GetLastPosition(kind->locKey_Chain);
}
// What is in the hand or about to merge is waited for.
bool IsFree(const DrawnObject& thing) {
    return thing.IsInASelectableState() && !thing.Selected();
}
void ExchangeSoon(DrawnObject& thing) {
    // Checked again on each new try, so the waiting ends when the thing is no longer unneeded, on
    // living land or selectable.
    if (!Belongings::AreNotNeeded(thing.OriginalDefinition()) || !thing.OnLivingLand() ||
        !thing.OriginalDefinition()->Selectable)
        return;
    // The random delay keeps a whole chain from turning in the same instant.
    Tweens::After(thing, Random::Play().Range(0.02f, 0.2f), [&thing] {
        if (IsFree(thing))
            Belongings::Exchange(thing);
        else
            ExchangeSoon(thing);
    });
}
void LookAround(DrawnObject& thing) {
    if (!Game::InHomeCampArea()) return;
    const MatchObjectDefinition* owner = OwnerOf(thing.OriginalDefinition());
    // Things without an owner come this way too and are dropped by ExchangeSoon.
    if (!owner || owner != thing.OriginalDefinition()) return ExchangeSoon(thing);
    for (const auto* kind : DiscoveryChain::GetChainListByKeyChain(owner->locKey_Chain))
        for (const Ref<DrawnObject>& belonging : DrawnObject::GetDefObject(kind)) ExchangeSoon(*belonging);
}
} // namespace

bool Belongings::AreNotNeeded(const MatchObjectDefinition* kind) {
    const MatchObjectDefinition* owner = OwnerOf(kind);
    return owner && owner != kind && DrawnObject::IsExists(owner->PrefabName);
}
PrefabItem Belongings::WorthOf(const MatchObjectDefinition& kind) {
    return kind.SpawnResources ? kind.SpawnResources : PrefabItem("Soft2", 1);
}

void Belongings::Exchange(DrawnObject& thing) {
    if (!IsFree(thing)) return;
    const auto [name, count] = WorthOf(*thing.OriginalDefinition());
    if (!MatchObjectDefinition::ContainsKey(name)) return;
    // The thing's own cell takes the first piece, so a worth of 3 needs room for 2 more. Without
    // room it stays as it is.
    if (count > 1 && Board::Current()->BoardTooFullFor(count - 1)) return Toast::TellNoRoom();
    // Read before the thing is destroyed, since the other pieces start from here.
    const WorldPoint at = thing.Position2D();
    if (!thing.DestroyAndReplaceWith(*MatchObjectDefinition::GetDefinition(name), false)) return;
    // Starts at 1 because the replacement was the first piece.
    for (int i = 1; i < count; ++i) DrawnObject::CreateAtPointAndSwoopToFreeCell(name, at);
}

void Belongings::Offer(DrawnObject& house) {
    const MatchObjectDefinition& kind = *house.OriginalDefinition();
    const MatchObjectDefinition* castle =
        kind.HasChain && kind.SpawnResources ? DiscoveryChain::GetLastPosition(kind.locKey_Chain) : nullptr;
    // OwnerOf finds nobody for kinds outside the character category, so the castle is looked up
    // here directly.
    if (castle && DrawnObject::IsExists(castle->PrefabName)) OnAsk->Raise(house);
}

void Belongings::Install() {
    DrawnObject::OnObjectSpawn->Connect(LookAround);
    DrawnObject::OnBecomeAlive->Connect(LookAround);
}
