/*
 * While active, LateUpdate puts the widget's world position in front and drops the oldest beyond
 * 14; Draw goes from the oldest to the newest, so that newer sparks lie on top.
 */
#include "waiting/ui/TrailEffect.h"
#include "engine/widgets/Brush.h"

void TrailEffect::SetEffectActive(bool on) {
    isActive = on;
    ClearTrail();
}
void TrailEffect::LateUpdate() {
    constexpr std::size_t longest = 14;
    if (!isActive) return;
    points.insert(points.begin(), GetObject().World().position);
    if (points.size() > longest) points.pop_back();
}
void TrailEffect::Draw(const Brush& brush) {
    const float count = float(points.size());
    for (std::size_t i = points.size(); i-- > 1;) {
        // Of 14 points, i = 13 gets 1/14 of the full size and i = 1 gets 13/14.
        const float left = 1 - float(i) / count;
        if (!(points[i] == points[i - 1]))
            brush.Picture("fx_Spark", GetObject().World().In(points[i]).XY(), std::min(size.x, size.y) * left);
    }
}
