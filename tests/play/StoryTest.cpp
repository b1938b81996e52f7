/*
 * Plays the story on a booted game and checks when talks, quest cards and lessons come, in which
 * order, and that they outlast interruptions and restarts. The first fixture writes down finished
 * talks and the coins of finished quests; its helpers advance frames and tap Back until a talk is
 * ready, finished or found. The second one asks for the way to a quest's goal and names where it
 * ends. Talks, cards and arrows come and go with time, so changing a wait may change what a test
 * proves.
 */
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bubbles/ActionPopup.h"
#include "definitions/DailyGoalDefinition.h"
#include "definitions/LiveEvent.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/Studio.h"
#include "fog/Component_FogArea.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/BuildSite.h"
#include "objects/Component_ArrowTip.h"
#include "objects/ThingMark.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "purchases/market/MarketManager.h"
#include "Purse.h"
#include "quests/MainGoalsManager.h"
#include "quests/QuestFinder.h"
#include "quests/UI_Character.h"
#include "quests/UIPanel_DialogAbout.h"
#include "quests/UIPanel_TaskCompleteForBP.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/Messages.h"
#include "ui/OpenThings.h"
#include "ui/PointerArrows.h"
#include "ui/Popups.h"
#include "zoo/ZooSystem.h"

namespace {
using testing::ElementsAre;
using testing::IsEmpty;
using Stage = UIPanel_DialogAbout::CurrEvent;

struct Story : testing::Test {
    GamePlay play;
    std::vector<std::string> over;
    int earned = 0; // coins that quests have brought
    explicit Story(bool isOn = true) {
        play.Boot(); // the quests of the first moment begin without a word
        RunSettings::Instance().stories = play.stories = isOn;
        Listen();
    }
    // Connects to the run at hand. Tests that expect new talks in over after a Kill or Restart
    // call this again.
    void Listen() {
        UIPanel_DialogAbout::onDialogFinish->Connect([this](const std::string& id) { over.push_back(id); });
        MainGoalsManager::OnComplete->Connect([this](MainGoals& goal) {
            for (const RewardItem& reward : MainGoalsManager::RewardsOf(goal))
                if (reward.PrefabName == "Coins") earned += reward.Num;
        });
    }
    static Ref<UIPanel_DialogAbout> Popup() { return UIManager::TryGetUI<UIPanel_DialogAbout>(); }
    static Stage Now() { return Popup() ? Popup()->UIPanelCurrEvent() : Stage::None; }
    // It has its turn, and waits for a tap; or it has gone.
    void Await() {
        // With a popup it waits until that takes a tap; without one, until no talk is queued. It
        // gives up after 500 frames and doesn't tell how it ended, so callers ask Popup()
        // afterwards.
        for (int i = 0; i < 500 && (Popup() ? !Popup()->Ready() : Popups::Waits("story")); ++i) play.Frames(1);
    }
    void GoOn() {
        Await();
        if (!Popup()) return;
        play.Press(Input::Key::Back);
    }
    void ToTheEnd() {
        // A popup may be gone while the next talk is still queued, so both are asked. The limit of
        // 60 turns keeps a talk that never ends from holding up the test.
        for (int i = 0; i < 60 && (Popup() || Popups::Waits("story")); ++i) GoOn();
        play.Wait(0.5f);
    }
    // Other news come first.
    bool IsToldSoon(const std::string& talk) {
        // A round waits three seconds, plays to the end what has come and closes other panels,
        // which would hold the talk up. Before the answer is false all 30 rounds have passed, so
        // expecting false takes at least 90 seconds of play.
        for (int i = 0; i < 30 && std::ranges::find(over, talk) == over.end(); ++i) {
            play.Wait(3);
            ToTheEnd();
            UIManager::CloseAllUI();
        }
        return std::ranges::find(over, talk) != over.end();
    }
    bool IsShownTheSpade() {
        for (int i = 0; i < 60; ++i) {
            play.Wait(2);
            // Looked for before ToTheEnd and CloseAllUI, which could take it away unseen.
            if (WidgetRoot::Find("UIPanel_Guide/bnt_Next")) return true;
            ToTheEnd();
            UIManager::CloseAllUI();
        }
        return false;
    }
    // Who stands in front.
    static std::string Speaker() {
        const auto seen = WidgetRoot::Find("UIPanel_DialogAbout/uI_Character");
        const auto shown = seen ? seen->widget->GetObject().Get<UI_Character>()->Shown() : std::vector<std::string>();
        return shown.empty() ? "" : shown.back();
    }
};

// All of them, in two languages: each row with its words and the face of who speaks, once, and then it is over.
TEST_F(Story, EveryTalkIsToldOnceByThoseWhoSpeak) {
    std::size_t count = 0;
    const auto& faces = Studio::Current()->Pictures().All();
    for (char letter = 'A'; letter <= 'Z'; ++letter) // also of those who have nothing to say yet
        EXPECT_TRUE(faces.contains(std::string("NPC_") + letter + "_Dialog")) << letter;
    for (const char* language : {"en", "ja"}) {
        ScriptLocalization::SetLanguage(language);
        for (const DialogDefinition* dialog : Table<DialogDefinition>::All()) {
            ASSERT_TRUE(UIPanel_DialogAbout::AddDialog(dialog->DialogId));
            // The answer is true for a talk that already waits as well: it says that the talk will
            // be told, not that it was added just now.
            EXPECT_TRUE(UIPanel_DialogAbout::AddDialog(dialog->DialogId)) << "asked for twice";
            const DialogDefinition played = dialog->CopyToPlay();
            for (const auto& row : played.Contents) {
                Await();
                ASSERT_TRUE(Popup()) << dialog->DialogId;
                EXPECT_TRUE(ScriptLocalization::Has(row.Message)) << row.Message;
                EXPECT_EQ(play.Says("label_DialogContent"), Say(row.Message, 3));
                EXPECT_EQ(Speaker(), StoryPerson::Of(row.CharacterId).figure) << row.Message;
                EXPECT_TRUE(faces.contains(Speaker())) << Speaker();
                play.Press(Input::Key::Back);
            }
            ToTheEnd();
            EXPECT_EQ(over.front(), dialog->DialogId); // some lead to another one
            over.clear();
            if (dialog->DialogId == "332") play.Wait(11); // nobody says anything for a while
            ++count;
        }
    }
    // Both languages count, so this asks for more than 30 talks in the table.
    EXPECT_GT(count, 60u);
}

TEST_F(Story, WhoLeavesATalkMaySlideAway) {
    auto& figures = Widget::Make<UI_Character>(UIManager::GetUIParent(UILayer::Tip), "figures", Rect(1920, 1080));
    figures.ShowAlone("NPC_A_Dialog", 0);
    play.Wait(0.1f);
    const Object& mayor = *figures.GetObject().Children().front();
    // Slides 900 to the left within a second, so at 0.9 seconds an even slide is at -810. The
    // figure is removed when it ends, so mayor mustn't be read after the second wait.
    figures.Hide("NPC_A_Dialog", 1, -900.f);
    play.Wait(0.9f);
    EXPECT_LT(mayor.Local().position.x, -800);
    play.Wait(0.2f);
    EXPECT_THAT(figures.GetObject().Children(), IsEmpty());
}

// Also on the card of a new quest, which fills the middle.
TEST_F(Story, ATapAnywhereGoesOn) {
    MainGoalsManager::AddFreeTask("38_OpenChest"); // begins with a talk
    for (Await(); Popup() && Now() != Stage::NewTaskContent; Await()) play.Press(Input::Key::Back);
    ASSERT_TRUE(Popup() && Popup()->Ready());
    play.Drag({{640, 360}});
    play.Wait(0.1f);
    EXPECT_FALSE(Popup() && Popup()->Ready());
}

// What is done, then what is said, then what is new: in one popup, in this order, whenever it was added.
TEST_F(Story, OnePopupPlaysAllThatWaits) {
    const int before = Coins();
    play.Set("quest", "1_CreatePiece_PR_C4");
    UIPanel_DialogAbout::AddDialog("home_pass");
    Await();
    EXPECT_EQ(Now(), Stage::CompleteTaskContent);
    EXPECT_EQ(Coins(), before + earned);
    MainGoalsManager::AddFreeTask("38_OpenChest"); // it still comes to that, and to its talk "home_yard"
    // The two talks have five rows together. Each of these five taps brings the next row, and the
    // sixth, after the loop, leads on to the card of the new quest.
    for (int row = 0; row < 2 + 3; ++row) {
        GoOn();
        EXPECT_EQ(Now(), Stage::DialogContent);
    }
    GoOn();
    Await();
    EXPECT_EQ(Now(), Stage::NewTaskContent);
    UIPanel_DialogAbout::AddDialog("home_castle"); // too late for this one
    // The popup is at its last part, so this talk queues for another one and comes last in over.
    EXPECT_TRUE(Popups::Waits("story"));
    ToTheEnd();
    EXPECT_THAT(over, ElementsAre("home_pass", "home_yard", "home_castle"));
    EXPECT_FALSE(Popup());
}

// Nobody is interrupted for a small thing: it pays at once, and its page and its card come beside the list.
TEST_F(Story, SmallQuestsAreToldInPassing) {
    const std::string small = "7_CreatePiece_PR_A5";
    MainGoalsManager::AddFreeTask(small);
    play.Wait(0.5f);
    EXPECT_TRUE(WidgetRoot::Find("NewTaskContent"));
    EXPECT_TRUE(WidgetRoot::Find("uiGrid/" + small)) << "he may need it before he has read that";
    UIManager::OpenUIPanel("UIPanel_Settings"); // it goes on when that has closed
    // The card's time stands still under the panel: after five seconds it is still there, though
    // four are enough once the panel has closed.
    play.Wait(3);
    play.Drag({WidgetRoot::Find("NewTaskContent")->centre}); // whatever he does there
    play.Wait(2);
    EXPECT_TRUE(WidgetRoot::Find("NewTaskContent"));
    UIManager::CloseUIPanel("UIPanel_Settings");
    play.Wait(4);
    EXPECT_FALSE(WidgetRoot::Find("NewTaskContent"));

    const int before = Coins();
    earned = 0;
    play.Set("quest", small);
    EXPECT_GT(earned, 0);
    EXPECT_EQ(Coins(), before + earned);
    play.Wait(0.6f);
    const auto page = WidgetRoot::Find("news/CompleteTaskContent");
    ASSERT_TRUE(page);
    // Nothing of the interface is found at that point, so the touch reaches the board. The tap
    // below takes the page away as well.
    EXPECT_FALSE(Touches::Under(page->centre)) << "the land below it answers";
    play.Drag({page->centre}); // and he sees what he touches there
    play.Wait(0.5f);
    EXPECT_FALSE(WidgetRoot::Find("news/CompleteTaskContent"));
    play.Wait(4);
    EXPECT_FALSE(Popup());
}
TEST_F(Story, EachNewQuestIsToldAlsoWhenTheyComeInARow) {
    for (const char* quest : {"13_CoinCollect", "14_HitTree"}) {
        MainGoalsManager::AddFreeTask(quest);
        play.Wait(1);
    }
    // The second quest is now 1.6 seconds old and the first 2.6, so the card that is seen belongs
    // to the second.
    play.Wait(0.6f); // the first one has flown into the list
    EXPECT_TRUE(WidgetRoot::Find("NewTaskContent"));
}
TEST_F(Story, NewQuestsMakeRoomForTheList) {
    for (const char* quest : {"13_CoinCollect", "14_HitTree", "24_UseWorker", "33_Match", "7_CreatePiece_PR_A5"})
        MainGoalsManager::AddFreeTask(quest);
    play.Wait(0.5f);
    EXPECT_TRUE(WidgetRoot::Find("NewTaskContent"));
    // More cards may be queued behind the one that is seen. Opening the list must end them too, or
    // the next would show a second later.
    play.Tap("Tasks/btn_More");
    play.Wait(1);
    EXPECT_FALSE(WidgetRoot::Find("NewTaskContent"));
}

// Fingers go through them, so nobody would see what he answers there, or what he pays for.
TEST_F(Story, NewsHideNothingThatIsAskedOnTheBoard) {
    const auto isTold = [] { return bool(WidgetRoot::Find("news/CompleteTaskContent")); };
    play.Set("level", "3"); // or what it earns would open a panel
    play.Wait(1);
    play.ClosePanels();
    play.Set("Gems", "50");
    Worker::AddExtraWorkersHasName(1);
    play.Set("A6Fake", "26,5");
    BuildSite& site = *ThingOn(26, 5).Part<BuildSite>();
    for (const char* quest : {"7_CreatePiece_PR_A5", "33_Match", "13_CoinCollect"})
        MainGoalsManager::AddFreeTask(quest);
    play.Wait(8); // until they are told
    play.Set("quest", "7_CreatePiece_PR_A5");
    play.Wait(0.6f);
    ASSERT_TRUE(isTold());
    // Measured while the page is seen, as it is gone when the camera moves later. A site put at
    // this pixel, 170 from the page's centre, has its question or its clock where the page would
    // be.
    const PixelPoint there =
        WidgetRoot::Find("news/CompleteTaskContent")->centre + Vec2{0, -170}; // what hangs over the site
    const auto lookAtSite = [&] {
        // Moves the camera by the way from that pixel's place to the site. With the site three
        // units to the right of it the camera goes three to the right, and the site comes to lie
        // at the pixel.
        CameraManager::SetPosition(CameraManager::Position() + (site.Thing().Position2D() - View::ToWorld(there)));
    };
    lookAtSite();
    BuildSite::OnAsk->Raise(site);
    play.Wait(0.5f);
    EXPECT_FALSE(isTold()) << "a question is open there";
    const Ref<ActionPopup> question = WorldBubble::All<ActionPopup>(Board::InWorldNearUI()).front();
    question->RemoveAutoClose(); // as those about an island's land
    play.Set("quest", "13_CoinCollect");
    // A page whose place is taken waits, but not forever: it is still away after 10 seconds and
    // there after 21.
    play.Wait(10);
    EXPECT_FALSE(isTold());
    play.Wait(11);
    EXPECT_TRUE(isTold()) << "he left it open";
    question->OnHide();

    site.Send();
    TimedJob& job = *TimedJob::Of(site.Thing());
    // Takes away all but 200 seconds: of 3600 left, 3400 go. The job has to outlast the waits
    // below, since the button that they need hangs on its clock.
    job.Shorten(job.SecondsLeft() - 200);
    play.Wait(8);
    lookAtSite();
    job.OfferSkip(true);
    play.Frames(2);
    play.Set("quest", "33_Match");
    play.Wait(0.6f);
    EXPECT_FALSE(isTold()) << "a tap there costs gems";
    job.OfferSkip(false);
    play.Wait(0.5f);
    EXPECT_TRUE(isTold());

    play.Wait(8);
    MainGoalsManager::AddFreeTask("14_HitTree");
    job.OfferSkip(true);
    play.Wait(0.5f);
    const auto at = [](const char* widget) { return View::ToWorld(WidgetRoot::Find(widget)->centre); };
    const char* card = "news/new";
    // The same move as above, now from the card to the clock's button, which comes to lie where
    // the card is. Both must be on the screen when they are looked for.
    CameraManager::SetPosition(CameraManager::Position() + (at("WorldUI_ClockTimer/freeButton") - at(card)));
    play.Wait(0.4f);
    EXPECT_FALSE(WidgetRoot::Find(card)) << "it doesn't fly over that";
}

// One of them sends the player elsewhere: what else waits comes later, unless somebody has something new to say.
TEST_F(Story, SomeTalksLeaveRoom) {
    UIPanel_DialogAbout::AddDialog("332");
    UIPanel_DialogAbout::AddDialog("home_yard");
    ToTheEnd();
    // home_yard was added too, but 332 starts a pause, and ToTheEnd doesn't wait for that. Five
    // seconds later it still lasts, and after seven more it is over.
    EXPECT_THAT(over, ElementsAre("332"));
    play.Wait(5);
    EXPECT_FALSE(Popup());
    play.Wait(7);
    ToTheEnd();
    UIPanel_DialogAbout::AddDialog("332");
    ToTheEnd();
    UIPanel_DialogAbout::AddDialog("home_clara");
    ToTheEnd();
    EXPECT_THAT(over, ElementsAre("332", "home_yard", "332", "home_clara"));
}

TEST_F(Story, FingersInAHurryLeaveNothingOut) {
    UIPanel_DialogAbout::AddDialog("home_yard");
    UIPanel_DialogAbout::AddDialog("home_clara");
    play.Wait(1);
    // Taps without Await, so many come before the popup is ready. Both talks must still reach
    // their end, in the order in which they were added.
    for (int tap = 0; tap < 200 && Popup(); ++tap) play.Press(Input::Key::Back);
    EXPECT_THAT(over, ElementsAre("home_yard", "home_clara"));
}

// Whatever comes between, it is told when that is over, from where it was, and where it belongs.
TEST_F(Story, GoesOnAfterEveryInterruption) {
    UIPanel_EasyPopup::Open({.title = "!"});
    UIPanel_DialogAbout::AddDialog("home_yard");
    play.Wait(2);
    EXPECT_FALSE(Popup()) << "another panel is open";
    UIManager::CloseUIPanel("UIPanel_EasyPopup");
    GoOn();
    Await();
    // Kept in the language of this moment; once the language has changed below, the words are
    // asked for anew.
    const std::string second = Say("dialog.home_yard.2");
    EXPECT_EQ(play.Says("label_DialogContent"), second);
    UIPanel_EasyPopup::Open({.title = "!"});
    play.Wait(1);
    // Closes the talk as well, and it comes back by itself at the row where it was. Dispear at the
    // end of this test is different: after that nothing comes back.
    UIManager::CloseAllUI();
    play.Wait(3);
    EXPECT_EQ(play.Says("label_DialogContent"), second);
    UIManager::OpenUIPanel("UIPanel_Settings"); // covers it
    play.Wait(1);
    // Says throws when the label isn't to be seen, which is how a covered talk is noticed.
    EXPECT_THROW(play.Says("label_DialogContent"), std::exception);
    UIManager::CloseUIPanel("UIPanel_Settings");
    play.Wait(3);
    EXPECT_EQ(play.Says("label_DialogContent"), second);
    ScriptLocalization::SetLanguage("de");
    play.Wait(2);
    EXPECT_EQ(play.Says("label_DialogContent"), Say("dialog.home_yard.2"));

    // Home and zoo keep their talks apart: here 445 begins, and home_yard goes on at its second
    // row when he is back.
    play.Set("area", "Level_Zoo");
    play.Wait(3);
    EXPECT_EQ(play.Says("label_DialogContent"), Say("dialog.445.1")) << "here others talk";
    play.Set("area", "Level_Home");
    play.Wait(3);
    EXPECT_EQ(play.Says("label_DialogContent"), Say("dialog.home_yard.2"));
    ToTheEnd();
    EXPECT_THAT(over, ElementsAre("home_yard"));

    play.Set("level", "7"); // there is a market
    play.Wait(3);
    ToTheEnd(); // an island invites him
    play.Set("lesson", "Market");
    UIPanel_DialogAbout::AddDialog("home_clara");
    play.Wait(2);
    EXPECT_FALSE(Popup()) << "a lesson runs";
    UI_TutorManager::EndCurrentTutor();
    play.Wait(3);
    EXPECT_EQ(play.Says("label_DialogContent"), Say("dialog.home_clara.1"));
    UIManager::Dispear(); // another progress takes the place of this one
    play.Wait(3);
    EXPECT_FALSE(Popup());
}

// Quest after quest, as a player who does all of them hears it.
TEST_F(Story, TheWholeLineOfQuestsIsTold) {
    std::set<std::string> first; // what they begin with was told before
    for (const Ref<MainGoals>& goal : MainGoalsManager::GetActiveGoals()) first.insert(goal->GoalID);
    // Off while the level rises, so that what is said about it doesn't mix with the talks of the
    // quests.
    RunSettings::Instance().stories = false;
    play.Set("level", "23");
    for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All()) // some wait until he knows a thing
        if (const MatchObjectDefinition* piece = MatchObjectDefinition::GetDefinition(row->PieceUnlocked))
            piece->DiscoveryState = DiscoveryItemStateID::Discovered;
    RunSettings::Instance().stories = true;
    std::size_t done = 0;
    for (int round = 0; round < 120; ++round) {
        // A copy, because skipping a quest changes the active ones while the loop runs. One of
        // them may be complete by the time its turn comes, so the loop asks again.
        const MainGoalsManager::Goals goals = MainGoalsManager::GetActiveGoals();
        if (goals.empty()) break;
        for (const Ref<MainGoals>& goal : goals) {
            if (!goal || goal->Complete()) continue;
            const MainGoalDefinition& row = *goal->GoalDefinition;
            if (row.ObjectiveType == GameActionTypeID::ClearFog)
                play.Set("fog", row.ObjectTargetPrefabName); // which does it
            else
                MainGoalsManager::Skip(*goal);
            ++done;
        }
        // Up to a minute, 200 times 0.3 seconds, for what this round has brought. Back is pressed
        // only if there was nothing that closes with a tap beside it, so one turn doesn't do both.
        for (int tap = 0; tap < 200 && (UIManager::HasUI() || Popups::Waits("story")); ++tap) {
            play.Wait(0.3f);
            if (!Component_CloseWithExternalTap::CloseAll() && UIManager::HasUI()) play.Press(Input::Key::Back);
        }
        ASSERT_FALSE(UIManager::HasUI());
    }
    EXPECT_GT(done, 50u);
    std::vector<std::string> all;
    // Quests that were active from the start are left out, as they began before stories were on.
    // Other talks than those of quests may be in over too, so it needs to be a superset, not
    // equal.
    for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All())
        if (!row->DialogId.empty() && !first.contains(row->GoalID)) all.push_back(row->DialogId);
    EXPECT_THAT(over, testing::IsSupersetOf(all));
    EXPECT_EQ(over.back(), "home_everyday") << "nobody says what goes on after the last one";
}

TEST_F(Story, ShowsTheSpadeOnceInACalmMinute) {
    play.Set("fog", "F4");
    ASSERT_TRUE(IsShownTheSpade());
    play.Tap("UIPanel_Guide/bnt_Next");
    // The spade must be remembered over the restart. The second look goes through all of its 60
    // rounds, at least two minutes of play, before it says no.
    play.Restart();
    EXPECT_FALSE(IsShownTheSpade());
}
TEST_F(Story, ExplainsNothingThatHeHasFoundMeanwhile) {
    UI_TutorManager::UpdateTutorState(TutorStep::RenameGarden, true);
    UI_TutorManager::StartOnce(TutorStep::RenameGarden);
    play.Set("fog", "F4");
    play.Wait(2);
    for (const char* found : {"btn_Profile", "imgRemove"}) {
        ToTheEnd();
        play.Tap(found);
        play.Wait(2);
        play.ClosePanels();
    }
    EXPECT_FALSE(IsShownTheSpade());
    EXPECT_EQ(UI_TutorManager::Running(), "");
}

TEST_F(Story, InvitesToTheZoo) {
    DevTools::Run("level 9");
    EXPECT_TRUE(IsToldSoon("444"));
}
TEST_F(Story, InvitesNobodyWhoHasFoundTheZooHimself) {
    DevTools::Run("level 9");
    // Going there and back is the whole difference to the test before: now the same level no
    // longer brings talk 444.
    play.Set("area", "Level_Zoo");
    play.Set("area", "Level_Home");
    EXPECT_FALSE(IsToldSoon("444"));
}

// It was announced two levels before.
TEST_F(Story, InvitesToTheFirstNeighboursIslandWithItsLevel) {
    play.Set("lessons-had", "");
    UI_TutorManager::UpdateTutorState(TutorStep::Cousin, true);
    DevTools::Run("level 9");
    play.Set("event", "event_npc_cousin");
    EXPECT_FALSE(IsToldSoon("461"));
    DevTools::Run("level 10");
    EXPECT_TRUE(IsToldSoon("461"));
}
// Also without an event, and nobody who comes home later waits for it once more.
TEST_F(Story, BringsLandForNeighboursFromIslands) {
    const auto isThere = [] { return bool(Component_FogArea::Of(ToFogGroupID("J6"))); };
    play.Set("lessons-had", "");
    DevTools::Run("level 10");
    UI_TutorManager::UpdateTutorState(TutorStep::Cousin, true);
    play.Restart();
    Listen();
    EXPECT_FALSE(isThere());
    // Like IsToldSoon, but other panels stay open. Without the new call of Listen, over might miss
    // the talk of this run.
    for (int i = 0; i < 10 && !Contains(over, "461"); ++i) {
        ToTheEnd();
        play.Wait(3);
    }
    ASSERT_THAT(over, testing::Contains("461"));
    play.Wait(8);
    EXPECT_FALSE(UI_TutorManager::IsTutoring());
    EXPECT_TRUE(isThere());
    play.Restart();
    EXPECT_TRUE(isThere());
}

TEST_F(Story, TheFirstBlueCrateBringsTheZoosMarketAndItsNutsComeWithTheirTree) {
    play.Set("level", "9");
    play.Set("area", "Level_Zoo");
    UIManager::Dispear(); // what is said on the first day
    const auto isSold = [](const std::string& kind) {
        return MarketManager::Instance().Sells([&](const std::string& thing) { return thing.starts_with(kind); });
    };
    for (const char* cell : {"30,47", "32,47"}) play.Set("BOX_B2", cell);
    for (const int x : {30, 32}) {
        play.TapCell(x, 47);
        play.Tap("UIPanel_OpenChest/btn_Buy");
        // In the second turn this is true at once, as over still holds 447 from the first. The
        // count after the loop is what proves that it wasn't told twice.
        EXPECT_TRUE(IsToldSoon("447"));
        play.ClosePanels();
    }
    EXPECT_EQ(std::ranges::count(over, "447"), 1);
    EXPECT_TRUE(ZooSystem::UnlockMarket());
    EXPECT_TRUE(isSold("BOX_"));
    EXPECT_FALSE(isSold("Z_")) << "nuts";
    play.Set("fog", "D4"); // where the first one stands
    play.Wait(2);
    EXPECT_TRUE(isSold("Z_"));
}
// Before he needs nuts.
TEST_F(Story, WhoLeavesTheBlueCrateClosedHasTheZoosMarketWithItsFifthLevel) {
    play.Set("area", "Level_Zoo");
    UIManager::Dispear();
    play.Set("zooexperience", "100");
    EXPECT_TRUE(IsToldSoon("448")) << "land opens";
    for (const char* cell : {"30,47", "31,47", "32,47"}) play.Set("CR_E4", cell);
    ASSERT_EQ(ZooSystem::ZooLevel(), 4);
    EXPECT_FALSE(ZooSystem::UnlockMarket());
    // Three of a kind lie side by side, so dropping the first on the second merges them, and that
    // is what brings the talk and the market.
    play.DragCell(30, 47, 31, 47);
    EXPECT_TRUE(IsToldSoon("447"));
    EXPECT_TRUE(ZooSystem::UnlockMarket());
}

TEST_F(Story, WhoHasFedAnAnimalIsntTaughtHow) {
    play.Set("area", "Level_Zoo");
    UIManager::Dispear(); // what is said on the first day
    play.Set("CR_E3", "30,47");
    play.Set("food", "3");
    play.Wait(1);
    play.TapCell(30, 47);
    EXPECT_EQ(ZooSystem::FoodCount(), 2);
    UIPanel_DialogAbout::AddDialogOnce("450");
    ToTheEnd();
    play.Wait(3);
    EXPECT_THAT(over, testing::Contains("450"));
    EXPECT_EQ(UI_TutorManager::Running(), "");
}
TEST_F(Story, NobodyIsLedToASackOfNutsThatHeHasTaken) {
    play.Set("level", "9");
    play.Set("area", "Level_Zoo");
    play.Set("fog", "D4");
    play.Wait(1);
    play.Set("zoomarket", "");
    UIManager::Dispear(); // what is said until then
    UI_TutorManager::UpdateTutorState(TutorStep::ZooLevel5a1, true);
    play.Tap("btn_Market");
    play.Wait(1);
    play.Tap("UIPanel_Market/Z_SK_PR_Free/btn");
    play.ClosePanels();
    UIPanel_DialogAbout::AddDialogOnce("451");
    ToTheEnd();
    play.Wait(3);
    EXPECT_THAT(over, testing::Contains("451"));
    EXPECT_EQ(UI_TutorManager::Running(), "");
}

// Its rewards are kept until they are handed out, and so is the story of a quest that has begun.
TEST_F(Story, NothingIsLostWhenTheGameEnds) {
    play.Set("quest", "1_CreatePiece_PR_C4");
    play.Wait(0.3f);
    Commit();
    // Read when the quest is done but not yet paid, so the 20 coins that are expected below come
    // from the new run.
    const int before = Coins();
    play.Kill();
    play.Wait(3);
    ToTheEnd();
    play.ClosePanels();
    const int paid = Coins(); // with the level that it brings
    EXPECT_GE(paid, before + 20);
    play.Restart();
    play.Wait(3);
    EXPECT_FALSE(Popup()) << "all of it was told";
    // A second restart pays nothing more, so the reward isn't handed out again.
    EXPECT_EQ(Coins(), paid);
    EXPECT_TRUE(MainGoalsManager::IsAriseByGoalID("1_2_CompleteOrder"));
}

// Nor is a lesson that waits until a talk is over.
TEST_F(Story, TheLessonOfAQuestComesThoughTheGameEnds) {
    UI_TutorManager::UpdateTutorState(TutorStep::Daily, true);
    UIPanel_DialogAbout::AddDialogOnce("home_yard");
    Await();
    MainGoalsManager::AddFreeTask("92_CreatePiece_NPC_C4");
    Commit();
    play.Kill();
    play.Wait(3);
    EXPECT_TRUE(Popup());
    ToTheEnd();
    // The lesson keeps away for the first 20 seconds after the talk, and runs when 80 have passed.
    play.Wait(20);
    EXPECT_EQ(UI_TutorManager::Running(), "") << "he has just come";
    play.Wait(60);
    EXPECT_EQ(UI_TutorManager::Running(), "Daily");
}

// Nor is a talk, and what it leads to begins when somebody has heard it to the end.
TEST_F(Story, ATalkGoesOnAfterTheGameEnded) {
    MainGoalsManager::AddFreeTask("38_OpenChest"); // begins with a talk
    for (int tap = 0; tap < 20 && Now() != Stage::NewTaskContent; ++tap) GoOn();
    Commit();
    play.Kill();
    Listen();
    play.Wait(3);
    ToTheEnd();
    // The talk ended in the first run, and over outlives the kill, so its name is from then. A
    // single entry shows that the new run didn't tell it again.
    EXPECT_THAT(over, ElementsAre("home_yard"));
    over.clear();

    UIPanel_DialogAbout::AddDialogOnce("444");
    GoOn();
    Await();
    const std::string second = Say("dialog.444.2");
    EXPECT_EQ(play.Says("label_DialogContent"), second);
    Commit();
    play.Kill();
    Listen();
    play.Wait(3);
    // The row was kept too: the talk goes on with its second one, not from the beginning.
    EXPECT_EQ(play.Says("label_DialogContent"), second);
    ToTheEnd();
    EXPECT_THAT(over, ElementsAre("444"));
    play.Restart();
    UIPanel_DialogAbout::AddDialogOnce("444");
    play.Wait(3);
    EXPECT_FALSE(Popup()) << "he knows it";
}

// Nobody has to talk while the player carries something.
TEST_F(Story, WaitsUntilTheHandIsFree) {
    play.Set("PR_C2", "26,5");
    play.HoldCell(26, 5);
    play.Wait(0.5f);
    play.Set("quest", "1_CreatePiece_PR_C4");
    play.Wait(3);
    EXPECT_FALSE(Popup());
    play.Lift();
    // The hand has to be free for a while: one second isn't enough, three are.
    play.Wait(1);
    EXPECT_FALSE(Popup()) << "he may take up the next thing";
    play.Wait(2);
    EXPECT_TRUE(Popup());
}

TEST_F(Story, WhatHasNothingToShowHoldsNobodyUp) {
    DialogDefinition silent;
    silent.DialogId = "silent";
    // False means that nothing was queued, here for a talk without rows and then for a name that
    // isn't known.
    EXPECT_FALSE(UIPanel_DialogAbout::AddDialog(silent));
    EXPECT_FALSE(UIPanel_DialogAbout::AddDialog("nobody wrote this"));
    ASSERT_TRUE(MainGoalsManager::AddFreeTask("39_CoinSpend"));
    for (const Ref<MainGoals>& goal : MainGoalsManager::GetActiveGoals())
        if (goal->GoalID == "39_CoinSpend") goal->SatisfyValue(goal->TimesToComplete); // done before its card comes
    play.Wait(3);
    EXPECT_FALSE(Popup());
}

// It waits for its turn, and isn't tapped away before it was seen.
TEST_F(Story, ATaskOfThePassIsCelebrated) {
    UIPanel_EasyPopup::Open({.title = "!"});
    UIPanel_TaskCompleteForBP::Open({.name = "Merge 20 times", .picture = "Boost_CR1", .progress = "20/20"});
    play.Wait(1);
    EXPECT_THROW(play.Says("UIPanel_TaskCompleteForBP/label_Name"), std::exception);
    UIManager::CloseUIPanel("UIPanel_EasyPopup");
    play.Wait(0.5f);
    // Half a second after the other panel closed this tap must change nothing; the next one, a
    // second later, closes the page.
    play.Press(Input::Key::Back);
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_TaskCompleteForBP/label_Name"), "Merge 20 times");
    play.Press(Input::Key::Back);
    play.Wait(1);
    EXPECT_FALSE(UIManager::HasUI());
}

// Where the way of a quest ends: over a thing or the fog, at a button, or with words.
struct Way : testing::Test {
    GamePlay play;
    Way() { play.Boot(); }
    // Asks for a way and answers with a button's name, a thing's prefab, "fog", "words" or
    // "nothing". An open panel counts as words and is looked for first, then an arrow at a button,
    // then one on the board; the first match is the answer.
    std::string Find(GameActionTypeID what, const std::string& target, const std::string& category = "",
                     const std::string& help = "") {
        // Takes down the arrows of an earlier call, which would otherwise pass for the answer to
        // this one.
        for (const Ref<Component_ArrowTip>& tip : DrawnObject::GetAllParts<Component_ArrowTip>())
            Component_ArrowTip::Point(tip->Thing(), 0);
        play.Hurry(9); // what was shown before has gone
        QuestFinder::Find(what, target, category, help);
        if (UIManager::HasUI()) {
            play.ClosePanels();
            return "words";
        }
        bool hasWords = false; // an arrow may come with some
        for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
            // The arrow is a child of what it points at, so the parent's name is the answer. A
            // ScreenTip is just remembered, because an arrow may still follow in the list.
            if (dynamic_cast<UI_ArrowAlways*>(seen.widget)) return seen.widget->GetObject().Parent()->Name();
            hasWords |= seen.widget->GetObject().Name() == "ScreenTip";
        }
        // Looks for up to three seconds, 12 times 0.25, and stops at the first sign.
        for (int looks = 0; looks < 12; ++looks) { // the view may have to come there
            play.Wait(0.25f);
            for (const Ref<Component_ArrowTip>& tip : DrawnObject::GetAllParts<Component_ArrowTip>())
                if (tip->KeepsAwake()) return tip->Thing().GetPrefabName();
            for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
                if (thing->Isolated() && thing->GetObject().GetInChildren<ArrowMark>()) return thing->GetPrefabName();
            for (const Ref<Component_FogArea>& fog : Component_FogArea::All())
                if (fog->GetObject().GetInChildren<ArrowMark>()) return "fog";
        }
        return hasWords ? "words" : "nothing";
    }
    std::string Find(const MainGoalDefinition& row) {
        return Find(row.ObjectiveType, row.ObjectTargetPrefabName, "", row.KeyHelp);
    }
    // Every quest of an area. What all of today's tasks ask for stands beside it.
    void ExpectWays(const std::string& island) {
        int count = 0;
        for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All()) {
            // A neighbour's quest counts only for the island that its PieceUnlocked names, any
            // other only for the empty name. So "" passes over the islands' quests, and an island
            // passes over those of home.
            if (row->IsEventNpcGoal() ? row->PieceUnlocked != island : !island.empty()) continue;
            EXPECT_NE(Find(*row), "nothing") << row->GoalID;
            ++count;
        }
        for (const DailyGoalDefinition* row : Table<DailyGoalDefinition>::All())
            if (island.empty() && row->ObjectiveType != GameActionTypeID::CompleteDaily)
                EXPECT_NE(Find(row->ObjectiveType, "", row->ObjectTargetCategory), "nothing") << row->GoalID;
        // Without this the test would pass even if no row belonged to the island.
        EXPECT_GT(count, 10);
    }
};

TEST_F(Way, EveryQuestLeadsSomewhereOrSaysWhatHelps) {
    // Done twice: in a fresh garden, and again with nine groups of fog cleared at level 9, when
    // the ways may end elsewhere.
    ExpectWays("");
    EXPECT_EQ(Find(GameActionTypeID::ClearFog, "A4"), "fog");
    EXPECT_EQ(Find(GameActionTypeID::UserName, ""), "btn_Profile");
    for (const char* group : {"A4", "B4", "C4", "D4", "E4", "F4", "G4", "H4", "I4"}) play.Set("fog", group);
    play.Set("level", "9");
    ExpectWays("");
    struct Case {
        GameActionTypeID what;
        const char *target, *end;
    };
    using enum GameActionTypeID;
    for (const auto& [what, target, end] : {
             Case{Create, "A3", "A3Fake"}, // its site
             {Create, "PR_A4", "PR_A3"},   // the step before it
             {Create, "NPC_B3", "NPC_B2"},
             {Match, "A1", "A1"},
             {OpenChest, "CH2_A", "CH2_A"},
             {OpenChest, "CH3_A", "CH3_A"}, // behind rocks
             {UseMine, "MN_A", "MN_A1"},
             {PurchaseInMarket, "", "btn_Market"},
             {UseMonument, "AM", "words"}, // there is no castle yet
         })
        EXPECT_EQ(Find(what, target), end) << target;

    // What isn't there, nor anything that it is made of, lies in something that is.
    for (const char* name : {"PR_A1", "PR_A2", "PR_A3", "PR_A4", "PR_A5"})
        for (const Ref<DrawnObject>& plant : std::vector(DrawnObject::GetDefObject(name)))
            plant->DestroyDrawnObject_Immediate();
    // PR_A1 to PR_A5 are gone now, so the way must end at the market or at a thing that the
    // definitions know. "words" or "nothing" would fail.
    const std::string giver = Find(Create, "PR_A4");
    EXPECT_TRUE(giver == "btn_Market" || MatchObjectDefinition::ContainsKey(giver)) << giver;
}
TEST_F(Way, ToAnyBuildingPieceLeadsToASiteFirst) {
    play.Set("level", "9");
    play.ClosePanels();
    const auto find = [this] { return Find(GameActionTypeID::Create, "", "building"); };
    // Walks through a copy, since destroying a piece changes the list itself.
    for (const Ref<DrawnObject>& piece : std::vector(DrawnObject::GetCategoryObjects("building")))
        piece->DestroyDrawnObject_Immediate();
    // The three answers show what goes first: the market when no piece is there, a piece when one
    // lies there, and a site before that piece when both do.
    EXPECT_EQ(find(), "btn_Market");
    play.Set("put", "A2 28,5");
    EXPECT_EQ(find(), "A2");
    play.Set("put", "A3Fake 28,7");
    EXPECT_EQ(find(), "A3Fake");
}
TEST_F(Way, HasOneArrowForAllButtons) {
    QuestFinder::PointAtButton("btn_Market");
    play.Wait(3);
    QuestFinder::PointAtButton("btn_Profile");
    const auto arrows = [] {
        std::vector<std::string> at;
        for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen())
            if (dynamic_cast<UI_ArrowAlways*>(seen.widget)) at.push_back(seen.widget->GetObject().Parent()->Name());
        return at;
    };
    play.Wait(4);
    // The second arrow is four seconds old and alone, so the first one didn't stay beside it. Two
    // seconds later the second has gone too.
    EXPECT_THAT(arrows(), ElementsAre("btn_Profile"));
    play.Wait(2);
    EXPECT_THAT(arrows(), IsEmpty());
}
TEST_F(Way, OpensThePanelWhereItIsDone) {
    play.Set("level", "9"); // he may travel
    play.ClosePanels();
    const auto opened = [&](GameActionTypeID what) {
        play.ClosePanels();
        QuestFinder::Find(what, "");
        play.Wait(1);
        return play.Value("panels[0]");
    };
    EXPECT_EQ(opened(GameActionTypeID::ZooFeed), "UIPanel_Travel");
    EXPECT_EQ(opened(GameActionTypeID::Login), "UIPanel_AccountLogin");
    EXPECT_EQ(play.Value("panels[1]"), "UIPanel_Settings");
}
TEST_F(Way, LeadsOnTheNeighboursIslandsToo) {
    for (const char* island : {"Level_Event_NPC_Cousin", "Level_Event_NPC_Lily"}) {
        // Lasts from the year 2000 to 3000, so the event is on whatever the clock says.
        LiveEvent::Set(
            EventTypeID::Type_NpcEvnet,
            LiveEvent{.level = island, .when = {.start = DateTime(2000, 1, 1), .end = DateTime(3000, 1, 1)}});
        play.Set("area", island);
        ExpectWays(island);
    }
}
} // namespace
