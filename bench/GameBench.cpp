#include "board/CameraManager.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/SdlCanvas.h"
#include "foundation/Game.h"
#include "game/GameLoop.h"
#include "play/driver/GamePlay.h"
#include "ui/DevPages.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <SDL2/SDL.h>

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
        GameLoop::Draw(canvas);
        canvas.Show();
    };
    for (int i = 0; i < 200; ++i) draw();
    for (auto _ : state) draw();
}
BENCHMARK_CAPTURE(WholeFrame, still, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(WholeFrame, panning, true)->Unit(benchmark::kMillisecond);

// The longest list of the game under a finger that flings it, in a window. What counts is the slowest frame.
void LongListFrame(benchmark::State& state) {
    GamePlay play;
    play.Boot();
    DevPages::Open("Shop");
    play.Wait(1);
    const Screen& screen = Screen::Instance();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, screen.width, screen.height, 32, SDL_PIXELFORMAT_XRGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    auto canvas = std::make_unique<SdlCanvas>(screen.width, screen.height, renderer);
    Input& input = Input::Instance();
    input.mouse = {float(screen.width) / 2, float(screen.height) / 2};
    int frame = 0;
    double slowest = 0;
    const auto draw = [&] {
        const auto before = std::chrono::steady_clock::now();
        input.wheel = ++frame % 40 == 0 ? -4 : 0;
        play.Frames(1);
        GameLoop::Draw(*canvas);
        if (canvas->Show()) SDL_RenderPresent(renderer);
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - before;
        if (frame > 60) slowest = std::max(slowest, time.count());
    };
    for (int i = 0; i < 60; ++i) draw();
    for (auto _ : state) draw();
    state.counters["slowest ms"] = slowest;
    canvas.reset();
    SDL_DestroyRenderer(renderer);
    SDL_FreeSurface(surface);
}
BENCHMARK(LongListFrame)->Unit(benchmark::kMillisecond);
} // namespace
