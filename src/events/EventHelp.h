#pragma once

class QZEventDefinition;

// Tells how events are played: the player comes to a new island through the clouds, and reads what brings points there.
class EventHelp {
public:
    static void Open(const QZEventDefinition& event);
    static void Open(); // for points of none of them: nobody asks for it yet
    static void Install();
};
