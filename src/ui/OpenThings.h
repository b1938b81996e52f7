#pragma once
#include "engine/widgets/Touches.h"

// What small things do that come up without being panels: tips, bubbles over the board, bars of the main screen.

// The back key and a touch beside it close it. The touch that opened it doesn't.
class Component_CloseWithExternalTap : public Component {
public:
    std::function<void()> Event_ToCallWhenHideIsActivated;
    // In place of hiding it.
    std::function<void()> Event_CustomToHideOrDestroy;
    void Hide();
    // The back key is for them, if any is open.
    static bool CloseAll();
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    bool TouchedBeside() const;
    bool justCreated = true;
};

// The board stands still while it is there, and a touch on it closes nothing.
class Component_ModalMarker : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    // Any of them, or a panel.
    static bool AreAnyPopupsShowing();
};

// On a panel: the veil behind it is as dense as that from the panel's first picture on, or up to its last one, in place
// of coming and going.
struct VeilEnds : Component {
    float CustomBeginAlpha = 0, CustomEndAlpha = 0;
};

// Fades in and out, after a while if wanted, and turns round wherever it is.
class Component_UITransition : public Component {
public:
    float m_transInSeconds = 0.05f, m_delayTransInBySeconds = 0;
    float m_transOutSeconds = 0.05f, m_delayTransOutBySeconds = 0;
    bool m_triggerTransOutAfterTransIn = false;

    void Show();
    void Hide();
    bool IsShowing() const { return wanted; }
    void Awake() override { GetObject().SetAlpha(0); }
    void Update() override;

    // ---- Nothing uses these yet
    void HideImmediate() { // without the delay
        Hide();
        wait = 0;
    }

private:
    bool wanted = false;
    float wait = 0;
};

// Lifts a widget over all panels for a while, where it can be seen but not touched: a counter that something flies to.
// What was hidden is shown meanwhile.
class ShowInTop : public Component {
public:
    // Again while it is up there: so long from now on.
    void JumpTop(float seconds);
    bool IsUp() const { return bool(lift); }
    void Restore();
    void Update() override;

private:
    Ref<Object> parent, lift;
    std::size_t order = 0;
    bool wasHidden = false, isOverPanels = false;
    double until = 0;
};
