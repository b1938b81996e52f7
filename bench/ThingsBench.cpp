/*
 * Measures single frames of the scene on wide boards: with things at rest, with moving animals,
 * during a drag and while many merges run. Each benchmark first lets some frames pass, so that
 * what happens on creation stays out of the measurement. The first three time their loop as usual;
 * the merges report a time of their own.
 */
#include "motion/SkeletonAnimator.h"
#include "WideBoard.h"
#include <benchmark/benchmark.h>
#include <chrono>

namespace {
void FrameOfRestingThings(benchmark::State& state) {
    // A row holds 100 things, so an argument of 5000 gives 50 rows.
    WideBoard wide(int(state.range(0)) / 100);
    wide.Fill();
    for (auto _ : state) Scene::Instance().Frame();
}
BENCHMARK(FrameOfRestingThings)->Arg(1000)->Arg(5000)->Unit(benchmark::kMicrosecond);

// A thousand animals, all of them on the screen: what it costs that they move.
void FrameOfIdlingThings(benchmark::State& state) {
    WideBoard wide(0);
    std::vector<Ref<PictureMotion>> motions;
    for (int i = 0; i < 1000; ++i)
        motions.push_back(DrawnObject::Create("CR_E4")->GetObject().Get<Component_SkeletonAnimator>());
    WideBoard::Frames(60);
    float sum = 0;
    for (auto _ : state) {
        Scene::Instance().Frame();
        // The pose is asked for as drawing would need it, and summed so that the compiler can't
        // drop the call.
        for (const Ref<PictureMotion>& motion : motions) sum += motion->Now().stretch.y;
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(FrameOfIdlingThings)->Unit(benchmark::kMicrosecond);

// In each frame the finger is over another cell.
void FrameOfADrag(benchmark::State& state) {
    WideBoard wide(int(state.range(0)) / 100);
    wide.Fill();
    DrawnObject& dragged = wide.Put("PR_A1", 0, 0);
    WideBoard::Frames(2);
    dragged.Select();
    dragged.StartingDrag();
    int x = 0;
    for (auto _ : state) {
        x = (x + 1) % 100;
        // Row 1 is full, so the target is an occupied cell each time. x runs from 1 to 99 and then
        // on from 0.
        dragged.UpdateDragOrClickTargetCell(MetaCell(*wide.board->GetCell(x, 1)));
        dragged.OnDrag({});
        Scene::Instance().Frame();
    }
}
BENCHMARK(FrameOfADrag)->Arg(1000)->Arg(5000)->Unit(benchmark::kMicrosecond);

// A hundred groups of five merge at once among 5,000 things. The time is that of the longest frame.
void StormOfMerges(benchmark::State& state) {
    for (auto _ : state) {
        WideBoard wide(60);
        wide.Fill();
        const auto replace = [&](int x, int y) -> DrawnObject& {
            // The seed from Fill has to go first, so that the new thing finds its cell free.
            if (const Ref<DrawnObject> there = wide.board->GetCell(x, y)->Occupant())
                there->DestroyDrawnObject_Immediate();
            return wide.Put("Soft1", x, y);
        };
        std::vector<std::pair<Ref<DrawnObject>, MetaCell>> drops;
        for (int i = 0; i < 100; ++i) {
            // Groups start ten columns and six rows apart: number 37 at x = 70, y = 19. The last
            // row used is 55, well inside the 61 of this board.
            const int x = i % 10 * 10, y = 1 + i / 10 * 6;
            for (int step = 0; step < 4; ++step) replace(x + step, y);
            // The fifth thing waits at x + 5, with a seed between it and the other four, and is
            // dropped on the first of them.
            drops.emplace_back(replace(x + 5, y), MetaCell(*wide.board->GetCell(x, y)));
        }
        WideBoard::Frames(60);
        for (const auto& [leader, place] : drops) {
            leader->Select();
            leader->UpdateDragOrClickTargetCell(place);
            leader->PlayerDroppedFromDrag();
            leader->Deselect();
        }
        double longest = 0;
        for (int frame = 0; frame < 90; ++frame) {
            const auto begin = std::chrono::steady_clock::now();
            Scene::Instance().Frame();
            longest =
                std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        }
        // Five of a kind become two of the next, so 100 groups leave 200.
        if (DrawnObject::GetDefObject("Soft2").size() != 200) state.SkipWithError("not everything merged");
        state.SetIterationTime(longest);
    }
}
// The count is fixed because the library would otherwise repeat until the reported times add up to
// its minimum, and building the board isn't part of them.
BENCHMARK(StormOfMerges)->UseManualTime()->Iterations(5)->Unit(benchmark::kMicrosecond);
} // namespace
