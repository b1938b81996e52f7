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
    auto& self = Instance();
    auto moment = std::ranges::find(self.moments, name, &Moment::name);
    if (moment == self.moments.end()) throw std::logic_error("no moment is called " + name);
    const auto steps = moment->steps; // the work may bring new entries
    for (const std::string& step : steps)
        for (std::size_t i = 0; i < self.entries.size(); ++i)
            if (self.entries[i].moment == name && self.entries[i].step == step) {
                auto work = self.entries[i].work;
                Guarded(name + ", " + step, work);
            }
}
void Moments::Check() {
    auto& self = Instance();
    for (const Entry& entry : self.entries) {
        auto moment = std::ranges::find(self.moments, entry.moment, &Moment::name);
        if (moment == self.moments.end() || std::ranges::find(moment->steps, entry.step) == moment->steps.end())
            throw std::logic_error("no list names the step " + entry.step + " of " + entry.moment);
    }
}
