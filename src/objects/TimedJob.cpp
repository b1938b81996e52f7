/*
 * Runs jobs against the UTC clock and calls their owners when the time is up. Begin, Resume,
 * Shorten and TakeHelp lead to Run, which sets the end, enters the job in the shared list of
 * running ones and raises OnBegun. StepAll goes through that list and finishes what is due; Finish
 * goes through Cancel, which frees the workers and raises OnEnded, and then calls the owner.
 * Beside it a shared map of reminders is saved, and handed over as push messages when the player
 * leaves.
 */
#include "objects/TimedJob.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "bridge/UPushNotification.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/GameActionHandler.h"
#include "definitions/Remote.h"
#include "engine/Time.h"
#include "foundation/DevTools.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/TimerSystem.h"
#include "objects/UIPanel_JumpTimePopup.h"
#include "objects/Worker.h"
#include "objects/WorkerObject.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "ui/UIManager.h"

namespace {
constexpr float HurrySeconds = 2;
PerRun<std::vector<Ref<TimedJob>>> running;

// The jobs of an area that was left go on, and are still to be told of, also when the next run begins elsewhere.
struct Reminder {
    PushMessageID kind;
    std::string name;
    auto operator<=>(const Reminder&) const = default;
};
PerRun<std::map<Reminder, DateTime>> reminders;
constexpr const char* Saved = "reminders";
constexpr const char* Counted = "workers_counted"; // the things that one was sent to, until the job there is done

void SaveReminders() {
    Json list{Json::List()};
    for (const auto& [reminder, end] : *reminders)
        list.Add(Json::Object{
            {"kind", EnumNames<PushMessageID>::Of(reminder.kind)}, {"name", reminder.name}, {"end", end.ToString()}});
    PlayerDataPrefs::Instance().SetCustomObject(Saved, list);
}
void LoadReminders() {
    for (const Json& one : PlayerDataPrefs::Instance().GetCustomObject(Saved).Items()) {
        const auto kind = EnumNames<PushMessageID>::Find(one.GetString("kind"));
        const auto end = DateTime::Parse(one.GetString("end"));
        // What is past or can't be read is dropped. An entry that Run has already made in this run
        // is kept over the saved one.
        if (kind && end && *end > TimerService::UtcNow()) reminders->try_emplace({*kind, one.GetString("name")}, *end);
    }
}

int SecondsUntil(DateTime end) {
    // Rounded up, so that 0.2 seconds still count as 1. The clamp comes before the cast, since a
    // double out of range has no defined value as an int.
    return int(std::clamp(std::ceil(end - TimerService::UtcNow()), 0., double(INT32_MAX)));
}
} // namespace

// The part is kept as a bare pointer, so it has to live as long as the job.
TimedJob::TimedJob(const ObjectPart& part, Kind kind, std::function<void()> atEnd)
    : kind(kind), part(&part), atEnd(std::move(atEnd)) {}
TimedJob::TimedJob(std::string name, Kind kind, std::function<void()> atEnd)
    : kind(kind), name(std::move(name)), atEnd(std::move(atEnd)) {}

Ref<DrawnObject> TimedJob::Thing() const {
    return part ? Ref<DrawnObject>(part->Thing()) : nullptr;
}
std::string TimedJob::Name() const {
    // The reminders and the list of counted help are saved under this name, so it has to be the
    // same after a restart.
    return part ? std::to_string(part->Thing().Guid()) : name;
}

// ---- Its course

bool TimedJob::Begin(int ofSeconds, const PrefabItem& price) {
    const bool costs = price && price.num > 0;
    if (costs && !price.IsCharge()) return false;
    const DateTime to = TimerService::UtcNow() + double(ofSeconds);
    const bool works = kind.needsWorker && part && Game::InAHomeArea();
    // Asked for only when the price can be paid, and before it is charged: a refusal on either
    // side leaves both purse and workers as they were.
    if (works && !Worker::PopWorkerToDo(part->Thing(), to)) return false;
    if (costs) {
        OnPaying->Raise(*this, price);
        price.Charge(EnumEconSpendType::BUY_ITEM);
    }
    hasWorker = works;
    Run(to, ofSeconds);
    if (works) CountHelp(false);
    return true;
}
void TimedJob::Resume(std::uint64_t savedEnd, int ofSeconds, bool withWorker) {
    if (savedEnd == 0) return;
    // For a job of 3600 seconds, an end saved 5000 seconds ahead becomes 3600 from now; one in the
    // past is kept, and Step finishes it.
    const DateTime to =
        std::min(DateTime::FromUnixSeconds(std::int64_t(savedEnd)), TimerService::UtcNow() + double(ofSeconds));
    hasWorker = withWorker && kind.needsWorker && part && Game::InAHomeArea() && Worker::Send(part->Thing(), to);
    Run(to, ofSeconds);
}
void TimedJob::Run(DateTime to, int ofSeconds) {
    end = to;
    seconds = ofSeconds;
    if (hasWorker) Worker::SetToWork(part->Thing(), to);
    // Run also comes when a running job gets a new end, so it is entered just once.
    if (!Contains(*running, Ref<TimedJob>(*this))) running->push_back(*this);
    if (kind.notification != PushMessageID::None && (!part || Game::InAHomeArea()))
        (*reminders)[{kind.notification, Name()}] = to;
    AutoCommit::Soon();
    OnBegun->Raise(*this);
}
std::uint64_t TimedJob::SavedEnd() const {
    // Rounded up, 100.4 to 101, so that a restart doesn't end a job early. At least 1, because
    // Resume takes 0 for no job.
    return end ? std::uint64_t(std::max<std::int64_t>(1, (*end + 0.999).UnixSeconds())) : 0;
}

void TimedJob::Cancel() {
    if (!end) return;
    // The end goes first, and each worker is taken out before he is set idle, so a Cancel that
    // comes back in here returns at once.
    end.reset();
    hurry = 0;
    skipOffered = false;
    std::erase(*running, Ref<TimedJob>(*this));
    reminders->erase({kind.notification, Name()});
    if (std::exchange(hasWorker, false)) Worker::SetToIdle(part->Thing());
    if (const Ref<WorkerObject> by = std::exchange(helper, nullptr)) by->SetToIdle();
    AutoCommit::Soon();
    OnEnded->Raise(*this);
}
void TimedJob::Finish() {
    if (!end) return;
    // Before Cancel, which forgets hasWorker. A job whose worker has left still has to strike its
    // name from the list.
    if (kind.needsWorker) CountHelp(true);
    Cancel();
    // Last, when the job no longer runs, so the owner can begin it anew from here.
    atEnd();
}
// Sending somebody counts, but once for each job: also when he is called off and sent again, and after a restart. What
// an older version began counts when it is done.
void TimedJob::CountHelp(bool isDone) {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    Json::List counted = prefs.GetCustomObject(Counted).Items();
    // Begin finds no name, counts and enters it. After a Cancel it is still there, so the next
    // Begin doesn't count. Finish strikes it off for good, and the next job of that thing counts
    // again.
    const bool isNew = std::erase(counted, Json(Name())) == 0;
    if (!isDone) counted.emplace_back(Name());
    prefs.SetCustomObject(Counted, counted);
    if (isNew && hasWorker)
        GameActionHandler::RegisterAction({.type = GameActionTypeID::UseWorker, .kind = Thing()->OriginalDefinition()});
}

void TimedJob::Install() {
    DevTools::AddState("jobs", [] {
        Json::Object jobs;
        for (const Ref<TimedJob>& job : AllRunning())
            jobs.emplace_back((job->part ? job->Thing()->GetPrefabName() + " " : "") + job->Name(), job->SecondsLeft());
        return Json(std::move(jobs));
    });
    SavedModules::Add({.key = Saved, .saveValues = SaveReminders, .loadValues = LoadReminders});
    Game::OnUpdate->Connect(StepAll);
    // A tap on the land withdraws the offer to skip from all running jobs; any other release
    // leaves it.
    MasterObjectMover::OnLandReleased->Connect([](bool isTap) {
        for (const Ref<TimedJob>& job : AllRunning())
            if (isTap) job->OfferSkip(false);
    });
    UPushNotification::OnLeave->Connect([] {
        for (const auto& [reminder, end] : *reminders)
            UPushNotification::AddMessage(reminder.kind, reminder.name, TimeStamp(std::int32_t(SecondsUntil(end))));
    });
}
void TimedJob::StepAll() {
    if (Game::IsSimulationPausedNew()) return;
    // This goes over a copy, since a job that finishes takes itself off the list. Its owner may
    // also destroy one that comes later, hence the test.
    for (const Ref<TimedJob>& job : AllRunning())
        if (job) Guarded("TimedJob.Step", [&] { job->Step(); });
}
void TimedJob::Step() {
    hurry = std::max(0.f, hurry - Time::Delta());
    // With a helper, the job waits until the clock has run down, even if its end has passed; only
    // then is he freed and the job finished. Without one, hurrying holds up nothing.
    if (hurry > 0 && helper) return;
    if (const Ref<WorkerObject> by = std::exchange(helper, nullptr)) by->SetToIdle();
    if (*end <= TimerService::UtcNow()) Finish();
}

// ---- How it stands

int TimedJob::SecondsLeft() const {
    return end ? SecondsUntil(*end) : 0;
}
int TimedJob::ShownSeconds() const {
    // With 2000 seconds left, a film of 900 leaves 1100: the clock starts at 1100 + 900, shows
    // 1099 + 450 a second later, and after 2 seconds the true rest.
    return SecondsLeft() + int(float(hurried) * hurry / HurrySeconds);
}
std::vector<Ref<TimedJob>> TimedJob::AllRunning() {
    std::erase_if(*running, [](const Ref<TimedJob>& job) { return !job; });
    return *running;
}
Ref<TimedJob> TimedJob::Of(const DrawnObject& thing) {
    // Jobs that go by a name of their own have no thing and are not found here.
    for (const Ref<TimedJob>& job : *running)
        if (job && job->Thing() == &thing) return job;
    return {};
}

// ---- What the player can do about it

void TimedJob::Tapped() {
    if (!Running() || helper) return;
    if (IsInFreeTime()) return Finish();
    if (OfferedGems() == 1) return; // the clock's own button is cheaper to reach
    UIManager::OpenUIPanel<UIPanel_JumpTimePopup>({.job = *this});
}

PrefabItem TimedJob::SkipPrice() const {
    const int gems = UIUtils::GetSkipTimeCrystal(SecondsLeft());
    // With a modifier of 5, 3 gems become 15 coins.
    return IsTimerPriceBuff() ? PrefabItem("Coins", gems * RemoteConfig::Int("TimerPriceModifier", 5, 5))
                              : PrefabItem("Gems", gems);
}
bool TimedJob::Skip() {
    return Running() && PayAndFinish(SkipPrice(), kind.skipSpend.value_or(EnumEconSpendType::SKIP_TIME));
}
bool TimedJob::PayAndFinish(const PrefabItem& price, EnumEconSpendType spent) {
    const Ref<DrawnObject> thing = Thing();
    // A price of 0 finishes the job without a charge.
    if (price.num > 0 && !price.Charge(spent, thing ? thing->Definition() : nullptr)) return false;
    Finish();
    return true;
}
void TimedJob::Stop() {
    if (kind.mayStop) Cancel();
}
void TimedJob::Shorten(int bySeconds) {
    if (!end) return;
    Hurry(std::min(SecondsLeft(), bySeconds)); // first, so that whoever hears of the new end knows
    // The whole length stays as it was. When more is taken off than is left, the end lies in the
    // past and the next Step finishes the job.
    Run(*end - double(bySeconds), seconds);
}
void TimedJob::Hurry(int bySeconds) {
    hurry = HurrySeconds;
    hurried = bySeconds;
}

int TimedJob::OfferedGems() const {
    if (!skipOffered) return 0;
    const int gems = UIUtils::GetSkipTimeCrystal(SecondsLeft());
    const PrefabItem price = SkipPrice();
    const int purse = Currencies::GetCurrencyAmount(UIHelper::GetCurrencyIDByString(price.name));
    // The limit is counted in gems even when the price is in coins. The purse must hold more than
    // the price: with 4 to pay, 4 is not enough.
    return gems < GameNetConfig::Least("skip_clock_gems", 10) && price.num < purse ? gems : 0;
}
bool TimedJob::SkipForOfferedGems() {
    return OfferedGems() > 0 && PayAndFinish(SkipPrice(), EnumEconSpendType::SKIP_GOAL);
}

bool TimedJob::TakeHelp(WorkerObject& by, int secondsNeeded) {
    if (helper) return false;
    // SetToWork answers with the seconds that remain after his share; below 0 he can do nothing,
    // and the job is left as it was.
    const int needed = Running() ? SecondsLeft() : secondsNeeded, left = by.SetToWork(needed);
    if (left < 0) return false;
    // Set before Run, so that whoever hears OnBegun already finds the job helped.
    helper = by;
    Run(TimerService::UtcNow() + double(left), Running() ? seconds : secondsNeeded);
    Hurry(seconds - left);
    return true;
}
