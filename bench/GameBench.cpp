#include "board/CameraManager.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "game/Game.h"
#include "play/driver/GamePlay.h"
#include <benchmark/benchmark.h>

namespace {
// From nothing to a board that can be played, without a screen.
void Start(benchmark::State& state) {
    for (auto _ : state) {
        GamePlay play;
        play.Boot();
    }
}
BENCHMARK(Start)->Unit(benchmark::kMillisecond);

// A step of the whole game and its picture at the widest zoom: the board lies still, or the view moves over it.
void WholeFrame(benchmark::State& state, bool panning) {
    GamePlay play;
    play.Boot();
    play.Wait(5);
    CameraManager::SetZoom(CameraManager::Instance().zoomMax);
    SdlCanvas canvas(Screen::Instance().width, Screen::Instance().height);
    const WorldPoint middle = CameraManager::Position();
    int frame = 0;
    const auto draw = [&] {
        if (panning) CameraManager::SetPosition(middle + Vec2{std::sin(float(++frame) / 30) * 8, 0});
        play.Frames(1);
        Game::Draw(canvas);
        canvas.Show();
    };
    for (int i = 0; i < 200; ++i) draw();
    for (auto _ : state) draw();
}
BENCHMARK_CAPTURE(WholeFrame, still, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WholeFrame, panning, true)->Unit(benchmark::kMillisecond);
} // namespace
