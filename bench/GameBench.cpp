/*
 * Times the whole game: its start, single steps and commits without a picture, and frames in a
 * window. For a frame, a Stage boots a garden or takes one over, attaches a window and centres the
 * view on the crowd; Measure then calls a Move and Stage::Draw in turn, first untimed, then timed.
 * A Move steers by the stage's frame count and does its one-time setup when that is 0, so it must
 * run before Draw raises the count. The last two benchmarks time the album's opening and the first
 * picture.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "books/UIPanel_MergePellimarBook.h"
#include "definitions/BranchDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "OldGarden.h"
#include "persistence/Commit.h"
#include "play/driver/GameWindow.h"
#include "rings/UIPanel_RingGame.h"
#include "ui/DevPages.h"
#include "ui/UIManager.h"
#include <benchmark/benchmark.h>
#include <chrono>

namespace {
// From nothing to a board that can be played, without a screen.
void Start(benchmark::State& state) {
    for (auto _ : state) {
        GamePlay play;
        play.Boot();
    }
}
BENCHMARK(Start)->Unit(benchmark::kMillisecond);

void OldStart(benchmark::State& state) {
    const auto play = ComeToOldGarden(state.range(0));
    for (auto _ : state) play->Kill();
}
BENCHMARK(OldStart)->Arg(SomeDay)->Arg(BusyDay)->Unit(benchmark::kMillisecond);
// A step of the whole game, without a picture.
void OldLogic(benchmark::State& state) {
    const auto play = ComeToOldGarden(state.range(0));
    for (auto _ : state) play->Frames(1);
    if (UIManager::HasUI()) state.SkipWithError("something covers the garden");
}
BENCHMARK(OldLogic)->Arg(SomeDay)->Arg(BusyDay)->Unit(benchmark::kMillisecond);
void OldCommit(benchmark::State& state) {
    const auto play = ComeToOldGarden(state.range(0));
    for (auto _ : state) {
        // Only the commit is timed; the step before it and the new amount fall into the pause.
        state.PauseTiming();
        play->Frames(1);
        Currencies::SetCurrencyAmount(CurrencyID::Emblems, 1000 + int(state.iterations()) % 1000);
        state.ResumeTiming();
        Commit();
    }
}
BENCHMARK(OldCommit)->Arg(SomeDay)->Arg(BusyDay)->Unit(benchmark::kMillisecond)->UseRealTime();

// How many things the player sees with the view there.
int Seen(WorldPoint middle) {
    const float half = CameraManager::Zoom();
    // The width follows from the height by the screen's shape: at 16 : 9 and a zoom of 9, it is 16
    // beside 9.
    const Bounds view{middle, Vec2{half * Screen::UIWidth() / Screen::UIHeight, half}};
    return int(std::ranges::count_if(DrawnObject::GetAllDrawnObjects(),
                                     [&](const auto& thing) { return view.Contains(thing->Position2D()); }));
}
// Where he sees most of them.
WorldPoint Crowd() {
    WorldPoint best = CameraManager::Position();
    // Each candidate is counted against all things, and the best so far is counted anew every
    // time, so the work grows with the square of their number and belongs in the untimed setup.
    // Only a strictly better place wins: on a tie the earlier one stays, and without things the
    // camera's own.
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (Seen(thing->Position2D()) > Seen(best)) best = thing->Position2D();
    return best;
}

std::unique_ptr<GamePlay> FreshGarden() {
    auto play = std::make_unique<GamePlay>();
    play->Boot();
    return play;
}

// The game in a window. A frame is what a player waits for: a step of the whole game, its picture, and the way to the
// screen.
struct Stage {
    std::unique_ptr<GamePlay> game;
    // Bound to what game points to, so game has to be declared, and thereby filled, first.
    GamePlay& play = *game;
    int frame = 0;
    WorldPoint middle;

    Stage(int width, int height, std::unique_ptr<GamePlay> garden = {})
        : game(garden ? std::move(garden) : FreshGarden()) {
        play.Watch(std::make_shared<GameWindow>());
        play.SetScreen(width, height);
        play.Wait(5);
        // Crowd counts by the zoom and the screen's shape, so both are set before it is asked.
        CameraManager::SetZoom(CameraManager::Instance().zoomMax);
        play.Frames(1);
        middle = Crowd();
        CameraManager::SetPosition(middle);
    }
    void Draw() {
        // Raised with each picture, so a move that runs before every Draw sees 0 exactly once.
        ++frame;
        play.Frames(1);
    }
};

using Move = void (*)(Stage&);

void Measure(benchmark::State& state, Move move, Stage& stage) {
    const auto draw = [&] {
        move(stage);
        stage.Draw();
    };
    // These frames take the moves' setup at frame 0 and much of what is painted for the first
    // time; the timed ones start at frame 240.
    for (int i = 0; i < 240; ++i) draw();
    std::vector<double> times;
    for (auto _ : state) {
        const auto before = std::chrono::steady_clock::now();
        draw();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - before).count());
    }
    std::ranges::sort(times);
    state.counters["half below"] = times[times.size() / 2];
    // With 200 frames this is index 190, the 191st shortest. The index stays below the size for
    // any count above 0.
    state.counters["95 % below"] = times[times.size() * 95 / 100];
    state.counters["longest"] = times.back();
    state.counters["things"] = Seen(CameraManager::Position());
}
float Swing(const Stage& stage, float frames) {
    // A full swing takes 2 pi times the given frames, about 188 for 30. At frame 0 it is 0, so a
    // move starts from the middle.
    return std::sin(float(stage.frame) / frames);
}
void Still(Stage&) {}
void Pan(Stage& stage) {
    CameraManager::SetPosition(stage.middle + Vec2{Swing(stage, 30) * 8, 0});
}
// From end to end in two seconds, where no size rests; then one in which the right ones arrive.
void Zoom(Stage& stage) {
    const CameraManager& camera = CameraManager::Instance();
    // At frame 60 the way is 0.5, and from 120 to 179 it stays at 1. Odd rounds run backwards, so
    // frame 180 goes on at zoomMax, where 179 ended, without a jump.
    const float way = std::min(1.f, float(stage.frame % 180) / 120);
    CameraManager::SetZoom(std::lerp(camera.zoomMin, camera.zoomMax, stage.frame / 180 % 2 ? 1 - way : way));
}
// A thing under the finger, over others that answer.
void Drag(Stage& stage) {
    const GridPoint from{26.5f, 5.5f};
    if (stage.frame == 0) {
        stage.play.Set("PR_A1", "26,5");
        stage.play.Set("PR_A1", "27,5");
        CameraManager::SetPosition(Board::MapGridToWorld(from));
    }
    // The factor runs from 0 to 2, so the finger lands on the thing at frame 0, then goes up to 4
    // cells along both axes and back. It isn't lifted in between.
    const GridPoint to = from + Vec2{2, 2} * (1 - std::cos(float(stage.frame) / 30));
    Input::Instance().TouchTo(1, View::ToPixels(Board::MapGridToWorld(to)));
}
// A ring of the largest puzzle, turned to and fro.
void Rings(Stage& stage) {
    if (stage.frame == 0) {
        stage.play.Set("rings", "30");
        // The panel has to be there before the lines below look it up, as they use what they find
        // without a test.
        stage.play.Wait(1);
    }
    const auto board = WidgetRoot::Find("UIPanel_RingGame/levelTran");
    const Vec2 ring = UIManager::TryGetUI<UIPanel_RingGame>()->Game().Pieces()[8].position;
    const float angle = Swing(stage, 25) * 0.7f, radius = RingButtonGame::Tuning::Now().Radius;
    Input::Instance().TouchTo(1,
                              board->centre + (ring + Vec2{std::cos(angle), std::sin(angle)} * radius) * board->unit.y);
}
// Forty animals that live beside each other.
void Zoo(Stage& stage) {
    if (stage.frame == 0) CameraManager::SetPosition(Board::MapGridToWorld({26.5f, 5.5f}));
    for (int i = 0; stage.frame == 0 && i < 40; ++i) DrawnObject::CreateInFreeCell("CR_E4", {.allowLootOrb = false});
}
// The longest list of the game, flung to its end and back; one with things that move.
void Fling(const Stage& stage) {
    Input& input = Input::Instance();
    input.mouse = {float(Screen::Instance().width) / 2, float(Screen::Instance().height) / 2};
    // One push every 40 frames, ten one way and then ten the other: frames 0 to 360 give -4,
    // frames 400 to 760 give 4.
    input.wheel = stage.frame % 40 > 0 ? 0 : stage.frame / 400 % 2 ? 4.f : -4.f;
}
// Two hundred coins on their way to the counter, all the time.
void Flights(Stage& stage) {
    EffectManager::Fly({.icon = "icon_Coins",
                        .to = "icon_Coins",
                        .count = 4,
                        .from = UIPoint(Swing(stage, 50), -0.6f),
                        .way = EffectManager::Way::Leap});
}
// Much at once: everything hops, sparks fly, and coins are on their way.
void Lively(Stage& stage) {
    if (stage.frame % 60 == 0) DevTools::Run("play hop");
    if (stage.frame % 60 == 20) Effects::Play("ConfettiBlastRainbow", stage.middle);
    if (stage.frame % 30 == 0)
        EffectManager::Fly({.icon = "icon_Coins", .to = "icon_Coins", .count = 8, .from = stage.middle});
}
// A panel opens over it and closes again, once a second.
void Panel(Stage& stage) {
    // It is open for 40 frames and gone for 20, so a run may well end while it is open.
    if (stage.frame % 60 == 0) UIManager::OpenUIPanel("UIPanel_Orders");
    if (stage.frame % 60 == 40) UIManager::CloseAllUI();
}
void LongList(Stage& stage) {
    if (stage.frame == 0) DevPages::Open("Shop");
    Fling(stage);
}
void MovingList(Stage& stage) {
    if (stage.frame == 0) DevPages::Open("Moving");
    Fling(stage);
}
// Every chain of the game on one page of the album.
void OpenAlbum() {
    std::vector<DiscoveryChain::Members> chains;
    for (const BranchDefinition* row : Table<BranchDefinition>::All()) {
        chains.push_back(DiscoveryChain::GetChainListByKeyChain(row->KeyChain));
        // A chain of seven gets 4 discovered members, 1 just discovered and 2 undiscovered, so one
        // page shows all three states.
        for (std::size_t i = 0; i < chains.back().size(); ++i)
            chains.back()[i]->DiscoveryState = i < 4    ? DiscoveryItemStateID::Discovered
                                               : i == 4 ? DiscoveryItemStateID::JustDiscoveredAndUnlockable
                                                        : DiscoveryItemStateID::Undiscovered;
    }
    using Album = UIPanel_MergePellimarBook;
    UIManager::OpenUIPanel(UIPanelDataBase::With<Album>({.pages = {{1, std::move(chains)}}}, Album::Template));
}
void Album(Stage& stage) {
    if (stage.frame == 0) OpenAlbum();
    Fling(stage);
}
void Frame(benchmark::State& state, Move move) {
    Stage stage(int(state.range(0)), int(state.range(1)));
    Measure(state, move, stage);
}
void FrameOn(std::int64_t day, benchmark::State& state, Move move) {
    Stage stage(int(state.range(0)), int(state.range(1)), ComeToOldGarden(day));
    Measure(state, move, stage);
    // Panel opens one itself, so for that move an open panel at the end is no sign of trouble.
    if (move != Panel && UIManager::HasUI()) state.SkipWithError("something covers the garden");
}
void OldFrame(benchmark::State& state, Move move) {
    FrameOn(SomeDay, state, move);
}
void BusyFrame(benchmark::State& state, Move move) {
    FrameOn(BusyDay, state, move);
}
void OldZooFrame(benchmark::State& state, Move move) {
    auto play = ComeToOldGarden();
    // The area has to change before the stage is built, as its constructor looks for the crowd
    // among the things that are there.
    play->Set("area", "Level_Zoo");
    Stage stage(int(state.range(0)), int(state.range(1)), std::move(play));
    Measure(state, move, stage);
    if (UIManager::HasUI()) state.SkipWithError("something covers the zoo");
}
#define FRAME(move) FRAME_OF(Frame, move)
// The first move after garden names the benchmark, the second passes the function. Args arrive as
// range(0) and range(1), width and height, so each use gives two benchmarks.
#define FRAME_OF(garden, move)                                                                                         \
    BENCHMARK_CAPTURE(garden, move, move)                                                                              \
        ->Args({1280, 720})                                                                                            \
        ->Args({2340, 1080})                                                                                           \
        ->Unit(benchmark::kMillisecond)                                                                                \
        ->UseRealTime()                                                                                                \
        ->MinTime(2)
FRAME(Still);
FRAME(Pan);
FRAME(Zoom);
FRAME(Drag);
FRAME(Rings);
FRAME(Zoo);
FRAME(Flights);
FRAME(LongList);
FRAME(MovingList);
FRAME(Album);
FRAME_OF(OldFrame, Still);
FRAME_OF(OldFrame, Pan);
FRAME_OF(OldFrame, Lively);
FRAME_OF(OldFrame, Panel);
FRAME_OF(BusyFrame, Still);
FRAME_OF(BusyFrame, Pan);
FRAME_OF(OldZooFrame, Still);
FRAME_OF(OldZooFrame, Pan);

// Until the album stands on the screen for the first time.
void AlbumOpens(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto stage = std::make_unique<Stage>(1280, 720);
        // The game's own first pictures pass untimed, so the time holds what the album needs:
        // setting up its chains, opening it, and two frames.
        for (int i = 0; i < 60; ++i) stage->Draw();
        state.ResumeTiming();
        OpenAlbum();
        stage->play.Frames(2);
        state.PauseTiming();
        stage.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(AlbumOpens)->Unit(benchmark::kMillisecond)->UseRealTime();

// Nothing is painted yet.
void FirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto play = FreshGarden();
        // The wait comes before a window is attached, so the timed frame is the first one that has
        // a window. Stage does it the other way round.
        play->Wait(5);
        play->Watch(std::make_shared<GameWindow>());
        state.ResumeTiming();
        play->Frames(1);
        state.PauseTiming();
        play.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(FirstPicture)->Unit(benchmark::kMillisecond)->UseRealTime();
} // namespace
