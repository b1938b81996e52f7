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
    for (const auto& [step, work] : WorkOf(name)) Guarded(name + ", " + step, work);
}
void Moments::Demand(const std::string& name) {
    for (const auto& [step, work] : WorkOf(name)) work();
}
// A copy: the work may bring new entries.
std::vector<std::pair<std::string, std::function<void()>>> Moments::WorkOf(const std::string& name) {
    const auto* known = orders.Find(name);
    if (!known) throw std::logic_error("no moment is called " + name);
    std::vector<std::pair<std::string, std::function<void()>>> found;
    for (const std::string& step : *known)
        for (const Entry& entry : Instance().entries)
            if (entry.moment == name && entry.step == step) found.emplace_back(step, entry.work);
    return found;
}
void Moments::Check() {
    for (const Entry& entry : Instance().entries) {
        const auto* known = orders.Find(entry.moment);
        if (!known || std::ranges::find(*known, entry.step) == known->end())
            throw std::logic_error("no list names the step " + entry.step + " of " + entry.moment);
    }
}
