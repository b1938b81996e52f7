#pragma once
#include "engine/Promise.h"
#include "engine/Registry.h"
#include "engine/Signal.h"
#include <map>
#include <string>

// How much of the start lies behind. Each step weighs as much as it takes, and says which share of it is done.
class LoadScript : public Singleton<LoadScript> {
public:
    // Of all steps, and a little more: the first area fills the rest of the bar.
    static constexpr float TotalLoadWeight = 66;
    static void Add(std::string step, float weight, std::string shown = {});
    static const std::string& ShownName(const std::string& step);
    // The new share takes the place of the one before.
    static void IncLoadProgress(const std::string& step, float share);
    // From 0 to 1.
    static float GetTotalLoadProgress();
    inline static const PerRun<Signal<float>> OnProgress;

    // A step that takes time, besides the work that was entered for it: the newest sheets, the save of somebody who has
    // played elsewhere. The game waits for the promise, but no longer than that.
    struct Wait {
        std::function<Promise<>()> begin;
        float patience = 12; // seconds
    };
    inline static const Registry<Wait> waits{"waits of the start"};

private:
    struct Part {
        float weight;
        std::string shown; // its name for developers
        float share = 0;
    };
    std::map<std::string, Part> steps;
};
