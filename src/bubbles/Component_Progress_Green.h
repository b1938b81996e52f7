#pragma once
#include "engine/widgets/Widget.h"

// Steps side by side: those that are left are green, and the next one blinks.
class Component_Progress_Green : public Widget {
public:
    Component_Progress_Green(int all, int left) : all(all), left(left) {}
    void Draw(const Brush& brush) override { Paint(brush, Area(), all, left); }
    static void Paint(const Brush& brush, const Rect& area, int all, int left);

private:
    int all, left;
};
