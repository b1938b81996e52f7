#include "devtools/Diagnostics.h"
#include "definitions/LevelData.h"
#include "engine/Random.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

void TestFPS::Update() {
    constexpr double often = 0.2;
    const double now = Clock::Elapsed();
    ++m_FrameUpdate;
    if (now - since < often) return;
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", m_FrameUpdate / (now - since));
    SetText(text);
    since = now;
    m_FrameUpdate = 0;
}

void LowFramerateSimulator::Awake() {
    GetObject().Keep();
    last = Clock::Elapsed();
}
void LowFramerateSimulator::Update() {
    const double now = Clock::Elapsed();
    Adjust(float(now - std::exchange(last, now)));
    WasteTime(1);
    if (m_lagSpikeEveryNSeconds <= 0 || now < nextSpike) return;
    constexpr int spike = 60;
    if (nextSpike > 0) WasteTime(spike);
    nextSpike = now + m_lagSpikeEveryNSeconds;
}
void LowFramerateSimulator::Adjust(float frameTime) {
    constexpr int step = 10000;
    constexpr float allowed = 0.03f;
    const float off = 1 / std::max(frameTime, 0.0001f) / m_targetFPS - 1;
    if (std::abs(off) > allowed) m_numWasterLoops = std::max(0, m_numWasterLoops + (off > 0 ? step : -step));
}
void LowFramerateSimulator::WasteTime(int times) const {
    for (int i = 0; i < times * m_numWasterLoops; ++i) Random::Looks().Next();
}

PerfTest_LoadScene& PerfTest_LoadScene::Instance() {
    static PerRun<Ref<PerfTest_LoadScene>> instance;
    if (!*instance) {
        *instance = Scene::Instance().Create("PerfTest_LoadScene").Add<PerfTest_LoadScene>();
        (*instance)->GetObject().Keep();
    }
    return **instance;
}
void PerfTest_LoadScene::GoToNextScene() {
    const auto& all = Table<LevelData>::All();
    _sceneIndex = (_sceneIndex + 1) % int(all.size());
    const std::string& next = all[std::size_t(_sceneIndex)]->LevelID;
    Log::Information("Loading scene: " + next);
    began = Clock::Elapsed();
    Game::LoadLevel(next);
}
void PerfTest_LoadScene::Update() {
    if (began < 0 || Game::State() != GameStateID::InLevel) return;
    const auto took = std::to_string(std::lround((Clock::Elapsed() - std::exchange(began, -1)) * 1000));
    Log::Information("  >> scene load time: " + took);
    said = "Time to load " + Game::CurrentLevelID() + ": " + took + " ms";
}

void BuildSpeedPage(Panel& container, Rect room) {
    const std::vector<Rect> lines = room.Middle(room.Width(), 600).Rows(4, Skin::Cards);
    container.Add<TestFPS>("FPS_Text", lines[0]).caption.style = Skin::Dark(76);
    const auto slow = [](float target) {
        Object& root = UIManager::CommonUIRoot().GetObject();
        if (const auto running = root.Find("LowFramerateSimulator")) Scene::Instance().DestroyNow(*running);
        if (target > 0) root.AddChild("LowFramerateSimulator").Add<LowFramerateSimulator>().m_targetFPS = target;
    };
    const std::vector<Rect> speeds = lines[1].Middle(1200, 84).Columns(4, Skin::Cards);
    constexpr std::pair<const char*, float> targets[] = {{"As it is", 0}, {"30", 30}, {"15", 15}, {"5", 5}};
    for (std::size_t i = 0; i < speeds.size(); ++i)
        container.Add<PushButton>("btn_" + std::string(targets[i].first), speeds[i], Look::Sky, targets[i].first)
            .onClick = [slow, target = targets[i].second] { slow(target); };
    container.Add<PushButton>("btn_NextScene", lines[2].Middle(500, 84), Look::Leaf, "Next area").onClick = [] {
        PerfTest_LoadScene::Instance().GoToNextScene();
    };
    container.Add<Reading>("_textStopwatch", lines[3], [] { return PerfTest_LoadScene::Instance().Last(); })
        .caption.style = Skin::Dark(Skin::Value);
}
