/*
 * Measures the speed of the game and slows it down on purpose. TestFPS counts frames,
 * LowFramerateSimulator burns time in each frame and corrects the amount by how long the last one
 * took, and PerfTest_LoadScene times the way from one area to the next. BuildSpeedPage puts them
 * on one page. It looks the simulator up by name at each use and keeps no pointer, because the
 * speed buttons destroy it and make a new one.
 */
#include "devtools/Diagnostics.h"
#include "definitions/LevelData.h"
#include "engine/Input.h"
#include "engine/Random.h"
#include "engine/widgets/Controls.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"
#include <numeric>

void TestFPS::Update() {
    constexpr double often = 0.2;
    const double now = Clock::Elapsed();
    ++m_FrameUpdate;
    // Until the time is up the frames are only counted. 12 frames in 0.2 seconds then give 60.00;
    // the real time that passed is the divisor, so a late look does not falsify it.
    if (now - since < often) return;
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", m_FrameUpdate / (now - since));
    SetText(text);
    since = now;
    m_FrameUpdate = 0;
}

void LowFramerateSimulator::Awake() {
    GetObject().Keep();
    // Without this the first frame would seem to have lasted since the clock began.
    last = Clock::Elapsed();
}
void LowFramerateSimulator::Update() {
    const double now = Clock::Elapsed();
    // The length of the frame just past sets the loops for this one. The exchange also moves the
    // mark, so no time is counted twice.
    Adjust(float(now - std::exchange(last, now)));
    WasteTime(1);
    // Zero means that no spike is planned. After switching on, the first pass only sets a time,
    // and the first spike comes a full interval later.
    if (m_lagSpikeEveryNSeconds <= 0) nextSpike = 0;
    if (m_lagSpikeEveryNSeconds <= 0 || now < nextSpike) return;
    constexpr int spike = 60;
    // This comes on top of the normal waste: 61 times the loops in one frame. With no loops a
    // spike costs nothing.
    if (nextSpike > 0) WasteTime(spike);
    nextSpike = now + m_lagSpikeEveryNSeconds;
}
float LowFramerateSimulator::AverageFrameRate() const {
    const float all = std::accumulate(m_recentFrameTimes.begin(), m_recentFrameTimes.end(), 0.f);
    // The number of frames over their total time: ten of 0.05 seconds give 20. Before the first
    // frame there is nothing to divide by, and it says 60.
    return all > 0 ? float(m_recentFrameTimes.size()) / all : 60;
}
void LowFramerateSimulator::Adjust(float frameTime) {
    constexpr std::size_t kept = 10;
    if (m_recentFrameTimes.size() == kept) m_recentFrameTimes.pop_front();
    m_recentFrameTimes.push_back(frameTime);
    constexpr int step = 10000;
    constexpr float allowed = 0.03f;
    // How far the speed is off, as a share of the target. At a target of 30, a frame of 0.02
    // seconds is 50 a second, so +0.67 and 10000 loops more; one of 0.05 seconds is 20 a second,
    // so -0.33 and 10000 fewer, but not below zero. Within three hundredths nothing changes, which
    // keeps the number from swinging. The lower limit on the time avoids a division by zero.
    const float off = 1 / std::max(frameTime, 0.0001f) / m_targetFPS - 1;
    if (std::abs(off) > allowed) m_numWasterLoops = std::max(0, m_numWasterLoops + (off > 0 ? step : -step));
}
void LowFramerateSimulator::WasteTime(int times) const {
    for (int i = 0; i < times * m_numWasterLoops; ++i) Random::Looks().Next();
}

PerfTest_LoadScene& PerfTest_LoadScene::Instance() {
    static PerRun<Ref<PerfTest_LoadScene>> instance;
    // Made at the first call, and again whenever the reference has become empty.
    if (!*instance) {
        *instance = Scene::Instance().Create("PerfTest_LoadScene").Add<PerfTest_LoadScene>();
        (*instance)->GetObject().Keep();
    }
    return **instance;
}
void PerfTest_LoadScene::Awake() {
    for (const LevelData* area : Table<LevelData>::All()) _sceneList.push_back(area->LevelID);
}
std::size_t PerfTest_LoadScene::Next() const {
    // From the start value -1 this gives 0. With three areas the order is 0, 1, 2 and then 0
    // again. For an empty list it gives 0 too, so callers check for that before they index.
    const auto next = std::size_t(_sceneIndex + 1);
    return next < _sceneList.size() ? next : 0;
}
std::string PerfTest_LoadScene::NextName() const {
    return _sceneList.empty() ? "" : Text::Replace(_sceneList[Next()], "perftest_", "");
}
void PerfTest_LoadScene::GoToNextScene() {
    if (_sceneList.empty()) return;
    _sceneIndex = int(Next());
    const std::string& next = _sceneList[std::size_t(_sceneIndex)];
    Log::Information("Loading scene: " + next);
    // Set before the load is asked for, so that the whole of it counts. From here until Update
    // sees the level running, this is not negative, which marks a load under way.
    began = Clock::Elapsed();
    Game::LoadLevel(next);
}
void PerfTest_LoadScene::Update() {
    const std::string& typed = Input::Instance().typed;
    // The key works only after the button has been used once, not during a load, and not while
    // somebody types into a field.
    if (_sceneIndex >= 0 && began < 0 && (typed == "n" || typed == "N") && !TextInput::Focused()) GoToNextScene();
    if (began < 0 || Game::State() != GameStateID::InLevel) return;
    // The exchange puts the mark back to -1, so each load is reported once. 1.25 seconds become
    // 1250.
    const auto took = std::to_string(std::lround((Clock::Elapsed() - std::exchange(began, -1)) * 1000));
    Log::Information("  >> scene load time: " + took);
    said = "Time to load " + Game::CurrentLevelID() + ": " + took + " ms";
}

void BuildSpeedPage(Panel& container, Rect room) {
    const std::vector<Rect> lines = room.Middle(room.Width(), 720).Rows(6, Skin::Cards);
    container.Add<TestFPS>("FPS_Text", lines[0]).caption.style = Skin::Dark(76);
    const auto running = [] {
        const auto object = UIManager::CommonUIRoot().GetObject().Find("LowFramerateSimulator");
        return object ? object->Get<LowFramerateSimulator>() : nullptr;
    };
    const auto slow = [running](float target) {
        // The old one goes at once, before a new one of the same name is added; otherwise the
        // search by name could find the wrong one. A target of 0 leaves none. Spikes have to be
        // switched on again, as the new one starts without them.
        if (const auto one = running()) Scene::Instance().DestroyNow(one->GetObject());
        if (target > 0)
            UIManager::CommonUIRoot()
                .GetObject()
                .AddChild("LowFramerateSimulator")
                .Add<LowFramerateSimulator>()
                .m_targetFPS = target;
    };
    const std::vector<Rect> speeds = lines[1].Middle(1200, 84).Columns(4, Skin::Cards);
    constexpr std::pair<const char*, float> targets[] = {{"As it is", 0}, {"30", 30}, {"15", 15}, {"5", 5}};
    for (std::size_t i = 0; i < speeds.size(); ++i)
        container.Add<PushButton>("btn_" + std::string(targets[i].first), speeds[i], Look::Sky, targets[i].first)
            .onClick = [slow, target = targets[i].second] { slow(target); };
    container.Add<PushButton>("btn_Spikes", lines[2].Middle(500, 84), Look::Sun, "Lag spikes").onClick = [running] {
        constexpr float often = 5; // seconds
        // Does nothing while no simulator runs, for the spikes are made of its loops.
        if (const auto one = running()) one->m_lagSpikeEveryNSeconds = one->m_lagSpikeEveryNSeconds > 0 ? 0 : often;
    };
    container
        .Add<Reading>("m_labels", lines[3],
                      [running]() -> std::string {
                          const auto one = running();
                          if (!one) return "";
                          char text[120];
                          std::snprintf(text, sizeof text, "Target %g, now %.1f, %d loops, %s", one->m_targetFPS,
                                        one->AverageFrameRate(), one->Loops(),
                                        one->m_lagSpikeEveryNSeconds > 0 ? "with spikes" : "no spikes");
                          return text;
                      })
        .caption.style = Skin::Dark(Skin::Value);
    container
        .Add<PushButton>("btn_NextScene", lines[4].Middle(700, 84), Look::Leaf,
                         "Next: " + PerfTest_LoadScene::Instance().NextName())
        .onClick = [] { PerfTest_LoadScene::Instance().GoToNextScene(); };
    container.Add<Reading>("_textStopwatch", lines[5], [] { return PerfTest_LoadScene::Instance().Last(); })
        .caption.style = Skin::Dark(Skin::Value);
}
