/*
 * Drives the whole game through GamePlay, which plays the part of the player, the store and the
 * server, and checks the panels, icons and gems that come of a promotion. Each test boots its own
 * game, feeds it values and then reads the UI, the log or Activity_CrossPromotion. Where a panel
 * has to open or close by itself, a wait must come between the cause and the check.
 */
#include "bridge/TarvoSdkListener.h"
#include "engine/Files.h"
#include "engine/Screen.h"
#include "engine/widgets/Lists.h"
#include "hud/MainScreen.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Button = "UIPanel_CrossPromotion/btn_ok";

TEST(OtherGames, GiveTheirPresentOnceToWhoInstallsThem) {
    GamePlay play;
    play.Boot();
    play.Set("message", "neighbour_game");
    play.Wait(8);
    EXPECT_FALSE(Activity_CrossPromotion::Instance().HasPromotion()) << "he has just begun";
    play.Set("level", "7");
    // The message isn't sent again: the panel has to open from the new level and what was heard
    // before.
    play.ClosePanels();
    play.Wait(10);
    ASSERT_TRUE(UIManager::GetUIByPrefabName("UIPanel_CrossPromotion"));
    const int before = Gems();
    play.Tap(Button); // the store
    play.Wait(1);
    EXPECT_EQ(Gems(), before);
    play.Service("installed", "com.hollowby.marmalade");
    play.Wait(2);
    play.Tap(Button);
    play.Wait(1);
    EXPECT_EQ(Gems(), before + 30);
    // The 30 gems come with the second tap, after the install is reported. This third one must
    // find nothing left, and neither it nor the message after Kill may add to them, so the payment
    // has to outlive Kill.
    play.Tap(Button);
    EXPECT_FALSE(Activity_CrossPromotion::Instance().HasPromotion()) << "there is no more to be had";
    play.Kill();
    play.Set("message", "neighbour_game"); // again
    play.Wait(8);
    EXPECT_FALSE(Activity_CrossPromotion::Instance().HasPromotion());
    EXPECT_EQ(Gems(), before + 30);
}

TEST(OtherGames, AreOnTheScreenInEveryArea) {
    GamePlay play;
    play.Boot();
    play.Set("level", "12");
    play.ClosePanels();
    play.Set("message", "neighbour_game");
    play.Wait(10);
    for (const char* area : {"Level_Zoo", "Level_Event_Tiger"}) {
        play.ClosePanels();
        play.Set("area", area);
        play.Wait(5);
        play.ClosePanels();
        for (const char* name : {"CrossPromotionIcon", "btn_ADPremium"}) { // so are gems for a film
            const auto icons = MainScreen::IconsOf(MainScreen::Place::Right);
            // The comparison with end() comes first below, so a missing icon fails the expectation
            // instead of being dereferenced.
            const auto icon = std::ranges::find(icons, name, [](auto* one) { return one->name; });
            EXPECT_TRUE(icon != icons.end() && MainScreen::IsOpen(**icon)) << name << " in " << area;
        }
    }
}

TEST(OtherGames, EndWithTheServersDocument) {
    GamePlay play;
    play.Boot();
    play.Set("level", "7");
    play.ClosePanels();
    play.Set("message", "neighbour_game");
    play.Wait(10);
    const auto isOpen = [] { return bool(UIManager::GetUIByPrefabName("UIPanel_CrossPromotion")); };
    ASSERT_TRUE(isOpen());
    play.Service("remote.activity_cross_promotion", "{}");
    play.Wait(3);
    EXPECT_FALSE(isOpen());
    play.Service("remote.activity_cross_promotion", "");
    play.Wait(3);
    EXPECT_TRUE(Activity_CrossPromotion::Instance().HasPromotion()) << "it goes on where it was";
}

TEST(OtherGames, OpenOnlyPagesAndStores) {
    // Made before the game so that it outlives it, and the log can be read from its path.
    const ProfileFolder profile;
    GamePlay play("home", 1, profile.path);
    play.Boot();
    for (const char* link :
         {"file:///etc/passwd", "javascript:x", "-https://x", "steam://run", "", "https://good.example"}) {
        TarvoSdkListener::Receive("onGameMessage", std::string("promote|") + link);
        TarvoSdk::Instance().OpenPromoteUrl("com.hollowby.teacup", link);
    }
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_EasyPopup")) << "a link is nothing to read";
    const std::string opened = Files::Read(profile.path / "device.log");
    EXPECT_THAT(opened, testing::HasSubstr("page https://good.example"));
    // Six links by two ways each are twelve tries, of which just the last link leaves a line for
    // each way.
    EXPECT_EQ(std::ranges::count(opened, '\n'), 2) << opened;
}

TEST(OtherGames, AreShownToWhoComesBackAfterAWhile) {
    GamePlay play;
    play.Boot();
    const auto isShown = [&] {
        play.Set("peace", "0");
        play.Wait(20);
        const bool is = bool(UIManager::GetUIByPrefabName("VeskarUI_ResumePromotion"));
        // Closed after the look, so that a panel shown in one call isn't found again by the next.
        play.ClosePanels();
        return is;
    };
    EXPECT_FALSE(isShown());
    play.StayAway(5);
    EXPECT_FALSE(isShown());
    play.StayAway(2);
    EXPECT_TRUE(isShown());
    play.StayAway(2);
    EXPECT_FALSE(isShown());
}

TEST(OtherGames, TurnByOneCardHoweverShortThePullIs) {
    GamePlay play;
    play.Boot();
    UIManager::OpenUIPanel("VeskarUI_ResumePromotion");
    play.Wait(1);
    const auto pull = [&](float by) {
        const PixelPoint middle(float(Screen::Instance().width) / 2, float(Screen::Instance().height) / 2);
        play.Drag({middle, middle + Vec2{by, 0}});
        play.Wait(1);
        const auto panel = UIManager::GetUIByPrefabName("VeskarUI_ResumePromotion");
        const auto list = panel->GetObject().GetInChildren<ScrollView>();
        // The index of the first stop not below the list's place. The 1 is slack: at 300.4 with
        // stops 0, 300 and 600 it searches from 299.4 and gives 1, where without it the answer
        // would be 2.
        return int(std::ranges::lower_bound(list->stops, list->Before() - 1) - list->stops.begin());
    };
    EXPECT_EQ(pull(-40), 1);
    EXPECT_EQ(pull(40), 0);
    // A pull back from the first card goes round to the last, and the next pull forward returns to
    // the first.
    EXPECT_GT(pull(40), 1) << "the last one";
    EXPECT_EQ(pull(-40), 0);
}
} // namespace
