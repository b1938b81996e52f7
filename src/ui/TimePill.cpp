/*
 * Shows the time left as a dark pill with a clock, as wide as its text needs. Awake starts the
 * countdown, SetText takes its words, and Draw paints nothing while they are empty.
 */
#include "ui/TimePill.h"
#include "engine/Text.h"
#include "foundation/Terms.h"
#include "ui/Skin.h"

TimePill::TimePill(Countdown::How how, const char* words) : time(std::move(how)), words(words) {}
void TimePill::SetTime(Countdown::How how) {
    time = std::move(how);
    // Set after the copy, so it overrides whatever form the caller chose.
    time.form = TimeText::Left;
    Countdown::On(*this, time);
}
void TimePill::Awake() {
    caption.style = Skin::Plain(size.y * 0.5f);
    caption.pictureSize = 1.3f;
    SetTime(time);
}
void TimePill::SetText(std::string left) {
    const std::string_view text = Text::Trim(left);
    caption.text = text.empty() ? "" : "<sprite name=icon_Clock> " + Say(words, std::string(text));
}
void TimePill::Draw(const Brush& brush) {
    if (caption.text.empty()) return;
    // 48 more than the text, but no wider than the widget.
    const Rect pill = Area().Middle(std::min(size.x, caption.Layout({}).Extent().x + 48), size.y);
    brush.Box(Skin::Style(Look::Tip), pill);
    caption.Draw(brush, pill.Inside(20, 4));
}
