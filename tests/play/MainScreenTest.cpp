/*
 * Plays the main screen in a booted game: its icons and shelf, the counters, lines of text, arrows
 * and fading. Widgets are found by name among those in sight. Tests change something through play
 * or a static manager, let time or frames pass where the screen needs them to follow, and then
 * look again. Most start from a player at level 2 with no panel open, the newcomer's tests from a
 * fresh boot.
 */
#include "hud/MainScreen.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "hud/UIHelper.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "motion/FlyTargets.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "ui/GuiManager.h"
#include "ui/Parts.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"

namespace {
// The default argument gives TEST_F the constructor without arguments that it needs, while a
// derived fixture can still ask for a new player.
struct MainScreenPlay : testing::Test {
    GamePlay play;
    explicit MainScreenPlay(bool isNew = false) {
        play.Boot();
        // A newcomer is left as the boot leaves him, because level 2 would bring the counters
        // whose coming is to be tested.
        if (isNew) return;
        play.Set("level", "2"); // from there on he has all counters
        play.Wait(2);
        play.ClosePanels();
    }
    // Features enter theirs when the game starts; here they come later.
    void Hang(MainScreen::Icon icon) {
        // The screen is shown again after each icon, so a test can look for it at once, without a
        // wait.
        MainScreen::AddIcon(std::move(icon));
        UIPanel_PellimarMainPanel::Current()->ShowMainPanel_ForLevelOrHome();
    }
    // Takes the first widget in sight with this name and gives nothing if there is none, so
    // value() on the result throws when a test counts on something that isn't shown.
    static std::optional<Bounds> Place(std::string_view name) {
        for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen())
            if (seen.widget->GetObject().Name() == name) return seen.Area();
        return {};
    }
    static bool Has(std::string_view name) { return Place(name).has_value(); }
};

// Of what comes and goes, only the first ranks are in sight, and whoever has something to give.
TEST_F(MainScreenPlay, WhatFindsNoRoomWaitsOnTheShelf) {
    // The icons refer to these two, so a test can change what a dot shows without hanging the icon
    // again.
    int waiting = 0, taps = 0;
    for (int i = 1; i <= 9; ++i)
        Hang({.icon = "icon_gift",
              .name = "offer" + std::to_string(i),
              .rank = i,
              .dot = [&waiting, i] { return i == 9 ? waiting : 0; },
              .tap = [&taps] { ++taps; }});
    EXPECT_TRUE(Has("offer1"));
    EXPECT_TRUE(Has("btn_More"));
    EXPECT_FALSE(Has("offer8"));
    EXPECT_FALSE(Has("offer9"));
    waiting = 1;
    // A little over a second is enough for the screen to ask the dots again.
    play.Wait(1.1f);
    // Ranked last of nine, it comes into sight only because its dot now gives 1; the first rank
    // keeps its place all the same.
    EXPECT_TRUE(Has("offer9"));
    EXPECT_TRUE(Has("offer1"));
    play.Tap("btn_More");
    play.Wait(0.5f);
    // It has no room on the screen itself, so this tap reaches it on the open shelf.
    play.Tap("offer8");
    EXPECT_EQ(taps, 1);
}

TEST_F(MainScreenPlay, WhatWillBeThereTomorrowGivesWayToWhatEnds) {
    // Here the number is copied, so each icon keeps the dot it was hung with.
    const auto hang = [this](const std::string& name, int rank, int waiting) {
        Hang({.icon = "icon_gift", .name = name, .rank = rank, .dot = [=] { return waiting; }});
    };
    hang("letters", MainScreen::Always, 3);
    for (int i = 0; i < 3; ++i) hang("event" + std::to_string(i), MainScreen::Events + i, 0);
    hang("pack", MainScreen::Sales + 1, 0);
    hang("films", MainScreen::Always + 1, 0);
    EXPECT_TRUE(Has("event0") && Has("event1") && Has("event2"));
    EXPECT_TRUE(Has("letters")) << "with a dot it stands before what is sold";
    EXPECT_FALSE(Has("pack") || Has("films"));
    // A fourth event takes the last room. A dot puts letters before sales, but not before events.
    hang("event3", MainScreen::Events + 3, 0);
    EXPECT_TRUE(Has("event3"));
    EXPECT_FALSE(Has("letters"));

    play.Tap("btn_More"); // there each kind has its own row
    play.Wait(0.5f);
    const auto height = [](const char* name) { return Place(name).value().centre.y; };
    // Heights grow upwards, so the greater one stands higher: the heading of the offers, then
    // pack, then the next heading. Letters and films share one row below.
    EXPECT_GT(height("screen.main.offers"), height("pack"));
    EXPECT_GT(height("pack"), height("screen.main.always"));
    EXPECT_EQ(height("letters"), height("films"));
    // A kind gets its heading on the shelf only if one of its icons had to go there.
    EXPECT_FALSE(Has("screen.main.events")) << "all of them are in sight";
}

TEST_F(MainScreenPlay, AFeatureThatFailsLosesItsIconAlone) {
    bool open = false, breaks = false;
    int waiting = 0, taps = 0;
    // Its open works at first, so the icon is in sight before it begins to throw.
    Hang({.icon = "icon_Zoo", .name = "bad", .open = [&]() -> bool {
              if (breaks) throw std::runtime_error("no sheet");
              return true;
          }});
    Hang({.icon = "icon_Orders",
          .name = "good",
          .open = [&] { return open; },
          .dot = [&] { return waiting; },
          .tap = [&] { ++taps; }});
    // The tap may also be the name of a panel. Nobody made this one, so the icon isn't shown at
    // all.
    Hang({.icon = "icon_Book", .name = "unmade", .tap = "UIPanel_NobodyMadeIt"});
    EXPECT_TRUE(Has("bad"));
    EXPECT_FALSE(Has("good"));
    EXPECT_FALSE(Has("unmade"));
    const auto corner = Place("bad");

    // Both change before the screen asks again: one icon begins to throw in the same round in
    // which the other opens.
    open = breaks = true;
    waiting = 3;
    play.Wait(1.1f);
    EXPECT_FALSE(Has("bad"));
    // The counters stand for the rest of the screen, which must outlast the exception.
    EXPECT_TRUE(Has("btn_Coin_Add"));
    // The same bounds exactly, so no gap is left where the failed icon was.
    EXPECT_EQ(Place("good"), corner) << "the others close up";
    EXPECT_TRUE(Has("dot"));
    play.Tap("good");
    EXPECT_EQ(taps, 1);
}

struct NewcomerPlay : MainScreenPlay {
    NewcomerPlay() : MainScreenPlay(true) {}
};
TEST_F(NewcomerPlay, CountersComeWithWhatTheyCount) {
    EXPECT_FALSE(Has("btn_Energy_Add") || Has("btn_Power"));
    // A gain shows the counter for a while even before level 2; nine seconds later it is gone
    // again.
    Rewards::Grant({{"energy", 5}}, EnumEconEarnType::MAIL);
    play.Wait(1);
    EXPECT_TRUE(Has("btn_Energy_Add")) << "somebody sent him some";
    play.Wait(8);
    EXPECT_FALSE(Has("btn_Energy_Add"));
    // A Mana1 on the board brings the power counter alone; the energy counter still waits for the
    // level.
    play.Set("Mana1", "26,5");
    play.Wait(2);
    EXPECT_TRUE(Has("btn_Power"));
    EXPECT_FALSE(Has("btn_Energy_Add"));
    play.Set("level", "2");
    play.Wait(2);
    EXPECT_TRUE(Has("btn_Energy_Add"));
}

TEST_F(MainScreenPlay, EveryAreaShowsItsOwnCounters) {
    EXPECT_TRUE(Has("btn_Energy_Add") && Has("Bar_Level"));
    play.Set("area", "Level_Zoo");
    play.Wait(2);
    EXPECT_TRUE(Has("btn_Coin_Add"));
    EXPECT_FALSE(Has("btn_Energy_Add"));
    // An event has an energy of its own, with a counter of its own, and shows neither power nor
    // level.
    play.Set("area", "Level_Event_Tiger");
    play.Wait(2);
    EXPECT_TRUE(Has("btn_EventEnergy_Add"));
    EXPECT_FALSE(Has("btn_Power") || Has("Bar_Level"));
}

TEST_F(MainScreenPlay, EnergyGainedInTheZooIsCountedThere) {
    play.Set("Energy", "20");
    play.Wait(2);
    play.Set("area", "Level_Zoo");
    play.Wait(2);
    // The zoo has no energy counter of its own, so it comes for this gain only. It counts from 20
    // to 40 within four seconds and has left after ten.
    Rewards::Grant({{"energy", 20}}, EnumEconEarnType::MAIL);
    play.Wait(1);
    ASSERT_TRUE(Has("btn_Energy_Add"));
    play.Wait(3);
    EXPECT_EQ(Currencies::GetShownAmount(CurrencyID::Energy), 40);
    play.Wait(6);
    EXPECT_FALSE(Has("btn_Energy_Add"));
}

TEST_F(MainScreenPlay, ACounterRunsOnceItsIconsArrive) {
    play.Set("Coins", "0");
    play.Wait(1);
    // While this is held, the counter waits for icons in flight and goes on showing the old
    // amount, though the credit is already booked.
    auto flight = FlyTargets::Hold("icon_Coins");
    // What play.Set calls Coins is CurrencyID::Emblems here, and btn_Coin_Add shows it.
    Currencies::Credit(CurrencyID::Emblems, 100, true, EnumEconEarnType::DEBUG);
    play.Wait(1);
    EXPECT_EQ(play.Says("btn_Coin_Add"), "0");
    // Lets the counter go. After one frame it shows 4 of the 100, so it runs up and doesn't jump.
    flight.reset();
    play.Frames(1);
    EXPECT_EQ(play.Says("btn_Coin_Add"), "4");
    play.Wait(3);
    EXPECT_EQ(play.Says("btn_Coin_Add"), "100");
    Currencies::Charge(CurrencyID::Emblems, 50, EnumEconSpendType::DEBUG);
    play.Frames(1);
    // On the way down from 100 to 50 the first frame takes off 10.
    EXPECT_EQ(play.Says("btn_Coin_Add"), "90");
    // Close to the largest 32-bit int. Written out it would be too long, so the end is cut off,
    // not rounded: 456,789 becomes 456K.
    play.Set("Gems", "2123456789");
    play.Wait(10);
    EXPECT_THAT(play.Says("btn_Diamond_Add"), testing::AnyOf("2,123,456K", "2,123M")) << "on one line";
}

TEST_F(NewcomerPlay, ExperienceFillsTheOldLevelAndGoesOnInTheNew) {
    auto& player = QZUserModel::Player::Instance();
    // The bar must be in sight, as the result of Find is used without a check.
    const auto says = [] {
        return WidgetRoot::Find("Bar_Level")->widget->GetObject().GetInChildren<ProgressBar>()->caption.text;
    };
    const int first = player.RequireNextExprience(), second = *player.RequireExperience(2);
    EXPECT_EQ(says(), "0/" + std::to_string(first));
    // Three more than the first level needs: the bar waits a moment, fills the old level, and ends
    // at 3 of what the second asks for.
    player.UpdateExprience(first + 3);
    play.Frames(3);
    EXPECT_EQ(says(), "0/" + std::to_string(first)) << "after a moment";
    play.Wait(1);
    EXPECT_NE(says(), "0/" + std::to_string(first));
    play.Wait(6);
    EXPECT_EQ(says(), "3/" + std::to_string(second));
}

TEST_F(MainScreenPlay, TheNearestThingInSightIsFound) {
    const auto find = [](const char* name) {
        return UIHelper::FindDrawnObjectByCondition(
            [&](const DrawnObject& one) { return one.GetPrefabName() == name; });
    };
    // Nothing of that name is there yet, and the empty result counts as false.
    EXPECT_FALSE(find("RC_A"));
    play.Set("RC_A", "26,5");
    ASSERT_TRUE(find("RC_A"));
    EXPECT_EQ(find("RC_A")->GetPrefabName(), "RC_A");
}

TEST_F(MainScreenPlay, ALineOverTheBoardGoesByItself) {
    UIHelper::ShowText("first");
    // Takes the place of the first line instead of standing beside it. It is still there after one
    // second and gone after four.
    UIHelper::ShowText("Merge three", 2);
    play.Wait(1);
    EXPECT_EQ(play.Says("label_ShowText/text"), "Merge three");
    play.Wait(3);
    EXPECT_FALSE(Has("label_ShowText"));

    UIHelper::ShowTopMatchText("Three of them");
    play.Wait(1);
    const Ref<Widget> shown = WidgetRoot::Find("label_ShowText")->widget;
    // The same text again keeps the widget that is already shown, so the line doesn't start anew.
    UIHelper::ShowTopMatchText("Three of them");
    EXPECT_TRUE(WidgetRoot::Find("label_ShowText")->widget == shown.Get());
    UIHelper::ShowTopMatchText("Five of them");
    play.Wait(0.1f);
    // Hiding must also work 0.1 s after a new text, and 0.6 s later nothing may be left of it.
    UIHelper::HideTopMatchText(); // while it still grows
    play.Wait(0.6f);
    EXPECT_FALSE(Has("label_ShowText"));

    UIHelper::ShowText("Merge them here");
    play.Set("area", "Level_Zoo");
    play.Wait(2);
    EXPECT_FALSE(Has("label_ShowText")) << "it went with the area";
}

TEST_F(MainScreenPlay, AnArrowPointsAtAButtonWhileItShould) {
    bool holds = true;
    UIPanel_PellimarMainPanel& screen = *UIPanel_PellimarMainPanel::Current();
    // The condition is asked again as frames pass, and it refers to holds. The arrow therefore has
    // to be hidden before this test ends, since the game lives on in the fixture.
    UI_ArrowAlways& arrow = UI_ArrowAlways::Show(screen).SetShowByCondition([&] { return holds; });
    play.Frames(2);
    EXPECT_EQ(arrow.GetObject().World().alpha, 1);
    holds = false;
    play.Frames(2);
    // A false condition only makes the arrow transparent; it takes Hide to remove it.
    EXPECT_EQ(arrow.GetObject().World().alpha, 0);
    UI_ArrowAlways::Hide(screen);
    play.Frames(2);
    EXPECT_FALSE(Has("UI_ArrowAlways"));
}

TEST_F(MainScreenPlay, WhatLiesBelowAButtonIsNotSeen) {
    const auto isSeen = [](PixelPoint at) { return GuiManager::IsSeen(View::ToWorld(at)); };
    // A spot at 70% of the width and 20% of the height, where no button lies at first; the next
    // check makes sure of that.
    const float y = float(Screen::Instance().height) * 0.2f, x = float(Screen::Instance().width) * 0.7f;
    play.Wait(0.1f);
    EXPECT_TRUE(isSeen({x, y}));
    // No frame runs between this and the checks, so the list is just as it was left here. The
    // second spot, 150 pixels to the left, lies beyond the button's edge.
    GuiManager::Buttons->push_back({{x, y}, {50, 50}});
    EXPECT_FALSE(isSeen({x, y}));
    EXPECT_TRUE(isSeen({x - 150, y}));
}

TEST_F(MainScreenPlay, FadesAwayAndComesBackAsItIsTold) {
    UIPanel_PellimarMainPanel& screen = *UIPanel_PellimarMainPanel::Current();
    const auto alpha = [&] { return screen.GetObject().World().alpha; };
    screen.SetGaussianBlur(true, 0.1f);
    play.Wait(0.2f);
    EXPECT_GT(alpha(), 0);               // never faster than 0.35 s
    screen.SetGaussianBlur(false, 0.1f); // somebody thinks again
    play.Wait(0.5f);
    EXPECT_EQ(alpha(), 1);
    screen.SetAlpha(false);
    // The end of a blur doesn't bring back a screen that SetAlpha has hidden; only SetAlpha(true)
    // does, and at once, without a frame in between.
    screen.SetGaussianBlur(false, 0.1f);
    play.Wait(0.5f);
    EXPECT_EQ(alpha(), 0);
    screen.SetAlpha(true);
    EXPECT_EQ(alpha(), 1);

    // However often it is told, and whatever comes between.
    const std::function<void()> between[] = {
        [] {},
        [&] {
            UIManager::OpenUIPanel("UIPanel_Settings");
            play.Wait(0.1f);
            play.ClosePanels();
        },
        [&] {
            UIManager::SetUIActive(false);
            play.Wait(0.5f);
            UIManager::SetUIActive(true);
        },
        [&] { play.SetScreen(1024, 768); },
    };
    // Each kind of interruption gets nine turns, fading out on even i and back on odd. The frames
    // between them grow from 3 to 35, so a turn comes now in the middle of a fade, now after it.
    // The interruption falls on i = 4, just after the screen was told to fade out.
    for (const auto& happens : between) {
        for (int i = 0; i < 9; ++i) {
            screen.SetGaussianBlur(i % 2 == 0, 0.5f);
            play.Frames(3 + 4 * i);
            if (i == 4) happens();
        }
        // The last turn, i = 8, faded it out, so it has to be called back once more. Even with a
        // time of 0 the way back takes a while.
        screen.SetGaussianBlur(false, 0);
        play.Wait(0.6f);
        EXPECT_EQ(alpha(), 1);
    }
}

TEST_F(MainScreenPlay, WhatWasHiddenIsSeenInTheNextArea) {
    UIPanel_PellimarMainPanel::Current()->SetAlpha(false);
    play.Wait(1);
    EXPECT_EQ(UIPanel_PellimarMainPanel::Current()->GetObject().World().alpha, 0);
    // The hiding belongs to the area that is left. Current() is asked again afterwards, and no
    // reference is kept across the change.
    play.Set("area", "Level_Zoo");
    play.Wait(2);
    EXPECT_EQ(UIPanel_PellimarMainPanel::Current()->GetObject().World().alpha, 1);
}

TEST_F(MainScreenPlay, NothingCoversAnotherOnAnyScreen) {
    // Twelve events and twelve sales, more than any of the screens has room for. They are added
    // without Hang, because the screen is shown again for each size below.
    for (int i = 0; i < 24; ++i)
        MainScreen::AddIcon({.icon = "icon_Event",
                             .name = "offer" + std::to_string(i),
                             .rank = i % 2 ? MainScreen::Events : MainScreen::Sales});
    for (int i = 0; i < 3; ++i)
        MainScreen::AddIcon({.icon = "icon_Book",
                             .name = "page" + std::to_string(i),
                             .title = "screen.main.book",
                             .place = MainScreen::Place::LowerRight});
    for (int i = 0; i < 5; ++i)
        MainScreen::AddIcon(
            {.icon = "icon_Food", .name = "tool" + std::to_string(i), .place = MainScreen::Place::LowerLeft});
    // From 4:3 over 16:9 to 13:6, so that both the narrowest and the widest of them have to fit.
    for (const auto& [width, height] : {std::pair(1024, 768), {1280, 720}, {1560, 720}}) {
        play.SetScreen(width, height);
        UIPanel_PellimarMainPanel::Current()->ShowMainPanel_ForLevelOrHome();
        std::vector<std::pair<std::string, Bounds>> shown;
        // Takes only what hangs directly on the main panel. Parts of an icon, such as its dot, lie
        // on it by design and would count as covering it.
        for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen())
            if (const Object& object = seen.widget->GetObject();
                object.Parent() && object.Parent()->Get<UIPanel_PellimarMainPanel>())
                shown.emplace_back(object.Name(), seen.Area());
        // With an empty list the loops below would check nothing and pass.
        EXPECT_GE(shown.size(), 20u);
        for (const auto& [name, area] : shown) {
            EXPECT_TRUE(area.Left() >= 0 && area.Right() <= float(width) && area.Bottom() >= 0 &&
                        area.Top() <= float(height))
                << name;
            // Two boxes are clear of each other if their centres are at least the sum of their
            // half sizes apart, across or upwards: with halves of 40 and 30 that is 70, and
            // touching is allowed. Things of the same name aren't compared.
            for (const auto& [other, place] : shown)
                EXPECT_TRUE(name == other ||
                            std::abs(area.centre.x - place.centre.x) >= area.extents.x + place.extents.x ||
                            std::abs(area.centre.y - place.centre.y) >= area.extents.y + place.extents.y)
                    << name << " covers " << other << " at " << width;
        }
        play.Tap("btn_More");
        play.Wait(0.5f);
        const Bounds shelf = Place("shelf").value();
        // The open shelf may neither run out of the screen on the left nor reach up over the coin
        // counter.
        EXPECT_TRUE(shelf.Left() >= 0 && shelf.Top() <= Place("btn_Coin_Add").value().Bottom()) << width;
        // The same button closes the shelf, so the next size starts without it.
        play.Tap("btn_More");
    }
}
} // namespace
