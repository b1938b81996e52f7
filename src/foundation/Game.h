#pragma once
#include "engine/Pch.h"

enum class GameStateID : std::int32_t {
    GameLoad,
    LoadingLevel,
    LoadingWorldMap,
    LoadingFriendCamp,
    WorldMap,
    InLevel,
    InFriendCamp,
    InPlayScene,
    Error,
    LoadLevelRealy
};
enum class EventTypeID : std::int32_t { NONE, Type1_ResourceCollection, Type2_ScorePuzzle, Type_NpcEvnet };

// Why the world stands still.
enum class PauseCause : std::uint8_t { Ad, Travel, Reload, Player, Panel };

// What everybody asks of the game: which area this is, and whether it runs. It knows nothing of what it tells about:
// an area says what it is when it begins. What is requested is only noted here; GameLoop carries it out.
class Game : public Singleton<Game>, public Living {
public:
    static GameStateID State() { return Instance().state; }
    static bool IsLoaded() { return Instance().loaded; }
    // Why the state is Error, for the player.
    static const std::string& LoadProblem() { return Instance().problem; }
    // Each frame once everything is loaded.
    inline static PerRun<Signal<>> OnUpdate;

    // The area that is shown; without one every question is answered all the same.
    struct Area {
        std::string levelID; // "Level_Home"
        bool isHome = false;
        EventTypeID event = EventTypeID::NONE;
    };
    static constexpr std::string_view LevelHomeID = "Level_Home";
    static const std::string& CurrentLevelID() { return CurrentArea().levelID; }
    static bool InAHomeArea() { return CurrentArea().isHome; }
    static bool InHomeCampArea() { return CurrentLevelID() == LevelHomeID; }
    static bool InAnEventArea() { return CurrentArea().event == EventTypeID::Type1_ResourceCollection; }
    static bool InAnEventArea_Type2_ScorePuzzle() { return CurrentArea().event == EventTypeID::Type2_ScorePuzzle; }
    static bool InAnNpcEventArea() { return CurrentArea().event == EventTypeID::Type_NpcEvnet; }
    static bool InAnZooArea() { return CurrentLevelID().starts_with("Level_Zoo"); }
    static bool InAwayLevel() { return !CurrentLevelID().empty() && !InAHomeArea(); }
    static bool InLevelOrHome() { return !CurrentLevelID().empty(); }

    // Whether gems and money may be spent: parents can lock that.
    inline static PerRun<bool> NoPurchaseModeOn;
    static bool CanMakePurchase() { return !*NoPurchaseModeOn; }

    // Goes to another area in the next frames. What is left gets saved, unless it is only loaded anew.
    static void LoadLevel(std::string levelID);
    static void Request_LoadHome();
    // Ends this run and begins the next one over what is stored: after a restored save, to try loading again, or when
    // what was done can't be saved. At home is everything that a player can't do without.
    static void StartAgain(std::string_view levelID = LevelHomeID) { Instance().startsAgainIn = levelID; }
    // Empty as long as this run goes on.
    static const std::string& StartsAgainIn() { return Instance().startsAgainIn; }

    // Holds the world until it is resumed, or until the owner ends.
    static void Pause(PauseCause cause, Living& owner);
    static void Resume(PauseCause cause, const Living& owner);
    // Whether the world stands still. Things on the board, people and animals go on moving behind panels, so they ask
    // questions of their own.
    static bool IsSimulationPaused();
    static bool IsSimulationPausedNew();
    static bool IsSimulationPausedWithoutUI() { return IsSimulationPausedNew(); }
    static bool IsModalShowingInLevel();

    // Told by an area that begins to be built. It is the one that is shown until it ends.
    static void EnterArea(Area area, Living& level);

    // How far the requests are carried out.
    GameStateID state = GameStateID::GameLoad;
    bool loaded = false;
    std::string nextLevelID, problem;

    // ---- Nothing uses these yet
    static bool InAnEventArea_Type1_ResourceCollection() { return InAnEventArea(); }
    static void Request_LoadWorldMap() { Request_LoadHome(); }

private:
    static const Area& CurrentArea();
    struct Hold {
        PauseCause cause;
        Ref<Living> owner;
    };
    template <class Counts> static bool Held(Counts counts);
    std::vector<Hold> holds;
    Area area;
    Ref<Living> level;
    std::string mostRecentHomeID{LevelHomeID}, startsAgainIn;
};
