#pragma once
#include "ui/MessagePanel.h"

// What the player is asked before his very first game, where his country wants it. In China he reads the terms, and
// says who he is; elsewhere the store has done all that. And before any game, what day it is, if nothing else tells.
void InstallStartUp();

// He has read the terms and the privacy policy, then he starts. Once read, they stay so.
class UIPanel_Startgame : public PopupUIBase {
public:
    struct Data {
        std::function<void()> start = [] {};
    } data;
    void InitPanel() override;
    void CloseBtnClickedEvent() override; // only the start closes it

private:
    void Tick(bool on);
    void OnClickStartGame();
    std::optional<bool> isToggleOK;
    bool isClickStartgame = false;
    Ref<PushButton> btn_startgame;
    Ref<Button> btn_Toogle;
    Ref<Sprite> sprite_toggle;
};

// For whom the game is made.
class UIPanel_AgeReminder : public MessagePanel {
public:
    void InitPanel() override;
    // The sign that leads there, at the upper right of a screen.
    static void AddBadge(Widget& screen);
};

// Who plays: a name and the number of his card. Only a grown-up can start.
class UIPanel_Certification : public MessagePanel {
public:
    struct Data {
        std::function<void(int age)> passed = [](int) {};
    } data;
    void InitPanel() override;

    // Whether he still has to say it.
    static bool IsOpen();
    // In whole years, by the birthday in the number; 0 for what is no such number.
    static int GetAgeByIdCard(const std::string& number, DateTime today);

private:
    void RequestCerification();
    void Tell(const char* term) const;
    Ref<Field> input_name, input_cert;
    Ref<PushButton> btn;
};

// Whether the device's clock is right. A server that answers meanwhile closes it, too.
class UIPanel_WhatDay : public MessagePanel {
public:
    struct Data {
        std::function<void()> answered = [] {};
    } data;
    void InitPanel() override;
    void OnOpened() override;
    void OnRemove() override;
};
