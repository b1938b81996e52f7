#pragma once
#include "engine/Pch.h"

// A price, or a number of things: "Coins,50", "A4,2".
struct PrefabItem {
    std::string name;
    int num = 0;

    PrefabItem() = default;
    PrefabItem(std::string name, int num) : name(std::move(name)), num(num) {}
    // "name,count"; any other text gives nothing.
    explicit PrefabItem(std::string_view cell);

    explicit operator bool() const { return !name.empty(); }
    bool operator==(const PrefabItem&) const = default;
};
