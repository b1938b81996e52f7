#pragma once
#include "ui/MessagePanel.h"

// Whether the garden is safe: when it was saved online, and by which accounts it can be found again.
class UIPanel_AccountLogin : public PopupUIBase {
public:
    struct Provider {
        std::string name, picture, term; // of its button
        bool isLinked = false, canUnlink = false;
        std::string linkedName = {}; // as whom the player is known there
    };
    struct Data {
        std::string playerID, lastSave; // "2 hours ago"; empty: never
        std::vector<Provider> providers;
        std::function<void()> saveNow = [] {}, load = [] {}; // load: compares the two gardens first
        std::function<void(const std::string& provider)> link = [](auto&) {}, unlink = [](auto&) {};
    } data;
    void InitPanel() override;
    void OnRefresh() override;

private:
    void AddSave(Rect room);
    void AddProviders(Rect room);
    void Tap(const Provider& provider);
    Rect room;
    Ref<Panel> page;
};

// Signing in with an address and a password. Who signed him in closes it.
class UIPanel_EmailLogin : public MessagePanel {
public:
    struct Data {
        std::string address; // as he typed it last
        std::function<void(const std::string& address)> keep = [](auto&) {};
        std::function<void(const std::string& address, const std::string& password)> signIn = [](auto&, auto&) {};
    } data;
    void InitPanel() override;
};

// Two gardens, and only one can go on. Nothing is lost before the player has seen which one that would be.
class UIPanel_CloudSelect : public PopupUIBase {
public:
    enum class Garden : std::uint8_t { Device, Server };
    struct Progress {
        std::string name;
        int lv = 1, exp = 0, coin = 0, premium = 0;
        std::string when;
        auto Far() const { return std::pair(lv, exp); }
    };
    struct Data {
        Progress device, server;
        bool isDeviceKept = false;                          // in the account that he had before
        std::function<void(Garden)> choose = [](Garden) {}; // the other one is lost
    } data;
    void InitPanel() override;
    void OnRefresh() override;
    void CloseBtnClickedEvent() override;

private:
    std::string Words() const;
    void AddCard(Rect room, Garden which);
    void AddAnswer(const Rect& place, Garden which);
    const Progress& Of(Garden which) const { return which == Garden::Device ? data.device : data.server; }
    bool IsAhead(Garden which) const { // of the other one
        return Of(which).Far() > Of(which == Garden::Device ? Garden::Server : Garden::Device).Far();
    }
    std::optional<Garden> chosen; // not yet for good
    bool isWarned = false;        // that the other one is far ahead
    Rect room;
    Ref<Ribbon> label_Title;
    Ref<Panel> page;
};

void InstallAccounts();
