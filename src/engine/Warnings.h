#pragma once
#include "engine/Run.h"
#include <set>
#include <string>

// Whoever reports the warnings of a run hears of each text once. They are all printed, and before somebody asks for
// this only that.
class Warnings : public Singleton<Warnings> {
public:
    std::function<void(std::string_view text)> onNew;
    void Add(std::string_view text) {
        if (onNew && told.emplace(text).second) onNew(text);
    }

private:
    std::set<std::string, std::less<>> told;
};
