#pragma once
#include "engine/widgets/Widget.h"

// What a moving widget leaves behind: a few lights that go out.
class TrailEffect : public Widget {
public:
    void SetEffectActive(bool on);
    void ClearTrail() { points.clear(); }
    void LateUpdate() override;
    void Draw(const Brush& brush) override;

private:
    bool isActive = false;
    std::vector<Vec3> points; // in the world of its panel, the newest first
};
