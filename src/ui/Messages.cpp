/*
 * Fills the usual message panels from their data: notices, a question with two answers, a field
 * for a code, a switch between two states and a general dialog. Each InitPanel passes title and
 * text to AddMessage and then adds its answers, from left to right. What happens on a tap comes
 * from callbacks in the data, and the ones called directly here are checked first, so they may be
 * left empty.
 */
#include "ui/Messages.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "ui/AdManager.h"
#include "ui/GiveReward.h"
#include "ui/GuideGate.h"

namespace {
std::string Or(const std::string& text, const char* term) {
    return text.empty() ? Say(term) : text;
}
constexpr const char* OK = "common.button.ok";
constexpr const char* Cancel = "common.button.cancel";
} // namespace

// ---- UIPanel_EasyPopup

void UIPanel_EasyPopup::OpenForceUpdateVersion(std::string title, std::string content, std::string btnText,
                                               std::function<void()> funcAction) {
    UIManager::OpenUIPanel<UIPanel_EasyPopup>({.title = std::move(title),
                                               .content = std::move(content),
                                               .funcAction = std::move(funcAction),
                                               .btnText = std::move(btnText),
                                               .forbidden = true},
                                              UILayer::MostTop);
}
void UIPanel_EasyPopup::InitPanel() {
    AddMessage({.title = data.title, .text = data.content, .hasCross = !data.forbidden});
    // Replaces the handler that AddAnswer has set, and with it the order: here the panel closes
    // first and the action follows, so the action can open another panel after this one began to
    // close. MessagePanel ignores the close when there is no cross, so a forbidden popup stays,
    // and its button can be tapped again.
    AddAnswer("btn", Look::Leaf, Or(data.btnText, OK)).onClick = [this] {
        CloseBtnClickedEvent();
        if (data.funcAction) data.funcAction();
    };
}
void UIPanel_EasyPopup::Update() {
    // Asked in every Update, so a popup with closeCheck makes way as soon as a tutorial runs, even
    // if it was opened before.
    if (data.closeCheck && GuideGate::IsTutoring()) CloseBtnClickedEvent();
}
void UIPanel_EasyPopup::OnRemove() {
    // Tied to the removal and not to the button, so it doesn't matter which way the panel was
    // closed.
    if (data.hideFun) data.hideFun();
}

// ---- The others

void UIPanel_EasyPopup_TwoButton::InitPanel() {
    AddMessage({.title = data.title, .text = data.content});
    // Added first, so it stands to the left of the confirming answer. Both actions go through
    // AddAnswer and run before the panel closes.
    AddAnswer("btn_Cancel", Look::Sky, Or(data.cancelText, Cancel), data.cancelAction);
    AddAnswer("btn", Look::Leaf, Or(data.btnText, OK), data.funcAction);
}
void UIPanel_EasyPopup_TwoButton::Update() {
    // The question is dropped without running either action once its condition no longer holds;
    // without a condition it waits for the player.
    if (!data.stands || data.stands()) return;
    // Cleared first, so that later Updates don't close the panel a second time while it goes.
    data.stands = {};
    UIManager::CloseUIPanel(*this);
}

void UIPanel_EasyWhithPicPopup::InitPanel() {
    AddMessage({.title = data.title, .text = data.content, .picture = data.texture});
    AddAnswer("btn", Look::Leaf, Or(data.btnText, OK), data.funcAction);
}

void UIPanel_InputCDKey::InitPanel() {
    const Rect place = AddMessage({.title = data.title, .text = data.content, .more = Field::Height});
    Field& input = Container().Add<Field>("input_CDKey", place, "");
    input.onChange = [this](const std::string& text) {
        if (!text.empty()) curentCDKey = text;
    };
    // Unscaled, so the field gets the focus even while game time stands still.
    Tweens::After(input, 0.1f, [&input] { input.Focus(); }).Unscaled(); // once it is seen
    AddAnswer("btn", Look::Leaf, Or("", OK), [this] {
        if (data.funcAction) data.funcAction(curentCDKey);
    });
}

void UIPanel_AloneSetting::InitPanel() {
    constexpr float height = 60;
    const Rect place = AddMessage({.title = data.title, .text = data.content, .more = height});
    // The label names the present state and the button the other one. With currState true they
    // read text1 and text2, and a tap passes false to the callback. The state itself isn't changed
    // here; that is left to the callback.
    const auto name = [this](bool state) { return state ? data.text1 : data.text2; };
    const std::string now = Say("window.progress.save.state.current");
    Container().Add<Label>("label_MiddleDesc", place, now + "   -[B15328FF]" + name(data.currState) + "-",
                           Skin::Dark(34));
    AddAnswer("btn", Look::Leaf, name(!data.currState), [this] {
        if (data.changeCallBack) data.changeCallBack(!data.currState);
    });
}

// ---- ModalDialogDefinition

ModalDialogDefinition ModalDialogDefinition::Simple1Button(std::string header, std::string body) {
    return {
        .HeaderText = std::move(header), .BodyText = std::move(body), .ConfirmButtonLabel = Say("Script/Button_Okay")};
}
// Only the confirming answer gets a callback; the declining one has just its label, without which
// InitPanel would leave it out.
ModalDialogDefinition ModalDialogDefinition::Simple2Button(std::string header, std::string body, std::string action,
                                                           std::function<void()> confirm) {
    return {.HeaderText = std::move(header),
            .BodyText = std::move(body),
            .ConfirmButtonLabel = std::move(action),
            .DeclineButtonLabel = Say("Script/Button_Cancel"),
            .ConfirmCallback = std::move(confirm)};
}
void UIPanel_GenericPopup::Show(ModalDialogDefinition definition, ShowUIType type, bool hideOpenUI) {
    auto& panel =
        Widget::Make<UIPanel_GenericPopup>(UIManager::GetUIParent(UILayer::Popup), "UIPanel_GenericPopup", Rect());
    // The data has to be in place before the panel is opened, because InitPanel builds everything
    // from it.
    panel.data = std::move(definition);
    UIManager::OpenUIPanel(panel, type, hideOpenUI);
}
void UIPanel_GenericPopup::InitPanel() {
    SetClosedBeside(data.CloseWithExternalTap);
    SetUseBlur(data.ObscureScreen);
    // With Persist a tap on an answer runs its callback but doesn't close the panel, so closing is
    // left to the callback or the cross.
    SetStaysOpen(data.Persist);
    AddMessage({.title = data.HeaderText,
                .text = data.BodyText,
                .look = data.ShowRaysForFocalObject ? Look::Sun : Look::Coral,
                .picture = data.FocalObjectDefinition,
                .isPrize = data.ShowRaysForFocalObject});
    if (!data.DeclineButtonLabel.empty())
        AddAnswer("btn_Decline", Look::Coral, data.DeclineButtonLabel, data.DeclineCallback);
    // Needs both a reward and an ad that can be shown at this moment. It is asked once, while the
    // panel is built, so the button doesn't appear later if an ad becomes ready.
    if (!data.adReward.empty() && AdManager::CanShowAD_Normal())
        AddAnswer("btn_AD", Look::Sky, "<sprite name=icon_AD>" + Say("common.button.ad"), [reward = data.adReward] {
            // The reward is copied into both functions. The tap may close the panel before the ad
            // is over, and by then its data could be gone.
            AdManager::PlayAd(AdManager::ADTag::Default, [reward] { UIGlobal::GiveReward_WithTip(reward); });
        });
    AddAnswer("btn_Confirm", Look::Leaf, data.ConfirmButtonLabel, data.ConfirmCallback);
}
void UIPanel_GenericPopup::OnHideEnd() {
    // The two callbacks belong to different moments: hideAction runs when hiding has ended,
    // CloseCallback when the panel is removed.
    if (data.hideAction) data.hideAction();
}
void UIPanel_GenericPopup::OnRemove() {
    if (data.CloseCallback) data.CloseCallback();
}

// UIPanel_GenericPopup isn't entered here, because its Show makes the panel itself. The others are
// opened by type and need their template first.
void InstallMessages() {
    Templates::Add<UIPanel_EasyPopup>();
    Templates::Add<UIPanel_EasyPopup_TwoButton>();
    Templates::Add<UIPanel_EasyWhithPicPopup>();
    Templates::Add<UIPanel_InputCDKey>();
    Templates::Add<UIPanel_AloneSetting>();
}
