#include "engine/Speaker.h"
#include "OldGarden.h"
#include "play/driver/GameWindow.h"
#include "ui/LanguageManager.h"
#include <benchmark/benchmark.h>
#include <fstream>
#include <malloc.h>

// How many megabytes the game takes, sound included: after a tour of panels and areas, and after somebody has played
// for so many minutes; and the most that it ever took, on the tour and in each third of the play. Each wants a process
// of its own, and a garden that is there already:
//     OLD_GARDEN=garden SDL_AUDIODRIVER=dummy build/play/bench --benchmark_filter=Takes/Japanese/1080/20/
namespace {
double Megabytes(const std::string& which) {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(which + ":")) return std::stod(line.substr(which.size() + 1)) / 1024;
    return 0;
}
double Now() {
    return Megabytes("VmRSS");
}
double Most() { // since it was asked for last
    const double most = Megabytes("VmHWM");
    std::ofstream("/proc/self/clear_refs") << 5;
    return most;
}

void Tour(GamePlay& play) {
    for (int time = 0; time < 2; ++time)
        for (const char* panel : {"Orders", "Market", "NewShop", "Settings", "Travel", "Inbox", "Bag",
                                  "DailyObjectives", "Animal", "EasyPopup"}) {
            UIManager::OpenUIPanel("UIPanel_" + std::string(panel));
            play.Wait(1);
            play.ClosePanels();
        }
    for (const char* area : {"Level_Zoo", "Level_Event_Panda", "Level_Home"}) {
        play.Set("area", area);
        play.Wait(10);
        play.ClosePanels();
    }
}

void Takes(benchmark::State& state, const char* language) {
    const auto height = int(state.range(0)), minutes = int(state.range(1));
    mallopt(M_ARENA_MAX, 1); // as in a window
    const std::unique_ptr<GamePlay> play = ComeToOldGarden();
    LanguageManager::PlayerSelectedNewLanguage(language);
    play->Watch(std::make_shared<GameWindow>());
    play->SetScreen(height == 1080 ? 2340 : height * 16 / 9, height);
    malloc_trim(0);
    Most();
    play->Restart();
    Speaker::Open();
    for (auto _ : state) {
        Tour(*play);
        state.counters["toured"] = Now();
        state.counters["toured, most"] = Most();
        Gardener player(*play);
        for (const char* third : {"1st third, most", "2nd third, most", "3rd third, most"}) {
            player.Play(float(minutes) / 3);
            state.counters[third] = Most();
        }
        state.counters["played"] = Now();
    }
}
#define TAKES(name, language)                                                                                          \
    BENCHMARK_CAPTURE(Takes, name, language)                                                                           \
        ->ArgsProduct({{720, 1080}, {20, 180}})                                                                        \
        ->Iterations(1)                                                                                                \
        ->Unit(benchmark::kSecond)
TAKES(English, "English");
TAKES(Japanese, "日本語");
TAKES(Chinese, "中文");
} // namespace
