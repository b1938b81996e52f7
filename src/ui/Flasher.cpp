#include "ui/Flasher.h"
#include "engine/Time.h"

void Flasher::Flash(Object& thing, const Tint& more, float seconds) {
    if (IsFlashing(thing)) return;
    Flasher& flasher = thing.Add<Flasher>();
    flasher.more = more;
    flasher.seconds = seconds;
    thing.AllInChildren(flasher.pictures, true);
    flasher.Add(1);
}
// What it has added is taken away again, so whatever else changes the colours meanwhile stays.
void Flasher::Add(float share) {
    share = std::round(share * 4) / 4; // each colour is painted by itself
    const float change = share - std::exchange(added, share);
    for (const Ref<Picture>& picture : pictures)
        if (picture) {
            picture->tint.light += more.light * change;
            picture->tint.hue += more.hue * change;
        }
}
void Flasher::Update() {
    age += Time::Delta();
    if (age < seconds) return Add(1 - age / seconds);
    Scene::Instance().Destroy(*this);
}
void Flasher::OnDestroy() {
    Add(0);
}
