#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "engine/Sounds.h"
#include "engine/Speaker.h"
#include "engine/Window.h"
#include "game/GameLoop.h"
#include "OldGarden.h"
#include <benchmark/benchmark.h>
#include <ctime>
#include <malloc.h>

// How much of a core the game takes, sound included, while nobody touches it. It is played in a real window, in real
// time:
//     SDL_AUDIODRIVER=dummy xvfb-run build/play/bench --benchmark_filter=Rests/Home
// On a machine that is busy with other things too, cold memory makes it up to twice as much.
namespace {
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

void Rests(benchmark::State& state, const char* area, const char* panel, const char* wind) {
    constexpr double Seconds = 20;
    mallopt(M_ARENA_MAX, 1); // as the game has it in a window
    const std::unique_ptr<GamePlay> play = ComeToOldGarden();
    if (*area) play->Set("area", area);
    if (*panel) UIManager::OpenUIPanel(panel);
    Speaker::Open();
    Window window("Hollowby", 1280, 720);
    window.Measure();
    SdlCanvas canvas(Screen::Instance().width, Screen::Instance().height, std::bind_front(&Window::Put, &window));
    const Window::Calls calls{.step = [&] { play->Frames(1); },
                              .draw =
                                  [&](bool lost) {
                                      GameLoop::Draw(canvas);
                                      return canvas.Show(lost);
                                  },
                              .pause = [](bool) {}};
    const auto go = [&](double seconds) {
        for (const double end = Time::UnscaledNow() + seconds; Time::UnscaledNow() < end;)
            if (!window.Frame(calls)) throw std::runtime_error("the window was closed");
    };
    // What it takes from so many seconds without a touch on, in percent.
    const auto share = [&](double quiet) {
        for (;;) {
            Quiet::Break();
            play->Frames(int(quiet * 60) - 480);
            if (*wind)
                for (int i = 0; i < 3; ++i) play->Set("wind", wind);
            play->Frames(480);
            go(3);
            const double before = Worked();
            go(Seconds);
            if (*panel || !UIManager::HasUI()) return (Worked() - before) / Seconds * 100;
            play->ClosePanels(); // there was news
        }
    };
    for (auto _ : state) {
        state.counters["softly"] = share(10);
        state.counters["resting"] = share(Quiet::Resting + 5);
    }
}

// Every three minutes another piece of music is made.
void Music(benchmark::State& state) {
    const GameRun run;
    Performance playing(Sounds::Tracks().front());
    const auto play = [&] {
        while (!playing.Next().empty()) {}
    };
    play(); // at first it is heard once before
    for (auto _ : state) play();
}
BENCHMARK(Music)->Unit(benchmark::kMillisecond);

#define RESTS(name, area, panel, wind)                                                                                 \
    BENCHMARK_CAPTURE(Rests, name, area, panel, wind)->Iterations(1)->Unit(benchmark::kSecond)
RESTS(Home, "", "", "");
RESTS(Butterflies, "", "", "Fly_Butterfly"); // three are in the air
RESTS(Orders, "", "UIPanel_Orders", "");
RESTS(Zoo, "Level_Zoo", "", "");
RESTS(Island, "Level_Event_Panda", "", "");
} // namespace
