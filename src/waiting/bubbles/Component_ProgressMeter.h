#pragma once
#include "bubbles/WorldBubble.h"
#include "ui/Parts.h"

// How far something has got: a bar over a thing, or over whatever else has its place in the world. Its owner has one,
// fills it in each frame, and it goes with him.
//     Component_ProgressMeter::AttachProgressBar(thing).CallOnUpdate = [this](ProgressBar& bar) {
//         bar.Set(share, text);
//     };
class Component_ProgressMeter : public WorldBubble {
public:
    // The template has a ProgressBar, and perhaps a PushButton to speed things up. It hangs over another component if
    // that is given. Who has one already gets that.
    static Component_ProgressMeter& AttachProgressBar(Component& owner,
                                                      const std::string& barPrefabName = "SimpleMeter",
                                                      float verticalOffset = 0, Ref<Component> relativeTo = {});
    static Ref<Component_ProgressMeter> GetProgressBar(const Component& owner);
    static void DetachProgressBar(const Component& owner);
    static void AddTemplates();

    Component_ProgressMeter(Component& attachedTo, float verticalOffset);
    std::function<void(ProgressBar&)> CallOnUpdate;
    // The button is there from now on.
    void TryInitSpeedUpButton(std::function<void()> action);
    void Update() override;

private:
    const Ref<Component> attachedTo;
    Ref<ProgressBar> ProgressBarSlider;
    Ref<PushButton> speedUp;
};

// A template with two more texts: one over the bar, one below it.
class Component_ProgressMeterRider : public Widget {
public:
    Ref<Label> OptionalLabel_1, OptionalLabel_2;
    void Awake() override;
};

// One of several steps in a row: its mark is there, or not.
class Component_ProgressMeterState : public Component {
public:
    Ref<Widget> ActiveMarker;
    bool Active() const { return active; }
    void SetData(bool to) {
        active = to;
        if (ActiveMarker) ActiveMarker->Show(to);
    }

private:
    bool active = false;
};

// Over what waits only so long: the time runs out, and then the meter goes, or says that it is too late.
class ProgressMeter_TimeDown : public Widget {
public:
    enum class TimeDownEndStateID : std::int32_t { KillMeter, ShowExpired };
    static Component_ProgressMeter& Hang(Component& owner, float seconds,
                                         TimeDownEndStateID endState = TimeDownEndStateID::ShowExpired);
    static float ProgressValue(float secondsLeft, float duration) { return duration == 0 ? 1 : secondsLeft / duration; }
    std::string Says() const { return m_meter->caption.text; }
    void Awake() override;
    void Update() override;

private:
    Ref<Sprite> m_sprite_clock;
    Ref<ProgressBar> m_meter;
    TimeDownEndStateID m_endState = TimeDownEndStateID::ShowExpired;
    bool m_expired = false;
    float m_duration = 0, m_secondsLeft = 0;
};

// Over a cell that dies: how far that has got, amid sparks. It goes after a while.
class DeadeningMeter : public Component {
public:
    float m_deadeningProgressPercent = 0; // of 1
    // The one that is there, or a new one: for so many seconds from now on.
    static DeadeningMeter& SetDeadeningMeter(const Cell& cell, float seconds);
    static void TryDestroyDeadeningMeter(const Cell& cell);
    void Awake() override;
    void Update() override;

private:
    float secondsLeft = 0;
};
