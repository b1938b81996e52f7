#pragma once
#include "engine/Pch.h"
#include "engine/Ref.h"

class DrawnObject;

// A merge that the player could make now, by one drag.
struct PossibleMerge {
    Ref<DrawnObject> thing, onto;           // which to drag, and onto which equal one
    std::vector<Ref<DrawnObject>> partners; // who would merge with it; onto is one of them
    int Inputs() const { return int(partners.size()) + 1; }

    // It rests in its place on living land, and nothing that it is busy with holds it back.
    static bool MayMerge(const DrawnObject& thing);
    // One for each group of equal things. Only those are taken up and aimed at for which the test holds.
    static std::vector<PossibleMerge> FindAll(const std::function<bool(const DrawnObject&)>& inReach);
};
