#pragma once
#include "engine/Object.h"
#include "foundation/Clock.h"
#include "foundation/TimeText.h"

// The time that is left until something, kept up to date on a label, a plate or a button:
//     Countdown::On(label, {.end = offer.end, .atEnd = [this] { OnRefresh(); }});
//     Countdown::On(button, {.end = offer.end}, &RoundButton::SetClock);
// Once it is over the last text stays, unless atEnd says something else.
class Countdown : public Component {
public:
    struct How {
        DateTime end;
        std::string (*form)(double seconds) = TimeText::GetFormatCountDownTime;
        std::function<void()> atEnd;
    };
    // Another one on the same widget takes the place of the first. One that is past already clears the text, and has
    // no end.
    template <class W> static Countdown& On(W& widget, How how, void (W::*write)(std::string) = &W::SetText) {
        Countdown& countdown = widget.GetObject().template GetOrAdd<Countdown>();
        countdown.how = std::move(how);
        countdown.Begin([&widget, write](std::string text) { (widget.*write)(std::move(text)); });
        return countdown;
    }
    void Update() override;

private:
    void Begin(std::function<void(std::string)> write);
    How how;
    std::function<void(std::string)> write; // none once it is over
    std::int64_t shown = -1;                // seconds
};
