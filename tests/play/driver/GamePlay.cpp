#include "play/driver/GamePlay.h"
#include "engine/Input.h"
#include "engine/RunSettings.h"
#include "engine/Time.h"
#include "game/Boot.h"
#include "game/Game.h"

GamePlay::GamePlay(std::string place, std::uint64_t seed, std::filesystem::path folder)
    : place(std::move(place)), seed(seed), profile(std::move(folder)) {
    if (!profile.empty()) return;
    std::string name = (std::filesystem::temp_directory_path() / "hollowby-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("no folder can be made for a profile");
    profile = name;
    ownProfile = true;
}
GamePlay::~GamePlay() {
    run.reset();
    std::error_code ignored;
    if (ownProfile) std::filesystem::remove_all(profile, ignored);
}

void GamePlay::Boot() {
    run = std::make_unique<GameRun>();
    RunSettings& settings = RunSettings::Instance();
    settings.profile = profile;
    settings.seed = seed;
    ::Boot();
    for (int frame = 0; Game::State() != GameStateID::InLevel; ++frame) {
        if (Game::State() == GameStateID::Error) throw std::runtime_error("the game didn't load");
        if (frame > 3600) throw std::runtime_error("no level can be played after a minute");
        Scene::Instance().Frame();
    }
}
void GamePlay::Restart() {
    Game::SaveCurrentSceneAndPlayerData();
    Kill();
}
void GamePlay::Kill() {
    run.reset();
    Boot();
}

void GamePlay::Wait(float seconds) {
    Frames(int(std::lround(seconds / Time::Step)));
}
void GamePlay::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        Scene::Instance().Frame();
        Input::Instance().EndStep();
    }
}
