/*
 * Shows the time left of a TimedJob and offers to shorten or end it. Install listens for jobs that
 * begin and puts one clock over each thing whose job has a time to show. Update then reads the job
 * anew in every frame, sets bar, button and film balloon from it, and removes the clock when there
 * is nothing left to show. The clock keeps no time of the job itself, only how long its offers
 * have stood.
 */
#include "bubbles/Component_ClockTimer.h"
#include "board/MasterObjectMover.h"
#include "bubbles/Faces.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimeText.h"
#include "motion/Pulse.h"
#include "motion/Tween.h"
#include "objects/ObstacleObject.h"
#include "ui/Icons.h"

namespace {
// Seconds between two questions whether a film is ready.
constexpr float FilmInterval = 75;
// The view has just moved here: who taps on, meant something else.
constexpr float OfferAsleep = 1.2f;
constexpr Vec2 BarSize{168, 40}, ButtonSize{168, 64};
constexpr float ButtonGap = 14;

// What has no clock shows one while a film takes its time away.
bool HasClock(const TimedJob& job) {
    return job.Running() && (job.kind.clock != TimedJob::Clock::None || job.IsHurrying());
}
} // namespace

void Component_ClockTimer::Install() {
    TimedJob::OnBegun->Connect([](TimedJob& job) {
        const Ref<DrawnObject> thing = job.Thing();
        if (!thing || !HasClock(job)) return;
        bool goesOn = false;
        // All clocks are visited even after the job's own is found, since each has to ask for
        // films again. A job that has its clock already gets no second one.
        for (const auto& clock : All<Component_ClockTimer>(Board::InWorldUIRoot())) {
            clock->untilFilm = 0; // a film may have shortened it, and that was the last for some hours
            goesOn |= clock->job == &job;
        }
        if (!goesOn) Over<Component_ClockTimer>(Board::InWorldUIRoot(), *thing, "WorldUI_ClockTimer", job);
    });
}

void Component_ClockTimer::Awake() {
    size = BarSize;
    ProgressContainer = Add<ProgressBar>("ProgressContainer", Area(), Look::Sky);
    if (job->kind.clock == TimedJob::Clock::Hourglass)
        Add<Sprite>("hourglass", {{-BarSize.x / 2 - 14, 0}, {62, 62}}, "icon_Hourglass")
            .GetObject()
            .Add<Component_Hourglass>();
    const Rect above = Area().Moved(0, (BarSize.y + ButtonSize.y) / 2 + ButtonGap);
    freeButton = Add<PushButton>("freeButton", above.Middle(ButtonSize.x, ButtonSize.y), Look::Leaf, "");
    freeButton->onClick = [this] { OnClick(); };
    freeButton->Show(false);
    ADQiqiu = Add<PushButton>("ADQiqiu", above.Middle(92, ButtonSize.y), Look::Sky, "<sprite name=icon_AD>");
    ADQiqiu->onClick = [this] {
        untilFilm = 0;
        // The film may end after this clock is gone, so the function holds its own Ref to the job
        // and not this; the job may be gone by then too.
        TimedJob::WatchFilm(job->Name(), [job = job] {
            if (job) job->Shorten();
        });
    };
    ADQiqiu->Show(false);
    Tween::PunchScale(ProgressContainer->GetObject(), "PunchConfirmPopup", 1, {0.06f, 0.06f});
    // Fills in bar and buttons at once, so that the first picture isn't an empty one.
    Update();
}

void Component_ClockTimer::Update() {
    if (!job || !HasClock(*job)) return Remove();
    const int seconds = job->ShownSeconds(), gems = job->OfferedGems();
    const std::string text = TimeText::GetFormatCountDownTime_Two(seconds);
    // The share that is done: 15 of 60 seconds left give 0.75. The max keeps a job of 0 seconds
    // from dividing by zero.
    ProgressContainer->Set(1 - float(seconds) / float(std::max(1, job->Seconds())),
                           isFast ? "[B9FF6B]" + text + "[-]" : text);
    // Called only when the state changes; else the pulse would be started anew in every frame.
    if (job->IsHurrying() != isFast) SetVeryFastEffect(!isFast);

    const bool isFree = job->IsInFreeTime();
    // Counts while gems are asked for and falls to 0 when they aren't, so each new offer has its
    // own waiting time in OnClick.
    offered = gems > 0 ? offered + Time::Delta() : 0;
    freeButton->Show(isFree || gems > 0);
    freeButton->wantsThought = !isFree;
    const PrefabItem price = job->SkipPrice();
    freeButton->SetText(isFree
                            ? Say("common.button.free")
                            : Say("common.button.buy", "<sprite name=" + UIHelper::GetPrefabNameByString(price.name) +
                                                           ">" + std::to_string(price.num)));
    ShowFilm();
    // What is dragged shows where it may go instead.
    GetObject().SetAlpha(Thing() && MasterObjectMover::Instance().IsDragObject(*Thing()) ? 0 : 1);
}
// Has to run after freeButton is shown or hidden, because the balloon takes the same place and
// gives way to it. While it is hidden untilFilm runs on, so it may ask at once when its turn
// comes. Between two questions the balloon stays as it is.
void Component_ClockTimer::ShowFilm() {
    untilFilm -= Time::Delta();
    if (job->SecondsLeft() < TimedJob::watchADMinusTimePer || job->IsHelped() || freeButton->GetObject().Active())
        return ADQiqiu->Show(false);
    if (untilFilm > 0) return;
    untilFilm = FilmInterval;
    ADQiqiu->Show(TimedJob::FilmToShorten() == TimedJob::Film::Ready);
}

// Finds a place where bar and button cover nobody's face, and stays at the given one if there is
// none.
WorldPoint Component_ClockTimer::Settle(WorldPoint at, Vec2 half) {
    const Ref<DrawnObject> thing = Thing();
    if (!thing) return at;
    // The button's height and gap in the units of half. With half.y = 20 it is 40 * 78 / 40 = 78;
    // the room is then 59 to either side of a middle moved up by 39, from -20 at the bar's lower
    // edge to 98 at the button's upper one.
    const float button = half.y * 2 * (ButtonSize.y + ButtonGap) / BarSize.y; // it may come at any time
    const Vec2 room{half.x, half.y + button / 2};
    const WorldPoint foot = thing->Position2D() + Vec2{0, -half.y};
    // There stars circle over what is cleared.
    if (Game::InAnNpcEventArea() && thing->Part<ObstacleObject>()) return foot + Vec2{0, -button};
    // The first free place counts, so they stand in the order of preference: as given, at the
    // foot, then lower and lower.
    for (const WorldPoint place : {at, foot, foot + Vec2{0, -button}, foot + Vec2{0, -1.5f * button}})
        if (!Faces::IsOnOne(place + Vec2{0, button / 2}, room, thing.Get())) return place;
    return at;
}

void Component_ClockTimer::OnClick() {
    if (job->IsInFreeTime())
        job->Finish();
    else if (offered >= OfferAsleep)
        job->SkipForOfferedGems();
}
void Component_ClockTimer::SetVeryFastEffect(bool on) {
    isFast = on;
    Object& bar = ProgressContainer->GetObject();
    if (on) return Tween::ScaleTo(bar, "clockScale", 0.25f, {1.25f, 1.25f}, Tween::Loop::PingPong);
    ObjectTweens::Stop(bar, "clockScale");
    // The pulse may stop at any size between 1 and 1.25.
    bar.SetScale(1);
}
