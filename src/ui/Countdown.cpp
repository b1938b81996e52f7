/*
 * Counts down to how.end and writes the text only when the whole second changes; an end already
 * past clears it without atEnd.
 */
#include "ui/Countdown.h"

void Countdown::Begin(std::function<void(std::string)> by) {
    write = how.end > TimerService::UtcNow() ? std::move(by) : nullptr;
    if (!write) by({});
    shown = -1;
    Update();
}
void Countdown::Update() {
    if (!write) return;
    const double left = how.end - TimerService::UtcNow();
    if (left <= 0) {
        write = nullptr;
        // Taken out first, so that atEnd may begin another countdown here without losing the new
        // one's atEnd.
        if (const auto atEnd = std::exchange(how.atEnd, nullptr)) atEnd();
    } else if (std::exchange(shown, std::int64_t(left)) != std::int64_t(left))
        write(how.form(left));
}
