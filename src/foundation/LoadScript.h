#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"
#include <map>
#include <string>

// How much of the start lies behind. Each step weighs as much as it takes, and says which share of it is done.
class LoadScript : public Singleton<LoadScript> {
public:
    // Of all steps, and some more: the first area fills the rest of the bar.
    static constexpr float TotalLoadWeight = 66;
    static void Add(std::string step, float weight);
    // The new share takes the place of the one before.
    static void IncLoadProgress(const std::string& step, float share);
    // From 0 to 1.
    static float GetTotalLoadProgress();
    inline static const PerRun<Signal<float>> OnProgress;

private:
    struct Part {
        float weight, share = 0;
    };
    std::map<std::string, Part> steps;
};
