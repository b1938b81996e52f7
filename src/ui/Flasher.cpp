/*
 * Adds a tint to all pictures of a thing and lets it fade. Flash notes each picture's own tint and
 * shows the full addition; Update lowers the share with age until the Flasher is destroyed, and
 * OnDestroy gives the tints back with a share of 0.
 */
#include "ui/Flasher.h"
#include "engine/Time.h"

void Flasher::Flash(Object& thing, const Tint& more, float seconds) {
    // A second one would take the first one's tint for the thing's own.
    if (IsFlashing(thing)) return;
    Flasher& flasher = thing.Add<Flasher>();
    flasher.more = more;
    flasher.seconds = seconds;
    std::vector<Ref<Picture>> pictures;
    thing.AllInChildren(pictures, true);
    for (const Ref<Picture>& picture : pictures)
        flasher.pictures.push_back({picture, {picture->tint.light}, {picture->tint.hue}});
    flasher.Show(1);
}
void Flasher::Show(float share) {
    // Goes in quarters: 0.05 s into a flash of 0.15 s the share of 0.67 becomes 0.75.
    share = std::round(share * 4) / 4; // each colour is painted by itself
    // What somebody else has written meanwhile is its own colour from now on.
    const auto add = [share](float& seen, Value& value, float most) {
        if (seen != value.shown) value.own = seen;
        seen = value.shown = value.own + most * share;
    };
    for (Flashing& one : pictures)
        if (one.picture) {
            add(one.picture->tint.light, one.light, more.light);
            add(one.picture->tint.hue, one.hue, more.hue);
        }
}
void Flasher::Update() {
    age += Time::Delta();
    if (age < seconds) return Show(1 - age / seconds);
    Scene::Instance().Destroy(*this);
}
void Flasher::OnDestroy() {
    Show(0);
}
