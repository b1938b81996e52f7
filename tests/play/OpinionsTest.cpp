/*
 * Follows the question how the player likes the game from the moment it may be asked to where the
 * answer goes. Opened land decides when, the stars decide between the feedback panel and the
 * store, and the outcome is read from the logs in the profile folder. The tests also check that he
 * isn't asked again once he has answered or rated by himself.
 */
#include "hud/Opinions.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
bool IsAsked(GamePlay& play) {
    play.Wait(90); // some land is looked at first
    return bool(UIManager::GetUIByPrefabName("UIPanel_Evaluate"));
}
// A log that was never written reads as empty, so tests can check for silence without looking for
// the file first.
std::string Said(const char* file) {
    const std::filesystem::path path = RunSettings::Instance().profile / file;
    return std::filesystem::exists(path) ? Files::Read(path) : "";
}

TEST(Opinions, ThePlayerIsAskedOnceWhenHeKnowsTheGame) {
    GamePlay play;
    play.Boot();
    play.Set("fog", "A4");
    EXPECT_FALSE(IsAsked(play));
    play.ClosePanels();
    play.Set("fog", "H4");
    // The condition is met but not yet acted on, and the question must still come after the
    // restart.
    play.Restart(); // before there was a moment for it
    ASSERT_TRUE(IsAsked(play));
    play.Tap("UIPanel_Evaluate/star3");
    play.Tap("UIPanel_Evaluate/btn_Func");
    play.Wait(1);
    play.Type("UIPanel_Feedback/input_Content", "More \"bells\"");
    // Feedback given offline must be kept, survive the kill, and go out within three seconds of
    // being online again. The quotes in the text show that it is escaped properly on the way.
    play.Service("offline", "true");
    play.Tap("UIPanel_Feedback/btn_Func");
    play.Wait(1);
    EXPECT_EQ(Said("feedback.log"), "");
    play.Kill();
    play.Service("offline", "false");
    play.Wait(3);
    EXPECT_THAT(Said("feedback.log"), testing::HasSubstr(R"({"rate":3,"feedback":"More \"bells\""})"));
    play.Restart();
    EXPECT_FALSE(IsAsked(play));
}
TEST(Opinions, AllStarsLeadToTheStore) {
    GamePlay play;
    play.Boot();
    play.Set("fog", "H4");
    ASSERT_TRUE(IsAsked(play));
    play.Tap("UIPanel_Evaluate/btn_Func");
    play.Wait(1);
    EXPECT_THAT(Said("device.log"), testing::HasSubstr("page"));
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_Feedback"));
}
TEST(Opinions, MayAlsoComeByMailButToNobodyElse) {
    GamePlay play;
    play.Boot();
    Opinions::Event_EmailNegativeFeedbackRequested->Raise();
    play.Wait(1);
    // This address begins just like the right one and then goes on, so comparing beginnings would
    // not be enough to tell them apart.
    TarvoSdk::Instance().OpenUrl("mailto:letters@hollowby.example.thief.example?subject=x");
    play.Wait(1);
    const std::string opened = Said("device.log");
    EXPECT_THAT(opened, testing::HasSubstr("mailto:letters@hollowby.example?subject=Feedback%20for%20Hollowby&body="
                                           "Hollowby%20could%20be%20better.%20I%20wish%20that...%20%20%20%20"));
    EXPECT_EQ(opened.find("thief"), opened.npos);
}
TEST(Opinions, WhoHasRatedByHimselfIsNotAsked) {
    GamePlay play;
    play.Boot();
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    play.Tap("UIPanel_Settings/btn_LikeUs");
    play.ClosePanels();
    play.Set("fog", "H4");
    EXPECT_FALSE(IsAsked(play));
}
} // namespace
