#pragma once
#include "objects/LootBearer.h"
#include "objects/TimedJob.h"

// What is built where it stands: a site that becomes a house, a mine between two of its lives. The player sends a
// worker to it, or drops the tin helper onto it. It may bear something between.
class BuildSite : public LootBearer {
public:
    explicit BuildSite(TimedJob::Kind kind);
    TimedJob job;

    // Somebody can begin here, or help.
    virtual bool IsCanBuild() const;
    virtual int GetDelay() const;                           // seconds, as its row says
    int BuildSeconds() const;                               // as long as events leave of them
    virtual const MatchObjectDefinition& WhatComes() const; // stands there then
    // Nobody is there: a mark over it says so.
    bool IsWaiting() const { return IsCanBuild() && !job.Running(); }

    // A tap on one that waits asks whether to send a worker; whoever shows the question answers with these. If nobody
    // hears it, one is sent at once.
    inline static PerRun<Signal<BuildSite&>> OnAsk;
    // At home it takes a worker, in an event it costs; without a price nothing can be built there now.
    virtual std::optional<PrefabItem> Price() const;
    void Send();
    // The tin helper who would come now that nobody else is free; and his way here.
    static Ref<WorkerObject> FindHelper();
    void SendHelper(WorkerObject& helper);

    // What events make of it.
    inline static const Hook<bool()> IsBuildBuff{[] { return false; }};
    inline static const Hook<std::optional<PrefabItem>(const MatchObjectDefinition&)> EventPrice{
        [](const MatchObjectDefinition&) { return std::optional<PrefabItem>(); }};

    bool Tapped() override;
    void Removed() override { job.Cancel(); }
    bool CanBeFedWith(const DrawnObject& food) const override;
    void BeFedWith(DrawnObject& food) override;

protected:
    virtual void OnBuildFinish() = 0;
};
