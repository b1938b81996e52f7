#pragma once
#include <string>

// The home garden as early versions of the game saved it: other streams, under keys of their own. What lies there is
// read, never written over.
class OldHome {
public:
    // Makes a record of today's form, if there is an old one. False when that can't be read whole.
    static bool CheckOldHomeDataConvert(const std::string& level);
    // Sets aside what lies there.
    static void Clear();
};
