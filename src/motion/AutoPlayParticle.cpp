/*
 * Counts down a random time and then plays an effect at the middle of its object's picture, or at
 * the object itself when it has none.
 */
#include "motion/AutoPlayParticle.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "motion/Effects.h"

Timer Component_AutoPlayParticle::Next() const {
    // The smaller bound is taken again, so that a Min above Max still gives a valid range: 5 and 3
    // become 3 to 3.
    return Timer(float(Random::Looks().Range(std::min(seconds.Min, seconds.Max), seconds.Max)));
}
void Component_AutoPlayParticle::ShowParticleFx() {
    const Ref<Picture> picture = GetObject().Get<Picture>();
    if (picture && (!picture->ActiveAndEnabled() || picture->tint.grey > 0)) return;
    const Vec2 middle = picture ? picture->offset : Vec2();
    Effects::Play(effect, WorldPoint(GetObject().World().Out(Vec3(middle)).XY()), scale, &GetObject());
}
void Component_AutoPlayParticle::Update() {
    // A Max below 1 turns the effect off.
    if (seconds.Max < 1) return;
    interval.Update(Time::Delta() * Quiet::Liveliness());
    if (!interval.Done()) return;
    // The next wait begins even if nothing can be shown now, so a hidden picture doesn't play the
    // effect the moment it appears.
    interval = Next();
    ShowParticleFx();
}
