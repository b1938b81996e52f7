/*
 * Computes points on arcs and curves, moves and tests rectangles, and replaces coordinates that
 * aren't finite. The curves come from one straight blend, Between, applied to its own results.
 */
#include "foundation/Geometry.h"
#include "engine/Text.h"

namespace {
Vec3 Between(Vec3 a, Vec3 b, float t) {
    return a * (1 - t) + b * t;
}
} // namespace

Vec3 EMath::Parabola(Vec3 start, Vec3 end, float height, float t) {
    Vec3 point = start + (end - start) * std::clamp(t, 0.f, 1.f);
    // The added height is 0 at both ends; at t = 0.25 it is 4 * (0.25 - 0.0625), three quarters of
    // the height.
    point.y += 4 * (height * t - height * t * t);
    return point;
}
Vec2 EMath::Parabola(Vec2 start, Vec2 end, float height, float t) {
    return Parabola(Vec3(start), Vec3(end), height, t).XY();
}
Vec3 EMath::Bezier_2(Vec3 p0, Vec3 p1, Vec3 p2, float t) {
    return Between(Between(p0, p1, t), Between(p1, p2, t), t);
}
Vec3 EMath::Bezier_3(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
    // Blends the curves over the first three and the last three points, so it starts at p0 and
    // ends at p3.
    return Between(Bezier_2(p0, p1, p2, t), Bezier_2(p1, p2, p3, t), t);
}

void UberBounds::CenterOn(float x, float y) {
    // Taken before the edges are overwritten, since Width and Height come from them.
    const float halfWidth = Width() * 0.5f, halfHeight = Height() * 0.5f;
    *this = {x - halfWidth, x + halfWidth, y - halfHeight, y + halfHeight};
}
bool UberBounds::Contains(const Object& object) const {
    const Vec3 at = object.World().position;
    return ContainsX(at.x) && ContainsY(at.y);
}

Vec3 InfinityAndNaNCheck(Vec3 vector) {
    if (std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z)) return vector;
    Log::Error("Found vector with NaN or Infinity:(" + Text::Of(vector.x) + ", " + Text::Of(vector.y) + ", " +
               Text::Of(vector.z) + ")");
    auto finite = [](float value) { return std::isfinite(value) ? value : 0; };
    return {finite(vector.x), finite(vector.y), finite(vector.z)};
}
