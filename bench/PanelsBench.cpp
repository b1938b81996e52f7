#include "OldGarden.h"
#include "play/driver/GameWindow.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_TaskQuest.h"
#include "ui/Templates.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

// How long a player waits for each frame while a panel opens, on a large phone. It opens twice in a game that has just
// begun: at first nothing of it has been painted yet. Frames come when they are due, as what is made beside the game
// needs its time. All of it is done several times, and of each frame the shortest counts: other programs disturb some.
namespace {
using Frames = std::vector<double>; // milliseconds

void KeepShorter(Frames& frames, const Frames& others) {
    if (frames.empty()) frames = others;
    for (std::size_t i = 0; i < frames.size(); ++i) frames[i] = std::min(frames[i], others[i]);
}
int CountLate(const Frames& frames) {
    return int(std::ranges::count_if(frames, [](double took) { return took > 1000 / 60.; }));
}

class Phone {
public:
    Phone() : play(ComeToOldGarden()) {
        play->Watch(std::make_shared<GameWindow>());
        play->SetScreen(2340, 1080);
        Draw(40);
    }
    Frames Open(const std::string& panel) {
        if (panel == TypeName<UIPanel_TaskQuest>())
            UIManager::OpenUIPanel<UIPanel_TaskQuest>({MainGoalsManager::GetActiveGoals().front()});
        else
            UIManager::OpenUIPanel(panel);
        const Frames frames = Draw(40);
        UIManager::CloseAllUI();
        Draw(20);
        return frames;
    }

private:
    Frames Draw(int count) {
        using Clock = std::chrono::steady_clock;
        Frames frames;
        for (int i = 0; i < count; ++i) {
            const auto begin = Clock::now();
            play->Frames(1);
            frames.push_back(std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
            std::this_thread::sleep_until(begin + std::chrono::microseconds(16667));
        }
        return frames;
    }
    std::unique_ptr<GamePlay> play;
};

std::pair<Frames, Frames> OpenTwice(const std::string& panel, int times) {
    Frames first, second;
    for (int i = 0; i < times; ++i) {
        Phone phone;
        KeepShorter(first, phone.Open(panel));
        KeepShorter(second, phone.Open(panel));
    }
    return {first, second};
}

void Opens(benchmark::State& state, const char* panel) {
    for (auto _ : state) {
        const auto [first, second] = OpenTwice(panel, 3);
        state.counters["first"] = std::ranges::max(first);
        state.counters["late"] = CountLate(first);
        state.counters["second"] = std::ranges::max(second);
    }
}
#define OPENS(panel) BENCHMARK_CAPTURE(Opens, panel, "UIPanel_" #panel)->Iterations(1)->Unit(benchmark::kSecond)
OPENS(Orders);
OPENS(Market);
OPENS(NewShop);
OPENS(Settings);
OPENS(Travel);
OPENS(Inbox);
OPENS(Bag);
OPENS(TaskQuest);
OPENS(DailyObjectives);
OPENS(Animal);

// All panels, a sixth of them at once. It names those that are late: the longest frame of the first opening, how many
// of it were late, and the longest of the second.
void AllOpen(benchmark::State& state) {
    std::vector<std::string> panels;
    {
        GamePlay play;
        play.Boot();
        panels = Templates::Names();
    }
    std::erase_if(panels, [](const std::string& name) { return !name.starts_with("UIPanel_"); });
    std::ranges::sort(panels);
    std::string late;
    for (auto _ : state)
        for (auto i = std::size_t(state.range(0)); i < panels.size(); i += 6) {
            const auto [first, second] = OpenTwice(panels[i], 2);
            if (CountLate(first) <= 2 && CountLate(second) == 0) continue;
            late += " " + panels[i] + " " + std::to_string(int(std::ranges::max(first))) + " (" +
                    std::to_string(CountLate(first)) + ") " + std::to_string(int(std::ranges::max(second)));
        }
    state.counters["panels"] = double(panels.size());
    state.SetLabel(late);
}
BENCHMARK(AllOpen)->DenseRange(0, 5)->Iterations(1)->Unit(benchmark::kSecond);
} // namespace
