#pragma once
#include <string>

// Another player's saved game takes the place of this one, to see what he sees. Whose it is, and where it is fetched,
// stands in the DebugSwitches.
class RestoreAccount {
public:
    static void GetUserDataFromFirestore();
    // {"his id": {his garden}}. False, and nothing has changed, for anything else.
    static bool Take(const std::string& answer, const std::string& id);
};
