/*
 * Chooses the picture that lies behind an island and draws it below the land. Lay looks the level
 * up in a small table of its own, lets a running event take precedence, and adds a BackgroundImage
 * only if the picture exists. Draw then has two ways: a picture with a place in the world lies
 * there in the sea, one without fills the screen.
 */
#include "board/BackgroundImage.h"
#include "board/CameraManager.h"
#include "board/GroundLook.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "engine/Canvas.h"
#include "engine/Screen.h"
#include "engine/Studio.h"

namespace {
struct Backdrop {
    std::string_view level;
    const char* picture;
    std::optional<WorldPoint> at; // else it fills the screen, wherever the view is
    float angle = 0;
    bool hasCliffs = true;
};
const Backdrop Backdrops[] = {{"Level_Event_NPC_Cousin", "BG_NPC_cousin", {}},
                              {"Level_Event_NPC_Leo", "event12bg", WorldPoint(88.4f, 45.6f), -1.6f, false},
                              {"Level_Event_NPC_Alex", "event13bg", WorldPoint(76.2f, 38), 3, false}};
// The name has to match in full; null for a level without an entry.
const Backdrop* BackdropOf(std::string_view level) {
    const auto found = std::ranges::find(Backdrops, level, &Backdrop::level);
    return found == std::end(Backdrops) ? nullptr : found;
}
} // namespace

Ref<BackgroundImage> BackgroundImage::Lay(Object& board, const std::string& level, const Bounds& land) {
    const Backdrop* own = BackdropOf(level);
    const LiveEvent* event = LiveEvent::In(level);
    const LevelData* area = Table<LevelData>::Find(level);
    std::string picture = own ? own->picture : "";
    // An event that is on replaces the table's picture too, but the place and angle from the table
    // still apply below.
    if (area && area->IsEventLevel() && event && event->IsOn())
        picture = event->backdrop.empty() ? "backgroundimage1" : event->backdrop;
    if (picture.empty() || !Studio::Current()->Pictures().Find(picture)) return {};
    auto& image = board.AddChild("BackgroundImage").Add<BackgroundImage>(picture, land);
    if (own) {
        image.at = own->at;
        image.angle = own->angle;
    } else
        CameraManager::Instance().BackgroundImage = image.GetObject();
    return image;
}
bool BackgroundImage::HasCliffs(std::string_view level) {
    // A level without an entry has cliffs.
    const Backdrop* own = BackdropOf(level);
    return !own || own->hasCliffs;
}

BackgroundImage::BackgroundImage(std::string picture, const Bounds& land) : picture(std::move(picture)), land(land) {
    layer = SortingLayer::Ground;
    order = -1001; // below the land
}
void BackgroundImage::Draw(Canvas& canvas) {
    const Vec2 screen{float(canvas.Width()), float(canvas.Height())};
    if (at) { // the sea goes on around it
        // Without a look for the ground the default colours serve.
        const LandLook sea = *GroundLook::Here ? (*GroundLook::Here)->colours : LandLook();
        canvas.Fill(Bounds::Between({}, screen), Rgb(sea.waterDeep));
        // The longer side of the land decides: extents of 50 and 30 give 120 units of the world,
        // turned into pixels at the current scale.
        const float around = 2.4f * std::max(land.extents.x, land.extents.y) * View::PixelsPerUnit();
        return canvas.DrawPicture(picture, View::ToPixels(*at), around, {}, 1, angle);
    }
    constexpr float Painted = 600; // pixels; it is soft, and more of them show nothing more
    const PixelPoint middle(screen * 0.5f);
    // Width and height are stretched separately, so the picture covers the screen whatever its
    // shape: 1920 by 1080 gives factors of 3.2 and 1.8.
    const auto draw = [&] { canvas.DrawPicture(picture, middle, Painted, {}, 1, 0, false, screen * (1 / Painted)); };
    canvas.DrawTogether("backdrop " + picture, draw, middle, 1, {}, 1); // stretched once, not in every frame
}
Bounds BackgroundImage::WorldBounds() const {
    // The box goes with the view even for a picture that has a fixed place, because the sea around
    // that one fills the whole screen.
    return {View::Instance().centre, {1, 1}};
}
