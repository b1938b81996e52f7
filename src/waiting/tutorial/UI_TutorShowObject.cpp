/*
 * Runs motions by name on its object, and stops the enter motion before the out motion starts, so
 * that the two don't pull against each other.
 */
#include "waiting/tutorial/UI_TutorShowObject.h"
#include "motion/GameActions.h"

namespace {
Ref<Sequence> Run(const std::string& name, Object& object) {
    const Json* action = GameActions::GetActionByName(name);
    return action ? GameActions::Run(*action, object) : Ref<Sequence>();
}
} // namespace

void UI_TutorShowObject::RunEnterAction() {
    EnterTween_ = Run(EnterAction_, GetObject());
}
void UI_TutorShowObject::RunOutAction() {
    if (EnterTween_) EnterTween_->Kill();
    Run(OutAction_, GetObject());
}
