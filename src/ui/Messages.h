#pragma once
#include "definitions/RewardItem.h"
#include "ui/MessagePanel.h"
#include "ui/UIManager.h"

// The game's short messages. Each is opened with what it says, and with what its answers do.

// One button. A tap closes the panel, and then does what it is for.
class UIPanel_EasyPopup : public MessagePanel {
public:
    struct Data {
        std::string title, content;
        std::function<void()> funcAction;
        std::string btnText;           // empty: "OK"
        std::function<void()> hideFun; // when it has gone
        bool closeCheck = false;       // it gives way to a lesson
        bool forbidden = false;        // nothing closes it
    } data;
    static void Open(Data data, UILayer layer = UILayer::PopupNear, ShowUIType type = ShowUIType::AddFirst) {
        UIManager::OpenUIPanel<UIPanel_EasyPopup>(std::move(data), layer, type, false);
    }
    // The game can't go on before the player has fetched a new one.
    static void OpenForceUpdateVersion(std::string title, std::string content, std::string btnText,
                                       std::function<void()> funcAction);
    void InitPanel() override;
    void Update() override;
    void OnRemove() override;
};

// Yes or no.
class UIPanel_EasyPopup_TwoButton : public MessagePanel {
public:
    struct Data {
        std::string title, content;
        std::function<void()> funcAction, cancelAction;
        std::string btnText, cancelText; // empty: "OK", "Not now"
        std::function<bool()> stands;    // what it is about is still so; else it closes unanswered
    } data;
    static void Open(Data data, UILayer layer = UILayer::PopupNear, bool hideOpenUI = false) {
        UIManager::OpenUIPanel<UIPanel_EasyPopup_TwoButton>(std::move(data), layer, ShowUIType::AddFirst, hideOpenUI);
    }
    void InitPanel() override;
    void Update() override;
};

// With a picture.
class UIPanel_EasyWhithPicPopup : public MessagePanel {
public:
    struct Data {
        std::string title, texture, content;
        std::function<void()> funcAction;
        std::string btnText; // empty: "OK"
    } data;
    static Ref<UIPanel_EasyWhithPicPopup> Open(Data data, UILayer layer = UILayer::PopupNear) {
        return UIManager::OpenUIPanel<UIPanel_EasyWhithPicPopup>(std::move(data), layer, ShowUIType::AddFirst, false);
    }
    void InitPanel() override;
};

// A line to type a code into.
class UIPanel_InputCDKey : public MessagePanel {
public:
    struct Data {
        std::string title, content;
        std::function<void(const std::string&)> funcAction; // emptying the line doesn't forget what was typed
    } data;
    static void Open(Data data, UILayer layer = UILayer::PopupNear) {
        UIManager::OpenUIPanel<UIPanel_InputCDKey>(std::move(data), layer, ShowUIType::AddFirst, false);
    }
    void InitPanel() override;

private:
    std::string curentCDKey;
};

// One setting: how it is now, and a button for the other way.
class UIPanel_AloneSetting : public MessagePanel {
public:
    struct Data {
        std::string title, content;
        std::function<void(bool)> changeCallBack;
        bool currState = false;
        std::string text1, text2; // on, off
    } data;
    static void Open(Data data, UILayer layer = UILayer::PopupNear, bool hideOpenUI = false) {
        UIManager::OpenUIPanel<UIPanel_AloneSetting>(std::move(data), layer, ShowUIType::AddFirst, hideOpenUI);
    }
    void InitPanel() override;
};

// A message or a question that no lesson holds back.
struct ModalDialogDefinition {
    std::string HeaderText, BodyText, ConfirmButtonLabel;
    std::string DeclineButtonLabel;    // empty: there is one button
    std::string FocalObjectDefinition; // a thing to be looked at
    bool ShowRaysForFocalObject = false;
    bool CloseWithExternalTap = true;
    std::function<void()> ConfirmCallback, DeclineCallback;
    std::function<void()> CloseCallback; // however it closed
    bool ObscureScreen = false;          // the scene lies dimmed behind it

    static ModalDialogDefinition Simple1Button(std::string header, std::string body);

    // ---- Nothing uses these yet
    bool Persist = false;             // an answer doesn't close it
    std::function<void()> hideAction; // when it can't be seen any more
    std::vector<RewardItem> adReward; // for a film, by a button of its own
    static ModalDialogDefinition Simple2Button(std::string header, std::string body, std::string action,
                                               std::function<void()> confirm);
};
class UIPanel_GenericPopup : public MessagePanel {
public:
    using Data = ModalDialogDefinition;
    Data data;
    static void Show(ModalDialogDefinition definition, ShowUIType type = ShowUIType::AddFirst, bool hideOpenUI = true);
    void InitPanel() override;
    void OnHideEnd() override;
    void OnRemove() override;
};

void InstallMessages();
