#pragma once
#include "engine/Hook.h"
#include "engine/Pch.h"

class MatchObjectDefinition;

// Names in sheets that stand for a thing which is chosen when it drops: "Chest_A2" is the second chest of the family
// that the dropping thing belongs to, "character1" the first belonging of the neighbour who comes next. A real name
// stands for itself.
class ComplexDefinition {
public:
    using Definition = const MatchObjectDefinition*;

    // The name of the thing, for what drops it if that is known; empty when nothing fits.
    static std::string TryGetParsePrefabName(const std::string& name, Definition source = nullptr);
    // The same, or the name as it is written.
    static std::string TryGetParsePrefabNameSafe(const std::string& name, Definition source = nullptr);
    // Patterns for several things at once: "eventnpcfakem_2".
    static std::vector<std::string> TryGetParsePrefabNameList(const std::string& name);
    static bool HasKey(std::string_view name);

    // Features know what some patterns mean, and enter by the word before the number.
    static void SetRule(const std::string& word, std::function<Definition(int number)> rule);
    static void SetListRule(const std::string& word, std::function<std::vector<std::string>(int number)> rule);

    inline static const Hook<bool(Definition)> IsOnBoard{[](Definition) { return false; }};
    // What grows in this season in place of a crop.
    inline static const Hook<std::string(const std::string&)> InSeason{[](const std::string& name) { return name; }};
    // A crop of the player's level, by chance.
    inline static const Hook<std::string()> DropLvProduct{[] { return std::string(); }};
};
