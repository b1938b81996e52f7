#pragma once
#include "engine/Pch.h"

class DrawnObject;
class MatchObjectDefinition;

// Kinds of things with a behaviour of their own: chests, mines, houses. Each enters here; the first one whose test
// holds gives its class to a new thing, and everything else is a plain DrawnObject.
struct ObjectKind {
    std::string name;
    std::function<bool(const MatchObjectDefinition&)> test;
    std::function<DrawnObject&(Object&)> add;

    template <class T> static void Enter(std::string name, std::function<bool(const MatchObjectDefinition&)> test) {
        all->push_back({std::move(name), std::move(test), [](Object& to) -> DrawnObject& { return to.Add<T>(); }});
    }
    // Makes the object a thing of the board.
    static DrawnObject& AddTo(Object& object, const MatchObjectDefinition* definition);

private:
    inline static PerRun<std::vector<ObjectKind>> all;
};
