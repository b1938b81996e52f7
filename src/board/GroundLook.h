#pragma once
#include "definitions/Table.h"
#include "engine/drawing/Land.h"

// The colours of a kind of ground, by the name that the map gives to it. Without a row it is grass.
struct GroundLook {
    static constexpr SheetInfo Sheet{.name = "ground", .required = false};
    const std::string& Key() const { return prefab; }
    void Read(const SheetRow& cell);

    std::string prefab;
    LandLook colours;
};
