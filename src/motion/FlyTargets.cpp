/*
 * Keeps for each name a list of the widgets that show it, in order of preference from the back,
 * and picks the last one that is alive and active. Find and Lift both go through that choice.
 * Apart from it, a name can be held: flights share one flag, of which the table has just a weak
 * pointer, so a hold also ends when the last flight is gone.
 */
#include "motion/FlyTargets.h"
#include "ui/OpenThings.h"
#include "ui/UIManager.h"
#include <unordered_map>

namespace {
struct Shown {
    Ref<Widget> icon, whole;
};
struct Target {
    std::vector<Shown> shown; // the newest last
    std::weak_ptr<bool> held; // by all that are on their way
};
PerRun<std::unordered_map<std::string, Target>> targets;

const Shown* FindShown(const std::string& name) {
    const auto found = targets->find(name);
    if (found == targets->end()) return nullptr;
    const auto& shown = found->second.shown;
    const auto seen = std::find_if(shown.rbegin(), shown.rend(),
                                   [](const Shown& one) { return one.icon && one.icon->ActiveAndEnabled(); });
    return seen == shown.rend() ? nullptr : &*seen;
}
bool IsBelow(const Object& root, const Widget& widget) {
    for (const Object* object = &widget.GetObject(); object; object = object->Parent())
        if (object == &root) return true;
    return false;
}
} // namespace

void FlyTargets::Set(const std::string& name, Widget& icon, Widget& whole) {
    std::vector<Shown>& shown = (*targets)[name].shown;
    // Setting the same icon again moves it to the end, as the newest, instead of listing it twice.
    std::erase_if(shown, [&](const Shown& one) { return !one.icon || one.icon == &icon; });
    shown.push_back({icon, whole});
}
void FlyTargets::SetDoor(Widget& door, const std::vector<std::string>& names) {
    for (auto& [name, target] : *targets)
        std::erase_if(target.shown, [&](const Shown& one) { return one.icon == &door; });
    for (const std::string& name : names) {
        std::vector<Shown>& shown = (*targets)[name].shown;
        // At the front, as the search runs from the back: the door is found when nothing else of
        // that name is seen.
        shown.insert(shown.begin(), {door, door});
    }
}
Ref<Widget> FlyTargets::Find(const std::string& name) {
    const Shown* shown = FindShown(name);
    return shown ? shown->icon : nullptr;
}
void FlyTargets::Lift(const std::string& name, float seconds) {
    const Shown* shown = FindShown(name);
    if (!shown || !shown->whole) return;
    const Ref<ShowInTop> lifted = shown->whole->GetObject().Get<ShowInTop>();
    const bool isCovered = UIManager::HasUI() && IsBelow(UIManager::GetUIParent(UILayer::Background), *shown->whole);
    if (isCovered || (lifted && lifted->IsUp())) shown->whole->GetObject().GetOrAdd<ShowInTop>().JumpTop(seconds);
}
std::shared_ptr<bool> FlyTargets::Hold(const std::string& name) {
    Target& target = (*targets)[name];
    std::shared_ptr<bool> hold = target.held.lock();
    // Later flights join the flag that is there. Once it is set to false, IsHeld says no even
    // while some of them are still on their way.
    if (!hold) target.held = hold = std::make_shared<bool>(true);
    return hold;
}
bool FlyTargets::IsHeld(const std::string& name) {
    const auto found = targets->find(name);
    const auto held = found == targets->end() ? nullptr : found->second.held.lock();
    return held && *held;
}
