/*
 * Runs a call while saving is held back, lets go of the hold, and then commits.
 */
#include "persistence/CommitTogether.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"

bool CommitTogether(const std::function<bool()>& call) {
    {
        const auto together = PlayerDataPrefs::Instance().HoldSaving();
        if (!call()) return false;
    }
    Commit();
    return true;
}
