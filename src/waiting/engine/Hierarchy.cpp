/*
 * Looks through a tree of objects by name, and destroys the direct children of one. Both searches
 * share Find(), which goes depth first, takes a child before those below it, and stops once its
 * callback returns true: GetChildByName() does so at the first match, GetChildrenByName() never
 * does.
 */
#include "waiting/engine/Hierarchy.h"

namespace {
std::string_view WithoutClone(std::string_view name) {
    constexpr std::string_view clone = "(Clone)";
    return name.ends_with(clone) ? name.substr(0, name.size() - clone.size()) : name;
}
// Whether somebody wants no more.
bool Find(const Object& below, std::string_view name, bool recursion, const std::function<bool(Object&)>& take) {
    for (Object* child : below.Children()) {
        // Whatever lies below a destroyed child is passed over with it.
        if (child->Destroyed()) continue;
        // One suffix is cut from either name: "Tree(Clone)" matches "Tree", but
        // "Tree(Clone)(Clone)" doesn't.
        if (WithoutClone(child->Name()) == WithoutClone(name) && take(*child)) return true;
        if (recursion && Find(*child, name, true, take)) return true;
    }
    return false;
}
} // namespace

Ref<Object> GetChildByName(const Object& below, std::string_view name, bool recursion) {
    Ref<Object> found;
    Find(below, name, recursion, [&](Object& child) {
        found = child;
        return true;
    });
    return found;
}
std::vector<Ref<Object>> GetChildrenByName(const Object& below, std::string_view name, bool recursion) {
    std::vector<Ref<Object>> found;
    Find(below, name, recursion, [&](Object& child) {
        found.push_back(child);
        return false;
    });
    return found;
}
void DestoryAllChildren(Object& of, float delay, const std::function<bool(const Object&)>& check) {
    for (Object* child : of.Children()) {
        // The check is asked now, not when the delay is over.
        if (child->Destroyed() || (check && !check(*child))) continue;
        const auto end = [child] { Scene::Instance().Destroy(*child); };
        if (delay > 0)
            Tweens::After(*child, delay, end);
        else
            end();
    }
}
