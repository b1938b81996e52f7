#pragma once
#include "engine/widgets/Widget.h"

// Keeps a widget as large as the screen, or a part of it, whatever becomes of the window. What hangs on the screen's
// edges is laid out anew each time:
//     widget.GetObject().Add<ApplyScreenSize>().onResize = [&] { corner.Put(widget.Area().AtLeft(300)); };
class ApplyScreenSize : public Component {
public:
    Vec2 Scale{1, 1};
    std::function<void()> onResize;
    void Update() override;
};
