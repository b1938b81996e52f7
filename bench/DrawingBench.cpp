/*
 * Times frames of the home island, drawn in software into a surface in memory. Run builds a Stage,
 * draws it warm, then makes one change before each timed frame: none, the clock, the view's centre
 * or size, or one thing's place. FirstFrame builds a new stage each time instead, so that nothing
 * has been drawn on it before.
 */
#include "HomeView.h"
#include <benchmark/benchmark.h>
#include <SDL2/SDL.h>

// Frames of the home island at its widest zoom, as in a window of 1280 x 720.
namespace {
struct Stage {
    HomeView home{1280, 720, 9.8f, {55, 0}, "ABCDEFGHI1234"};
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 1280, 720, 32, SDL_PIXELFORMAT_XRGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    std::unique_ptr<SdlCanvas> canvas = std::make_unique<SdlCanvas>(1280, 720, renderer);
    int frames = 0;

    void Frame() {
        Drawable::DrawAll(*canvas);
        if (canvas->Show()) SDL_RenderPresent(renderer);
        ++frames;
    }
    // The canvas was made with the renderer, so it goes first, then the renderer, then its
    // surface. Left to its own destructor, the canvas would go after both.
    ~Stage() {
        canvas.reset();
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }
};

void Run(benchmark::State& state, auto&& change) {
    Stage stage;
    for (int i = 0; i < 20; ++i) stage.Frame();
    for (auto _ : state) {
        change(stage);
        stage.Frame();
    }
    state.counters["things"] = double(Drawable::All().size());
}
void StillBoard(benchmark::State& state) {
    Run(state, [](Stage&) {});
}
void LivingSea(benchmark::State& state) {
    Run(state, [](Stage&) { Time::Instance().Advance(); });
}
void Pan(benchmark::State& state) {
    // Sixty frames one way, sixty back, 12 units each. The twenty warm-up frames count too, so the
    // first stretch is only frames 20 to 59.
    Run(state, [](Stage& s) { View::Instance().centre.x += s.frames / 60 % 2 ? 0.2f : -0.2f; });
}
void Drag(benchmark::State& state) {
    Run(state, [](Stage& s) {
        const float way = s.frames / 60 % 2 ? 0.2f : -0.2f;
        Object& thing = *s.home.things[40];
        // y and z change alike, as HomeView places a thing with z equal to y.
        thing.SetPosition(thing.Local().position + Vec3{way, way / 2, way / 2});
    });
}
void Zoom(benchmark::State& state) {
    Run(state, [](Stage& s) { View::Instance().size *= s.frames / 30 % 2 ? 1.01f : 1 / 1.01f; });
}
void FirstFrame(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto stage = std::make_unique<Stage>();
        state.ResumeTiming();
        stage->Frame();
        state.PauseTiming();
        stage.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(StillBoard)->Unit(benchmark::kMillisecond);
BENCHMARK(LivingSea)->Unit(benchmark::kMillisecond);
BENCHMARK(Pan)->Unit(benchmark::kMillisecond);
BENCHMARK(Drag)->Unit(benchmark::kMillisecond);
BENCHMARK(Zoom)->Unit(benchmark::kMillisecond);
BENCHMARK(FirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime();
} // namespace
