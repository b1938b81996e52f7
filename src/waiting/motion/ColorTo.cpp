/*
 * Swings a text or a sprite between two colours along a cosine. Update moves the phase on, and
 * Show mixes the colours, with share 0 as the start, to which OnDestroy returns.
 */
#include "waiting/motion/ColorTo.h"
#include "engine/Quiet.h"
#include "engine/Time.h"
#include <numbers>

void Component_ColorTo::Awake() {
    label = GetObject().Get<Label>();
    sprite = GetObject().Get<Sprite>();
    if (label) DefaultColor = label->caption.style.colour;
}
void Component_ColorTo::Update() {
    progress += Time::UnscaledDelta() * Quiet::Liveliness() / factor;
    // In a few steps: each colour of a text is painted once.
    constexpr float Steps = 8;
    // With progress 0.25 the wave is at 0.146, times 8 is 1.17, rounded 1, so the share is 0.125.
    Show(std::round((0.5f - 0.5f * std::cos(progress * std::numbers::pi_v<float>)) * Steps) / Steps);
}
void Component_ColorTo::Show(float share) {
    const auto mix = [share](float from, float to) { return from + (to - from) * share; };
    if (label)
        label->caption.style.colour = {mix(DefaultColor.r, ColorTo.r), mix(DefaultColor.g, ColorTo.g),
                                       mix(DefaultColor.b, ColorTo.b), mix(DefaultColor.a, ColorTo.a)};
    else if (sprite)
        sprite->tint.colour = ColorTo, sprite->tint.amount = share;
}

void UILabelAutoShowHide::Awake() {
    Component_ColorTo::Awake();
    // After the base, whose Awake would overwrite it with the label's own colour.
    DefaultColor = Rgb(0xF3DD16);
}
