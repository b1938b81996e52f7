#include "objects/TapCalls.h"
#include "engine/Registry.h"

namespace {
const Registry<TapCalls::Call> calls{"tap calls"};
}

void TapCalls::Add(const std::string& name, Call call) {
    calls.Enter(name, std::move(call));
}
void TapCalls::Run(const std::string& name, DrawnObject& tapped) {
    if (const Call* call = calls.Find(name)) (*call)(tapped);
}
