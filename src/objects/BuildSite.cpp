/*
 * Carries out the building at a site through one timed job, which calls OnBuildFinish when it
 * ends. A tap raises the question or begins the job through Send, while a helper comes in by being
 * fed to the site, dropped there or flown over by SendHelper. IsCanBuild decides whether work can
 * begin, and length and price are worked out at the moment they are needed.
 */
#include "objects/BuildSite.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Remote.h"
#include "engine/Screen.h"
#include "foundation/Game.h"
#include "motion/Tween.h"
#include "objects/Worker.h"
#include "objects/WorkerObject.h"
#include "ui/AudioManager.h"

BuildSite::BuildSite(TimedJob::Kind kind) : job(*this, kind, [this] { OnBuildFinish(); }) {
    // The job has no way to hear of a missing price, so it gets an empty item; Send refuses to
    // begin in that case.
    job.cost = [this] { return Price().value_or(PrefabItem()); };
}

bool BuildSite::IsCanBuild() const {
    return Thing().GetMetaCell() && Thing().OnLivingLand();
}
int BuildSite::GetDelay() const {
    return int(Thing().OriginalDefinition()->Delay);
}
const MatchObjectDefinition& BuildSite::WhatComes() const {
    return Thing().OriginalDefinition()->Built();
}
int BuildSite::BuildSeconds() const {
    if (!IsBuildBuff() || !Game::InAHomeArea()) return GetDelay();
    // A delay of 100 with a modifier of 0.2 gives 80; a modifier of 0.7 is held at half, so 50.
    // The 0.001 keeps a float a hair above 80 from being rounded up to 81.
    return int(
        std::ceil(float(GetDelay()) * std::max(0.5f, 1 - RemoteConfig::Float("BuildingDelayModifier", 0.2f)) - 0.001f));
}

std::optional<PrefabItem> BuildSite::Price() const {
    return Game::InAnEventArea() || Game::InAnNpcEventArea() ? EventPrice(*Thing().OriginalDefinition()) : PrefabItem();
}
void BuildSite::Send() {
    const std::optional<PrefabItem> price = Price();
    // Begin stands last, so nothing is started when another test fails, and no sound is heard if
    // it refuses.
    if (!IsWaiting() || !price || !job.Begin(BuildSeconds(), *price)) return;
    AudioManager::Play(AudioPlayID::Working, Thing().Position2D());
}

Ref<WorkerObject> BuildSite::FindHelper() {
    std::vector<Ref<WorkerObject>> helpers = DrawnObject::GetAllParts<WorkerObject>();
    std::erase_if(helpers, [](const Ref<WorkerObject>& one) { return !one->IsCanWorker(); });
    // Also keeps min_element below from pointing at nothing.
    if (helpers.empty() || Worker::IdleCount() > 0) return {};
    const auto distance = [](const Ref<WorkerObject>& one) {
        return (one->Thing().Position2D() - View::Instance().centre).Length();
    };
    return *std::ranges::min_element(helpers, {}, distance);
}
void BuildSite::SendHelper(WorkerObject& helper) {
    constexpr float secondsPerUnit = 0.05f;
    const WorldPoint there = Thing().GetMetaCell().Center();
    const float seconds = secondsPerUnit * (there - helper.Thing().Position2D()).Length();
    Tween::MoveTo_Root(helper.Thing(), "tobuild", seconds, there,
                       [site = Ref<BuildSite>(*this), who = Ref<WorkerObject>(helper)] {
                           if (!who) return;
                           // Things may have changed during the flight, so the site is asked
                           // again; if it is gone or refuses, he goes home.
                           if (site && site->CanBeFedWith(who->Thing())) return site->BeFedWith(who->Thing());
                           who->GoHome();
                       });
}

bool BuildSite::Tapped() {
    if (job.Running())
        job.Tapped();
    else if (!IsCanBuild())
        return false;
    else if (OnAsk->Heard())
        OnAsk->Raise(*this);
    else
        Send();
    return true;
}
bool BuildSite::CanBeFedWith(const DrawnObject& food) const {
    const Ref<WorkerObject> helper = food.Part<WorkerObject>();
    return helper && helper->IsCanWorker() && IsCanBuild() && !job.IsHelped();
}
void BuildSite::BeFedWith(DrawnObject& food) {
    const Ref<WorkerObject> helper = food.Part<WorkerObject>();
    if (helper && job.TakeHelp(*helper, BuildSeconds())) AudioManager::Play(AudioPlayID::Working, Thing().Position2D());
}
