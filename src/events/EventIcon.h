#pragma once
#include "purchases/LiveIcon.h"

// An event, or what it sells, on the main screen. The next event may take its place at any moment.
class EventIcon : public LiveIcon {
public:
    using Picture = std::function<std::string()>;
    EventIcon(Picture now, Scenery scenery, Share share = {})
        : LiveIcon(now(), scenery, std::move(share)), now(std::move(now)) {}
    void Draw(const Brush& brush) override {
        picture = now();
        LiveIcon::Draw(brush);
    }

private:
    const Picture now;
};
