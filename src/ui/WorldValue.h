#pragma once
#include "ui/UIManager.h"

// Something of the world that any panel may show: whether everything counts double, which event goes on. Whoever knows
// it tells it each second; when it has changed, all open panels are built anew.
template <class T> class WorldValue {
public:
    // True when the panels show another one than that.
    bool Changes(T now) {
        const bool isNew = shown && *shown != now;
        shown = std::move(now);
        if (isNew) UIManager::OnWorldChanged->Raise();
        return isNew;
    }

private:
    std::optional<T> shown; // none: nobody has looked yet
};
