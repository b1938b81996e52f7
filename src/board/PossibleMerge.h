#pragma once

class DrawnObject;

struct PossibleMerge {
    // It rests in its place on living land, and nothing that it is busy with holds it back.
    static bool MayMerge(const DrawnObject& thing);
};
