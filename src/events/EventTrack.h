#pragma once

class QZEventDefinition;

// The way through an event's prizes, "UIPanel_EventScore_Event", and the pass that doubles them.
class EventTrack {
public:
    static void Open(const QZEventDefinition& event);
    // So many prizes can be taken now.
    static int CountReady(const QZEventDefinition& event);
    static void TakeAll(const QZEventDefinition& event);
    // False when he has it already.
    static bool OnSuccessEventPayPass(const QZEventDefinition& event);
    static void Install();
};
