#pragma once
#include "engine/Object.h"

// Ways through space: the arc of a throw, and curves.
namespace EMath {
// At t = 0.5 the arc stands its whole height above the straight line.
Vec3 Parabola(Vec3 start, Vec3 end, float height, float t);
Vec2 Parabola(Vec2 start, Vec2 end, float height, float t);
Vec3 Bezier_2(Vec3 p0, Vec3 p1, Vec3 p2, float t);
Vec3 Bezier_3(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t);
} // namespace EMath

// Without what is no number or has no end: that becomes 0, and is told. One such position would spoil all it touches.
Vec3 InfinityAndNaNCheck(Vec3 vector);

// A rectangle by its edges; y points up.
struct UberBounds {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
    UberBounds() = default;
    UberBounds(float left, float right, float bottom, float top) : Left(left), Right(right), Top(top), Bottom(bottom) {}
    float X() const { return Left + (Right - Left) * 0.5f; }
    float Y() const { return Bottom + (Top - Bottom) * 0.5f; }
    float Width() const { return Right - Left; }
    float Height() const { return Top - Bottom; }
    void CenterOn(float x, float y);
    bool ContainsX(float x) const { return Left <= x && x <= Right; }
    bool ContainsY(float y) const { return Bottom <= y && y <= Top; }
    bool Contains(const Object& object) const;
};
