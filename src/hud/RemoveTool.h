#pragma once
#include "engine/Signal.h"
#include "ui/Parts.h"

class DrawnObject;
class Spade;

// The spade. Dragged from its button onto the board it takes away what the player no longer wants: the ground flashes
// below whatever it may take, and the rest fades. It asks first, and then takes the very thing that it asked about, or
// nothing.
class RemoveTool : public RoundButton {
public:
    // Hide: its button fades, the spade isn't there yet. Display: the button comes back.
    enum class RemoveButtonStateID : std::int32_t { None, Hide, Drag, OpenTip, Remove, Display };

    RemoveTool();
    RemoveButtonStateID State() const { return removeState; }
    // What it may take: nothing that the player can't see, that its kind forbids, or that is a neighbour.
    static bool CanRemove(const DrawnObject& thing);
    // A finger drags it.
    static bool IsInHand() { return *current && (*current)->RemoveIconDragging; }
    inline static const PerRun<Signal<>> OnTouched; // to be dragged, or to learn what it does
    // The player has agreed, and the thing begins to go.
    inline static const PerRun<Signal<DrawnObject&>> OnRemove;
    static void Install();

    void Awake() override;
    void OnDestroy() override;

private:
    using enum RemoveButtonStateID;
    void OnBtnRemoveClick();
    void OnBtnRemoveDrag(Vec2 delta);
    void OnBtnRemoveDragEnd();
    void SetRemoveButtonState(RemoveButtonStateID to);
    void CreateRemoveIcon();
    void UpdateDragPosition();
    void OpenRemoveTip();
    void DoRemoveDrawnObject(const Ref<DrawnObject>& thing);
    void ClearRemoveICon();
    void AddLevelObjectsFlash();
    void RemoveLevelObjectsFlash();
    void Fade(bool comes, float seconds, Ease ease, std::function<void()> then);

    PixelPoint FingerPosition() const;
    Ref<DrawnObject> UnderFinger() const;

    inline static const PerRun<Ref<RemoveTool>> current;
    RemoveButtonStateID removeState = None;
    bool RemoveIconDragging = false; // a finger has the button
    int finger = 0;
    Vec2 removeDragDeltaXY;
    Ref<Sequence> fading;
    Ref<Spade> removeIcon;
    std::vector<Ref<DrawnObject>> dimmed;
};
