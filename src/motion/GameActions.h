#pragma once
#include "engine/Json.h"
#include "engine/Run.h"

class Object;

// Motions that are told by data: "Config/GameActions" lists them, each with a name, a description, and steps that any
// object can go through.
//     {"name": "Beckon", "description": "Hops and turns", "loop": 3, "steps": [
//         {"do": "move", "y": 0.2, "seconds": 0.1}, {"do": "turn", "by": 20, "at": 0}, {"do": "wait", "delay": 1}]}
// A step comes after the one before, or "at" so many seconds. "loop" 0 goes on for ever, with "back" there and back.
// Steps can be lists of steps. GameActions.cpp says what else there is.
class GameActions : public Singleton<GameActions> {
public:
    GameActions();
    // None when no action bears it. Of two that share one, the first does.
    static const Json* GetActionByName(std::string_view name) { return Instance().Find("name", name); }
    // It ends with the object.
    static void Run(const Json& action, Object& object);

    // ---- Nothing uses it yet
    static const Json* GetActionByDescription(std::string_view text) { return Instance().Find("description", text); }

private:
    const Json* Find(std::string_view key, std::string_view value) const;
    Json actions;
};
