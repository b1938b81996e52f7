#pragma once
#include "engine/Run.h"
#include <string>

// What testers switch to see a feature without its usual conditions. All off for players; pages for testers set them.
struct DebugSwitches : Singleton<DebugSwitches> {
    bool DebugSettingForm = false;  // a button for testers on the settings panel
    bool DebugSSSMine = false;      // the special mine is offered without conditions
    bool DebugDeleteSSMine = false; // and goes before its time
    // Whose saved game is fetched to look at it, and from where: the address up to his id, and what follows it. There
    // may be a key in it, so it stands in no log.
    std::string testUserPlayerUid, Test_GetUSer_HTTP1, Test_GetUSer_HTTP2;
};
