#pragma once
#include "objects/BuildSite.h"
#include "objects/ObstacleObject.h"
#include "objects/ThingMark.h"

// Over a site that waits for somebody; if only a tin helper is free to come, it shows him.
class Component_BuildDelayIcon : public ThingMark {
public:
    explicit Component_BuildDelayIcon(BuildSite& site);
    // Fog that was lifted there still drifts away.
    inline static const Hook<bool(const Cell&)> IsBelowClouds{[](const Cell&) { return false; }};
    void Awake() override;
    void Update() override;
    void Paint(const Brush& brush) const override;

private:
    void Refresh();
    Ref<BuildSite> site;
    bool showWorker = false;
};

// How many steps are left of an obstacle that was begun, on itself.
class Component_BuildProgressGreen : public ThingMark {
public:
    explicit Component_BuildProgressGreen(ObstacleObject& obstacle);
    void Awake() override;
    void Update() override;
    void Paint(const Brush& brush) const override;

private:
    Ref<ObstacleObject> obstacle;
};

void InstallWorkMarks();
