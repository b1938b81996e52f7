#pragma once
#include "events/QZEventDefinition.h"
#include "ui/Parts.h"

// An event on its own island: how far the player is to the next prize, and how long he has. Points count as they fly
// in, and on a neighbour's island an arrow tells of each new prize.
class UI_MainPanel_Event_Level : public Button {
public:
    static constexpr Vec2 Size{420, 104};
    explicit UI_MainPanel_Event_Level(const QZEventDefinition& event) : event(event) {}
    void Awake() override;
    void Update() override;

    // The icon of an event, where the player is now: points fly there.
    static std::string NameOf(const QZEventDefinition& event);
    // Both events on the main screen, wherever the player is.
    static void Install();

private:
    void ChangeSliderImmediate();
    void CanGetLevelReward();
    const QZEventDefinition& event;
    Ref<ProgressBar> slider;
    Ref<Plate> clock;
    DateTime end;                                    // as it is shown
    int points = -1, step = 0, currentShowLevel = 0; // as they are shown; the step takes so many points
};
