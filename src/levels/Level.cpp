/*
 * Builds the area that is played, runs its state and writes its record. Load and Visit both pass
 * through Begin, which makes the level the current one and then calls Build; whatever Build throws
 * becomes the text of the problem. ReadRecord fills the shared CurrentLoadedData first, because
 * the choice of land, the camera and the goals all read it. As long as the level has its hold in
 * "unsaved", SaveDataLevel leaves the old record as it is.
 */
#include "levels/Level.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/LevelData.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "levels/LevelGoals.h"
#include "levels/OldHome.h"
#include "motion/Tween.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "ui/Messages.h"
#include "ui/MusicManager.h"
#include "ui/Popups.h"

namespace {
PerRun<Ref<Level>> current;

// An event is played to its end on the land on which it was begun, also when a new version of the game brings another.
MapData LandOfEvent(const std::string& id, const std::optional<SaveData_Level>& saved) {
    // The land's text is stored when the event is begun, or when a fitting record has none yet. If
    // the record is 30 by 30, the map now 40 by 40 and the stored text 30 by 30, the stored land
    // is returned. Only width and height decide what fits.
    PlayerDataPrefs& kept = PlayerDataPrefs::Instance();
    const std::string key = PlayerDataPrefs::LandOf(id);
    const auto fits = [&](const MapData& map) {
        return saved && saved->board.fogMap.width == map.Width() && saved->board.fogMap.height == map.Height();
    };
    MapData map = MapData::OfLevel(id);
    // A map with a problem goes back as it is, and its text is never stored.
    if (!map.Problem().empty()) return map;
    if (!saved || (fits(map) && !kept.HasKey(key)))
        kept.SetString(key, MapData::TextOfLevel(id));
    else if (!fits(map) && kept.HasKey(key))
        if (MapData before = MapData::OfText(id, kept.GetString(key)); fits(before)) return before;
    return map;
}

// Away from home the land may be another one than that on which the player was.
bool IsOfOtherLand(const SaveData_Level& saved, const LevelData& area, const MapData& map) {
    // A land that has only grown still takes the record: with equal versions, 40 by 30 is kept on
    // a map of 40 by 36, but 40 by 40 is not.
    const SaveData_FogMap& land = saved.board.fogMap;
    return saved.mapVersion != area.MapVersion || land.width > map.Width() || land.height > map.Height();
}
void TellOfNewLand() {
    Popups::Ask("notices", [] {
        UIPanel_EasyPopup::Open({.title = Say("screen.save.anew"), .content = Say("screen.save.newMap")});
    });
}

// The view is where the player left it. Over empty grass he wouldn't know his village again, so then it moves on to the
// nearest place where much stands.
void LookAtVillage() {
    constexpr int few = 6, many = 12;
    // At a zoom of 10 this is 8, so things count up to 11.2 to either side and 8 up or down.
    const float half = CameraManager::Zoom() * 0.8f; // what the main screen leaves free of the view
    std::vector<WorldPoint> things;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList())
        if (thing->OnLivingLand()) things.push_back(thing->Position2D());
    const auto around = [&](WorldPoint at) {
        return std::ranges::count_if(things, [&](WorldPoint thing) {
            return std::abs(thing.x - at.x) < half * 1.4f && std::abs(thing.y - at.y) < half;
        });
    };
    const WorldPoint left = CameraManager::Position();
    if (around(left) >= few) return;
    // Sorted by distance from the view, so that the first thing with enough around it is also the
    // nearest. If there is none, the view stays.
    std::ranges::sort(things, {}, [&](WorldPoint thing) { return (thing - left).Length(); });
    const auto place = std::ranges::find_if(things, [&](WorldPoint thing) { return around(thing) >= many; });
    if (place != things.end()) CameraManager::SetPosition(*place);
}
} // namespace

Ref<Level> Level::Current() {
    return *current;
}

bool Level::Exists(const std::string& id) {
    return Table<LevelData>::Find(id) != nullptr;
}

std::optional<SaveData_Level> Level::LoadSaveDataWithID(const std::string& id) {
    SaveData_Level record;
    if (!PlayerDataPrefs::Instance().HasLevelData(id) || !LoadCustomStream(record, id)) return {};
    return record;
}
bool Level::IsAircraftExist(const std::string& id) {
    // The question may be about the area that is played, whose record would otherwise be older
    // than its board.
    if (const Ref<Level> level = Level::Current()) level->SaveDataLevel();
    const auto record = LoadSaveDataWithID(id);
    return record && Contains(record->drawnObjects, "Air_Balloon", &SaveData_DrawnObject::prefabName);
}

bool Level::EnterLevelAndChargeEnergy(const std::string& id) {
    if (Exists(id)) Game::LoadLevel(id);
    return Exists(id);
}

Level& Level::Load(const std::string& id) {
    return Begin(id, nullptr);
}
Level& Level::Visit(SaveData_Level garden) {
    return Begin(std::string(LevelHomeID), &garden);
}
Level& Level::Begin(const std::string& id, SaveData_Level* guest) {
    Level& level = Scene::Instance().Create("Level").Add<Level>();
    level.id = id;
    // Null for an unknown id. Build throws then, but EnterArea comes before it and has to do
    // without the row.
    level.data = Table<LevelData>::Find(id);
    *current = level;
    Game::EnterArea({id, level.data && level.data->IsAHomeArea, level.data ? level.data->EventType : EventTypeID::NONE},
                    level);
    try {
        level.Build(guest);
    } catch (const std::exception& error) {
        level.problem = error.what();
        ReportError("[Level error] levelName:" + id);
        // What was built only in part must not take the place of the good record.
        level.unsaved = PlayerDataPrefs::Instance().HoldSaving();
    }
    return level;
}

// False: it can't be read whole, or isn't the player's own.
bool Level::ReadRecord(SaveData_Level* guest) {
    auto& saved = *SaveData_Level::CurrentLoadedData;
    // A guest's garden reports false, which makes Build take the hold on saving.
    if (guest) {
        saved = std::move(*guest);
        return false;
    }
    const auto isKept = [this] { return PlayerDataPrefs::Instance().HasLevelData(id); };
    // For home, the conversion of old data may bring a record, so isKept is asked again below. An
    // area away from home without a record counts as whole: it is simply new.
    const bool whole = !IsHomeLevel() || isKept() || OldHome::CheckOldHomeDataConvert(id);
    // The record is put in place before it is read, so what could be read of a damaged one is
    // still played.
    return isKept() ? LoadCustomStream(saved.emplace(), id) : whole;
}
// Build calls this once the board is loaded, so what the loading itself raises brings no points
// and asks for no saving.
void Level::ListenToBoard() {
    Board::OnLandRevived->Connect(*this, [this](Cell&, int points) { UpdatePointsCount(points); });
    const auto changed = [](DrawnObject&) { AutoCommit::Soon(); };
    DrawnObject::OnObjectSpawn->Connect(*this, changed);
    DrawnObject::OnObjectDestroy->Connect(*this, changed);
    DrawnObject::OnPlaced->Connect(*this, changed);
}
void Level::Build(SaveData_Level* guest) {
    if (!data) throw std::runtime_error("No row of the sheet \"Levels\" is called " + id + ".");
    auto& saved = *SaveData_Level::CurrentLoadedData;
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const bool whole = ReadRecord(guest);
    // Taken before anything is built, so that no save can come between.
    if (!whole) unsaved = prefs.HoldSaving();
    Board& board = GetObject().AddChild("Board").Add<Board>();
    const MapData map = data->IsEventLevel() ? LandOfEvent(id, saved) : MapData::OfLevel(id);
    // Only a record that was read whole is given up here, and only for a map without a problem;
    // home never begins anew this way.
    if (saved && whole && !IsHomeLevel() && map.Problem().empty() && IsOfOtherLand(*saved, *data, map)) {
        // Nothing fits any more, and the area begins anew.
        LocalStore::Instance().SetAside(prefs.Combine(id));
        prefs.ClearLevelData(id);
        // The camera and the goals below must not take over anything from the old land.
        saved.reset();
        TellOfNewLand();
    }
    board.LoadNewBoard(map);
    // A size of zero means that the record holds no view, and EnterLevel is told so.
    const bool hasView = saved && saved->camera.orthographicSize > 0;
    if (hasView) {
        CameraManager::SetPosition(WorldPoint(saved->camera.position.XY()));
        CameraManager::SetZoom(saved->camera.orthographicSize);
    }
    CameraManager::Instance().EnterLevel(data, board.GetBounds(), !hasView);
    ListenToBoard();
    LevelGoals::Begin(saved ? saved->goals : std::vector<SaveData_Goal>());
    Scene::Instance().RunPendingStarts(); // whoever waits for the area finds all that stands in it
    // This counts the things that stand on the land, so it comes after the pending starts.
    if (hasView && IsHomeLevel()) LookAtVillage();
}

void Level::SaveDataLevel() const {
    const Ref<Board> board = Board::Current();
    // Past this line the row in "data" is there: without one, Build has thrown and Begin has taken
    // the hold.
    if (!board || unsaved) return;
    // What was lost begins anew at the next visit.
    if (state == LevelStateID::Defeat && !data->IsAHomeArea) return PlayerDataPrefs::Instance().ClearLevelData(id);
    SaveData_Level record;
    record.board = board->GetSaveDataObject();
    record.camera = {Vec3(CameraManager::Position()), CameraManager::Zoom()};
    record.mapVersion = data->MapVersion;
    record.goals = LevelGoals::GetSaveDataObjects();
    record.drawnObjects = DrawnObject::GetSaveDataForAllDrawnObjects();
    if (!SaveCustomStream(record, id)) throw std::runtime_error("The record of " + id + " can't be written.");
}
void Level::BeginAnew() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    prefs.ClearLevelData(id);
    // Otherwise the next ReadRecord would find no record and could convert the old home once more.
    if (IsHomeLevel()) OldHome::Clear();
    // The clearing is committed before the area starts again and looks for its record.
    LocalStore::Instance().Commit();
    Game::StartAgain(id);
}

void Level::LoadComplete_StartPlaying() {
    state = LevelStateID::Playing;
    const Ref<Board> board = Board::Current();
    if (!board || board->LivingCells().empty()) SetState(LevelStateID::Defeat);
}
void Level::SetState(LevelStateID to) {
    // Asking for the same state twice does nothing, so a defeat that is reported again doesn't
    // start a second LoseLevel.
    if (state == to) return;
    if (to == LevelStateID::Complete && state != LevelStateID::Playing)
        return Log::Error("newState == LevelStateID.Complete && m_state != LevelStateID.Playing");
    state = to;
    if (state == LevelStateID::Defeat) StartRoutine(LoseLevel());
}
// Nothing can be done here any more: a moment to see it, a dark one, and home.
Routine Level::LoseLevel() {
    MusicManager::AudioPlayer().FadeOut(1);
    constexpr float toSee = 11, dark = 5;
    co_await Seconds{toSee};
    Tween::FadeCameraOut(dark);
    // Home is asked for 11 + 5 = 16 seconds after the defeat.
    co_await Seconds{dark};
    Visits& visits = VisitsOf(id);
    // The whole struct is replaced, so the other count returns to zero: 2 lost and 3 left without
    // an end become 3 and 0.
    visits = {.TimesLost = visits.TimesLost + 1};
    Game::Request_LoadHome();
}

Level::Visits& Level::VisitsOf(const std::string& id) {
    static PerRun<std::map<std::string, Visits>> visits;
    // An area that wasn't asked for before gets zeros. The reference stays good when others are
    // added, as the map doesn't move its entries.
    return (*visits)[id];
}

void Level::Update() {
    if (state == LevelStateID::Playing && !Game::IsSimulationPaused()) m_playerTime += Time::Delta();
    // Runs in every state and also while the game is paused, unlike the clock above.
    AutoCommit::Step();
}
