#pragma once
#include "engine/Pch.h"

// What a thing carries, by name and in order: the contents of a chest, a harvest, the cargo of a balloon.
struct LootBundle {
    std::vector<std::string> PrefabLoot;
    int originCount = 0; // how many it was filled with

    int Count() const { return int(PrefabLoot.size()); }
    bool HasLoot() const { return !PrefabLoot.empty(); }
    // It still holds everything that it was filled with.
    bool Ready() const { return originCount > 0 && originCount == Count(); }

    void AddPrefabLoot(std::string name) {
        PrefabLoot.push_back(std::move(name));
        ++originCount;
    }
    // Something more, beside its contents.
    void AddLoot(std::string name) { PrefabLoot.push_back(std::move(name)); }
    void Clear() { *this = {}; }
};
