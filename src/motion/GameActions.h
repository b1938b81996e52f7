#pragma once
#include "engine/Json.h"
#include "engine/Sequence.h"

// Motions that are told by data: "Config/GameActions" lists them, each with a name, a description, and steps that any
// object can go through.
//     {"name": "Beckon", "description": "Hops and turns", "loop": 3, "steps": [
//         {"do": "move", "y": 0.2, "seconds": 0.1}, {"do": "turn", "by": 20, "at": 0}, {"do": "wait", "delay": 1}]}
// A step comes after the one before, or "at" so many seconds. Its "ease" is a number, or a "curve" of times and values
// from 0 to 1. Steps can be lists of steps. "loop" 0 goes on for ever, with "back" there and back. GameActions.cpp says
// what else there is.
class GameActions : public Singleton<GameActions> {
public:
    GameActions();
    // None when no action bears it. Of two that share one, the first does.
    static const Json* GetActionByName(std::string_view name) { return Instance().Find("name", name); }
    // It ends with the object, or when somebody kills what he gets here. Another motion may follow: it waits until
    // then, and is killed with this one.
    static Ref<Sequence> Run(const Json& action, Object& object, Sequence* next = nullptr);

    // What a step can do: made from its data when its turn comes, it is told from 0 to 1 how far it is.
    struct Kind {
        std::string label; // for whoever reads the debug line
        std::function<Sequence::Step<Object>(const Json& step)> make;
        float seconds = 0; // unless the step says how long it takes
    };
    // In place of the one of that name, if there is one.
    static void RegistGameAction(const std::string& name, Kind kind) { Instance().kinds[name] = std::move(kind); }
    static const std::map<std::string, Kind, std::less<>>& GetRegistGameActionCreateDic() { return Instance().kinds; }

    // ---- Nothing uses these yet
    static const Json* GetActionByDescription(std::string_view text) { return Instance().Find("description", text); }
    static bool IsActionNameNotRegisted(std::string_view name) { return !GetActionByName(name); }
    static bool IsActionDescriptionNotRegisted(std::string_view text) { return !GetActionByDescription(text); }
    static std::vector<std::string> GetAllActionsDescription();
    // For this run. False when its name or its description is taken.
    static bool AddGameAction(const std::string& name, const std::string& description, const Json& steps);
    static void DeleteGameActionByName(std::string_view name) { Instance().Delete("name", name); }
    static void DeleteGameActionByDescription(std::string_view text) { Instance().Delete("description", text); }
    // A line about a step: green when it can be done.
    static std::string GetDebugInfo(const Json& step);

private:
    const Json* Find(std::string_view key, std::string_view value) const;
    void Delete(std::string_view key, std::string_view value);
    std::vector<Json> actions;
    std::map<std::string, Kind, std::less<>> kinds;
};
