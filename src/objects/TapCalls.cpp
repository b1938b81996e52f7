#include "objects/TapCalls.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Registry.h"

namespace {
const Registry<TapCalls::Call> calls{"tap calls"}, created{"calls of new things"};
}

void TapCalls::Add(const std::string& name, Call call) {
    calls.Enter(name, std::move(call));
}
void TapCalls::Run(const std::string& name, DrawnObject& tapped) {
    if (const Call* call = calls.Find(name)) (*call)(tapped);
}

void CustomCalls::Add(const std::string& name, TapCalls::Call call) {
    created.Enter(name, std::move(call));
}
void CustomCalls::RunCreated(DrawnObject& thing) {
    const MatchObjectDefinition* kind = thing.OriginalDefinition();
    if (const TapCalls::Call* call = kind ? created.Find(kind->Event_CreatedFunction) : nullptr) (*call)(thing);
}
