/*
 * Checks the ready-made message panels: which callbacks an answer brings, in what order, and
 * whether the panel closes. The fixture installs the UI, and each callback made by Note writes its
 * word into one shared string. Tap presses a named part of the front panel and hands back what was
 * written since the last time.
 */
#include "ui/Messages.h"
#include "engine/widgets/Finger.h"
#include "ui/GuideGate.h"
#include "ui/Install.h"

namespace {
struct MessagesTest : testing::Test {
    GameRun run;
    Finger finger;
    std::string heard;
    MessagesTest() { InstallUI(); }
    std::function<void()> Note(const char* what) {
        // The mark is decided when the callback runs, not when it is made, so it tells a panel
        // that closes before its callback from one that closes after it.
        return [=, this] { heard += std::string(what) + (UIManager::HasUI() ? "! " : " "); };
    }
    // What a tap there brings; "!" means that the panel was still open then.
    std::string Tap(const char* name) {
        // Gives a panel just opened, or just uncovered, time to arrive before it is touched.
        Finger::Wait(20);
        finger.Tap(*UIManager::OpenPanels()[0]->GetObject().Find("Container/" + std::string(name))->Get<Widget>());
        Finger::Wait(3);
        // Reading empties the string, so every tap reports its own words alone.
        return std::exchange(heard, {});
    }
    static bool Closed() { return !UIManager::HasUI(); }
};

TEST_F(MessagesTest, AnswersDoWhatTheyAreForAndClose) {
    UIPanel_EasyPopup::Open({.content = "Text", .funcAction = Note("ok"), .hideFun = Note("gone")});
    // This panel closes first and then calls, so neither word has a mark; the one with two buttons
    // calls while it is still open.
    EXPECT_EQ(Tap("btn"), "ok gone ");
    EXPECT_TRUE(Closed());
    for (const auto& [name, answer] : {std::pair("btn", "yes! "), {"btn_Cancel", "no! "}, {"btn_Close", ""}}) {
        UIPanel_EasyPopup_TwoButton::Open({.funcAction = Note("yes"), .cancelAction = Note("no")});
        EXPECT_EQ(Tap(name), answer);
        EXPECT_TRUE(Closed());
    }
    // Two with pictures keep what each of them is about.
    UIPanel_EasyWhithPicPopup::Open({.texture = "PR_A1", .funcAction = Note("first")});
    UIPanel_EasyWhithPicPopup::Open({.texture = "PR_A2", .funcAction = Note("second")});
    // The one opened last is in front and is answered first.
    EXPECT_EQ(Tap("btn") + Tap("btn"), "second! first! ");

    bool on = true;
    UIPanel_AloneSetting::Open({.changeCallBack = [&](bool to) { on = to; }, .currState = on, .text1 = "On"});
    Tap("btn");
    // The callback gets the state changed to, not the one before.
    EXPECT_FALSE(on);
    UIPanel_GenericPopup::Show(
        {.DeclineButtonLabel = "No", .DeclineCallback = Note("no"), .CloseCallback = Note("closed")});
    EXPECT_EQ(Tap("btn_Decline"), "no! closed ");
    // One that persists only goes when the player taps beside it.
    UIPanel_GenericPopup::Show({.ConfirmCallback = Note("yes"), .Persist = true, .hideAction = Note("hidden")});
    EXPECT_EQ(Tap("btn_Confirm") + Tap("btn_Confirm"), "yes! yes! ");
    Tap("btn_Close");
    EXPECT_TRUE(Closed());
}

TEST_F(MessagesTest, ACodeThatIsWipedOutIsRemembered) {
    std::string code;
    UIPanel_InputCDKey::Open({.funcAction = [&](const std::string& text) { code = text; }});
    Tap("input_CDKey");
    Input::Instance().typed = "A";
    Finger::Wait(1);
    Input::Instance().SetKey(Input::Key::Backspace, true);
    Finger::Wait(1);
    Tap("btn");
    // The field is empty by now, yet the button hands over the last text that it held.
    EXPECT_EQ(code, "A");
}

TEST_F(MessagesTest, SomeGiveWayToLessonsAndOneToNothing) {
    bool lesson = false;
    // The answer reads the local variable each time it is asked, so the test can begin and end a
    // lesson while the panel is open.
    GuideGate::IsTutoring.Answer([&] { return lesson; });
    UIPanel_EasyPopup::Open({.closeCheck = true});
    Finger::Wait(60);
    EXPECT_FALSE(Closed());
    lesson = true;
    // With closeCheck the panel goes by itself once a lesson runs.
    Finger::Wait(60);
    EXPECT_TRUE(Closed());
    lesson = false;

    UIPanel_EasyPopup::OpenForceUpdateVersion("Title", "Text", "Update", Note("update"));
    // The button does its work each time and leaves the panel open; the back key and a tap beside
    // it don't close it either.
    EXPECT_EQ(Tap("btn") + Tap("btn"), "update! update! ");
    Input::Instance().SetKey(Input::Key::Back, true);
    Input::Instance().SetKey(Input::Key::Back, false);
    finger.Tap({-700, 0});
    Finger::Wait(30);
    EXPECT_FALSE(Closed());
    EXPECT_FALSE(UIManager::OpenPanels()[0]->GetObject().Find("Container/btn_Close"));
}
} // namespace
