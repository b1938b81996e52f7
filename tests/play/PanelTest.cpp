/*
 * Checks how panels get on with keys, fingers, the window and the game behind them. Each test
 * boots a game of its own, through GamePlay or through the text commands of Script, sends input
 * and lets time pass before it looks at the result. Several tests tap twice without a pause, to
 * see that the second tap does nothing the player didn't mean. Later ones follow what waits for
 * panels to close, the Back and Console keys, and the story that is told when there is no room.
 */
#include "bridge/TarvoSdkBase.h"
#include "definitions/DialogDefinition.h"
#include "engine/Drawable.h"
#include "engine/SdlCanvas.h"
#include "engine/widgets/Lists.h"
#include "foundation/Game.h"
#include "play/driver/Script.h"
#include "ui/DevPages.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

namespace {
// The typed text goes in where the caret stands: PRING first, then S in front of it, which gives
// SPRING. Enter hands the text to funcAction and closes the panel, as its button would.
TEST(Panel, AFieldHasTheKeysAndEnterDoesWhatTheOneButtonSays) {
    GamePlay play;
    play.Boot();
    std::string sent;
    UIPanel_InputCDKey::Open({.title = "Code", .funcAction = [&](const std::string& code) { sent = code; }});
    play.Wait(0.5f);
    Input::Instance().typed = "PRING";
    // The typed letters are taken in during a frame, so one has to pass before the next key.
    play.Frames(1);
    play.Press(Input::Key::Up); // Home
    Input::Instance().typed = "S";
    play.Frames(1);
    play.Press(Input::Key::Enter);
    play.Wait(1);
    EXPECT_EQ(sent, "SPRING");
    EXPECT_FALSE(UIManager::HasUI());
}

TEST(Panel, IsLaidOutAnewWhenTheWindowRestsInAnotherShape) {
    GamePlay play;
    play.Boot();
    play.SetScreen(1560, 720);
    const Ref<PopupUIBase> panel = UIManager::OpenUIPanel("UIPanel_Settings");
    ASSERT_TRUE(panel);
    // The width follows the shape of the window at a height of 1080: 1560 / 720 * 1080 is 2340,
    // and below 1024 / 768 * 1080 is 1440.
    EXPECT_EQ(panel->size.x, 2340);
    play.SetScreen(1024, 768);
    // The new layout comes once the window has rested for a moment, not at the change itself.
    play.Wait(0.5f);
    EXPECT_EQ(panel->size.x, 1440);
    // The scale is still 1, so the panel was laid out with a new width and not just squeezed.
    EXPECT_EQ(panel->GetObject().Local().scale.x, 1);
}

// They go on moving there, and nothing of them is seen outside of the frames that hold the list.
TEST(Panel, ShowsThingsThatMoveInsideItsFrames) {
    GamePlay play;
    play.Boot();
    play.Wait(1);
    // Counted before a page is open. After each round both numbers must be the same again, which
    // shows that closing leaves nothing behind.
    const std::size_t objects = Scene::Instance().Count(), drawn = Drawable::All().size();
    for (const auto& [width, height] : {std::pair(640, 480), {960, 540}, {1040, 480}}) {
        play.SetScreen(width, height);
        DevPages::Open("Moving");
        play.Wait(0.5f);
        // Returns a copy of the entry, because the list it was found in ends with the lambda. The
        // frame must be on the screen, as the result isn't checked.
        const auto find = [] {
            const auto seen = WidgetRoot::AllSeen();
            return *std::ranges::find(seen, "inner", [](auto& one) { return one.widget->GetObject().Name(); });
        };
        const Ref<Widget> frame = find().widget;
        frame->GetObject().GetInChildren<ScrollView>()->SetValue(0.0103f); // its outer rows are cut off
        SdlCanvas canvas(width, height);
        const auto draw = [&] {
            WidgetRoot::DrawAll(canvas);
            canvas.Show();
            return canvas.Shown().pixels;
        };
        // The pixels that change while time passes, and where.
        const auto count = [&] {
            // The first drawing is thrown away. The next one and one made 0.4 seconds later are
            // compared pixel by pixel.
            std::pair<int, int> changed; // inside, outside
            draw();
            const auto before = draw();
            play.Wait(0.4f);
            const auto after = draw();
            const Bounds area = find().Area();
            // Rows of pixels count from the top, the area from the bottom, and the middle of a
            // pixel is what is tested: in a picture 480 high, pixel 0,0 lies at 0.5, 479.5.
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    if (const int i = y * width + x; before[std::size_t(i)] != after[std::size_t(i)])
                        ++(area.Contains({float(x) + 0.5f, float(height - y) - 0.5f}) ? changed.first : changed.second);
            return changed;
        };
        const auto [inside, outside] = count();
        EXPECT_GT(inside, 300) << width;
        EXPECT_EQ(outside, 0) << width;
        // With its parent transparent, nothing in the list may be drawn any more, neither inside
        // nor outside the frame.
        frame->GetObject().Parent()->SetAlpha(0);
        EXPECT_EQ(count(), std::pair(0, 0)) << width;
        UIManager::CloseAllUI();
        play.Wait(1);
        EXPECT_EQ(Scene::Instance().Count(), objects);
        EXPECT_EQ(Drawable::All().size(), drawn);
    }
}

TEST(Panel, KeepsFingersFromTheBoardBehindIt) {
    Script script;
    // Pulls the single piece to the two that lie side by side, which merges the three if the board
    // gets the drag.
    const auto merge = [&] { return script.Do("drag-cell 30 5 26 5"); };
    for (const char* step : {"boot", "set PR_A1 26,5", "set PR_A1 27,5", "set PR_A1 30,5", "open Shop"})
        script.Do(step);
    EXPECT_TRUE(Game::IsSimulationPaused());
    // Tried while the panel is open. The count of 3 further down shows that the board got none of
    // it.
    merge();
    EXPECT_EQ(script.Do("expect panels[0] UIPanel_DevPages"), "");
    script.Do("tap UIPanel_DevPages/btn_Close");
    script.Do("wait 1");
    EXPECT_FALSE(Game::IsSimulationPaused());
    // Looks for the name together with its quotation marks, so that longer names don't count.
    // Moving on by one after each find keeps the search from finding the same place again.
    const auto count = [&] {
        const std::string state = script.Do("state");
        std::size_t found = 0;
        for (std::size_t at = 0; (at = state.find("\"PR_A1\"", at)) != state.npos; ++at) ++found;
        return found;
    };
    EXPECT_EQ(count(), 3u);
    merge();
    script.Do("wait 2");
    // The same drag now reaches the board, and the three have become something else.
    EXPECT_EQ(count(), 0u);
    // A tap on a button that isn't there throws, so a script can't pass over it unnoticed.
    EXPECT_THROW(script.Do("tap UIPanel_DevPages/btn_Close"), std::runtime_error);
}

// What waited for a moment without panels comes in its order; whatever opens a panel makes the rest wait again. An area
// takes its own tips along.
TEST(Panel, StaysWhenAHurriedFingerTapsItsButtonOnceMore) {
    GamePlay play;
    play.Boot();
    // The button's place is remembered. When the panel is open it lies beside it, where a tap
    // closes the panel. The first three taps must leave it open, and the one a second later closes
    // it.
    const PixelPoint beside = WidgetRoot::Find("btn_Profile")->centre;
    for (int i = 0; i < 3; ++i) play.Drag({beside});
    play.Wait(1);
    EXPECT_TRUE(UIManager::HasUI());
    play.Drag({beside});
    play.Wait(1);
    EXPECT_FALSE(UIManager::HasUI());
}

// Also where its cross or a price comes below the finger.
TEST(Panel, IsOpenedByTwoQuickTapsAsByOne) {
    GamePlay play;
    play.Boot();
    play.Set("level", "12");
    play.Wait(2);
    play.SetScreen(1440, 1080);
    for (const char* icon : {"item_EventLevel_main", "btn_Market"}) {
        play.ClosePanels();
        for (int i = 0; i < 2; ++i) play.Tap(icon);
        play.Wait(1);
        // None would mean that the second tap closed it again, two that it opened another one.
        EXPECT_EQ(UIManager::OpenPanels().size(), 1u) << icon;
    }
}
TEST(Panel, SellsNothingToAFingerThatHasJustOpenedIt) {
    GamePlay play("event");
    play.Boot();
    play.Wait(2);
    play.SetScreen(1920, 1080);
    play.ClosePanels();
    play.Set("Coins", "5000");
    // Without energy, the tap that should clear the obstacle opens the energy shop instead.
    play.Set("EventEnergy", "0");
    play.Set("look", "16,11");
    play.TouchCells({{13, 7}});
    play.Wait(0.5f);
    const PixelPoint clear = WidgetRoot::Find("WorldUI_ObstacleClear/FreeButton")->centre;
    for (int i = 0; i < 2; ++i) play.Drag({clear});
    play.Wait(1);
    const auto energy = WidgetRoot::Find("UIPanel_EnergyShop/UI_EnergyShop_CardItem_2/btn");
    // Makes sure that a card of the shop really lies below the finger. Otherwise the unchanged
    // coins would prove nothing.
    ASSERT_TRUE(energy && energy->Area().Contains(clear));
    EXPECT_EQ(play.Value("currencies.Coins"), "5000");
    play.Drag({clear});
    // The same spot a second later does buy: 5000 - 4650 is a price of 350.
    EXPECT_EQ(play.Value("currencies.Coins"), "4650") << "now he means it";
}

TEST(Panel, WhatWaitsComesInItsOrder) {
    GamePlay play;
    play.Boot();
    std::string done;
    // Leaves four actions waiting behind an open panel, added in the reverse of the order they
    // have to come in. Each writes the number of its place.
    const auto add = [&] {
        UIManager::OpenUIPanel("UIPanel_DevPages");
        UIManager::AddActionAfterUIandTutor([&] { done += "4"; });
        UIManager::AddActionAfterUI([&] { done += "3"; });
        UIManager::TryShowTipActionWithoutUI(false, [&] { done += "2"; });
        // Opens a panel itself, so the other three have to wait for that one to close too: the
        // first close gives 1, the second 234.
        UIManager::TryShowTipActionWithoutUI(true, [&] {
            done += "1";
            UIManager::OpenUIPanel("UIPanel_DevPages");
        });
        play.Wait(0.5f);
        EXPECT_TRUE(Game::IsSimulationPaused());
    };
    // Returns what was done since the last call and empties it, so each close is judged by itself.
    const auto close = [&] {
        play.Tap("UIPanel_DevPages/btn_Close");
        play.Wait(0.5f);
        return std::exchange(done, {});
    };
    add();
    EXPECT_EQ(close(), "1");
    EXPECT_EQ(close(), "234");
    EXPECT_FALSE(Game::IsSimulationPaused());

    add();
    // Leaves for another area with all four still waiting. There just 3 and 4 come; 1 and 2 are
    // kept for home, where 1 opens its panel again and 2 goes on waiting.
    Game::LoadLevel("Level_Zoo");
    play.Wait(4); // until the picture of the way has gone
    EXPECT_FALSE(UIManager::HasUI()) << "panels stay behind";
    UIManager::OpenUIPanel("UIPanel_DevPages");
    play.Wait(0.5f);
    EXPECT_EQ(close(), "34") << "what belongs to home waits for it";
    Game::Request_LoadHome();
    play.Wait(4);
    UIManager::OpenUIPanel("UIPanel_DevPages");
    play.Wait(0.5f);
    EXPECT_EQ(close(), "1");
}

// Out of a panel, out of an area, out of the game: one step for each press.
TEST(BackKey, LeavesWhatIsInFront) {
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Zoo");
    // Presses once and tells the area and the number of open panels, such as "Level_Zoo 0". The
    // wait is long enough for the way from one area to the next.
    const auto back = [&] {
        play.Press(Input::Key::Back);
        play.Wait(4); // on the way it does nothing
        return Game::CurrentLevelID() + " " + std::to_string(UIManager::OpenPanels().size());
    };
    UIManager::OpenUIPanel("UIPanel_DevPages");
    play.Wait(0.5f);
    EXPECT_EQ(back(), "Level_Zoo 0");
    EXPECT_EQ(back(), "Level_Home 0");
    EXPECT_EQ(back(), "Level_Home 1") << "it asks";
    const std::string first = play.Says("UIPanel_QuitPopup/banner/txt_Name");
    EXPECT_EQ(back(), "Level_Home 0");
    bool ended = false;
    // Connected before the button is tapped, since the signal comes with that tap.
    TarvoSdk::OnEnd->Connect([&] { ended = true; });
    back();
    EXPECT_NE(play.Says("UIPanel_QuitPopup/banner/txt_Name"), first) << "another game stands there each time";
    play.Tap("UIPanel_QuitPopup/btn_OK");
    play.Wait(0.5f);
    EXPECT_TRUE(ended);
}

// Left of 1: the list of pages comes, one opens out of it, and the next press takes all of that away.
TEST(ConsoleKey, OpensTheTestersPages) {
    GamePlay play;
    play.Service("version", "9.9.9");
    play.Boot();
    // The key opens the list of pages when nothing is open. Pressed again further down, it closes
    // the list and the page opened from it.
    play.Press(Input::Key::Console);
    play.Wait(0.5f);
    play.Tap("UIPanel_DevPages/btn_Money");
    play.Wait(0.5f);
    play.Tap("UIPanel_DevPages/Coins/btn_Earn");
    EXPECT_EQ(play.Value("currencies.Coins"), "20");
    play.Press(Input::Key::Console);
    play.Wait(0.5f);
    EXPECT_FALSE(UIManager::HasUI());
}

// What to do about a full board is told once a day in each area, while there is land to be had.
TEST(Toast, TheStoryKnowsWhereToFindRoom) {
    GamePlay play;
    play.Boot();
    int told = 0;
    bool land = false;
    // Both hooks are replaced: instead of telling the story it is counted, and whether there is
    // land is decided by the variable, which the test changes later.
    Toast::TellStory.Replace([&](const DialogDefinition&) { ++told; });
    Toast::HasLandToBuy.Replace([&] { return land; });
    // Complains twice and shows an unrelated tip, then returns the count and sets it back to 0. A
    // result of 1 means that neither the second complaint nor the other tip told the story again.
    const auto complain = [&] {
        for (int i = 0; i < 2; ++i) Toast::TellNoRoom();
        Toast::ShowScreenFlyTip("Something else");
        return std::exchange(told, 0);
    };
    EXPECT_EQ(complain(), 0);
    land = true;
    EXPECT_EQ(complain(), 1);
    Game::LoadLevel("Level_Zoo");
    play.Wait(1);
    EXPECT_EQ(complain(), 1);
    const DialogDefinition& story = *DialogDefinition::GetDefinition("noplot_1");
    // Moves the time it was last told back by 86400 seconds, which is one day.
    story.SetLastPopupDialogTime(*story.GetLastPopupDialogTime("Event") - 86400, "Event");
    EXPECT_EQ(complain(), 1) << "the next day";
}
} // namespace
