#include "levels/Level.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/LevelData.h"
#include "engine/Time.h"
#include "levels/OldHome.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "ui/MusicManager.h"

namespace {
PerRun<Ref<Level>> current;
} // namespace

Ref<Level> Level::Current() {
    return *current;
}

bool Level::Exists(const std::string& id) {
    return Table<LevelData>::Find(id) != nullptr;
}

bool Level::IsAircraftExist(const std::string& id) {
    if (const Ref<Level> level = Level::Current()) level->SaveDataLevel();
    SaveData_Level record;
    if (!PlayerDataPrefs::Instance().HasLevelData(id) || !LoadCustomStream(record, id)) return false;
    return std::ranges::find(record.drawnObjects, "Air_Balloon", &SaveData_DrawnObject::prefabName) !=
           record.drawnObjects.end();
}

Level& Level::Load(const std::string& id) {
    Level& level = Scene::Instance().Create("Level").Add<Level>();
    level.id = id;
    level.data = Table<LevelData>::Find(id);
    *current = level;
    Game::EnterArea({id, level.data && level.data->IsAHomeArea, level.data ? level.data->EventType : EventTypeID::NONE},
                    level);
    try {
        level.Build();
    } catch (const std::exception& error) {
        level.problem = error.what();
        ReportError("[Level error] levelName:" + id);
        // What is only half there must not be written over the player's own.
        PlayerDataPrefs::Instance().MakeErrorNoToSave();
    }
    return level;
}

void Level::Build() {
    if (!data) throw std::runtime_error("No row of the sheet \"Levels\" is called " + id + ".");
    auto& saved = *SaveData_Level::CurrentLoadedData;
    // What could be read of a damaged record can be played, but not saved: it would take the place of the whole.
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    if (IsHomeLevel() && !prefs.HasLevelData(id) && !OldHome::CheckOldHomeDataConvert(id)) prefs.MakeErrorNoToSave();
    if (prefs.HasLevelData(id) && !LoadCustomStream(saved.emplace(), id)) prefs.MakeErrorNoToSave();
    Board& board = GetObject().AddChild("Board").Add<Board>();
    const MapData map = MapData::OfLevel(id);
    fogs = FogMap(map).Groups().size();
    board.LoadNewBoard(map);
    if (saved) {
        CameraManager::SetPosition(WorldPoint(saved->camera.position.XY()));
        CameraManager::SetZoom(saved->camera.orthographicSize);
    }
    CameraManager::Instance().EnterLevel(data, board.GetBounds(), !saved);

    Board::OnLandRevived->Connect(*this, [this](Cell&, int points) { UpdatePointsCount(points); });
    const auto changed = [](DrawnObject&) { AutoCommit::Soon(); };
    DrawnObject::OnObjectSpawn->Connect(*this, changed);
    DrawnObject::OnObjectDestroy->Connect(*this, changed);
    DrawnObject::OnPlaced->Connect(*this, changed);
    Scene::Instance().RunPendingStarts(); // whoever waits for the area finds all that stands in it
}

int Level::GetUnLockFogCount() const {
    const Ref<Board> board = Board::Current();
    return board ? int(fogs - board->Fog().Groups().size()) : 0;
}

void Level::SaveDataLevel() const {
    const Ref<Board> board = Board::Current();
    if (!board || !problem.empty()) return;
    // What was lost begins anew at the next visit.
    if (state == LevelStateID::Defeat && !data->IsAHomeArea) return PlayerDataPrefs::Instance().ClearLevelData(id);
    SaveData_Level record;
    record.board = board->GetSaveDataObject();
    record.camera = {Vec3(CameraManager::Position()), CameraManager::Zoom()};
    record.mapVersion = data->MapVersion;
    record.drawnObjects = DrawnObject::GetSaveDataForAllDrawnObjects();
    SaveCustomStream(record, id);
}

void Level::LoadComplete_StartPlaying() {
    state = LevelStateID::Playing;
    const Ref<Board> board = Board::Current();
    if (!board || board->LivingCells().empty()) SetState(LevelStateID::Defeat);
}
void Level::SetState(LevelStateID to) {
    if (state == to) return;
    if (to == LevelStateID::Complete && state != LevelStateID::Playing)
        return Log::Error("newState == LevelStateID.Complete && m_state != LevelStateID.Playing");
    state = to;
    if (state == LevelStateID::Defeat) StartRoutine(LoseLevel());
}
// Nothing can be done here any more: a moment to see it, and home.
Routine Level::LoseLevel() {
    MusicManager::AudioPlayer().FadeOut(1);
    co_await Seconds{6 + 5 + 5};
    Game::Request_LoadHome();
}

void Level::Update() {
    AutoCommit::Step();
    // Each minute on a neighbour's island is reported.
    if (state != LevelStateID::Playing || !data->IsNpcEventLevel()) return;
    if ((autoMinutes += Time::UnscaledDelta()) <= 60) return;
    autoMinutes -= 60;
    QZAnalyticsHelper::AdjustEventTrack("event_npc_daytime");
}
