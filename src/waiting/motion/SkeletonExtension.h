#pragma once
#include "engine/Object.h"

// For a figure that comes from the board into a panel as it is there, or back; nothing uses it yet.
struct SkeletonExtension {
    // It takes the looks of the other one, its kind, and what that is doing just now, which it repeats. In a panel it
    // is the thing that an icon shows alive: icon.DrawnObj().
    static void CopyDataFrom(Object& figure, const Object& other);
};
