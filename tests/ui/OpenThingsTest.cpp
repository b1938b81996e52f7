/*
 * Checks things that open and close without being panels of the UIManager: tips closed by a touch
 * beside them, fades that change direction on the way, and a counter lifted over the panels for a
 * time. They are built from touch areas in the background layer. The finger and the back key act
 * on them, and counted frames take the place of real time.
 */
#include "ui/OpenThings.h"
#include "engine/widgets/Controls.h"
#include "engine/widgets/Finger.h"
#include "foundation/Game.h"
#include "ui/Install.h"
#include "ui/UIManager.h"

namespace {
struct OpenThingsTest : testing::Test {
    GameRun run;
    Finger finger;
    OpenThingsTest() { InstallUI(); }
    static Object& Main() { return UIManager::GetUIParent(UILayer::Background); }
    static TouchArea& Add(Object& in, const char* name, const Rect& at) {
        return Widget::Make<TouchArea>(in, name, at);
    }
    static void PressBack() {
        // Down for one frame and up for the next, so that both changes are noticed.
        for (const bool held : {true, false}) {
            Input::Instance().SetKey(Input::Key::Back, held);
            Finger::Wait(1);
        }
    }
};

TEST_F(OpenThingsTest, ATouchBesideATipClosesIt) {
    TouchArea& tip = Add(Main(), "tip", {200, 200});
    tip.Show(false);
    tip.GetObject().Add<Component_CloseWithExternalTap>();
    TouchArea& opener = Add(Main(), "opener", {{300, 0}, {100, 100}});
    // Opens on the way down, so the touch that opens the tip is still going on, outside of it,
    // when the tip first appears.
    opener.onPress = [&](bool down) {
        if (down) tip.Show(true);
    };
    TouchArea& modal = Add(Main(), "modal", {{-300, 0}, {100, 100}});
    modal.GetObject().Add<Component_ModalMarker>();
    TouchArea& button = Add(modal.GetObject(), "button", {100, 100});
    const auto open = [&] { return tip.GetObject().Active(); };

    finger.Tap(opener);
    EXPECT_TRUE(open()) << "by the touch that opened it";
    finger.Tap(tip);
    // The button lies outside the tip but within something marked as modal, and such a touch
    // doesn't close the tip.
    finger.Tap(button);
    EXPECT_TRUE(open());
    // The tip reaches up to y = 100, and there is nothing else at this point.
    finger.Tap({0, 300});
    EXPECT_FALSE(open());

    // The back key is for it before it is for any panel.
    UIManager::OpenUIPanel("UIPanel_DevPages");
    finger.Tap(opener);
    tip.Show(true);
    Finger::Wait(1);
    PressBack();
    EXPECT_FALSE(open());
    EXPECT_TRUE(UIManager::HasUI());
    PressBack();
    EXPECT_FALSE(UIManager::HasUI());
    // No panel is open any more; the marked area alone still counts as a popup and holds the
    // simulation.
    EXPECT_TRUE(Component_ModalMarker::AreAnyPopupsShowing());
    EXPECT_TRUE(Game::IsSimulationPaused());
    modal.Show(false);
    EXPECT_FALSE(Component_ModalMarker::AreAnyPopupsShowing());
}

TEST_F(OpenThingsTest, FadingTurnsRoundWhereverItIs) {
    Object& object = Add(Main(), "tip", {200, 200}).GetObject();
    auto& fade = object.Add<Component_UITransition>();
    // At 60 frames a second a whole fade takes 30 frames and the delay before it 6.
    fade.m_transInSeconds = fade.m_transOutSeconds = 0.5f;
    fade.m_delayTransInBySeconds = fade.m_delayTransOutBySeconds = 0.1f;
    const auto after = [&](int frames) {
        Finger::Wait(frames);
        return object.Local().alpha;
    };
    fade.Show();
    EXPECT_EQ(after(4), 0);
    // 21 frames in all, less 6 of delay, are 15 of 30: half.
    EXPECT_NEAR(after(17), 0.5f, 0.05f);
    fade.Hide();
    // Turned round on the way, it starts from where it is and without a delay: 0.5 - 6 / 30 = 0.3.
    EXPECT_NEAR(after(6), 0.3f, 0.05f);
    fade.Show();
    EXPECT_NEAR(after(6), 0.5f, 0.05f);
    EXPECT_EQ(after(30), 1);
    fade.Hide();
    // From a full rest the delay counts again.
    EXPECT_EQ(after(4), 1);
    EXPECT_EQ(after(40), 0);
    // At the end of its way out the object is switched off, not merely transparent.
    EXPECT_FALSE(object.Active());
    fade.Show();
    after(60);
    fade.HideImmediate();
    EXPECT_LT(after(4), 1) << "without the delay";
}

TEST_F(OpenThingsTest, ACounterIsLiftedOverPanelsForAWhile) {
    Panel& bar = Widget::Make<Panel>(Main(), "bar", {{100, 50}, {400, 100}});
    TouchArea& coins = Add(bar.GetObject(), "coins", {{-100, 0}, {100, 100}});
    Add(bar.GetObject(), "gems", {{100, 0}, {100, 100}});
    auto& lift = coins.GetObject().Add<ShowInTop>();
    const Vec3 place = coins.GetObject().World().position;
    const auto isLifted = [&] { return coins.GetObject().Parent() != &bar.GetObject(); };

    lift.JumpTop(3);
    EXPECT_TRUE(isLifted());
    EXPECT_FALSE(Touches::Covers(Screen::ToPixels(UIPoint(place.XY())))) << "what lies below can be touched";
    Finger::Wait(60);
    // The second call starts the three seconds afresh: 150 frames later, 210 after the first, it
    // is still up, and 190 after the second it is down.
    lift.JumpTop(3);
    Finger::Wait(150);
    EXPECT_TRUE(isLifted()) << "so long from the second time on";
    Finger::Wait(40);
    EXPECT_FALSE(isLifted());
    // The order among the children is kept as well; simply added again, the coins would come after
    // the gems.
    EXPECT_EQ(bar.GetObject().Children()[0], &coins.GetObject()) << "in its old place";
    EXPECT_NEAR(coins.GetObject().World().position.x, place.x, 1e-4f);
    EXPECT_TRUE(Touches::Covers(Screen::ToPixels(UIPoint(place.XY()))));

    // Its bar goes meanwhile.
    const std::size_t things = UIManager::GetUIParent(UILayer::MostTop).Children().size();
    lift.JumpTop(1);
    Scene::Instance().Destroy(bar.GetObject());
    Finger::Wait(70);
    // The lifted counter has another parent when its bar is destroyed, and must not be left behind
    // in the top layer.
    EXPECT_EQ(UIManager::GetUIParent(UILayer::MostTop).Children().size(), things);
}
} // namespace
