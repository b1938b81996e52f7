#pragma once
#include "engine/widgets/Touches.h"
#include "ui/Icons.h"

class UI_CheckBoxGroup;

// For choices among things; nothing uses it yet.
//
// A box with a picture for each of its two states; one that is alive moves. In a group only one is checked.
class UI_CheckBox : public TouchArea {
public:
    enum class FillMethod : std::uint8_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };
    struct Face {
        std::string picture;
        bool isAlive = false;
        Tint tint;
        bool preserveAspect = true; // a picture; else it is as wide and as high as the box
        // So much of it is seen. It begins at the left or right, at the bottom or top; around a corner (from the lower
        // left one, clockwise), around the middle of a side (bottom, left, top, right), or around its own middle (from
        // the bottom, right, top, left).
        float fillAmount = 1;
        FillMethod fillMethod = FillMethod::Horizontal;
        int fillOrigin = 0;
        bool clockwise = true;
        // What is alive does this; without a name it idles.
        std::string animation = {}, skin = {}; // and looks like this picture
        bool loop = true, unscaledTime = false, freeze = false;
        float timeScale = 1;
    };
    UI_CheckBox(Face checked, Face unchecked) : checked(std::move(checked)), unchecked(std::move(unchecked)) {}
    std::function<void(bool isChecked)> onValueChanged;

    void Set(bool value, bool sendEvent = true);
    void SetToggleGroup(Ref<UI_CheckBoxGroup> to);

    void Awake() override;
    void Press(bool down) override;
    void Click() override; // the one that is checked in a group stays so
    // By a key: that one, too.
    void Submit() {
        if (ActiveAndEnabled()) Set(!isChecked);
    }

private:
    friend class UI_CheckBoxGroup;
    class Shown; // its picture
    void Refresh();
    const Face checked, unchecked;
    bool isChecked = true;
    Ref<UI_CheckBoxGroup> group;
    Ref<Shown> look;
};

class UI_CheckBoxGroup : public Component {
public:
    bool allowSwitchOff = false;                         // then several may be checked
    std::vector<Ref<UI_CheckBox>> ActiveToggles() const; // one that is switched off doesn't belong to it
    void SetAllTogglesOff();

private:
    friend class UI_CheckBox;
    void NotifyToggleOn(const UI_CheckBox& box);
    std::vector<Ref<UI_CheckBox>> boxes;
};
