#pragma once
#include "definitions/Table.h"
#include "engine/drawing/Land.h"
#include "engine/drawing/Looks.h"
#include "engine/drawing/Scenery.h"
#include "engine/Run.h"

// The colours of a kind of ground, by the name that the map gives to it. Without a row it is grass.
struct GroundLook {
    static constexpr SheetInfo Sheet{.name = "ground", .required = false};
    const std::string& Key() const { return prefab; }
    void Read(const SheetRow& cell);

    // The first one of the land that is shown.
    inline static PerLevel<const GroundLook*> Here;

    std::string prefab;
    LandLook colours;
    Colour shadow = GrassShadow;        // of what stands on it
    CloudKind clouds = CloudKind::Rosy; // over the islands of events
};
