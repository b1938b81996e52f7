#pragma once
#include "engine/Signal.h"

class DrawnObject;
class MatchObjectDefinition;
struct PrefabItem;

// What neighbours have lost is merged until they come home. From then on they need none of it any more: whatever still
// lies about, or turns up, becomes a few coins. Of houses for a castle that is full-grown the player decides himself.
class Belongings {
public:
    static void Install();
    // The neighbour whose it is lives here already. Never true of the neighbour himself.
    static bool AreNotNeeded(const MatchObjectDefinition* kind);
    static PrefabItem WorthOf(const MatchObjectDefinition& kind); // each of them, from then on
    static void Exchange(DrawnObject& thing);
    // Nobody eats this house: if its castle stands already, he may trade it. Whoever asks him answers with Exchange.
    static void Offer(DrawnObject& house);
    inline static PerRun<Signal<DrawnObject&>> OnAsk;
};
