/*
 * Covers the screen with an island village and runs a progress bar until loading is done. Callers
 * set a mark, and Update moves the shown share towards it in unscaled time. After Finish, a full
 * bar leads to Leave, which fades the screen out and destroys its object. The bar and the label
 * are made in Awake, so the methods that change them must not be called earlier.
 */
#include "ui/LoadingScreen.h"
#include "engine/drawing/Land.h"
#include "engine/drawing/Scenery.h"
#include "engine/Random.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "foundation/NumberText.h"

namespace {
// Set in Awake and not cleared by hand: IsSeen relies on the Ref turning false once the screen is
// gone.
PerRun<Ref<LoadingScreen>> latest;
} // namespace
bool LoadingScreen::IsSeen() {
    return bool(*latest);
}
void LoadingScreen::SetLoadProgressTo(float to) {
    // The old target becomes the shown share: after a mark of 0.3, a call with 0.6 starts from 0.3
    // even if the bar had only reached 0.2.
    shown = std::exchange(target, to);
}
void LoadingScreen::SetProgress(float share, std::string percent) {
    // With both equal Update has nothing to move and leaves the given percent text alone.
    shown = target = share;
    m_loadProgressBar->Set(share, std::move(percent));
}
void LoadingScreen::SetText(const std::string& to) {
    m_loadingText->caption.text = to;
}
void LoadingScreen::Finish() {
    SetLoadProgressTo(1);
    // Slower than the usual speed: with a mark of 0.9 before, the last tenth takes between a third
    // of a second and one second.
    speed = Random::Looks().Range(0.1f, 0.3f);
    finishing = true;
}
void LoadingScreen::Leave() {
    constexpr float fading = 0.35f, painting = 0.1f; // what lies behind may be new
    // Update goes on during the fade and would call Leave again if this stayed set.
    finishing = false;
    leaving = true;
    GetObject().Find("mask")->Get<TouchArea>()->SetEnabled(false);
    // Unscaled, so the screen also fades while game time stands still. The object is destroyed
    // only when the fade has ended.
    Tweens::New(*this)
        .Unscaled()
        .Delay(painting)
        .Append(*this, fading, [](LoadingScreen& screen, float t) { screen.motion.alpha = 1 - t; })
        .OnEnd([self = Ref(*this)] { Scene::Instance().Destroy(self->GetObject()); });
}

namespace {
constexpr Colour Sea = Rgb(0x35B4D6);
// The island lies in the middle, so many cells wide and deep, and a little above what is written below it.
constexpr int Cells = 6;
constexpr Vec2 Tile{186, 107.4f};
constexpr float Up = 34;

// What stands on it, in cells from its middle, from the back to the front.
struct Spot {
    const char* name;
    Vec2 at;
    float size;
};
constexpr Spot Village[] = {
    {"OB3_A", {1.2f, 2.4f}, 210},   {"OB4_A", {2.5f, 1.0f}, 210},     {"NPC_C", {-0.5f, 2.1f}, 226},
    {"B4", {0.9f, 0.8f}, 190},      {"OB3_A", {-2.2f, 2.3f}, 196},    {"NPC_F", {2.0f, -0.5f}, 226},
    {"NPC_A", {-0.2f, 0.1f}, 250},  {"NPC_B", {-2.0f, 0.5f}, 226},    {"OB4_A", {2.5f, -2.4f}, 196},
    {"PR_C4", {1.3f, -1.9f}, 176},  {"PR_C4", {0.5f, -2.0f}, 176},    {"PR_A4", {-2.2f, -1.0f}, 170},
    {"PR_C4", {-0.3f, -2.2f}, 176}, {"Worker1", {-1.2f, -1.5f}, 156},
};
// A step in x goes half a tile right and half a tile up, a step in y half left and half up. {1.2,
// 2.4} becomes {-111.6, 193.32 + 34}.
Vec2 PlaceOf(const Spot& spot) {
    return {(spot.at.x - spot.at.y) / 2 * Tile.x, (spot.at.x + spot.at.y) / 2 * Tile.y + Up};
}

// One of those that drift along the edges.
class DriftingCloud : public Widget {
public:
    explicit DriftingCloud(int shape) : shape(shape) {}
    void Draw(const Brush& brush) override {
        // Sways 14 to either side in about 12.6 seconds; the shape shifts the phase, so different
        // shapes don't move in step.
        const float way = 14 * std::sin(float(Time::UnscaledNow()) * 0.5f + float(shape));
        // The shape is enough for the key, because the movement is in the place and not in the
        // painted picture.
        brush.Baked(
            "drifting cloud " + std::to_string(shape), Area().Moved(way, 0),
            [shape = shape](Raster& on) { PaintCloud(on, shape, CloudPlace::Edge); }, Canvas::Painting::Beside);
    }

private:
    const int shape;
};
} // namespace

void LoadingScreen::Awake() {
    *latest = this;
    // Reaches well past the panel's edges, so touches beside it are caught too, until Leave
    // switches it off.
    Add<TouchArea>("mask", size * 3);
    // Raised by 0.28 of its size, so that the picture's lower part stands on the spot. Draw uses
    // the same share for the shadow; change both together.
    for (const Spot& spot : Village)
        Add<Sprite>("thing", {PlaceOf(spot) + Vec2{0, spot.size * 0.28f}, {spot.size, spot.size}}, spot.name);
    boat = Add<Sprite>("SplashChange", Rect(170, 170), "Sea_Boat");
    struct Cloud {
        Vec2 corner, inward;
        int shape;
    };
    // The signs pick a corner, and inward is measured from it: on a width of 1080, the first cloud
    // lies at x = -(540 - 330) = -210. A negative value goes beyond the edge.
    for (const Cloud& cloud : {Cloud{{-1, 1}, {330, 0}, 2}, Cloud{{-1, 1}, {70, 60}, 0}, Cloud{{1, 1}, {300, -10}, 1},
                               Cloud{{1, 1}, {50, 70}, 2}, Cloud{{-1, -1}, {60, 50}, 1}, Cloud{{1, -1}, {50, 60}, 0}})
        Add<DriftingCloud>(
            "cloud",
            {{cloud.corner.x * (size.x / 2 - cloud.inward.x), cloud.corner.y * (size.y / 2 - cloud.inward.y)},
             {480, 440}},
            cloud.shape);
    m_loadingText = Add<Label>("m_loadingText", {{0, -384}, {size.x - 200, 60}}, text, Skin::OverMap(Skin::Heading));
    m_loadProgressBar = Add<ProgressBar>("m_loadProgressBar", {{0, -458}, {700, 44}});
    RockBoat();
}
void LoadingScreen::RockBoat() {
    // The boat keeps 130 from the left edge on narrow screens, x = -410 for a width of 1080, and
    // goes no further than 560 from the middle on wide ones.
    const float swell = 5 * std::sin(float(Time::UnscaledNow()) * 2.2f);
    boat->GetObject().SetPosition({-std::min(560.f, size.x / 2 - 130), -250 + swell});
}
void LoadingScreen::Update() {
    if (!leaving) Input::Instance().TakeReleased(Input::Key::Back); // nothing behind it hears of keys either
    RockBoat();
    // A frame that still moves the bar doesn't look at finishing, so Leave comes one Update after
    // the bar is full.
    if (shown < target) {
        shown = std::min(target, std::max(0.f, shown + speed * Time::UnscaledDelta()));
        // Cut down to whole percents: 0.999 still reads 99, and 100 appears only at the end.
        m_loadProgressBar->Set(shown, NumberText::Percent(int(shown * 100)));
    } else if (finishing)
        Leave();
}
void LoadingScreen::Draw(const Brush& brush) {
    if (!leaving) brush.canvas.TakeTime(); // nobody sees a frame that takes long, until it lifts
    brush.Fill(size * 3, Sea);
    constexpr int Strips = 8; // painted side by side
    const float high = size.y / Strips;
    // Every strip paints the same land from its own upper edge, so the parts fit together. On a
    // height of 1920 each is 240 high, and they start at 960, 720 and so on.
    for (int i = 0; i < Strips; ++i) {
        const float top = size.y / 2 - float(i) * high;
        // Takes copies and not the panel itself, so the painting doesn't need the panel to be
        // there when it runs.
        const auto paint = [wide = size.x, top](Raster& on) {
            const Land land(Cells, Cells, std::vector<std::uint8_t>(Cells * Cells, 1), Tile);
            // Raises the island by the same Up that PlaceOf adds to the things on it; both have to
            // agree.
            const Vec2 middle{float(Cells) * Tile.x / 2, -Up};
            land.Paint(on, middle + Vec2{-wide / 2, top}, float(on.Width()) / wide);
        };
        brush.Baked("village " + std::to_string(i), Rect::Sides(-size.x / 2, top - high, size.x / 2, top), paint,
                    Canvas::Painting::Beside);
    }
    for (const Spot& spot : Village)
        brush.canvas.DrawGroundShadow(spot.name, brush.ToPixels(PlaceOf(spot) + Vec2{0, spot.size * 0.28f}),
                                      spot.size * brush.Scale(), brush.Alpha());
}
