#include "liveops/promotion/VeskarUI_ResumePromotion.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "liveops/promotion/OtherGames.h"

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
        room = room.Middle(room.Width(), words.empty() ? 290 : 390);
        GetOrAdd<Label>("txt_Title", room.CutTop(140)).caption = {app.Name(), Skin::Dark(Skin::Heading)};
        GetOrAdd<PushButton>("btn", room.CutBottom(108, 20).Middle(320, 108), Look::Leaf,
                             CrossPromotionSystem::GetLocalizedText("play_now"), 42.f)
            .onClick = [app] { CrossPromotionSystem::OpenPromotionUrl(app); };
        GetOrAdd<Label>("txt_desc", room).caption = {words, Skin::Dark(Skin::Body)};
    }
};

void VeskarUI_ResumePromotion::InitPanel() {
    if (apps.empty()) apps = CrossPromotionSystem::Instance().GetShowResumePromotionAppInfo();
    const Rect room = AddWindow({CardWidth + 200, 800}, Look::Sun, Say("screen.settings.moreGames"));
    bottomScroller = Container().Add<LongList<Card>>(
        "bottomScroller", room, Vec2{CardWidth, 0}, [this](Card& card, int i) { card.Set(apps[std::size_t(i)]); },
        ScrollView::Along::Horizontal);
    bottomScroller->SetCount(apps.size());
    // Behind the last one comes the first, and the other way round.
    bottomScroller->onDrag = [this](Vec2 moved) {
        if (!pulledFrom) pulledFrom = bottomScroller->Before();
        pulled += moved.x;
    };
    bottomScroller->onDragEnd = [this] {
        const float from = pulledFrom.value_or(0), by = std::exchange(pulled, 0.f);
        pulledFrom.reset();
        const float last = bottomScroller->Before() + bottomScroller->After();
        if (by < 0 && from > last - 1) Go(0);
        if (by > 0 && from < 1) Go(int(apps.size()) - 1);
    };
}
void VeskarUI_ResumePromotion::Update() {
    PopupUIBase::Update();
    const float now = bottomScroller->Before();
    still = now == std::exchange(seen, now) ? still + Time::Step : 0;
    if (still < Rest || apps.size() < 2) return;
    const int next = int(std::ranges::upper_bound(bottomScroller->stops, now + 1) - bottomScroller->stops.begin());
    Go(bottomScroller->After() < 1 ? 0 : next);
}
void VeskarUI_ResumePromotion::Go(int index) {
    bottomScroller->GlideToItem(index, {.seconds = Way});
}
