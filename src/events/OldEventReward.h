#pragma once

class Json;
class QZEventDefinition;
struct SaveData_Event;

// What the player has won in an event and not taken is still his when it is over: a balloon brings it home. So the
// prizes are kept with his garden until another event takes its place, those of the week and those of a neighbour: he
// may come back on a device that has never heard of it.
class OldEventReward {
public:
    static void Keep(const QZEventDefinition& event);
    // False when there was nothing to give, or when it isn't over yet. It can be called at any time.
    static bool TryDealHeritage();
    // How many points its steps took when this garden was last in it, on whatever device. None: it wasn't.
    static std::vector<int> NeedsOf(const std::string& event);
    // What he has won so far in one that goes on: its prizes are about to become fewer.
    static void GiveNow(SaveData_Event& record);
    static void Install();

private:
    static bool GiveWhatIsLeft(SaveData_Event& record, const Json& info);
};
