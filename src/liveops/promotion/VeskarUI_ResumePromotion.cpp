/*
 * A popup with one card for each promoted game, in a sideways list that moves card by card. Two
 * things turn the cards, and both end in Go: Update after four seconds without movement, and the
 * end of a drag. InitPanel has to set up the list before Update reads it. The show and hide
 * routines slide the window in from below and out again.
 */
#include "liveops/promotion/VeskarUI_ResumePromotion.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "liveops/promotion/OtherGames.h"
#include "motion/BaseAnimTween.h"

namespace {
constexpr float CardWidth = 1040;
constexpr float Rest = 4, Way = 0.3f; // seconds
} // namespace

// A postcard from there, the game's name, and the way to it.
class VeskarUI_ResumePromotion::Card : public Pane {
public:
    Card() : Pane(Skin::Style(Look::Card)) {}
    void Set(const CrossPromotionSystem::AppInfo& app) {
        Rect room = Area().Inside(30, 30);
        RemotePicture& postcard = GetOrAdd<RemotePicture>("bg", room.CutLeft(620, 30).Middle(620, 620));
        postcard.Load(CrossPromotionSystem::Instance().Url(app.bg));
        postcard.GetObject().SetAngle(3);
        const std::string words =
            app.bottom_desc_key.empty() ? "" : CrossPromotionSystem::GetLocalizedText(app.bottom_desc_key);
        // With words the block is 390 high: the title's 140, the button's 108 and its gap of 20
        // leave up to 122 for them.
        room = room.Middle(room.Width(), words.empty() ? 290 : 390);
        GetOrAdd<Label>("txt_Title", room.CutTop(140)).caption = {app.Name(), Skin::Dark(Skin::Heading)};
        auto& btn = GetOrAdd<PushButton>("btn", room.CutBottom(108, 20).Middle(320, 108), Look::Leaf,
                                         CrossPromotionSystem::GetLocalizedText("play_now"), 42.f);
        btn.onClick = [app] { CrossPromotionSystem::OpenPromotionUrl(app); };
        if (!btn.GetObject().Get<Component_GameObjBaseAnimTween>())
            btn.GetObject().Add<Component_GameObjBaseAnimTween>(IdleMotion{.swell = 0.05f});
        GetOrAdd<Label>("txt_desc", room).caption = {words, Skin::Dark(Skin::Body)};
    }
};

void VeskarUI_ResumePromotion::InitPanel() {
    // Drawn once, so the shuffled order stays if the panel is set up again.
    if (apps.empty()) apps = CrossPromotionSystem::Instance().GetShowResumePromotionAppInfo();
    const Rect room = AddWindow({CardWidth + 200, 800}, Look::Sun, Say("screen.settings.moreGames"));
    bottomScroller = Container().Add<LongList<Card>>(
        "bottomScroller", room, Vec2{CardWidth, 0}, [this](Card& card, int i) { card.Set(apps[std::size_t(i)]); },
        ScrollView::Along::Horizontal);
    bottomScroller->SetCount(apps.size());
    // However short a pull is, it turns one card. Behind the last one comes the first, and the other way round.
    bottomScroller->onDrag = [this](Vec2 moved) {
        if (!pulledFrom) pulledFrom = bottomScroller->Before();
        pulled += moved.x;
    };
    bottomScroller->onDragEnd = [this] {
        const float from = pulledFrom.value_or(0), by = std::exchange(pulled, 0.f);
        pulledFrom.reset();
        const auto& stops = bottomScroller->stops;
        const int count = int(apps.size());
        // The card nearest to where the drag began: with stops at 0, 1040 and 2080, a start at
        // 1000 looks for the first stop from 480 on and finds card 1.
        const int at = int(std::ranges::lower_bound(stops, from - CardWidth / 2) - stops.begin());
        // Adding count - 1 steps back without going below zero: from card 0 of 3 it gives 2.
        if (by != 0 && count > 1) Go((at + (by < 0 ? 1 : count - 1)) % count);
    };
    SetTweenTime(UITweenSpeed::Custom);
}

namespace {
constexpr Vec2 Below{0, -800};
// The fade ends together with the move: 0.3 seconds of moving and 0.25 of fading start it at 0.05.
// It must not be longer than the move. Unscaled time matches the RealSeconds that the callers
// wait.
void Slide(Object& window, Vec2 to, float seconds, float alpha, float fade, Ease ease) {
    Tweens::New(window)
        .Unscaled()
        .Append(window, seconds, MoveTo(Vec3(to)))
        .Insert(seconds - fade, window, fade, FadeTo(alpha), ease);
}
} // namespace
Routine VeskarUI_ResumePromotion::ShowPopupTween() {
    constexpr float seconds = 0.3f;
    Object& window = Container().GetObject();
    // Placed below and made invisible first, so that the window doesn't flash up at its final
    // place.
    window.SetPosition(Vec3(Below));
    window.SetAlpha(0);
    Slide(window, {}, seconds, 1, 0.25f, OutQuad);
    co_await RealSeconds{seconds};
}
Routine VeskarUI_ResumePromotion::HidePopupTween() {
    constexpr float seconds = 0.25f;
    Slide(Container().GetObject(), Below, seconds, 0, 0.2f, InQuad);
    co_await RealSeconds{seconds};
}
void VeskarUI_ResumePromotion::Update() {
    PopupUIBase::Update();
    const float now = bottomScroller->Before();
    // Any change of position, by finger or by glide, starts the rest anew.
    still = now == std::exchange(seen, now) ? still + Time::Step : 0;
    if (still < Rest || apps.size() < 2) return;
    // The 1 allows for rounding: resting at 1040, this skips that stop and finds the one at 2080.
    // Less than 1 left behind the view means the last card, so it goes back to 0.
    const int next = int(std::ranges::upper_bound(bottomScroller->stops, now + 1) - bottomScroller->stops.begin());
    Go(bottomScroller->After() < 1 ? 0 : next);
}
void VeskarUI_ResumePromotion::Go(int index) {
    bottomScroller->GlideToItem(index, {.seconds = Way});
}
