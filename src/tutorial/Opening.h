#pragma once
#include "engine/Ref.h"

class DrawnObject;

// The first minutes of a new player: which lesson follows which, and the ring puzzles that lie on the board between
// them. Wherever he was when the game ended, there it goes on.
class Opening {
public:
    static void Install();

    // They lie on the lawn, on the seeds, and on the first chest; a tap plays them. Whoever asks for one finds it
    // there, also after a restart; none without a place for it.
    static Ref<DrawnObject> RingBlock();
    static Ref<DrawnObject> RingBlock2();
    static Ref<DrawnObject> RingBlock3();

    // For testers: the player has had all lessons.
    static void Skip();
};
