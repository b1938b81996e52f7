#pragma once
#include "engine/widgets/Views.h"

// How fast the device is, and how the game feels on a slow one.

// So many frames a second, looked at five times a second.
class TestFPS : public Label {
public:
    void Update() override;

private:
    double since = 0;
    int m_FrameUpdate = 0;
};

// Wastes time in each frame until the game runs as slowly as wished; now and then a frame takes much longer.
class LowFramerateSimulator : public Component {
public:
    float m_targetFPS = 5, m_lagSpikeEveryNSeconds = 0; // 0: none
    int Loops() const { return m_numWasterLoops; }
    float AverageFrameRate() const; // of the last ten frames
    // One step, for a frame that took so long.
    void Adjust(float frameTime);
    void Awake() override;
    void Update() override;

private:
    void WasteTime(int times) const;
    std::deque<float> m_recentFrameTimes;
    double last = 0, nextSpike = 0;
    int m_numWasterLoops = 0;
};

// Goes from area to area, and says how long each took. Once it has begun, the key N goes on.
class PerfTest_LoadScene : public Component {
public:
    static PerfTest_LoadScene& Instance();
    std::vector<std::string> _sceneList; // at first all areas
    void Awake() override;
    void GoToNextScene();
    std::string NextName() const;
    const std::string& Last() const { return said; }
    void Update() override;

private:
    std::size_t Next() const;
    int _sceneIndex = -1;
    double began = -1;
    std::string said;
};

void BuildSpeedPage(Panel& container, Rect room);
