/*
 * Shows a running buff with its picture, message, description and remaining time, and closes
 * itself when that time is up or the player confirms.
 */
#include "events/UIPanel_BuffEvent.h"
#include "foundation/Terms.h"
#include "ui/TimePill.h"

void UIPanel_BuffEvent::InitPanel() {
    // These heights are asked for as extra room in the message. Cutting the words and the gap off
    // again leaves TimePill::Height for the pill, so both places must use the same numbers.
    constexpr float words = 84, gap = 26;
    Rect room = AddMessage({.title = data.title,
                            .text = data.message,
                            .look = Look::Grape,
                            .picture = data.icon,
                            .isPrize = true,
                            .more = words + gap + TimePill::Height});
    label_DescUp->caption.style.size = Skin::Speech;
    Container().Add<Label>("m_Lbl_EventDesc", room.CutTop(words, gap), data.description,
                           Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
    Container().Add<TimePill>("m_Lbl_BuffCountDown", room,
                              Countdown::How{.end = data.end, .atEnd = [this] { CloseBtnClickedEvent(); }});
    AddAnswer("m_Btn_Confirm", Look::Leaf, Say("common.button.ok"));
}
