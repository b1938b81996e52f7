#pragma once
#include "engine/widgets/Touches.h"

// Darkens all that lies behind it, and keeps fingers from it. Widgets that it spares are seen and touched in front of
// it, and stay where they are in the tree: whoever owns them notices nothing.
class Veil : public TouchArea {
public:
    Colour colour{0, 0, 0, 0};
    std::vector<Ref<Widget>> spared;

    bool Spares(const Widget& widget) const {
        return std::ranges::any_of(spared, [&](const Ref<Widget>& one) { return one == &widget; });
    }
    // The one on the screen, if any.
    static Ref<Veil> Current() { return *current; }
    void OnEnable() override { *current = *this; }
    void OnDisable() override {
        TouchArea::OnDisable();
        if (*current == this) *current = nullptr;
    }
    void Draw(const Brush& brush) override;

private:
    inline static PerRun<Ref<Veil>> current;
};
