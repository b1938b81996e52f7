/*
 * Plays a row of clips by writing the values of their curves into objects. Update turns the time
 * since Play into a clip and a moment within it, and Sample evaluates each curve there and sets
 * the place, tint or tilt of the object that its path names. Tilts are kept between frames,
 * because they are shown by shrinking the object's size, which has to be undone before the next
 * values are set. Stop clears the clips, so they must be added again before another Play.
 */
#include "motion/CurveAnimation.h"
#include "engine/Time.h"
#include "engine/widgets/Views.h"
#include <numbers>

namespace {
// What a curve may change, by the name that it bears in content/motion.
struct Property {
    std::string_view name;
    void (*set)(Place&, float);
};
constexpr Property properties[] = {
    {"x", [](Place& place, float value) { place.position.x = value; }},
    {"y", [](Place& place, float value) { place.position.y = value; }},
    {"width", [](Place& place, float value) { place.scale.x = value; }},
    {"height", [](Place& place, float value) { place.scale.y = value; }},
    {"angle", [](Place& place, float value) { place.angle = value; }},
    {"alpha", [](Place& place, float value) { place.alpha = value; }},
};
// So much of a picture's red, green or blue is left. In a few steps, as each colour of a picture is painted once.
constexpr std::pair<std::string_view, float Colour::*> colours[] = {
    {"red", &Colour::r}, {"green", &Colour::g}, {"blue", &Colour::b}};
void Paint(Tint& tint, float Colour::* channel, float value) {
    // A tint is a colour and an amount; this turns it into what is left of each channel, so that
    // one can change while the other two stay.
    Colour left{std::lerp(1.f, tint.colour.r, tint.amount), std::lerp(1.f, tint.colour.g, tint.amount),
                std::lerp(1.f, tint.colour.b, tint.amount)};
    // Rounded to eighths: 0.8 becomes 0.75.
    left.*channel = std::clamp(std::round(value * 8) / 8, 0.f, 1.f);
    const float least = std::min({left.r, left.g, left.b});
    // Back to an amount and a colour: the darkest channel sets the amount. With red at 0.5 and the
    // others at 1, the amount is 0.5 and the colour has no red but full green and blue. When
    // nothing is taken away the colour is white, which avoids dividing by 0.
    tint.amount = 1 - least;
    for (const auto& [name, each] : colours) tint.colour.*each = least < 1 ? (left.*each - least) / (1 - least) : 1;
}
} // namespace

void CurveAnimation::Play(bool loop) {
    if (clips.empty()) return;
    isPlaying = true;
    isLoop = loop;
    current = 0;
    startTime = Time::UnscaledNow();
    // Shows the first moment at once instead of a frame later.
    Update();
}
void CurveAnimation::Stop() {
    clips.clear();
    tilts.clear();
    isPlaying = false;
}
void CurveAnimation::Update() {
    if (!isPlaying) return;
    // Speed counts for the whole time since the start, so changing it during play jumps to another
    // moment.
    float time = float(Time::UnscaledNow() - startTime) * Speed;
    // Time is used up clip by clip. With clips of 1 s and 2 s, second 1.5 samples the first at its
    // end, leaves 0.5, and samples the second there. From then on "current" is 1 and the first is
    // no longer touched.
    for (std::size_t i = 0; i < clips.size(); ++i) {
        const float length = clips[i].Length();
        if (i >= current) Sample(clips[i], std::min(time, length)); // also the end of one that has just ended
        if (time <= length) {
            current = i;
            return;
        }
        time -= length;
    }
    // Reached when the time is past the last clip. A new round starts at its beginning; what was
    // left over isn't carried into it.
    if (isLoop)
        Play(true);
    else
        Stop();
    // Called last and from a copy, so that it may add clips, play again or replace onFinish
    // itself. After Stop the list is empty and ready for new clips.
    if (const auto finish = onFinish) finish();
}
// Seen from the front, what turns about another axis becomes flatter or narrower, and then shows its back.
void CurveAnimation::Tilt(Tilted& tilted) {
    constexpr float Degree = std::numbers::pi_v<float> / 180;
    // Notes the size that the curves have just set, for Sample to restore. A tilt of 60 degrees
    // about x halves the height, and beyond 90 the cosine is negative, which flips it over.
    tilted.flat = tilted.target->Local().scale;
    tilted.target->SetScale({tilted.flat.x * std::cos(tilted.y * Degree), tilted.flat.y * std::cos(tilted.x * Degree)});
}
void CurveAnimation::Sample(const ClipInfo& clip, float time) {
    std::erase_if(tilts, [](const Tilted& tilted) { return !tilted.target; });
    // The full sizes come back first. Otherwise each frame would shrink a size already shrunk, as
    // a clip needn't have curves for width and height.
    for (const Tilted& tilted : tilts) tilted.target->SetScale(tilted.flat);
    for (const CurveInfo& curve : clip.CurveInfos) {
        const Ref<Object> target = curve.PathKey.empty() ? Ref<Object>(GetObject()) : GetObject().Find(curve.PathKey);
        if (!target) continue;
        // A curve shorter than its clip rests at its last value until the clip is over.
        const float value = curve.At(std::min(time, curve.Length()));
        for (const Property& property : properties)
            if (property.name == curve.NameKey) {
                Place place = target->Local();
                property.set(place, value);
                target->SetLocal(place);
            }
        if (curve.NameKey == "angleX" || curve.NameKey == "angleY") {
            // One entry for each object holds both angles, as they come from separate curves.
            auto tilted = std::ranges::find(tilts, target, &Tilted::target);
            if (tilted == tilts.end()) tilted = tilts.insert(tilts.end(), Tilted{target});
            (curve.NameKey == "angleX" ? tilted->x : tilted->y) = value;
        }
        for (const auto& [name, channel] : colours)
            if (name == curve.NameKey)
                if (const Ref<Sprite> picture = target->Get<Sprite>()) Paint(picture->tint, channel, value);
    }
    // Only after all curves, when both angles and a new width or height are known.
    for (Tilted& tilted : tilts) Tilt(tilted);
    if (!clip.Rotation) return;
    // Turns the position that the curves have just set around 0 and then moves it to AnglePoint: a
    // quarter turn takes (2, 0) to (0, 2), and an AnglePoint of (1, 1) makes it (1, 3). It counts
    // on curves for both x and y, as a coordinate that isn't set anew would be turned again in
    // each frame.
    const Vec2 at = GetObject().Local().position.XY();
    const float cos = std::cos(clip.Rotation->Angle), sin = std::sin(clip.Rotation->Angle);
    GetObject().SetPosition(Vec3(Vec2{at.x * cos - at.y * sin, at.x * sin + at.y * cos} + clip.Rotation->AnglePoint));
}
