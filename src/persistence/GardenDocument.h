#pragma once
#include "engine/Json.h"

// All that belongs to the garden that is played, as the cloud keeps it: the player's own collection, and in one member
// the flags and counters with keys of their own.
class GardenDocument {
public:
    static Json Write();
    // Each record has a sum beside it, so nobody plays on with half of one. Again, when something was changed after
    // Write.
    static void Seal(Json& document);
    // Also one of an older version, which knows nothing of sums.
    static bool IsIntact(const Json& document);
    // For ReplaceProgress, when all of the garden before has made room.
    static void Restore(const Json& document);
    // When the game starts: older versions knew less of what belongs to a garden.
    static void Tidy();
    // Older versions wrote documents without it.
    static bool HasOtherKeys(const Json& document) { return document.Find(OtherKeys) != nullptr; }

private:
    static constexpr const char *OtherKeys = "other_keys", *Sums = "sums";
    static void TakeOtherKeys();
};
