/*
 * Turns what the player does at home into points of the hunt, and points into steps. Install
 * connects merges, emptied chests and finished buildings to RegistAction, which checks mission and
 * category and asks GetCurrentScore for the worth. Merges go straight to AddScore; the others
 * leave a token on the board, whose tap reaches AddScore through GetScore. AddScore changes
 * CurrentPoints, sends the flying icons, gives the step rewards and has everything saved. The main
 * screen shows the points less those still in flight.
 */
#include "board/DrawnObject.h"
#include "bridge/CloudDocument.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/ChestDefinition.h"
#include "definitions/Conditions.h"
#include "definitions/MatchObjectDefinition.h"
#include "events/FlyingPoints.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/passes/Token_Balloon.h"
#include "events/UIPanel_StageComplete.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "objects/BuildObject.h"
#include "objects/EventScoreSceneIconManager.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "objects/ThingMark.h"
#include "persistence/Commit.h"
#include "purchases/LiveIcon.h"
#include "ui/Toast.h"

namespace {
constexpr const char* IconName = "item_EventScore";

// By how long it takes to build. What is made of wood is worth more.
int ConvertTimeToScore(const MatchObjectDefinition& site) {
    struct Row {
        int seconds, wood, other; // from so many on
    };
    // Sorted from the longest time down, because the first row that fits is taken. A site of 3600
    // seconds passes over 7000 and stops at 3000: 395 points with wood, 250 without.
    constexpr Row rows[] = {{86000, 2500, 2000}, {43000, 2000, 1500}, {28000, 1500, 1000},
                            {14000, 1000, 600},  {7000, 600, 395},    {3000, 395, 250},
                            {800, 250, 65},      {150, 65, 25},       {50, 25, 5}};
    // What takes no time, or turns into nothing, is no building site and earns nothing.
    if (site.Delay <= 0 || site.DelayFinishTo.empty()) return 0;
    for (const Row& row : rows)
        if (site.Delay >= float(row.seconds)) return site.HasCategory("wood") ? row.wood : row.other;
    // Shorter than the last row, such as 40 seconds: still a little, with or without wood.
    return 3;
}
} // namespace

// Zero stands for "earns nothing": an action that no hunt counts, a thing of the wrong sort, or a
// chest without a definition. RegistAction stops at it.
int ScoreFindTreasureActivity::GetCurrentScore(GameActionTypeID action, const MatchObjectDefinition& kind) {
    if (action == GameActionTypeID::Match) return kind.Score;
    if (action == GameActionTypeID::Create) return kind.IsBuild() ? ConvertTimeToScore(kind) : 0;
    const ChestDefinition* chest =
        action == GameActionTypeID::OpenChest && kind.IsChest() ? ChestDefinition::GetDefinition(kind) : nullptr;
    return chest ? chest->Score : 0;
}
void ScoreFindTreasureActivity::RegistAction(GameActionTypeID action, const DrawnObject& thing,
                                             const MatchObjectDefinition& kind) {
    // IsOpen has to come before data is used; it also promises that there is a last step for the
    // test below.
    if (!Game::InAHomeArea() || !IsOpen() || data->MissionType != action) return;
    if (data->TargetType != "ANY" && !kind.HasCategory(data->TargetType)) return;
    const int points = GetCurrentScore(action, kind);
    // At the need of the last step the hunt is full, and no more tokens are made.
    if (points < 1 || CurrentPoints >= track.steps.back().need) return;
    // Merges are too many to be tapped one by one.
    if (action == GameActionTypeID::Match)
        AddScore(points, thing.Position2D());
    else
        ShowFirst(*Token_Balloon::Create(points, thing.Position2D(), start), points);
}
// Until the player has caught one, each says what it holds, and that it is to be touched.
void ScoreFindTreasureActivity::ShowFirst(DrawnObject& token, int points) const {
    constexpr float room = 50;
    if (CurrentPoints > 0) return;
    ThingMark::Hang<ArrowMark>(token, room);
    Toast::ShowFlyIconTip(token.Position2D(), points, "EventScoreSceneIcon");
}
void ScoreFindTreasureActivity::GetScore(DrawnObject& token) {
    // A tap while the hunt is closed leaves the token where it is.
    if (!IsOpen()) return;
    AddScore(Token_Balloon::PointsOf(token), token.Position2D());
    token.DestroyDrawnObject(DeathReasonID::ReachedTarget);
}
void ScoreFindTreasureActivity::AddScore(int points, const Rewards::From& from) {
    constexpr int icons = 8;
    // No more is gained than the last step needs. With 90 of 100 points a token of 25 brings 10.
    const int all = track.steps.back().need, gained = std::clamp(points, 0, all - CurrentPoints);
    // The hunt is full with this gain, so tokens that are left could add nothing.
    if (points >= all - CurrentPoints) Token_Balloon::ClearAll();
    // The points count at once, before the icons arrive; Shown holds them back for the eye only.
    CurrentPoints += gained;
    FlyingPoints::Send("EventScoreSceneIcon", IconName, gained, icons, from);
    const int level = int(track.Reached(CurrentPoints));
    // CurrentLevel is saved and only rises between two hunts, so a level is reported once. A gain
    // that leaps from level 1 to 3 reports just 3.
    if (level > CurrentLevel) {
        CurrentLevel = level;
        QZAnalyticsHelper::AdjustEventTrack("claim_devent_phase", {{"label", std::to_string(level)}});
    }
    CheckStepRewardCollect();
    AutoCommit::Soon();
    MainScreen::Refresh();
}
ScoreFindTreasureActivity::Progress ScoreFindTreasureActivity::Shown() const {
    // With 40 points of which 15 still fly, the icon shows the progress at 25. Zero is the floor,
    // since a new hunt may begin while icons of the last one are in the air.
    return At(std::max(0, CurrentPoints - FlyingPoints::To(IconName)));
}
// Each is kept together with its mark until the player sees it.
void ScoreFindTreasureActivity::CheckStepRewardCollect() {
    const int steps = int(data->Rewards.size());
    for (int i = 0; i < steps; ++i) {
        const auto& tier = data->Rewards[std::size_t(i)];
        // ReadTrack has made the marks at least as long as the tiers, so the index fits. A tier
        // without an item is passed over unmarked: if a newer document gives it one, the player
        // still gets it.
        if (StepRewardCollectedArray[std::size_t(i)] || CurrentPoints < tier.needCount || !tier.stepItem) continue;
        // Marked before the panel opens, so that another call can't give the same reward twice.
        // One large gain may pass several tiers, and each opens its own.
        StepRewardCollectedArray[std::size_t(i)] = true;
        UIPanel_StageComplete::Open(i + 1, steps, tier.stepItem);
    }
}

// Connects the hunt to the rest of the game. The calls keep a reference to the one Instance.
void ScoreFindTreasureActivity::Install() {
    ScoreFindTreasureActivity& hunt = Instance();
    // Knows its own packs by the two names under which ScoreFindTreasureData::Read registers them.
    hunt.Enter("score event", [](const PremiumCurrencyPackDefinition& pack) {
        return pack.SaveID == ScoreFindTreasureData::UsualPack || pack.SaveID.starts_with("EventScore_SaveID_");
    });
    // Loading needs a second step: once the stream is read, ReadTrack builds the steps anew from
    // the loaded data.
    SavedModules::Add({.key = "mk_eventscore",
                       .save = [&hunt](QZBinaryWriter& writer) { writer(hunt); },
                       .load = [&hunt](QZBinaryReader& reader) { reader(hunt); },
                       .loadValues = [&hunt] { hunt.ReadTrack(); }});
    CloudDocument::Add("configs_score", "time_setting_v2",
                       [&hunt](const Json& document) { hunt.schedule.Read(document, "scoreevents", 86400); });
    TimerSystem::Instance().OnUpdatePerSecond.Connect([&hunt] { hunt.RefreshActivity_ByDateTime(); });

    using enum GameActionTypeID;
    // A merge may make several things, and each counts by its own definition; temporary ones
    // don't.
    DrawnObject::OnMerged->Connect([&hunt](const DrawnObject::Merge& merge) {
        for (const Ref<DrawnObject>& made : merge.outputs)
            if (made && !made->IsTemporary()) hunt.RegistAction(Match, *made, *made->OriginalDefinition());
    });
    LootBundle::OnEmptied->Connect(
        [&hunt](DrawnObject& chest) { hunt.RegistAction(OpenChest, chest, *chest.OriginalDefinition()); });
    // The kind is the site, not the building that came of it, because the points follow from the
    // site's building time. The building only says where the token appears.
    BuildObject::OnBuilt->Connect(
        [&hunt](const BuildObject::Built& built) { hunt.RegistAction(Create, built.made, built.site); });
    TapCalls::Add("CustomCall_EventScore", [&hunt](DrawnObject& token) { hunt.GetScore(token); });
    // Answers with the mission that was shown last, so icons and their redrawing change together.
    EventScoreSceneIconManager::Mission.Answer([&hunt] { return hunt.shownMission; });
    Conditions::Add("EventID", [&hunt](const std::string& id) { return hunt.IsCheckEventID(id); });

    MainScreen::AddIcon(
        {.name = IconName,
         .called = [&hunt] { return hunt.data ? Say(hunt.data->NameKey) : ""; },
         .word = "screen.main.hunt",
         .rank = MainScreen::Events + 40,
         .open = [&hunt] { return hunt.IsOpen(); },
         .ends = [&hunt] { return std::optional(hunt.end.ConvertUtcTime()); },
         .dot = [&hunt] { return hunt.Waiting(); },
         .tap = hunt.names.panel,
         .make = LiveIcon::Maker([&hunt] { return hunt.data ? hunt.data->EventIconName : ""; }, Scenery::Harvest,
                                 [&hunt] {
                                     const Progress now = hunt.Shown();
                                     // Needed is at least 1 even when no hunt is there, so this
                                     // can be divided.
                                     return float(now.points) / float(now.needed);
                                 },
                                 [&hunt] {
                                     const Progress now = hunt.Shown();
                                     return NumberText::Whole(now.points) + "/" + NumberText::Whole(now.needed);
                                 })});
    DevTools::AddCommand("hunt", "begins for an hour: event_match_v2, event_chest_v2, event_build_v2",
                         [&hunt](const std::string& id) { hunt.Debug_ResetToNewAddEvent(id); });
    DevTools::AddCommand("score", "so many points more in the treasure hunt", [&hunt](int points) {
        // AddScore looks at the last step, and without data there is none.
        if (hunt.data) hunt.AddScore(points, {});
    });
}
