#pragma once
#include "engine/widgets/Widget.h"

// Sparks over a widget. They are drawn, clipped and faded with it, and its touches go through them.
//     Sparkle::Burst(*card);
//     Sparkle::Over(*card, isReady);
class Sparkle : public Widget {
public:
    // All around it, once.
    static void Burst(Widget& widget);
    // Here and there, on and on while it is seen; they rest with the land. Cards of lists say it with each Set.
    static void Over(Widget& widget, bool on = true);

    bool Ghost() const override { return true; }
    void Update() override;
    void Draw(const Brush& brush) override;

private:
    static Ref<Sparkle> Of(Widget& widget, bool isNeeded);
    bool goesOn = false;
    double seconds = 0;       // of those that go on
    std::vector<float> burst; // the age of each
};
