#include "levels/Level.h"
#include "definitions/LevelData.h"
#include "game/Game.h"

Level& Level::Load(const std::string& id) {
    Level& level = Scene::Instance().Create("Level").Add<Level>();
    level.id = id;
    if (Game::Instance()) Game::Instance()->SetLevel(level);
    Guarded("[Level error] levelName:" + id, [&] { level.Build(); });
    return level;
}
void Level::Build() {}
void Level::SetState(LevelStateID to) {
    state = to;
}
void Level::LoadComplete_StartPlaying() {
    state = LevelStateID::Playing;
}
void Level::Update() {}
