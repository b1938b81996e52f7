/*
 * Checks that saves that fail are told to the player by one tip and that working ones show none.
 * The store is opened three times on the same folder: writable, read-only, and with its file cut
 * short.
 */
#include "engine/Moments.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "ui/Install.h"
#include "ui/UIManager.h"

namespace {
std::size_t Tips() {
    return UIManager::GetUIParent(UILayer::Tip).Children().size();
}
void Begin(const ProfileFolder& folder) {
    for (const char* moment : {"full load", "full save"}) Moments::Define(moment, {});
    Moments::Define("area entry", {"saved game"});
    InstallUI();
    LocalStore::Instance().Open(folder.path);
    Moments::Run("area entry");
}

TEST(SavingTips, ThePlayerHearsOnceThatNothingIsSaved) {
    ProfileFolder folder;
    Log::SetSilent(true);
    for (const bool writable : {true, false}) {
        // Declared before the run, so it is destroyed after it; the folder is writable again
        // before the file is resized below.
        std::optional<ProfileFolder::ReadOnly> closed;
        if (!writable) closed.emplace(folder);
        GameRun run;
        Begin(folder);
        SaveUtils::SetBool("x", writable);
        // Two commits in a row: a tip for each failure would make two.
        for (int i = 0; i < 2; ++i) EXPECT_EQ(Commit(), writable);
        EXPECT_EQ(Tips(), writable ? 0u : 1u);
    }
    std::filesystem::resize_file(folder.path / "progress.db", 100);
    GameRun run;
    Begin(folder);
    // The moment has already run once in Begin, so a second tip would show here.
    Moments::Run("area entry");
    EXPECT_EQ(Tips(), 1u);
    Log::SetSilent(false);
}
} // namespace
