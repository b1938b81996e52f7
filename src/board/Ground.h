#pragma once
#include "engine/Drawable.h"
#include "engine/drawing/Land.h"

enum class CloudPlace;

// What is seen of a level before anything stands on it: islands in the sea, and the light over all. It asks for the
// land and its fog only by these questions, in cells.
class Ground : public Drawable {
public:
    struct Map {
        int width = 0, height = 0;
        std::function<bool(int x, int y)> land, fogged;
        std::function<bool(int x, int y)> isolated = [](int, int) { return false; }; // drawn grey
        LandLook look = {};
    };
    // Made with all that belongs to it, below the parent.
    static Ground& Lay(Object& parent, Map map);
    // The land or its fog changed.
    void Refresh();
    // Land that has just got its colours back shows them later.
    void StayGreyUntil(double time, int x, int y) { reviving.push_back({time, x, y}); }

    explicit Ground(Map map);
    void Awake() override { Refresh(); }
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

    const Map& Cells() const { return map; }
    // Of cells, without asking which board is the current one.
    WorldPoint ToWorld(GridPoint point) const;
    GridPoint ToGrid(WorldPoint point) const;

private:
    void DrawLand(Canvas& canvas, const Bounds& view) const;
    void DrawReviving(Canvas& canvas);
    void DrawWaves(Canvas& canvas, const Bounds& view) const;
    void DrawLifeAtSea(Canvas& canvas, const Bounds& view) const;
    // Water, and no land within so many cells.
    bool OpenSea(WorldPoint point, int around) const;

    Map map;
    std::shared_ptr<const Land> land;
    struct Reviving {
        double from = 0;
        int x = 0, y = 0;
    };
    std::vector<Reviving> reviving;
};

// The fog: a cloud over each cell that the player hasn't reached, sorted with the things around it.
class FogClouds : public Drawable {
public:
    explicit FogClouds(const Ground& ground) : ground(ground) {}
    // Clouds that are no longer there drift away.
    void Refresh();

    void Draw(Canvas&) override {}
    void Pieces(const Bounds& view, std::vector<Piece>& pieces) const override;
    void DrawPiece(Canvas& canvas, int cell) override;
    Bounds WorldBounds() const override { return ground.WorldBounds(); }

private:
    struct Cloud {
        bool there = false;
        float size = 1;
        CloudPlace place{};
    };
    const Cloud* At(int x, int y) const;
    bool Open(int x, int y) const; // land without a cloud
    float SizeOf(int x, int y) const;
    CloudPlace PlaceOf(int x, int y) const;
    const Ground& ground;
    std::vector<Cloud> clouds; // row by row
    struct Leaving {
        Cloud cloud;
        double since = 0;
    };
    std::map<int, Leaving> leaving; // by their cells
};
