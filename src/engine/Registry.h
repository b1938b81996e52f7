#pragma once
#include "engine/Run.h"
#include <deque>
#include <string>
#include <string_view>

// A list that features enter when the game starts, each under a name of its own; it keeps the order of entering.
//     const Registry<Call> calls{"tap calls"};
//     calls.Enter("CustomCall_OrderHarvestTapped", OrderHarvest::Take);
// A second entry of the same name is an error: one of the two would be lost without a word.
template <class T> class Registry {
public:
    constexpr explicit Registry(const char* what) : what(what) {}
    void Enter(std::string name, T value) const {
        if (Find(name)) throw std::logic_error(std::string(what) + ": two are called " + name);
        all->emplace_back(std::move(name), std::move(value));
    }
    // None for a name that nobody has entered.
    const T* Find(std::string_view name) const {
        for (const auto& [known, value] : *all)
            if (known == name) return &value;
        return nullptr;
    }
    auto begin() const { return all->begin(); }
    auto end() const { return all->end(); }

private:
    const char* what;
    PerRun<std::deque<std::pair<std::string, T>>> all;
};
