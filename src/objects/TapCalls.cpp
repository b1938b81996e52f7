/*
 * Runs functions by the names that stand in the rows of things: at a tap, when a thing appears and
 * when it leaves. Features enter their functions under a name; Run, RunCreated and LastCall look
 * it up when the event comes, so a function may also be entered after Install. A name that isn't
 * found does nothing.
 */
#include "objects/TapCalls.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Registry.h"

namespace {
const Registry<TapCalls::Call> calls{"tap calls"}, created{"calls of new things"};
const Registry<std::function<void(DrawnObject&, DeathReasonID)>> gone{"calls of things that leave"};

class LastCall : public ObjectPart {
public:
    void Removed() override {
        if (const auto* call = gone.Find(Thing().OriginalDefinition()->Event_DestroyedFunction))
            (*call)(Thing(), Thing().DeathReason());
    }
};
} // namespace

void TapCalls::Add(const std::string& name, Call call) {
    calls.Enter(name, std::move(call));
}
void TapCalls::Run(const std::string& name, DrawnObject& tapped) {
    if (const Call* call = calls.Find(name)) (*call)(tapped);
}

void CustomCalls::Add(const std::string& name, TapCalls::Call call) {
    created.Enter(name, std::move(call));
}
void CustomCalls::AddDestroyed(const std::string& name, std::function<void(DrawnObject&, DeathReasonID)> call) {
    gone.Enter(name, std::move(call));
}
void CustomCalls::Install() {
    DrawnObject::OnObjectSpawn->Connect(RunCreated);
    // Leaving is heard through a part, not a signal, and only kinds whose row names such a
    // function get that part.
    ObjectParts::Enter<LastCall>("LastCall", [](const auto& kind) { return !kind.Event_DestroyedFunction.empty(); });
}
void CustomCalls::RunCreated(DrawnObject& thing) {
    const MatchObjectDefinition* kind = thing.OriginalDefinition();
    if (const TapCalls::Call* call = kind ? created.Find(kind->Event_CreatedFunction) : nullptr) (*call)(thing);
}
