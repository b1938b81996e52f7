/*
 * Follows a run and sums up what a player meets in it: panels that open by themselves, stretches
 * without anything new, prizes on tracks, and currency earned and spent. RunBegins connects to the
 * events, and FrameEnds drives the rest: panels at each frame in a level, tracks and news at every
 * 60th. News of different kinds meets as names in one set, and the growth of that set is what
 * counts as new. Sum turns what has been gathered into text and changes nothing.
 */
#include "play/driver/Chronicle.h"
#include "board/FogMap.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/RewardTrack.h"
#include "engine/Time.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/passes/ScorePassManager.h"
#include "events/QZEventManager.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "persistence/Player.h"
#include "quests/MainGoalsManager.h"
#include "ui/UIManager.h"

namespace {
// What a finger opens is there sooner.
constexpr double AfterBoard = 0.45, AfterPanel = 0.3;
// Seconds. When the clock jumps by more than this between two frames, he counts as having been
// away.
constexpr double Hour = 3600;
// Stories, praise and prizes: what he has played for.
constexpr const char* Earned[] = {"UIPanel_DialogAbout",   "UIPanel_LevelUP",         "UIPanel_StageComplete",
                                  "UIPanel_NewOrder",      "UIPanel_CharacterUnlock", "UIPanel_TaskCompleteForBP",
                                  "UIPanel_ShowNewAnimal", "UIPanel_TipNewAnimal",    "UIPanel_Tip_AirBalloon",
                                  "UIPanel_ZooHabitat",    "UIPanel_RingGame",        "UIPanel_RewardType_1"};
constexpr int LookEvery = 60;         // frames
constexpr std::size_t MostWaits = 10; // told of

// Gives the count, then the names from behind their first underscore: UIPanel_LevelUP and
// UIPanel_NewOrder become "2 (LevelUP NewOrder)". A name without an underscore stays whole,
// because npos + 1 is 0.
std::string Names(const std::vector<std::string>& panels) {
    std::string text = std::to_string(panels.size()) + " (";
    for (const std::string& name : panels) text += (text.ends_with('(') ? "" : " ") + name.substr(name.find('_') + 1);
    return text + ")";
}
} // namespace

// The tracks point into definitions and passes that live elsewhere, so the list is for use at
// once. An event needs both a definition and a record under its id to be in it, a pass only has to
// be open.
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

// Comes again with each start of the game. Only wasOpen is reset here; what is known, earned and
// spent adds up over all the runs.
void Chronicle::RunBegins() {
    now.wasOpen = false;
    // The level belongs to the name, as the same group number in another level is other land.
    FogMap::OnCleared->Connect(ears, [this](FogGroupID group) {
        Learn("land " + std::to_string(int(group)) + " of " + Game::CurrentLevelID());
    });
    Currencies::OnEarned->Connect(ears, [this](CurrencyID id, int amount, EnumEconEarnType by) {
        earned[id][std::string(EnumNames<EnumEconEarnType>::Of(by))] += amount;
    });
    // Spending is booked under the thing it was for, and under the kind of spending if there is no
    // thing.
    Currencies::OnSpent->Connect(
        ears, [this](CurrencyID id, int amount, EnumEconSpendType on, const MatchObjectDefinition* thing) {
            spent[id][thing ? thing->PrefabName : std::string(EnumNames<EnumEconSpendType>::Of(on))] += amount;
        });
}
void Chronicle::FrameEnds() {
    const double time = Clock::Source().Elapsed();
    // Stands before the check of the state, so that last also follows the clock while a level
    // loads. The reset puts touched far into the past, so the first panel after his return counts
    // as coming by itself.
    if (time > std::exchange(last, time) + Hour) now = {}; // he is back
    if (Game::State() != GameStateID::InLevel) return;
    // Counts only frames in a level, so the waits are time played, without loading or absence.
    played += Time::Step;
    SeePanels();
    if (++frames % LookEvery != 0) return;
    SeeTracks();
    SeeNews();
}
// Counts a panel as coming by itself if none was open at the last frame and the last touch is long
// enough ago. After a touch on the board at 10.0, a panel at 10.3 is taken for his doing and one
// at 10.5 is not. After a touch on a panel, 10.35 is late enough.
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
        // A touch that closes the last panel in this very frame still counts as one on a panel,
        // thanks to wasOpen.
        now.onPanel = now.wasOpen || isOpen;
        // Only a touch on the board ends the row. Panels that follow each other as he closes them
        // stay in it.
        if (!now.onPanel) now.inARow.clear();
    }
    // Last, because both steps above need the state of the frame before.
    now.wasOpen = isOpen;
}
// A name counts once, and latest changes only with a name that was not known.
void Chronicle::Learn(const std::string& name) {
    if (known.insert(name).second) latest = name;
}
void Chronicle::SeeNews() {
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap())
        if (kind->DiscoveryState != DiscoveryItemStateID::Undiscovered) Learn(kind->PrefabName);
    // Asking known first spares the question about quests that are already learnt.
    for (const MainGoalDefinition* quest : Table<MainGoalDefinition>::All())
        if (!known.contains(quest->GoalID) && MainGoalsManager::IsHistory(quest->GoalID)) Learn(quest->GoalID);
    Learn("level " + std::to_string(QZUserModel::Player::Instance().curentLevel));
    const std::size_t before = std::exchange(told, known.size());
    // The first look only takes stock: what he has by then is no news. Later, going from 40 to 43
    // known names adds 3 to the news but ends a single wait, named after the latest of them.
    if (before == 0 || before == told) return;
    news += int(told - before);
    // Has to come before newAt is set, as the length of the wait is measured from the old one.
    waits = LongestWaits(latest);
    newAt = played;
}
// Adds the running wait to a copy, so Sum can ask with "now" without ending it. The number in
// brackets is the minute of play: 750 seconds give 12. The longest stand first, so the last one is
// dropped when there are more than ten.
Chronicle::Waits Chronicle::LongestWaits(const std::string& until) const {
    Waits all = waits;
    all.emplace(played - newAt, until + " (" + std::to_string(int(played / 60)) + ")");
    if (all.size() > MostWaits) all.erase(std::prev(all.end()));
    return all;
}
void Chronicle::SeeTracks() {
    for (const Track& one : Tracks()) {
        std::vector<Way>& turns = ways[one.name];
        // Fewer points than at the last look mean a new turn: 120, 180, 20 make two turns, kept as
        // 180 and 20. The number of the turn is in the prize's name, so the same prize is new
        // again in the next turn.
        if (turns.empty() || one.points < turns.back().points) turns.emplace_back();
        turns.back() = {one.points, int(one.track->Reached(one.points)), int(one.track->steps.size())};
        if (turns.back().reached > 0)
            Learn("prize " + std::to_string(turns.back().reached) + " of " + one.name + " " +
                  std::to_string(turns.size()));
    }
}

// The largest first.
std::string Chronicle::Money() const {
    std::string text;
    const auto add = [&](const char* sign, const std::map<std::string, int>& causes) {
        std::vector<std::pair<int, std::string>> sorted;
        int sum = 0;
        for (const auto& [name, amount] : causes) {
            sorted.emplace_back(amount, name);
            sum += amount;
        }
        // Pairs sort by amount and then by name, both downwards. Causes of 50 and 100 with the
        // sign "+" become "+150 (B 100, A 50)".
        std::ranges::sort(sorted, std::greater());
        text += " " + (sign + std::to_string(sum)) + " (";
        for (const auto& [amount, name] : sorted)
            text += (text.ends_with('(') ? "" : ", ") + name + " " + std::to_string(amount);
        text += ")";
    };
    for (const auto& [id, causes] : earned) {
        text += "\n  " + std::string(EnumNames<CurrencyID>::Of(id)) + ":";
        add("+", causes);
        if (const auto paid = spent.find(id); paid != spent.end()) add("-", paid->second);
    }
    return text;
}
std::string Chronicle::Sum() const {
    std::string text = "live: in a row " + Names(mostInARow) + ", in a visit " + Names(mostInVisit) + ", new " +
                       std::to_string(news) + ", longest without";
    // Here and below, the end of the text tells whether a separator is due, so a change of the
    // wording before it must be made in the check too.
    for (const auto& [seconds, until] : LongestWaits("now"))
        text += (text.ends_with("without") ? " " : ", ") + std::to_string(int(seconds / 60)) + " min until " + until;
    text += "\n  prizes:";
    for (const auto& [name, turns] : ways) {
        text += (text.ends_with(':') ? " " : ", ") + name;
        for (const Way& way : turns) text += " " + std::to_string(way.reached) + "/" + std::to_string(way.steps);
    }
    return text + Money();
}
