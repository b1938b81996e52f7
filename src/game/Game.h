#pragma once
#include "engine/Pch.h"

class Canvas;
class Level;
struct LevelData;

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

// Why the world stands still.
enum class PauseCause : std::uint8_t { Ad, Travel, Reload, Player, Panel };

// What everybody asks of the game: which area this is, and whether it runs. It is the first thing in the scene, so
// that its part of a frame comes before everybody else's, and it stays while the areas change.
class Game : public Component {
public:
    // None before the boot, and in a run without the whole game: every question is answered all the same.
    static Ref<Game> Instance();
    static GameStateID State();
    static bool IsLoaded();
    // Each frame once everything is loaded.
    inline static PerRun<Signal<>> OnUpdate;

    // The area that is shown, or none.
    static Ref<Level> CurrentLevel();
    static const LevelData* CurrentLevelData();
    // "Level_Home"; empty without a level.
    static std::string CurrentLevelID();
    static bool InAHomeArea();
    static bool InHomeCampArea() { return CurrentLevelID() == "Level_Home"; }
    static bool InAnEventArea();
    static bool InAnEventArea_Type1_ResourceCollection() { return InAnEventArea(); }
    static bool InAnEventArea_Type2_ScorePuzzle();
    static bool InAnNpcEventArea();
    static bool InAnZooArea() { return CurrentLevelID().starts_with("Level_Zoo"); }
    static bool InAwayLevel() { return CurrentLevelData() && !InAHomeArea(); }
    static bool InLevelOrHome() { return InAHomeArea() || InAwayLevel(); }

    // Goes to another area in the next frames. What is left gets saved, unless it is only loaded anew.
    static void LoadLevel(std::string levelID);
    static void Request_LoadHome();
    static void Request_LoadWorldMap() { Request_LoadHome(); }

    // Holds the world until it is resumed, or until the owner ends.
    static void Pause(PauseCause cause, Living& owner);
    static void Resume(PauseCause cause, const Living& owner);
    // Whether the world stands still. Things on the board, people and animals go on moving behind panels, so they ask
    // questions of their own.
    static bool IsSimulationPaused();
    static bool IsSimulationPausedNew();
    static bool IsSimulationPausedWithoutUI() { return IsSimulationPausedNew(); }
    static bool IsModalShowingInLevel();

    // Puts down all that is to be kept: on pause, on travel, at the end.
    static void SaveCurrentSceneAndPlayerData();
    // To the background, or back again.
    static void OnApplicationPause(bool away);
    static void RunShutdownTasks();
    // Asks whether the player wants to leave the game.
    static void Quit();
    // Ends this run and begins the next one at home, over what is stored: after a restored save, or to try loading
    // again.
    static void StartAgain();
    static bool StartsAgain();

    // What the player sees: the world, and the screen before it.
    static void Draw(Canvas& canvas);

    // Called by the boot, when everything is loaded or when that failed. The text is for the player.
    void LoadCompleted();
    void LoadFailed(std::string why);
    static std::string LoadProblem();
    // Called by a level that begins to be built.
    void SetLevel(Level& level);

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

private:
    static std::string GetGameStartLevelId();
    void EnterLevel();
    void GoBack(); // out of the area, or of the game
    GameStateID state = GameStateID::GameLoad;
    bool loaded = false, startsAgain = false;
    Ref<Level> level;
    std::string nextLevelID, mostRecentHomeID, problem;
};
