#pragma once
#include "engine/Drawable.h"
#include "engine/Time.h"

class DrawnObject;
class MatchObjectDefinition;

// What a dragged thing shows on the ground: bright cells under itself and under everything that would merge with it,
// and fainter ones under whatever else is equal to it. Its own is white, or yellow for what never merges; and red where
// it can't be put, as it is itself. Where a merge may come of it the ground pulses.
class DragMarks : public Drawable {
public:
    // Stands below the root of the thing; destroy its object to end it.
    static DragMarks& Show(DrawnObject& dragged);
    void ShowWhetherTargetIsRight(bool to);
    // Bright ground where a thing of this kind stands.
    static void DrawFootprint(Canvas& canvas, const MatchObjectDefinition& kind, WorldPoint at, Colour colour,
                              float alpha = 1);
    static void DrawFootprint(Canvas& canvas, int width, int height, WorldPoint at, Colour colour, float alpha = 1);
    // How bright it is while it pulses: all of it, half of it, and back.
    static float Pulse(double begun = 0);

    explicit DragMarks(DrawnObject& dragged) : dragged(dragged) {
        layer = SortingLayer::Ground;
        order = 10;
    }
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    Ref<DrawnObject> dragged;
    const double begun = Time::Softly(); // brightest when it is lifted
    bool isRight = true;
};

// Above a dragged thing: so many of them become that.
class MergeBubble : public Drawable {
public:
    explicit MergeBubble(DrawnObject& dragged) : dragged(dragged) { layer = SortingLayer::Above; }
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    PixelPoint Middle(Vec2 size) const;
    Ref<DrawnObject> dragged;
};
