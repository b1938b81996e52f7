#pragma once
#include "engine/Pch.h"

class MatchObjectDefinition;

// What the zoo's album can do: bring animals of a kind together wherever they stand, and buy the youngest of a family.
namespace ZooAlbum {
using Kind = const MatchObjectDefinition*;

// The first of each family: those that were met before the others, and the rarest before the common.
std::vector<Kind> Families();
bool IsMet(Kind animal);
// Of the whole family, that live on the player's land.
int CountOf(Kind family);

// Five make two, three make one: so many of a kind come together next. 0: they are too few, or grown up.
int GroupOf(Kind animal);
bool HasGroup(Kind family);
// In any family.
bool HasGroup();
// The player wants no three to go before they are five. It stays with the device.
bool OnlyInFives();
void SetOnlyInFives(bool on);

// The view goes there, and they merge. Nothing happens when some have gone by then.
void Merge(Kind animal);
// For its price, into the middle of the zoo; by balloon when there is no room. False when he can't pay.
bool Buy(Kind animal);
} // namespace ZooAlbum
