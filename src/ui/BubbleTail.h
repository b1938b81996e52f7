#pragma once
#include "engine/widgets/Widget.h"

// The corner of a bubble that points at what it is about: down at a thing, or up at who speaks.
class BubbleTail : public Widget {
public:
    static constexpr float Width = 76, Height = 44;
    explicit BubbleTail(bool isUp = false) : isUp(isUp) {}
    // Its place at a bubble's edge, over the line there.
    static Rect At(const Rect& bubble, float x, bool isUp = false);
    void Draw(const Brush& brush) override;

private:
    bool isUp;
};
