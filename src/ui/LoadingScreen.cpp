#include "ui/LoadingScreen.h"
#include "engine/Random.h"
#include "engine/Sequence.h"
#include "engine/Time.h"

void LoadingScreen::SetLoadProgressTo(float to) {
    shown = std::exchange(target, to);
}
void LoadingScreen::SetProgress(float share, std::string percent) {
    shown = target = share;
    m_loadProgressBar->Set(share, std::move(percent));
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
    constexpr float fading = 0.35f;
    finishing = false;
    GetObject().Find("mask")->Get<TouchArea>()->SetEnabled(false);
    Tweens::New(*this)
        .Unscaled()
        .Append(*this, fading, [](LoadingScreen& screen, float t) { screen.motion.alpha = 1 - t; })
        .OnEnd([self = Ref(*this)] { Scene::Instance().Destroy(self->GetObject()); });
}

void LoadingScreen::Awake() {
    Add<TouchArea>("mask", size * 3);
    Add<Sprite>("SplashChange", {{0, 110}, {360, 360}}, "Sea_Boat");
    m_loadingText = Add<Label>("m_loadingText", {{0, -150}, {size.x - 200, 60}}, text, Skin::OverMap(Skin::Heading));
    m_loadProgressBar = Add<ProgressBar>("m_loadProgressBar", {{0, -250}, {700, 44}});
}
void LoadingScreen::Update() {
    if (shown < target) {
        shown = std::min(target, std::max(0.f, shown + speed * Time::UnscaledDelta()));
        m_loadProgressBar->Set(shown, std::to_string(int(shown * 100)) + "%");
    } else if (finishing)
        Leave();
}
void LoadingScreen::Draw(const Brush& brush) {
    brush.Fill(size * 3, Rgb(0x35B4D6));
}
