#pragma once
#include "engine/Run.h"
#include <string>

// What testers switch to see a feature without its usual conditions. All off for players; pages for testers set them.
struct DebugSwitches : Singleton<DebugSwitches> {
    std::string DebugFindTreasureActivity_EventName; // the score event that runs instead of the server's
    bool DebugEvent = false;                         // no waiting for the first live event
    bool DebugSettingForm = false;                   // a button for testers on the settings panel
    bool DebugSSSMine = false;                       // the special mine is offered without conditions
    bool DebugDeleteSSMine = false;                  // and may be removed before its time
    std::string DebugBuffEventName;
    // Whose saved game is fetched to look at it, and from where: the address up to his id, and what follows it. There
    // may be a key in it, so it stands in no log.
    std::string testUserPlayerUid, Test_GetUSer_HTTP1, Test_GetUSer_HTTP2;
};
