/*
 * Draws a pill with a progress track and a star at its left end that carries the level. Awake
 * makes the slider and the label, so it has to run before Show or ShowFull fills them.
 */
#include "hud/LevelBar.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "motion/FlyTargets.h"

namespace {
constexpr float Narrow = 240; // too little room for both numbers
}

// Begins half a height from the left, at 51, so that the star covers its end.
Rect LevelBar::Pill() const {
    Rect room = Area();
    room.CutLeft(Height / 2);
    return room.Middle(room.Width(), 58);
}
void LevelBar::Draw(const Brush& brush) {
    brush.Box(Skin::Style(Look::Pill), Pill());
}
void LevelBar::Awake() {
    Rect track = Pill().Moved(0, 3).Inside(9, 9);
    track.CutLeft(20);
    slider_Score = Add<ProgressBar>("slider_Score", track, look);
    Widget& picture = Add<Sprite>("icon_Level", Area().AtLeft(Height), star);
    FlyTargets::Set(target, picture, *this);
    label_Level =
        picture.Add<Label>("label_Level", picture.Area().Moved(0, 2).Inside(18, 20), "", Skin::Light(42, look));
}
void LevelBar::Show(std::string level, int points, int total) {
    // Without a total the bar counts as full. 45 of 60 reads "45/60", or 75 percent where it is
    // narrow.
    const float share = total > 0 ? float(points) / float(total) : 1;
    std::string text = std::to_string(points);
    if (total > 0 && size.x < Narrow)
        text = NumberText::Percent(int(share * 100));
    else if (total > 0)
        text += "/" + std::to_string(total);
    // Only the bar stops at full: 70 of 60 still reads "70/60".
    slider_Score->Set(std::min(share, 1.f), std::move(text));
    label_Level->SetText(std::move(level));
}
void LevelBar::ShowFull(std::string level) {
    slider_Score->Set(1, size.x < Narrow ? NumberText::Percent(100) : Say("screen.level.last"));
    label_Level->SetText(std::move(level));
}
