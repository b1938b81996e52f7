#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"
#include <string>
#include <vector>

// How the services of a desktop behave, so that everything which can happen on a phone can be tried. What is set stays
// set in the profile.
class ServiceSettings {
public:
    struct Row {
        std::string key, initial;
        std::vector<std::string> choices; // none: any text
        std::string meaning;
    };
    static const std::vector<Row>& All();

    static std::string Get(const std::string& key);
    static bool IsOffline() { return Get("offline") == "true"; }
    // Throws invalid_argument, with what there is, for an unknown key or value. "remote." and a key gives a remote
    // value its text, an empty one the shipped value again.
    static void Set(const std::string& key, const std::string& value);
    inline static PerRun<Signal<const std::string&>> OnChanged;
};
