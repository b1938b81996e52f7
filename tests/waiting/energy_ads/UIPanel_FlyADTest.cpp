/*
 * Sends a balloon's icon across the screen, opens its panel, watches the film and checks that the
 * gifts come and the balloon goes.
 */
#include "waiting/energy_ads/UIPanel_FlyAD.h"
#include "board/DrawnObject.h"
#include "energy_ads/FlyADSystem.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
TEST(FilmBalloons, OneFilmBringsAllThatTheyCarry) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Wait(2);
    play.ClosePanels();
    Templates::Add<UIPanel_FlyAD>();
    auto& icon = Widget::Make<Icon_FlyAD>(WidgetRoot::OnScreen("Root", 0).GetObject(), "Icon_FlyAD", Rect(150, 150));
    icon.StartFly(100);
    play.Wait(5);
    const float flown = icon.GetObject().Local().position.x;
    // Five seconds at 30 units each from -2560 give -2410.
    EXPECT_NEAR(flown, 5 * 30 - 2560, 5);

    play.Set("FlyAD_Root", "26,8");
    const Ref<DrawnObject> balloon = DrawnObject::GetDefObject("FlyAD_Root").front();
    std::vector<RewardItem> came;
    const auto hear = [&](const RewardItem& gift, const Rewards::From&) { came.push_back(gift); };
    Rewards::OnArrived->Connect(hear);
    // A gift may arrive at once or be owed, so one listener hears both signals and the sum is
    // counted.
    Rewards::OnOwed->Connect(hear);
    UIManager::OpenUIPanel<UIPanel_FlyAD>({balloon}, UILayer::Popup);
    play.Wait(1);
    // In the second that passed it would have flown 30 units, well beyond the tolerance of 5.
    EXPECT_NEAR(icon.GetObject().Local().position.x, flown, 5) << "it waits";
    play.Tap("UIPanel_FlyAD/btn_WatchAD");
    play.Wait(4);
    EXPECT_EQ(came.size(), FlyADSystem::GetRewardItems().size());
    // Either the object is destroyed already or it is marked as dead and about to go.
    EXPECT_FALSE(balloon && !balloon->Dead());
    EXPECT_FALSE(UIManager::HasUI());
}
} // namespace
