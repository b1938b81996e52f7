/*
 * Announces an event before it starts: Open turns the definition into panel data, and InitPanel
 * lays out the area, the countdown and the text. The panel closes by itself once the start is
 * reached.
 */
#include "events/UIPanel_EventPreview.h"
#include "events/EventIslands.h"
#include "events/QZEventDefinition.h"
#include "foundation/Terms.h"
#include "ui/Parts.h"
#include "ui/TimePill.h"
#include "ui/UIManager.h"

void UIPanel_EventPreview::Open(const QZEventDefinition& event) {
    UIManager::OpenUIPanel<UIPanel_EventPreview>(
        {.name = Say(event.name), .message = Say(event.message), .area = LookOf(event), .start = event.when.start});
}

void UIPanel_EventPreview::InitPanel() {
    constexpr float button = 104, pill = 76;
    const Rect window = Rect(std::min(1120.f, size.x - 120), 900).Moved(0, 6);
    AddWindowAt(window, Look::Grape, data.name);
    Rect room = window.Inside(Skin::Padding);
    room.CutTop(34);
    const Rect foot = room.CutBottom(button);
    Rect words = room.CutBottom(190);
    // The pill reaches 38 below the picture, half of its 76; with 8 more as a gap, the text begins
    // 46 lower.
    words.CutTop(pill / 2 + 8);
    Container().Add<AreaView>("item", room, data.area);
    // Moved down by half its height, so that it straddles the lower edge of the picture.
    const Rect time = room.AtBottom(pill).Moved(0, -pill / 2).Middle(480, pill);
    Container().Add<TimePill>("_lbl_time", time,
                              Countdown::How{.end = data.start, .atEnd = [this] { CloseBtnClickedEvent(); }},
                              TimePill::Starts);
    Container().Add<Label>("_lbl_Desc", words.Inside(30, 6), data.message, Skin::Dark(34));
    Container().Add<PushButton>("_Btn", foot.Middle(320, button), Look::Leaf, Say("common.button.ok")).onClick =
        [this] { CloseBtnClickedEvent(); };
}
