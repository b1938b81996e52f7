#include "objects/Homecoming.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "objects/BuildObject.h"
#include "ui/Popups.h"

namespace {
constexpr float LookTime = 2.5f;
constexpr double Arrival = 3;   // seconds in which all that was finished meanwhile is there
constexpr double Interest = 20; // then the player is at something else
constexpr double Away = 300;    // who sees a film, or pays, is back before that, and wasn't away

struct Finished {
    Ref<DrawnObject> thing;
    int seconds; // that it took: who waited longest wants to see it most
};
PerLevel<std::vector<Finished>> finished;
PerRun<double> backAt;
PerRun<DateTime> leftAt;

bool ShowGreatest() {
    std::erase_if(*finished, [](const Finished& one) { return !one.thing; });
    if (finished->empty() || Time::Now() > *backAt + Interest) return false;
    const auto greatest = std::ranges::max_element(*finished, {}, &Finished::seconds);
    CameraManager::Instance().SwoopTo(greatest->thing->Position2D());
    finished->clear();
    Popups::LeaveSeen(LookTime);
    return true;
}
void Arrive() {
    *backAt = Time::Now();
    Popups::Greet();
}
void Built(const BuildObject::Built& built) {
    if (Time::Now() > *backAt + Arrival) return Popups::LeaveSeen(LookTime);
    finished->push_back({built.made, int(built.site.Delay)});
    if (finished->size() == 1) Popups::Ask("greeting", ShowGreatest);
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
