#pragma once
#include "engine/Run.h"
#include <set>
#include <string>

// What is saved here, but belongs to the device and not to the progress that is played on it: another progress leaves
// it as it is. Whoever keeps such a value names its key, once in each run.
struct DeviceKeys {
    static void Add(std::string key) { keys->insert(std::move(key)); }
    static bool Has(const std::string& key) { return keys->contains(key); }

private:
    inline static const PerRun<std::set<std::string>> keys;
};
