#pragma once

class QZEventDefinition;

// What the player has won in an event of the week and not taken is still his when it is over: a balloon brings it home.
// So its prizes are kept on the device until another event takes its place.
class OldEventReward {
public:
    static void Keep(const QZEventDefinition& event);
    // False when there was nothing to give, or when it isn't over yet. It can be called at any time.
    static bool TryDealHeritage();
    // The same for a neighbour's event, which is known as long as it hasn't been ended.
    static void GiveOfNeighbour(const QZEventDefinition& event);
    static void Install();
};
