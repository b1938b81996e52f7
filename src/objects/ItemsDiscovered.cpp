/*
 * Marks a kind as new when the first thing of it turns up, lists it and tells the listeners;
 * looking at it later takes it off the list and pays its bonus.
 */
#include "objects/ItemsDiscovered.h"
#include "board/DrawnObject.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"

using enum DiscoveryItemStateID;

void Menu_ItemsDiscovered::TryItemDiscovered(const DrawnObject& thing) {
    const MatchObjectDefinition* kind = thing.OriginalDefinition();
    if (!kind || kind->IsDiscovered()) return;
    kind->DiscoveryState = JustDiscoveredAndUnlockable;
    DiscoveryChain::AddToNewDiscoveryList(kind);
    onItemDiscovered->Raise(*kind);
}

bool UIHelper::OnLockObjectDefinition(const MatchObjectDefinition& kind, const Rewards::From& from) {
    if (!kind.HasChain || kind.DiscoveryState != JustDiscoveredAndUnlockable) return false;
    // The state changes before the bonus is granted, so a second call returns false and pays
    // nothing.
    kind.DiscoveryState = Discovered;
    std::erase(*DiscoveryChain::NewDiscoveryList, &kind);
    if (kind.UnlockBonus) Rewards::Grant({kind.UnlockBonus}, EnumEconEarnType::UI_COLLECT, from);
    return true;
}
