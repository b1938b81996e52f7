/*
 * Paints a row of wells and fills the first ones, as many as are left. Paint is static and takes
 * all it needs, so it can be used without a widget.
 */
#include "bubbles/Component_Progress_Green.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "ui/Skin.h"

void Component_Progress_Green::Paint(const Brush& brush, const Rect& area, int all, int left) {
    constexpr float faded = 0.45f;
    const float gap = all > 10 ? 2 : 4, edge = gap;
    // In two steps, so that it is painted twice a second only.
    const float blink = std::fmod(Time::Now(), 1) < 0.5 ? 1 : faded;
    const float scale = brush.Scale();
    // The same place and scale as brush, only fainter in the dark half second.
    const Brush pale(brush.canvas, brush.ToPixels(Vec2()), {scale, scale}, brush.Alpha() * blink, 0);
    int step = 0;
    for (const Rect& part : area.Columns(std::max(1, all), gap)) {
        brush.Box(Skin::Style(Look::Well), part);
        // With 5 steps and 2 left, the first is steady, the second blinks and three stay empty.
        if (++step <= left) (step == left ? pale : brush).Box(Skin::Filling(Look::Leaf), part.Inside(edge));
    }
}
