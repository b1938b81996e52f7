/*
 * Keeps work by moment and step, and runs it in the order of steps that Define gave. Enter
 * compares no names, so work may be entered before its moment is defined; Check looks for names
 * without a list afterwards. Run and Demand share Each and differ in what an exception does: Run
 * reports it and goes on, Demand lets it through.
 */
#include "engine/Moments.h"
#include "engine/Guard.h"
#include "engine/Registry.h"
#include <algorithm>
#include <stdexcept>

namespace {
const Registry<std::vector<std::string>> orders{"moments"};

const std::vector<std::string>& OrderOf(const std::string& moment) {
    const auto* known = orders.Find(moment);
    if (!known) throw std::logic_error("no moment is called " + moment);
    return *known;
}
} // namespace

void Moments::Define(std::string moment, std::vector<std::string> steps) {
    orders.Enter(std::move(moment), std::move(steps));
}
void Moments::Enter(std::string moment, std::string step, std::function<void()> work) {
    Instance().entries[std::move(moment)][std::move(step)].push_back(std::move(work));
}
template <class Call> void Moments::Each(const std::string& moment, Call call) {
    auto& entered = Instance().entries[moment];
    for (const std::string& step : OrderOf(moment)) {
        const auto& work = entered[step];
        // The number is taken first, so work that enters more for its own step doesn't run it in
        // this pass. Growing a deque at its end spoils iterators but not references, hence the
        // index.
        for (std::size_t i = 0, n = work.size(); i < n; ++i) call(step, work[i]);
    }
}
void Moments::Run(const std::string& moment) {
    Each(moment, [&](const std::string& step, const auto& work) { Guarded(moment + ", " + step, work); });
}
void Moments::Demand(const std::string& moment) {
    Each(moment, [](const std::string&, const auto& work) { work(); });
}
std::vector<Moments::Step> Moments::StepsOf(const std::string& moment) {
    std::vector<Step> steps;
    for (const std::string& step : OrderOf(moment)) {
        const auto& work = Instance().entries[moment][step];
        // Copied, so work entered later doesn't change the list that the caller is going through.
        steps.push_back({step, {work.begin(), work.end()}});
    }
    return steps;
}
void Moments::Check() {
    for (const auto& [moment, steps] : Instance().entries)
        for (const auto& [step, work] : steps) {
            const auto* known = orders.Find(moment);
            if (!known || !Contains(*known, step))
                throw std::logic_error("no list in game/Boot.cpp names the step " + step + " of " + moment);
        }
}
