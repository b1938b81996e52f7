#include "engine/Moments.h"
#include "engine/Guard.h"
#include <algorithm>
#include <stdexcept>

void Moments::Define(std::string moment, std::vector<std::string> steps) {
    Instance().moments.push_back({std::move(moment), std::move(steps)});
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
    auto& self = Instance();
    const auto moment = std::ranges::find(self.moments, name, &Moment::name);
    if (moment == self.moments.end()) throw std::logic_error("no moment is called " + name);
    std::vector<std::pair<std::string, std::function<void()>>> found;
    for (const std::string& step : moment->steps)
        for (const Entry& entry : self.entries)
            if (entry.moment == name && entry.step == step) found.emplace_back(step, entry.work);
    return found;
}
void Moments::Check() {
    auto& self = Instance();
    for (const Entry& entry : self.entries) {
        auto moment = std::ranges::find(self.moments, entry.moment, &Moment::name);
        if (moment == self.moments.end() || std::ranges::find(moment->steps, entry.step) == moment->steps.end())
            throw std::logic_error("no list names the step " + entry.step + " of " + entry.moment);
    }
}
