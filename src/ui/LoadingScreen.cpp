#include "ui/LoadingScreen.h"
#include "engine/Random.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "foundation/NumberText.h"

void LoadingScreen::SetLoadProgressTo(float to) {
    shown = std::exchange(target, to);
}
void LoadingScreen::SetText(const std::string& to) {
    m_loadingText->caption.text = to;
}
void LoadingScreen::Finish() {
    SetLoadProgressTo(1);
    speed = Random::Looks().Range(0.1f, 0.3f);
    finishing = true;
}
void LoadingScreen::Leave() {
    constexpr float fading = 0.35f, painting = 0.1f; // what lies behind may be new
    finishing = false;
    leaving = true;
    GetObject().Find("mask")->Get<TouchArea>()->SetEnabled(false);
    Tweens::New(*this)
        .Unscaled()
        .Delay(painting)
        .Append(*this, fading, [](LoadingScreen& screen, float t) { screen.motion.alpha = 1 - t; })
        .OnEnd([self = Ref(*this)] { Scene::Instance().Destroy(self->GetObject()); });
}

void LoadingScreen::Awake() {
    Add<TouchArea>("mask", size * 3);
    for (const Vec2 crest : {Vec2(-0.3f, 0.16f), Vec2(0.27f, 0.2f), Vec2(0.36f, -0.08f), Vec2(-0.37f, -0.14f),
                             Vec2(-0.16f, -0.38f), Vec2(0.2f, -0.34f)})
        Add<Sprite>("wave", {{size.x * crest.x, size.y * crest.y}, {90, 90}}, "Sea_Wave");
    boat = Add<Sprite>("SplashChange", {{0, 110}, {360, 360}}, "Sea_Boat");
    struct Cloud {
        Vec2 corner, inward;
        float size;
    };
    for (const Cloud& cloud :
         {Cloud{{-1, 1}, {60, 30}, 760}, Cloud{{-1, 1}, {430, -40}, 520}, Cloud{{1, 1}, {90, 10}, 640},
          Cloud{{-1, -1}, {90, 20}, 640}, Cloud{{1, -1}, {40, 40}, 780}, Cloud{{1, -1}, {470, -30}, 500}})
        Add<Sprite>("cloud",
                    {{cloud.corner.x * (size.x / 2 - cloud.inward.x), cloud.corner.y * (size.y / 2 - cloud.inward.y)},
                     {cloud.size, cloud.size}},
                    "Sea_Cloud");
    m_loadingText = Add<Label>("m_loadingText", {{0, -150}, {size.x - 200, 60}}, text, Skin::OverMap(Skin::Heading));
    m_loadProgressBar = Add<ProgressBar>("m_loadProgressBar", {{0, -250}, {700, 44}});
}
void LoadingScreen::Update() {
    if (!leaving) Input::Instance().TakeReleased(Input::Key::Back); // nothing behind it hears of keys either
    boat->Put({{0, 110 + 8 * std::sin(float(Time::UnscaledNow()) * 2.2f)}, {360, 360}});
    if (shown < target) {
        shown = std::min(target, std::max(0.f, shown + speed * Time::UnscaledDelta()));
        m_loadProgressBar->Set(shown, NumberText::Percent(int(shown * 100)));
    } else if (finishing)
        Leave();
}
void LoadingScreen::Draw(const Brush& brush) {
    if (!leaving) brush.canvas.TakeTime(); // nobody sees a frame that takes long, until it lifts
    brush.Fill(size * 3, Rgb(0x35B4D6));
}
