#pragma once
#include "foundation/Game.h"

struct LevelData;
struct SaveData_Level;

enum class LevelStateID : std::int32_t { NONE, Playing, Complete, Defeat, Resetting };

// The area that is being played: the home garden, the zoo, the island of an event. It builds the board from the map and
// the saved record, lets the area begin, and keeps it saved. Each visit is a new one.
class Level : public Component {
public:
    static constexpr std::string_view LevelHomeID = Game::LevelHomeID;

    // The area that is shown, or none.
    static Ref<Level> Current();
    // Always makes one, which then is the current one. If it could not be built whole, nothing is saved while it is
    // shown.
    static Level& Load(const std::string& id);
    // Somebody else's home garden, as it was saved. It can be looked at, and is never saved.
    static Level& Visit(SaveData_Level garden);
    static bool IsHomeLevel(std::string_view id) { return id == LevelHomeID; }
    static bool Exists(const std::string& id);
    // As the area was left; none when nobody was there, or when that can't be read.
    static std::optional<SaveData_Level> LoadSaveDataWithID(const std::string& id);
    // Whether a balloon waits in an area, as it was left.
    static bool IsAircraftExist(const std::string& id);
    // Travels there. False for an area that there is not.
    static bool EnterLevelAndChargeEnergy(const std::string& id);

    const std::string& ID() const { return id; }
    const LevelData* Data() const { return data; }
    bool IsHomeLevel() const { return IsHomeLevel(id); }
    // Why the area could not be built, for the player; empty when it stands.
    const std::string& Problem() const { return problem; }
    // Some of what was saved of it can't be read. It can be played, but not saved: it would take the place of the
    // whole.
    bool IsHalf() const { return problem.empty() && unsaved; }
    // The same area as if nobody had been there. What was saved of it is set aside.
    void BeginAnew();

    // Into the store, staged. Throws when that can't be done; what isn't whole is never saved.
    void SaveDataLevel() const;

    LevelStateID State() const { return state; }
    void SetState(LevelStateID to);
    // Play begins; an area without any living land is lost at once.
    void LoadComplete_StartPlaying();
    bool AllowGoalProgress() const { return state == LevelStateID::Playing; }

    int Points() const { return points; }
    void UpdatePointsCount(int delta) { points = std::max(0, points + delta); }

    // How often an area was lost, and left without an end, since the game began.
    struct Visits {
        int TimesLost = 0, TimesExitedWithoutEnd = 0;
    };
    static Visits& VisitsOf(const std::string& id);
    // Seconds of this visit in which the area was played, not behind panels.
    float PlayerTime() const { return m_playerTime; }

    void Update() override;

private:
    static Level& Begin(const std::string& id, SaveData_Level* guest);
    void Build(SaveData_Level* guest);
    bool ReadRecord(SaveData_Level* guest);
    void ListenToBoard();
    Routine LoseLevel();
    std::string id, problem;
    std::shared_ptr<void> unsaved; // holds all saving
    const LevelData* data = nullptr;
    LevelStateID state = LevelStateID::NONE;
    int points = 0;
    float m_playerTime = 0;
};
