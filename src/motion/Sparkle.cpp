/*
 * Draws sparks over a widget from a child object that is found again by its name, so bursts and
 * the lasting sparkle of one widget share a single Sparkle. Burst and Over both go through Of,
 * which fits that child to the widget's present size. Update moves the clocks on, and Draw works
 * out each spark's place from them, so no positions are stored.
 */
#include "motion/Sparkle.h"
#include "engine/Ease.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/widgets/Brush.h"
#include <numbers>

namespace {
constexpr const char* Name = "sparkle";
constexpr float BurstSeconds = 0.7f;
} // namespace

// In front of all that the widget holds, as large as it is now.
Ref<Sparkle> Sparkle::Of(Widget& widget, bool isNeeded) {
    Ref<Object> there = widget.GetObject().Find(Name);
    // With isNeeded false nothing is created, so switching off a widget that never sparkled leaves
    // it untouched.
    if (!there && isNeeded) there = widget.Add<Sparkle>(Name, widget.Area()).GetObject();
    if (!there) return {};
    const Ref<Sparkle> sparkle = there->Get<Sparkle>();
    sparkle->Put(widget.Area());
    there->SetOrder(widget.GetObject().Children().size() - 1);
    return sparkle;
}
void Sparkle::Burst(Widget& widget) {
    Quiet::Break();
    Of(widget, true)->burst.push_back(0);
}
void Sparkle::Over(Widget& widget, bool on) {
    const Ref<Sparkle> sparkle = Of(widget, on);
    if (!sparkle) return;
    if (on && !sparkle->goesOn) sparkle->seconds = Random::Looks().Range(0.f, 60.f); // no two in step
    sparkle->goesOn = on;
}

void Sparkle::Update() {
    if (goesOn) seconds += Time::UnscaledDelta() * Quiet::Liveliness();
    for (float& age : burst) age += Time::UnscaledDelta();
    std::erase_if(burst, [](float age) { return age > BurstSeconds; });
}
void Sparkle::Draw(const Brush& brush) {
    const float side = std::clamp(std::min(size.x, size.y) * 0.24f, 22.f, 52.f);
    const auto spark = [&](Vec2 at, float share) {
        if (share > 0.05f) brush.Picture("fx_Spark", at, side * share);
    };
    if (goesOn) {
        constexpr double life = 1.5;
        // A widget of 300 by 200 gives 60000 / 9000, cut to 6 sparks.
        const int count = std::clamp(int(size.x * size.y / 9000), 2, 8);
        for (int i = 0; i < count; ++i) { // each has its turns, and in each another place
            const double turns = seconds / life + double(i) / count, turn = std::floor(turns);
            Random place;
            // The count stays below 16, so no two sparks of neighbouring turns share a seed, and
            // one turn yields the same place in every frame.
            place.Seed(std::uint64_t(turn) * 16 + std::uint64_t(i));
            place.Next();
            const Vec2 at{place.Range(-0.44f, 0.44f) * size.x, place.Range(-0.44f, 0.44f) * size.y};
            // The sine starts and ends at 0, so a spark changes its place while it is too small to
            // be drawn.
            spark(at, float(std::sin((turns - turn) * std::numbers::pi)));
        }
    }
    for (const float age : burst) {
        constexpr int count = 14;
        const float t = age / BurstSeconds;
        for (int i = 0; i < count; ++i) {
            const float angle = (float(i) + 0.3f * float(i % 3)) * 2 * std::numbers::pi_v<float> / count;
            const float far = (0.25f + 0.4f * OutQuad(t)) * (i % 2 == 0 ? 1.f : 0.8f);
            spark({std::cos(angle) * far * size.x, std::sin(angle) * far * size.y}, 1.2f * (1 - t));
        }
    }
}
