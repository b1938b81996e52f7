/*
 * Puts two kinds of event on the main screen, each as a wide button with a bar where the player is
 * at that event, and as a picture with a ring of progress elsewhere. Install registers the icons,
 * and their functions look the event up anew at each call, so a null event simply means that there
 * is nothing to show. Both forms take their numbers from ProgressOf, which leaves out points that
 * are still flying. A tap leads to the track of a live event and to the preview of another.
 */
#include "events/UI_MainPanel_Event_Level.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Time.h"
#include "events/EventTrack.h"
#include "events/FlyingPoints.h"
#include "events/QZEventManager.h"
#include "events/UIPanel_EventPreview.h"
#include "fog/CloudView.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "motion/Tween.h"
#include "purchases/LiveIcon.h"
#include "quests/QuestFinder.h"
#include "ui/PointerArrows.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
using State = QZEventDefinition::EventState;

// As it is shown: without the points that are still on their way.
int PointsOf(const QZEventDefinition& event) {
    // With 120 points saved and 30 on their way this gives 90. The flying points are looked up by
    // the icon's name, so NameOf must give the name they were sent to. The result never falls
    // below zero.
    const int flying = FlyingPoints::To(UI_MainPanel_Event_Level::NameOf(event));
    return std::max(0, QZEventManager::GetEventSaveData(event).progress - flying);
}
// Without a progress from the event the default one is used, so callers guard their division with
// max(1, ...).
QZEventDefinition::Progress ProgressOf(const QZEventDefinition& event) {
    return event.GetEventProgress(PointsOf(event)).value_or(QZEventDefinition::Progress());
}
const std::string& PictureOf(const QZEventDefinition& event) {
    return event.npcEvent ? event.bannerIcon : event.mainIcon;
}

bool IsAhead(const QZEventDefinition* event) {
    return event && event->GetEventState() == State::Countdown;
}

// From elsewhere: the event's hero, and around him the way to the next prize. Until it begins he stands behind a cloud.
class FarEvent : public LiveIcon {
public:
    using Event = const QZEventDefinition* (*)();
    // The picture, the progress and the text ask event() again at each call, while the scenery is
    // chosen once, when the icon is made. Before the event begins the progress is -1, outside the
    // range of a real share, and the text is empty.
    explicit FarEvent(Event event)
        : LiveIcon([event] { return event() ? PictureOf(*event()) : ""; },
                   event() && event()->npcEvent ? Scenery::Meadow : Scenery::Blossom,
                   [event] {
                       if (IsAhead(event())) return -1.f;
                       const auto now = event() ? ProgressOf(*event()) : QZEventDefinition::Progress();
                       return float(now.progressInCurrentTier) / float(std::max(1, now.pointsInCurrentTier));
                   },
                   [event]() -> std::string {
                       if (!event() || IsAhead(event())) return "";
                       const auto now = ProgressOf(*event());
                       return NumberText::Whole(now.progressInCurrentTier) + "/" +
                              NumberText::Whole(now.pointsInCurrentTier);
                   }),
          event(event) {}
    // The cloud has to be added before the Update at the end, which uses veil unchecked. That call
    // also sets at once whether the cloud is seen.
    void Awake() override {
        LiveIcon::Awake();
        const Vec2 cloud = CloudView::SizeOf(Side * 0.9f);
        veil = Add<CloudView>("cloud", {{0, -Side * 0.4f}, cloud}, 0, CloudKind::Sleepy);
        Update();
    }
    void Update() override {
        LiveIcon::Update();
        veil->Show(IsAhead(event()));
    }

private:
    const Event event;
    Ref<CloudView> veil;
};

// Gives the event only if its kind is unlocked for the player, it exists and it isn't finished. As
// a template it makes a plain function for each type, which can stand in the constexpr rows of
// Install.
template <EventTypeID type> const QZEventDefinition* Now() {
    const bool isOpen = type == EventTypeID::Type_NpcEvnet ? QZEventManager::AreNpcEventUnlockedForPlayer()
                                                           : QZEventManager::AreEventsUnlockedForPlayer();
    const QZEventDefinition* event = QZEventManager::Of(type);
    return isOpen && event && event->GetEventState() != State::Finished ? event : nullptr;
}
void Tap(const QZEventDefinition* event) {
    if (!event) return;
    if (event->IsLive())
        EventTrack::Open(*event);
    else
        UIPanel_EventPreview::Open(*event);
}
} // namespace

// Events are compared by address, so the caller must pass the manager's own definition and not a
// copy. The four names must match those in the rows of Install, or points and pointers won't find
// their icon.
std::string UI_MainPanel_Event_Level::NameOf(const QZEventDefinition& event) {
    const bool isHere = QZEventManager::Here() == &event;
    if (event.npcEvent) return isHere ? "item_NpcEventLevel" : "item_EventNpc_main";
    return isHere ? "item_EventLevel" : "item_EventLevel_main";
}
// The picture's room is cut off on the left first, and the bar is laid out in what remains. The
// Update at the end fills the bar and starts the clock, so slider and clock must exist by then.
void UI_MainPanel_Event_Level::Awake() {
    constexpr float picture = 104, bar = 44;
    style = &Skin::Style(Look::Pill);
    Rect room = Area().Inside(10, 0);
    room.CutLeft(picture - 20, Skin::Pair);
    const Rect way = room.Moved(0, 8).Middle(room.Width() - 12, bar);
    slider = Add<ProgressBar>("slider", way, event.npcEvent ? Look::Leaf : Look::Grape);
    Add<Sprite>("icon_Token", Rect({way.Left() + 4, way.centre.y}, {62, 62}), "icon_Token");
    Add<Sprite>("Icon", Rect({picture / 2 - size.x / 2 - 14, 6}, {picture + 16, picture + 16}), PictureOf(event));
    clock = Add<Plate>("label_Event1Time", {{way.centre.x, -size.y / 2}, {112, Plate::Height}});
    Update();
}
// While a window is open or one waits, CanGetLevelReward isn't called and currentShowLevel stays
// as it was. The arrow for a new level is therefore put off and not lost.
void UI_MainPanel_Event_Level::Update() {
    Button::Update();
    ChangeSliderImmediate();
    // The window about the step comes first.
    if (event.npcEvent && !UIManager::HasUI() && !Popups::Waits("events")) CanGetLevelReward();
}
void UI_MainPanel_Event_Level::ChangeSliderImmediate() {
    // std::exchange stores the new end and hands back the old one, so the countdown is set again
    // only when the end has changed.
    if (std::exchange(end, event.when.end) != event.when.end) // the server may change it, and its steps
        Countdown::On(*clock, {.end = end, .form = MainScreen::TimeLeft, .atEnd = MainScreen::Refresh});
    const auto [level, needed, done] = ProgressOf(event);
    // points begins at -1, which no real count can be. The first call therefore always fills the
    // bar, but the check for before >= 0 below keeps it from bouncing.
    const int now = PointsOf(event), before = std::exchange(points, now);
    // The exchange stands on the left of && so that step is stored on every call, also when the
    // points have changed. Nothing is drawn again if both are the same.
    if (std::exchange(step, needed) == needed && before == now) return;
    slider->Set(float(done) / float(std::max(1, needed)), NumberText::Whole(done) + " / " + NumberText::Whole(needed));
    if (before >= 0 && before != now) Tween::PunchScale(slider->GetObject(), "points", 0.5f, {0.1f, 0.1f});
}
void UI_MainPanel_Event_Level::CanGetLevelReward() {
    constexpr float stays = 3, fades = 1;
    const int level = ProgressOf(event).level;
    // The level is stored before the prizes are counted, so each level gets one chance: if nothing
    // is ready at that moment, no arrow comes for it later. Since currentShowLevel starts at 0, a
    // panel made anew points once more at prizes still waiting from level 1 on.
    if (std::exchange(currentShowLevel, level) == level || EventTrack::CountReady(event) == 0) return;
    UI_ArrowAlways::Hide(*this);
    UI_ArrowAlways& arrow = UI_ArrowAlways::Show(*this).SetRotation(90);
    arrow.GetObject().SetPosition({-size.x / 2 - 70, 0}); // beside it: above are the counters
    Sprite& light =
        GetOrAdd<Sprite>("light", {{GetObject().Find("Icon")->Local().position.XY()}, {190, 190}}, "Light2ForPic");
    light.GetObject().SetOrder(0);
    // GetOrAdd may hand back the light that is still fading. Its old tween ends in Destroy and
    // would take the light away too early.
    Tweens::Instance().KillOf(light.GetObject()); // of the step before
    // Arrow and light stay for 3 seconds, fade for 1 and are then destroyed. The lambda copies the
    // pointer, because the loop variable is gone when it runs.
    for (Object* sign : {&arrow.GetObject(), &light.GetObject()}) {
        sign->SetAlpha(1);
        Tweens::New(*sign).Wait(stays).Append(*sign, fades, FadeTo(0)).Call([sign] {
            Scene::Instance().Destroy(*sign);
        });
    }
}

namespace {
bool HasWon(const QZEventDefinition& event, const QuestFinder::Test& test) {
    const RewardTrack& track = QZEventManager::TrackOf(event);
    // This is the saved progress, with the points still flying, unlike PointsOf. Only the free row
    // is searched, and gifts without a match object definition are passed over.
    const int points = QZEventManager::GetEventSaveData(event).progress;
    for (int i = 0; i < int(track.steps.size()); ++i) {
        const RewardItem& gift = track.steps[std::size_t(i)].gifts[RewardTrack::Free];
        const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(gift.PrefabName);
        if (kind && track.IsReady(i, RewardTrack::Free, points) && test(*kind)) return true;
    }
    return false;
}
} // namespace

void UI_MainPanel_Event_Level::Install() {
    Templates::Add<UIPanel_EventPreview>();
    struct Row {
        FarEvent::Event event;
        const char* name;
        int area, rank;
    };
    constexpr FarEvent::Event week = Now<EventTypeID::Type1_ResourceCollection>,
                              neighbour = Now<EventTypeID::Type_NpcEvnet>;
    // The rows are static because the answer given to FindPrize reads them after Install has
    // returned. Each event has two, for different areas and with different names.
    static constexpr Row rows[] = {{week, "item_EventLevel_main", MainScreen::Home | MainScreen::Zoo, 10},
                                   {week, "item_EventLevel", MainScreen::Event, 10},
                                   {neighbour, "item_EventNpc_main", MainScreen::Home, 20},
                                   {neighbour, "item_NpcEventLevel", MainScreen::Neighbours, 20}};
    // .open says no while event() is null. .ends and .make use the event without a check, so they
    // rely on .open having said yes.
    for (const auto& [event, name, area, rank] : rows)
        MainScreen::AddIcon({.name = name,
                             .called = [event] { return event() ? Say(event()->name) : ""; },
                             .word = event == neighbour ? "screen.market.tab.NpcEvent" : "screen.market.tab.Event",
                             .rank = MainScreen::Events + rank,
                             .area = area,
                             .open = [event] { return event() != nullptr; },
                             .ends = [event] { return event()->IsLive() ? event()->when.end : event()->when.start; },
                             .dot =
                                 [event] {
                                     const QZEventDefinition* now = event();
                                     return now ? EventTrack::CountReady(*now) + EventTrack::IsPortraitReady(*now) : 0;
                                 },
                             .tap = [event] { Tap(event()); },
                             .make = [event](Widget& parent, const std::string& name) -> Widget& {
                                 // The form is chosen when the icon is made: the wide button if
                                 // the player is at this very event, the picture otherwise.
                                 if (event() == QZEventManager::Here())
                                     return parent.Add<UI_MainPanel_Event_Level>(name, Size, *event());
                                 return parent.Add<FarEvent>(name, {LiveIcon::Side, LiveIcon::Side}, event);
                             }});
    QuestFinder::FindPrize.Answer([](const QuestFinder::Test& test) {
        return std::ranges::any_of(rows, [&](const Row& row) {
            const QZEventDefinition* event = row.event();
            // PointAtButton stands last because it acts on the screen, and so runs only for an
            // event with a fitting prize. If it fails, the search goes on, and the event's other
            // row may name the icon that is there.
            return event && HasWon(*event, test) && QuestFinder::PointAtButton(row.name);
        });
    });
}
