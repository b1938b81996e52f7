#pragma once
#include "engine/Json.h"
#include "engine/Registry.h"
#include <functional>

// What testers can do to the game, and see of it, besides playing. Features enter it in their Install.cpp:
//     DevTools::AddCommand("Coins", "so many there are", [](int amount) { ... });
//     DevTools::AddState("orders", [] { return OrderPage::Count(); });
//     DevTools::AddPlace("zoo", "the first animals are there", {"home", "level 12", "area Level_Zoo"});
// Whoever plays by steps finds it here, and so does the testers' console. Nothing of it runs until somebody asks.
class DevTools {
public:
    struct Command {
        std::string help;
        // It takes nothing, a whole number, a text, or a text and a number, and throws when it can't be done.
        std::variant<std::function<void()>, std::function<void(int)>, std::function<void(const std::string&)>,
                     std::function<void(const std::string&, int)>>
            call;
    };
    inline static const Registry<Command> commands{"testers' commands"};
    static void AddCommand(std::string name, std::string help, decltype(Command::call) call) {
        commands.Enter(std::move(name), {std::move(help), std::move(call)});
    }
    // "Coins 500". The name counts however it is written.
    static void Run(std::string_view line);

    // A member of what is told of the game.
    static void AddState(std::string name, std::function<Json()> tell);
    static Json State();
    static Json State(std::string_view member);

    // Where a game may begin. The way there, from a new player's first moment, is made of commands, and of places that
    // lie on it.
    struct Place {
        std::string help;
        std::vector<std::string> way;
    };
    inline static const Registry<Place> places{"places to begin"};
    static void AddPlace(std::string name, std::string help, std::vector<std::string> way) {
        places.Enter(std::move(name), {std::move(help), std::move(way)});
    }
    // The commands alone. Throws for a name that no place has.
    static std::vector<std::string> WayTo(std::string_view place);
};
