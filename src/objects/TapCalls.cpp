#include "objects/TapCalls.h"

namespace {
const PerRun<std::map<std::string, TapCalls::Call>> calls;
}

void TapCalls::Add(const std::string& name, Call call) {
    if (!calls->emplace(name, std::move(call)).second) throw std::logic_error("two features answer to " + name);
}
void TapCalls::Run(const std::string& name, DrawnObject& tapped) {
    if (const auto call = calls->find(name); call != calls->end()) call->second(tapped);
}
