#pragma once
#include "engine/Hook.h"
#include "ui/MessagePanel.h"

// How the player likes the game: his name, what is heard, his language, his account, and where he finds help.
class UIPanel_Settings : public PopupUIBase {
public:
    // How long ago the garden was saved online, in words; empty: it is only on this device.
    inline static const Hook<std::string()> LastSave{[] { return std::string(); }};
    // Where players turn to with a question.
    static void ContactUsAction();
    void InitPanel() override;
    void OnRefresh() override;
    void OnOpened() override;
    void OnRemove() override;

private:
    void AddPlayer(Rect room);
    void AddSwitches(Rect room);
    void AddButtons(Rect room);
    void Rename(const std::string& name);
    Ref<Field> input_Name;
    Ref<Switch> btn_TapConfirm, btn_Lock;
    Ref<Sprite> sprite_profile;
    Ref<Label> label_UID, lbl_Cloud;
    Ref<Dot> pip;
    std::string nameBefore;
};

// Asks before one tap is enough to collect.
class UIPanel_TapConfirm : public MessagePanel {
public:
    void InitPanel() override;
};

void InstallSettings();
