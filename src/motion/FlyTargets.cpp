#include "motion/FlyTargets.h"
#include <map>

namespace {
struct Target {
    Ref<Widget> widget;
    std::weak_ptr<void> held; // by all that are on their way
};
PerRun<std::map<std::string, Target>> targets;
} // namespace

void FlyTargets::Set(const std::string& name, Widget& widget) {
    (*targets)[name].widget = widget;
}
Ref<Widget> FlyTargets::Find(const std::string& name) {
    const auto found = targets->find(name);
    const bool isSeen = found != targets->end() && found->second.widget && found->second.widget->ActiveAndEnabled();
    return isSeen ? found->second.widget : nullptr;
}
std::shared_ptr<void> FlyTargets::Hold(const std::string& name) {
    Target& target = (*targets)[name];
    std::shared_ptr<void> hold = target.held.lock();
    if (!hold) target.held = hold = std::make_shared<char>();
    return hold;
}
bool FlyTargets::IsHeld(const std::string& name) {
    const auto found = targets->find(name);
    return found != targets->end() && !found->second.held.expired();
}
