#include "objects/Homecoming.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "objects/BuildObject.h"
#include "ui/GuideGate.h"
#include "ui/LoadingScreen.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr float LookTime = 2.5f;
constexpr double Away = 300; // who sees a film, or pays, is back before that, and wasn't away

PerRun<DateTime> leftAt;
PerRun<double> backAt;
PerRun<float> longest; // seconds that the greatest of them took: who waited longest wants to see it most

void Arrive() {
    *backAt = Time::UnscaledNow();
    *longest = 0;
    Popups::Greet();
}
// The view goes there behind the loading picture, or in the first frames if there is none: later it would glide away
// from under his finger. No swipe or glide goes on in which he left.
void Built(const BuildObject::Built& built) {
    constexpr double unseen = 0.1;
    Popups::LeaveSeen(LookTime);
    const bool isArriving = LoadingScreen::IsSeen() || Time::UnscaledNow() < *backAt + unseen;
    const bool isBusy = // he left in the middle of it; what he held is about to fall
        UIManager::HasUI() || GuideGate::IsTutoring() || Popups::IsQuestionOpen() ||
        MasterObjectMover::IsDraggingObject();
    if (!isArriving || isBusy || float(built.site.Delay) <= *longest) return;
    *longest = float(built.site.Delay);
    CameraManager::Instance().CenterAt(built.made.Position2D(), [] { Homecoming::OnShown->Raise(); });
}
} // namespace

void Homecoming::Install() {
    for (const char* moment : {"level ready", "area entry"}) Moments::Enter(moment, "homecoming", Arrive);
    Moments::Enter("pause", "homecoming", [] { *leftAt = TimerService::UtcNow(); });
    Moments::Enter("resume", "homecoming", [] {
        if (TimerService::UtcNow() - *leftAt > Away) Arrive();
    });
    BuildObject::OnBuilt->Connect(Built);
}
