#pragma once
#include "engine/Drawable.h"
#include "engine/drawing/Land.h"

// What is seen of a level before anything stands on it: islands in the sea, and the light over all. It asks for the
// land only by these questions, in cells.
class Ground : public Drawable {
public:
    struct Map {
        int width = 0, height = 0;
        std::function<bool(int x, int y)> land;
        std::function<bool(int x, int y)> isolated = [](int, int) { return false; }; // drawn grey
        std::function<bool(int x, int y)> open = [](int, int) { return false; };     // grass frames all of it
        // The colour of a cell that has one of its own, by that of its grass.
        std::function<std::optional<Colour>(int x, int y, Colour grass)> tinge = [](int, int, Colour) {
            return std::nullopt;
        };
        std::function<bool(int x, int y)> lives = [](int, int) { return true; }; // butterflies fly there
        std::vector<LandLook> looks{LandLook()};                                 // of all kinds of ground
        std::function<int(int x, int y)> kind = [](int, int) { return 0; };
        Land::Around around{true, true};
    };
    // Made with all that belongs to it, below the parent.
    static Ground& Lay(Object& parent, Map map);
    static Ref<Ground> Current(); // of the area that is played
    // The land changed.
    void Refresh();
    // What the next change adds is seen little by little, so many seconds from now on.
    void FadeIn(float after, float seconds);
    // Land that has just got its colours back shows them later.
    void StayGreyUntil(double time, int x, int y) { reviving.push_back({time, x, y}); }

    // A tile of one colour over a cell. So the land itself is painted only once.
    void DrawTile(Canvas& canvas, int x, int y, Colour colour, float up = 0, float alpha = 1) const;
    Colour GrassColour(int x, int y) const { return land->GrassColour(x, y); }

    // Land that has just come out of the fog.
    void LetHop(int x, int y);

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
    void DrawHopping(Canvas& canvas);
    void DrawWaves(Canvas& canvas, const Bounds& view) const;
    void DrawLifeAtSea(Canvas& canvas, const Bounds& view) const;
    // Water, and no land within so many cells.
    bool OpenSea(WorldPoint point, int around) const;

    Map map;
    std::shared_ptr<const Land> land, before; // before it changed, while that fades in
    double comesFrom = 0, isThereFrom = 0;
    struct Reviving {
        double from = 0;
        int x = 0, y = 0;
    };
    std::vector<Reviving> reviving, hopping;
    struct Tinged {
        int x = 0, y = 0;
        Colour colour;
    };
    std::vector<Tinged> tinged;
};
