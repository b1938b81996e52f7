/*
 * Sets up a button in the sky look whose click puts a question with two answers over the obscured
 * screen; one text names both button and answer.
 */
#include "waiting/ui/ShareButton.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"

ShareButton::ShareButton() : PushButton(Look::Sky, Say("Script/Twitter_Dialog_Button")) {
    onClick = [] {
        ModalDialogDefinition question = ModalDialogDefinition::Simple2Button({}, Say("Script/Twitter_Dialog_Body"),
                                                                              Say("Script/Twitter_Dialog_Button"), {});
        question.ObscureScreen = true;
        UIPanel_GenericPopup::Show(std::move(question));
    };
}
