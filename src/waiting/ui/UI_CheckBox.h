#pragma once
#include "engine/widgets/Touches.h"
#include "ui/Icons.h"

class UI_CheckBoxGroup;

// For choices among things; nothing uses it yet.
//
// A box with a picture for each of its two states; one that is alive moves. In a group only one is checked.
class UI_CheckBox : public TouchArea {
public:
    enum class FillOrigin : std::uint8_t { Left, Right, Bottom, Top };
    struct Face {
        std::string picture;
        bool isAlive = false;
        Tint tint;
        float fillAmount = 1; // so much of it is seen, from there on
        FillOrigin fillOrigin = FillOrigin::Left;
        // What is alive does this; without a name it idles.
        std::string animation = {};
        bool loop = true, unscaledTime = false, freeze = false;
    };
    UI_CheckBox(Face checked, Face unchecked) : checked(std::move(checked)), unchecked(std::move(unchecked)) {}
    std::function<void(bool isChecked)> onValueChanged;

    void Set(bool value, bool sendEvent = true);
    void SetToggleGroup(Ref<UI_CheckBoxGroup> to);

    void Awake() override;
    void Press(bool down) override;
    void Click() override;             // the one that is checked in a group stays so
    void Submit() { Set(!isChecked); } // by a key: that one, too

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
    bool allowSwitchOff = false; // then several may be checked
    std::vector<Ref<UI_CheckBox>> ActiveToggles() const;
    void SetAllTogglesOff();

private:
    friend class UI_CheckBox;
    void NotifyToggleOn(const UI_CheckBox& box);
    std::vector<Ref<UI_CheckBox>> boxes;
};
