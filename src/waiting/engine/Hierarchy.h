#pragma once
#include "engine/Object.h"

// For who looks through a tree of objects; nothing uses these yet.

// The first child of a name, or all of them, in the order of the tree; with the recursion those below them, too.
// "(Clone)" counts for nothing.
Ref<Object> GetChildByName(const Object& below, std::string_view name, bool recursion);
std::vector<Ref<Object>> GetChildrenByName(const Object& below, std::string_view name, bool recursion);
// After some seconds; all children, or those that pass the check.
void DestoryAllChildren(Object& of, float delay = 0, const std::function<bool(const Object&)>& check = {});

// Those components that pass a check. Below an object that the other one turns down nobody looks any further; it gets
// none where an object has no such component.
template <class T>
void GetComponentsInChildrenByRecursion(const Object& object, std::vector<Ref<T>>& found, bool includeSelf,
                                        const std::function<bool(const T&)>& add = {},
                                        const std::function<bool(const Ref<T>&)>& goesOn = {}) {
    if (includeSelf) {
        const Ref<T> mine = object.Get<T>();
        if (mine && (!add || add(*mine))) found.push_back(mine);
        if (goesOn && !goesOn(mine)) return;
    }
    for (const Object* child : object.Children())
        if (!child->Destroyed()) GetComponentsInChildrenByRecursion<T>(*child, found, true, add, goesOn);
}
