#pragma once
#include "definitions/Price.h"
#include "engine/Hook.h"
#include "foundation/DateTime.h"

class DrawnObject;
class ObjectPart;
class WorkerObject;
enum class PushMessageID : std::int32_t;

// Work that takes its time: a house is built, a rock is cleared, a harvest grows, a meal cooks. It goes on while the
// game is closed, ends by a clock that no player can set, and then calls its owner. One of the player's workers may
// have to do it; the rest may be skipped for gems, shortened by a film, or given up.
//
//     TimedJob build{*this, {.notification = PushMessageID::BuildMine, .needsWorker = true}, [this] { Finish(); }};
//
//     if (!build.Begin(seconds, price)) return;            the player lacks something, and was told
//     record.delayToUpdateTimer = build.SavedEnd();
//     build.Resume(record.delayToUpdateTimer, seconds);    in ApplyRecord
//     build.Cancel();                                      in Removed
//
// Whoever shows jobs listens to OnBegun and OnEnded, and asks the job for the rest.
class TimedJob : public Living {
public:
    // The last seconds are for free; one film takes this many.
    static constexpr int FREE_BUILD_TIME = 30, watchADMinusTimePer = 900;

    enum class Clock : std::uint8_t { None, Plain, Hourglass }; // what is seen over the thing
    struct Kind {
        PushMessageID notification{};               // tells the player who is away that it is done
        std::optional<EnumEconSpendType> skipSpend; // as what a skip is counted, if not as one
        bool needsWorker = false;                   // at home; elsewhere there are none
        bool mayStop = false;                       // what was paid is lost then
        bool showsWorker = false;                   // who stands beside the thing
        Clock clock = Clock::Hourglass;
        std::string title = {}, content = {}; // of the popup of what can be done; none: the usual ones
    };

    Kind kind;                        // as the next one begins
    std::function<PrefabItem()> cost; // what the running one was paid with; none: nothing

    // Of a thing on the board; or of somebody else, whose name tells his reminders apart.
    TimedJob(const ObjectPart& part, Kind kind, std::function<void()> atEnd);
    TimedJob(std::string name, Kind kind, std::function<void()> atEnd);

    // ---- Its course

    // Pays, sends a worker, begins. False, and nothing was taken, when the player can't pay or no worker is free: he
    // was told. Whatever ran before is forgotten.
    bool Begin(int seconds, const PrefabItem& price = {});
    // From what was saved; 0 is none. What ended meanwhile calls its owner in the next frame. It goes on even when its
    // worker has left. No job lasts longer than when it was new, wherever the device's clock stood.
    void Resume(std::uint64_t savedEnd, int seconds, bool hasWorker = true);
    std::uint64_t SavedEnd() const;
    // Ends without a result, and frees the worker.
    void Cancel();
    // Done now, whatever is left.
    void Finish();

    // ---- How it stands

    bool Running() const { return end.has_value(); }
    // Not below 0.
    int SecondsLeft() const;
    // So many it takes in all; and what a clock says of them, which runs down fast after a film.
    int Seconds() const { return seconds; }
    int ShownSeconds() const;
    bool IsHurrying() const { return hurry > 0; }
    bool IsInFreeTime() const { return Running() && !helper && SecondsLeft() <= FREE_BUILD_TIME; }
    // One of the player's own workers does it; a worker of the board is at it.
    bool HasWorker() const { return hasWorker; }
    bool IsHelped() const { return bool(helper); }
    // None for the job of somebody who isn't on the board.
    Ref<DrawnObject> Thing() const;
    std::string Name() const; // no other job bears it
    DateTime End() const { return end.value_or(DateTime()); }

    // ---- What the player can do about it

    // A tap on the thing that works: done if that is free, else the popup of what can be done.
    void Tapped();
    // Gems, or coins while events make it so; nothing at the end.
    PrefabItem SkipPrice() const;
    // False: he can't pay, and was told.
    bool Skip();
    void Shorten(int bySeconds = watchADMinusTimePer);
    void Stop();

    // All workers are busy, and this job ends first: its clock offers to skip the rest for a few gems.
    void OfferSkip(bool on) { skipOffered = on; }
    int OfferedGems() const; // 0: no offer
    bool SkipForOfferedGems();

    // A worker of the board takes as much of a job as he can. It begins with that if need be. False: he can do nothing.
    bool TakeHelp(WorkerObject& by, int secondsNeeded);

    // ---- All of them

    // OnBegun comes too when one goes on after a restart, or is to end at another time. OnPaying: right before the
    // price is taken.
    inline static PerRun<Signal<TimedJob&>> OnBegun, OnEnded;
    inline static PerRun<Signal<TimedJob&, const PrefabItem&>> OnPaying;
    static std::vector<Ref<TimedJob>> AllRunning();
    static Ref<TimedJob> Of(const DrawnObject& thing); // the one that runs, or none

    // ---- What others know
    enum class Film : std::uint8_t { None, Later, Ready };
    inline static const Hook<Film()> FilmToShorten{[] { return Film::None; }};
    // Shows it, and calls when it was seen to its end.
    inline static const Hook<void(const std::string& name, std::function<void()> seen)> WatchFilm{[](auto&, auto) {}};
    // An event lets the player skip for coins.
    inline static const Hook<bool()> IsTimerPriceBuff{[] { return false; }};

    static void Install();

private:
    void Run(DateTime to, int ofSeconds);
    void CountHelp(bool isDone);
    void Step();
    static void StepAll();
    bool PayAndFinish(const PrefabItem& price, EnumEconSpendType spent);
    void Hurry(int bySeconds);

    const ObjectPart* part = nullptr;
    std::string name;
    std::function<void()> atEnd;
    std::optional<DateTime> end;
    int seconds = 0;
    bool hasWorker = false, skipOffered = false;
    Ref<WorkerObject> helper;
    float hurry = 0; // seconds until the clock shows the truth again
    int hurried = 0; // so many it runs down until then
};
