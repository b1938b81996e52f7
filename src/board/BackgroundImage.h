#pragma once
#include "engine/Drawable.h"

// A picture behind the land of an island, in place of the open sea. One that nobody has drawn in content/art isn't
// there, and the island keeps its sea.
class BackgroundImage : public Drawable {
public:
    // On a neighbour's island, and on that of the week as long as its event is on. None where there is none.
    static Ref<BackgroundImage> Lay(Object& board, const std::string& level, const Bounds& land);
    // Else the land lies flat on its picture.
    static bool HasCliffs(std::string_view level);

    BackgroundImage(std::string picture, const Bounds& land);
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    std::string picture;
    Bounds land;
    std::optional<WorldPoint> at; // its middle; else it goes with the view, as what is far away does
    float angle = 0;
};
