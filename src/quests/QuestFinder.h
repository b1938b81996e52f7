#pragma once
#include "definitions/GameActionTypeID.h"
#include "engine/Hook.h"
#include "engine/Pch.h"

class DrawnObject;
class MatchObjectDefinition;

// Leads the player to where he can do something: the view glides to the nearest thing that helps, and an arrow points
// at it; or one points at a button of the main screen.
class QuestFinder {
public:
    // What a quest or a task asks for: with a thing, with any of a category, or with whatever he likes. Where nothing
    // helps, he is told what would, by a term or in general, and it says false.
    static bool Find(GameActionTypeID what, const std::string& target, const std::string& category = "",
                     std::string help = "");

    // The nearest to the middle of the screen that can be used now.
    static bool FindPrefab(const std::function<bool(const MatchObjectDefinition&)>& test);
    static bool FindPrefab(const std::string& name);
    // Its arrow stays until it is touched. Who asks again is led to the next one, while there is any.
    static bool FindPrefab(const std::string& name, const std::string& group);
    static bool FindPrefabByDrawnObjectCondition(const std::function<bool(const DrawnObject&)>& test);
    // One of a kind of which there are enough to merge.
    static bool FindCanMatchDrawnObject(int count, const std::string& category = "");
    static bool PointAtButton(const std::string& name);
    using Test = std::function<bool(const MatchObjectDefinition&)>;
    // He has won it, and only has to take it.
    inline static const Hook<bool(const Test& test)> FindPrize{[](const Test&) { return false; }};

private:
    static bool Search(GameActionTypeID what, const std::string& target, const std::string& category);
};
