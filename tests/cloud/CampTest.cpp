/*
 * Plays two devices against one cloud folder: the first saves a garden there, the second visits
 * it, pokes at it and goes home. The gardens have different things on cell 27,10 and different
 * counts of wands, so the checks tell whose garden is in play. The account's files are read before
 * the visit and compared after it, which shows whether visiting wrote to them.
 */
#include "cloud/Devices.h"
#include "engine/Files.h"
#include "persistence/Player.h"
#include "tutorial/UI_TutorManager.h"

namespace {
// Maps path to content, so comparing two of these maps notices a file that was added, removed or
// rewritten.
std::map<std::string, std::string> FilesOf(const std::filesystem::path& folder) {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files[entry.path()] = Files::Read(entry.path());
    return files;
}

TEST(Camp, AnotherGardenIsSeenAndNothingInItChanges) {
    Devices devices;
    std::string account;
    devices.Play(0, [&](GamePlay& play) {
        play.Set("PR_A4", "27,10");
        play.Set("level", "6");
        play.Set("MagicWand", "3");
        QZUserModel::Player::Instance().Name = "Windmill Lane";
        Devices::SignIn(play);
        play.Wait(2);
        ServerManager::SaveNow();
        play.Wait(2);
        account = play.Value("account");
    });
    devices.Play(1, [&](GamePlay& play) {
        play.Set("PR_B2", "27,10");
        Currencies::SetCurrencyAmount(CurrencyID::Emblems, 77);
        play.Set("MagicWand", "9");
        const std::string own = play.Value("account");
        const auto folder = devices.cloud.path / account;
        const auto before = FilesOf(folder);
        ASSERT_TRUE(before.contains(folder / "player_data.json"));

        // The second tap comes while the first visit may still be loading, and must not disturb
        // it.
        for (int tap = 0; tap < 2; ++tap) play.Set("visit", account);
        play.Wait(3);
        EXPECT_EQ(Game::State(), GameStateID::InFriendCamp);
        EXPECT_EQ(play.Says("UIPanel_Camp/label_Name"), "Windmill Lane");
        EXPECT_EQ(play.Says("UIPanel_Camp/label_Level"), "6");
        EXPECT_EQ(play.At(27, 10), "PR_A4");
        EXPECT_EQ(play.Value("currencies.MagicWand"), "3") << "the fog counts his light";
        UI_TutorManager::UpdateTutorState(TutorStep::RenameGarden, true); // waits for its turn
        UI_TutorManager::SetAutoStartTutor(TutorStep::RenameGarden);
        play.DragCell(27, 10, 29, 7);
        play.TapCell(27, 10);
        play.Wait(60);
        EXPECT_EQ(play.At(27, 10), "PR_A4") << "nobody touches his things";
        EXPECT_FALSE(UI_TutorManager::IsTutoring());
        // Commit answers false during a visit, so the other garden isn't stored over his own.
        EXPECT_FALSE(Commit());

        play.Tap("UIPanel_Camp/btn_Home");
        play.Wait(2);
        EXPECT_EQ(play.At(27, 10), "PR_B2");
        EXPECT_EQ(Coins(), 77);
        EXPECT_EQ(play.Value("currencies.MagicWand"), "9");
        EXPECT_EQ(play.Value("account"), own);
        EXPECT_EQ(FilesOf(folder), before);

        // An account that doesn't exist leaves him in his own level.
        play.Set("visit", "nobody");
        play.Wait(2);
        EXPECT_EQ(Game::State(), GameStateID::InLevel);
    });
}
} // namespace
