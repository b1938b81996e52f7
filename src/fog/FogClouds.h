#pragma once
#include "board/Board.h"
#include "engine/Drawable.h"
#include "engine/drawing/Scenery.h"

// The fog as it is seen: a soft cloud over each cell of it, sorted with the things around it. While they rest they cost
// nothing.
class FogClouds : public Drawable {
public:
    // Over a board, made with all that belongs to it.
    static FogClouds& Lay(Board& board);
    static Ref<FogClouds> Current();
    explicit FogClouds(const Board& board) : board(board) {}
    void Awake() override;

    // How a part of the fog looks from now on. Thin: the land is seen through it.
    void SetLook(FogGroupID group, CloudKind kind, bool thin);
    // A second, darker layer over a cell. It drifts away when it is taken off.
    void SetCovered(int x, int y, bool on);
    // A part swells and sinks: it answers a finger until anything is touched again, or calls for one until it is gone.
    void Breathe(FogGroupID group, bool calls);
    bool IsBreathing(FogGroupID group) const;
    // A cloud, or one on its way.
    bool HangsOver(int x, int y) const;
    // A part that has just come is seen little by little, so many seconds from now on.
    void FadeIn(FogGroupID group, float after, float seconds);
    // Mist has lifted somewhere.
    void LookAgain() { changed = true; }
    void LateUpdate() override;

    void Draw(Canvas&) override {}
    void Pieces(const Bounds& view, std::vector<Piece>& pieces) const override;
    void DrawPiece(Canvas& canvas, int id) override;
    Bounds WorldBounds() const override { return board.GetBounds(); }

private:
    struct Cloud {
        FogGroupID group = FogGroupID::NONE;
        bool there = false, covered = false;
        CloudKind kind{};
        CloudPlace place{};
        float size = 1;
    };
    struct Part {
        CloudKind kind{};
        bool thin = false;
        double breathesFrom = 0, breathesUntil = 0;
        bool calls = false;
        double comesFrom = 0, isThereFrom = 0;
        WorldPoint middle;
    };
    struct Leaving {
        Cloud cloud;
        double from = 0;
        Vec2 way;
    };
    const Cloud* At(int x, int y) const;
    bool IsThick(int x, int y) const;
    bool Open(int x, int y) const; // land that is seen
    float SizeOf(int x, int y) const;
    CloudPlace PlaceOf(int x, int y) const;
    // Clouds that are no longer there drift away, those beside open land first.
    void Refresh();
    void LetGo(const std::vector<Cloud>& before);
    void DrawCloud(Canvas& canvas, const Cloud& cloud, int cell, Vec2 shift, float size, float alpha) const;

    const Board& board;
    bool changed = false;
    double born = 0;
    std::vector<Cloud> clouds; // row by row
    std::set<int> covered;     // cells
    std::map<FogGroupID, Part> parts;
    std::optional<FogGroupID> answering, stopped; // stopped by the finger that is down now, or was last
    std::map<int, Leaving> leaving;               // by their cells
};
