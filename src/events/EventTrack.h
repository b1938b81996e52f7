#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"

class QZEventDefinition;

// The way through an event's prizes, "UIPanel_EventScore_Event", and the pass that doubles them.
class EventTrack {
public:
    static bool Open(const QZEventDefinition& event);
    inline static PerRun<Signal<>> OnOpen; // the player sees it
    // So many prizes can be taken now.
    static int CountReady(const QZEventDefinition& event);
    // So can the picture behind the last of them.
    static bool IsPortraitReady(const QZEventDefinition& event);
    static void ReceiveAllEvent(const QZEventDefinition& event);
    // False when he has it already.
    static bool OnSuccessEventPayPass(const QZEventDefinition& event);
    static void Install();
};
