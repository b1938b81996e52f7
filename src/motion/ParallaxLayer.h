#pragma once
#include "engine/Object.h"
#include "foundation/Geometry.h"

// Decorations that move against the view at their own rate, which gives depth. Its children can wrap around: a few of
// them then cover a land without end.
class ParallaxLayer : public Component {
public:
    enum class ParallaxTypeID : std::int32_t { Background, Foreground }; // what is in front moves the other way

    struct Axis {
        bool locked = false, wraps = false;
        // Wrapping ends where what is covered leaves these.
        std::optional<std::pair<float, float>> limits = {};
    };
    struct Settings {
        ParallaxTypeID type = ParallaxTypeID::Background;
        float movementFactor = 0; // for each unit that the view moves
        WorldPoint originPoint;   // of the view, at which the layer lies where it was put
        Axis x, y;
    };
    explicit ParallaxLayer(Settings settings) : settings(std::move(settings)) {}
    void Start() override;
    void LateUpdate() override;

private:
    void Wrap();
    Settings settings;
    UberBounds bounds;
    Vec3 startingLocalPosition;
};
