#include "play/driver/Chronicle.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/RewardTrack.h"
#include "engine/Time.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/passes/ScorePassManager.h"
#include "events/QZEventManager.h"
#include "foundation/Game.h"
#include "persistence/Player.h"
#include "quests/MainGoalsManager.h"
#include "ui/UIManager.h"

namespace {
// What a finger opens is there sooner.
constexpr double AfterBoard = 0.45, AfterPanel = 0.3;
constexpr double Hour = 3600;
// Stories, praise and prizes: what he has played for.
constexpr const char* Earned[] = {"UIPanel_DialogAbout",   "UIPanel_LevelUP",         "UIPanel_StageComplete",
                                  "UIPanel_NewOrder",      "UIPanel_CharacterUnlock", "UIPanel_TaskCompleteForBP",
                                  "UIPanel_ShowNewAnimal", "UIPanel_TipNewAnimal",    "UIPanel_Tip_AirBalloon",
                                  "UIPanel_ZooHabitat",    "UIPanel_RingGame",        "UIPanel_RewardType_1"};
constexpr int LookEvery = 60; // frames

std::string Names(const std::vector<std::string>& panels) {
    std::string text = std::to_string(panels.size()) + " (";
    for (const std::string& name : panels) text += (text.ends_with('(') ? "" : " ") + name.substr(name.find('_') + 1);
    return text + ")";
}
} // namespace

std::vector<Chronicle::Track> Chronicle::Tracks() {
    std::vector<Track> all;
    for (const EventTypeID type : {EventTypeID::Type1_ResourceCollection, EventTypeID::Type_NpcEvnet})
        if (const QZEventDefinition* event = QZEventManager::Of(type); event && EventRecords::Find(event->id))
            all.push_back(
                {event->id, &QZEventManager::TrackOf(*event), QZEventManager::GetEventSaveData(*event).progress});
    const std::pair<const char*, const Pass*> passes[] = {{"garden pass", &BattlePassActivity::Instance()},
                                                          {"hunt", &ScoreFindTreasureActivity::Instance()},
                                                          {"levels", &ScorePassManager::Instance()}};
    for (const auto& [name, pass] : passes)
        if (pass->IsOpen()) all.push_back({name, &pass->track, pass->Points()});
    return all;
}

void Chronicle::FrameEnds() {
    const double time = Clock::Source().Elapsed();
    if (time > std::exchange(last, time) + Hour) now = {}; // he is back
    if (Game::State() != GameStateID::InLevel) return;
    played += Time::Step;
    SeePanels();
    if (++frames % LookEvery != 0) return;
    SeeNews();
    SeeTracks();
}
void Chronicle::SeePanels() {
    const bool isOpen = UIManager::HasUIInStack();
    if (isOpen && !now.wasOpen && played > now.touched + (now.onPanel ? AfterPanel : AfterBoard)) {
        const std::string name = UIManager::OpenPanels().front()->PrefabName();
        now.inARow.push_back(name);
        if (std::ranges::find(Earned, name) == std::end(Earned)) now.inVisit.push_back(name);
        if (now.inARow.size() > mostInARow.size()) mostInARow = now.inARow;
        if (now.inVisit.size() > mostInVisit.size()) mostInVisit = now.inVisit;
    }
    if (!Input::Instance().touches.empty()) {
        now.touched = played;
        now.onPanel = now.wasOpen || isOpen;
        if (!now.onPanel) now.inARow.clear();
    }
    now.wasOpen = isOpen;
}
void Chronicle::SeeNews() {
    // Each by itself: the things of an island are forgotten when it goes, and would hide a quest that is done.
    int things = 0, steps = QZUserModel::Player::Instance().curentLevel;
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap())
        things += kind->DiscoveryState != DiscoveryItemStateID::Undiscovered;
    for (const MainGoalDefinition* quest : Table<MainGoalDefinition>::All())
        steps += MainGoalsManager::IsHistory(quest->GoalID);
    const int more = std::max(0, things - knownThings) + std::max(0, steps - knownSteps);
    if (knownSteps > 0 && more > 0) {
        news += more;
        longest = std::max(longest, played - newAt);
        newAt = played;
    }
    knownThings = std::max(knownThings, things);
    knownSteps = std::max(knownSteps, steps);
}
void Chronicle::SeeTracks() {
    for (const Track& one : Tracks()) {
        std::vector<Way>& turns = ways[one.name];
        if (turns.empty() || one.points < turns.back().points) turns.emplace_back();
        turns.back() = {one.points, int(one.track->Reached(one.points)), int(one.track->steps.size())};
    }
}

std::string Chronicle::Sum() const {
    std::string text = "live: in a row " + Names(mostInARow) + ", in a visit " + Names(mostInVisit) + ", new " +
                       std::to_string(news) + ", longest without " +
                       std::to_string(int(std::max(longest, played - newAt) / 60)) + " min of " +
                       std::to_string(int(played / 60)) + "\n  prizes:";
    for (const auto& [name, turns] : ways) {
        text += (text.ends_with(':') ? " " : ", ") + name;
        for (const Way& way : turns) text += " " + std::to_string(way.reached) + "/" + std::to_string(way.steps);
    }
    return text;
}
