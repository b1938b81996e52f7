#include "engine/Moments.h"
#include "engine/Guard.h"
#include "engine/Registry.h"
#include <algorithm>
#include <stdexcept>

namespace {
const Registry<std::vector<std::string>> orders{"moments"};
}

void Moments::Define(std::string moment, std::vector<std::string> steps) {
    orders.Enter(std::move(moment), std::move(steps));
}
void Moments::Enter(std::string moment, std::string step, std::function<void()> work) {
    Instance().entries.push_back({std::move(moment), std::move(step), std::move(work)});
}
void Moments::Run(const std::string& name) {
    for (const Step& step : StepsOf(name))
        for (const auto& work : step.work) Guarded(name + ", " + step.name, work);
}
void Moments::Demand(const std::string& name) {
    for (const Step& step : StepsOf(name))
        for (const auto& work : step.work) work();
}
// A copy: the work may bring new entries.
std::vector<Moments::Step> Moments::StepsOf(const std::string& name) {
    const auto* known = orders.Find(name);
    if (!known) throw std::logic_error("no moment is called " + name);
    std::vector<Step> steps;
    for (const std::string& step : *known) {
        steps.push_back({step, {}});
        for (const Entry& entry : Instance().entries)
            if (entry.moment == name && entry.step == step) steps.back().work.push_back(entry.work);
    }
    return steps;
}
void Moments::Check() {
    for (const Entry& entry : Instance().entries) {
        const auto* known = orders.Find(entry.moment);
        if (!known || !Contains(*known, entry.step))
            throw std::logic_error("no list in game/Boot.cpp names the step " + entry.step + " of " + entry.moment);
    }
}
