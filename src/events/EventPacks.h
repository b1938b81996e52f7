#pragma once
#include "events/QZEventDefinition.h"

// What is sold on an event's island. One pack is offered when the player has made a certain thing there, and stays
// until he buys it. The other comes when he runs out of energy, once a day, and not for long. A neighbour also sells a
// piece of his land.
class EventPacks {
public:
    enum Which : std::uint8_t { First, Second };
    static bool IsOffered(const QZEventDefinition& event, Which which);
    static bool Open(const QZEventDefinition& event, Which which);
    // False when it has come today already.
    static bool TryOpenEventPack2(const QZEventDefinition& event);
    static void Install();
};
