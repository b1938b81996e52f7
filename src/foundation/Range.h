#pragma once
#include <string>
#include <string_view>

// A range of numbers, from a cell: "2,4", or "3" for just that.
struct RangeF {
    float Min = 0, Max = 0;
    RangeF() = default;
    RangeF(float min, float max) : Min(min), Max(max) {}
    explicit RangeF(std::string_view cell); // what is no number counts as 0
    static bool CanRead(std::string_view cell);
    bool operator==(const RangeF&) const = default;

    float Span() const { return Max < Min ? Min - Max : Max - Min; }
    float Midpoint() const { return GetValueAtPercentOfRange(0.5f); }
    float Random() const;
    float GetValueAtPercentOfRange(float percent) const { return Min + (Max - Min) * percent; }
    bool Contains(float value) const { return Min <= value && value <= Max; }
    std::string ToString() const;

    // ---- Nothing uses these yet
    float GetPercentOfRangeAtValue(float value) const { return (value - Min) / Span(); }
    void ClampMinAt(float least) { Min = Min < least ? least : Min; }
    float ClampF(float value) const { return value < Min ? Min : value > Max ? Max : value; }
};

struct RangeI {
    int Min = 0, Max = 0;
    RangeI() = default;
    RangeI(int min, int max) : Min(min), Max(max) {}
    explicit RangeI(std::string_view cell);
    static bool CanRead(std::string_view cell);
    bool operator==(const RangeI&) const = default;

    float Midpoint() const { return float(Max - Min) * 0.5f + float(Min); }
    int Random() const; // both ends come
    int GetValueAtPercentOfRange(float percent) const { return Min + int(float(Max - Min) * percent); }
    bool Contains(int value) const { return Min <= value && value < Max; } // the upper end doesn't belong to it
    std::string ToString() const;

    // ---- Nothing uses it yet
    std::string ToReadableString() const; // "3-7", or "5"
};
