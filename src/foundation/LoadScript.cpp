/*
 * Sums the weighted shares of the start's steps and tells listeners the new total when a known
 * step reports.
 */
#include "foundation/LoadScript.h"

void LoadScript::Add(std::string step, float weight, std::string shown) {
    if (shown.empty()) shown = step;
    // A step that is already there keeps its weight, name and share.
    Instance().steps.emplace(std::move(step), Part{weight, std::move(shown)});
}
const std::string& LoadScript::ShownName(const std::string& step) {
    // at throws for a step that was never added.
    return Instance().steps.at(step).shown;
}
void LoadScript::IncLoadProgress(const std::string& step, float share) {
    const auto known = Instance().steps.find(step);
    if (known == Instance().steps.end()) return Log::Error("Script not present in LoadScript: " + step);
    known->second.share = share;
    OnProgress->Raise(GetTotalLoadProgress());
}
float LoadScript::GetTotalLoadProgress() {
    float sum = 0;
    for (const auto& [step, part] : Instance().steps) sum += part.weight * part.share;
    return sum / TotalLoadWeight;
}
