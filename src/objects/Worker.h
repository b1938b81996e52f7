#pragma once
#include "engine/Pch.h"
#include "foundation/PaidTime.h"

class DrawnObject;

// The player's workers. At home each job takes one until it is done. One is earned with every worker that is found on
// the board; one more may be hired for some days. They are saved with the player.
class Worker {
public:
    static constexpr int WorkerLimit = 3; // of those who were earned, when the game starts
    static constexpr const char* Extra = "extra";

    std::string name;         // "w1", "w2" ..., and "extra" for the hired one
    std::uint64_t target = 0; // the thing that it works on
    DateTime busyUntil;
    bool IsIdle() const; // also when its thing is gone, or in another area

    // ---- For those who show or give workers

    inline static PerRun<Signal<>> OnChanged; // how many there are, or are free
    static int WorkerCount() { return int(Pool().size()); }
    static int IdleCount();
    static std::string GetUIWorkerInfo(); // "1/3"
    static void AddWorkers();
    // Hired anew, or for longer.
    static void AddExtraWorkersHasName(double days);
    static bool HasExtraWorker();
    static DateTime ExWorkerTime() { return hired->End(); } // until then

    // ---- For jobs

    // The one that is there already, or a free one. None: the player is told, and sees the job that ends first.
    static bool PopWorkerToDo(DrawnObject& target, DateTime end);
    // The same without a word.
    static bool Send(DrawnObject& target, DateTime end);
    static void SetToWork(const DrawnObject& target, DateTime end); // its job ends at another time
    static void SetToIdle(const DrawnObject& target);

    static void Install();
    template <class Archive> void Fields(Archive& archive);

private:
    static std::vector<Worker>& Pool();
    static Worker* GetWorkerByTagret(const DrawnObject& target);
    static void MeetExtra();
    static void AfterLoad();
    static void SaveHired();
    static void LoadHired();
    inline static PerRun<std::vector<Worker>> pool;
    inline static PerRun<PaidTime> hired;
};
