/*
 * Plays whole games through the scripted GamePlay driver and checks which pictures the player and
 * the characters wear. Looks() gathers the mayor's picture from several places into one list, so a
 * single comparison with Own or InHerCoat shows whether they all agree. Picture() gives the
 * player's own portrait, which changes together with her clothes. The fixtures boot a game and
 * bring it to a known state; the tests then give, choose or place something. After that they
 * restart, kill or load another save, to see that the result is kept and nothing is paid twice.
 */
#include "board/DrawnObject.h"
#include "books/EventProfileManager.h"
#include "books/NpcSkinManager.h"
#include "books/PlayerCharacterData.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "hud/PipManager.h"
#include "objects/NPCObject.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "purchases/OtherProgress.h"
#include "Purse.h"
#include "quests/UI_Character.h"
#include "ui/Icons.h"
#include "ui/UIManager.h"

namespace {
// Annika is both her name on the board and the name of her own look: ChangeSkin(Annika, Annika)
// takes off whatever she wears.
constexpr const char *Annika = "NPC_A", *Coat = "NPC_A_Xmas";

const std::string& Picture() {
    return QZUserModel::Player::Instance().ProfilePicUrl;
}
// On the board, in talks, at her order and in the book.
std::vector<std::string> Looks() {
    // The order must match Own and InHerCoat entry by entry, since the tests compare whole lists.
    std::vector<std::string> looks;
    // If she isn't on the board this entry is left out, so the list is one shorter and the
    // comparison fails.
    if (const Ref<NPCObject> npc = NPCObject::TryGetNPC(Annika)) looks.push_back(npc->Thing().GetPicture()->name);
    looks.push_back(StoryPerson::Of("Mayor Annika").figure);
    looks.push_back(NPCObject::SkinOf("NPC_A_Icon"));
    // Each coat that is on adds an entry. Two worn at once, or none, would change the length of
    // the list and fail the test too.
    for (const NpcSkinManager::Coat& coat : NpcSkinManager::CoatsOf(Annika))
        if (coat.isOn) looks.push_back(coat.skinName);
    return looks;
}
// First comes the picture on the board, then the talk figure, the icon and the skin that is on in
// the wardrobe. The first and last are equal, as a skin bears the name of its board picture.
const std::vector<std::string> Own{Annika, "NPC_A_Dialog", "NPC_A_Icon", Annika},
    InHerCoat{Coat, "NPC_A_XmasDialog", "NPC_A_Xmas_Icon", Coat};

// Brings each test to level 2 with the mayor on the board, where Looks() can find her.
struct Faces : testing::Test {
    GamePlay play;
    Faces() {
        play.Boot();
        play.Set("level", "2");
        play.Set("fog", "A4");
        play.Wait(1);
        play.DragCell(32, 8, 31, 7); // three bells, and the mayor comes
        play.Wait(3);
    }
    // The buttons of the panel bear the names of their pictures, so the name also serves as the
    // path to tap. Closing the panels afterwards lets a test call this again from a clear screen.
    void Choose(const std::string& picture) {
        UIManager::OpenUIPanel("UIPanel_ChooseProfile");
        play.Wait(0.5f);
        play.Tap("UIPanel_ChooseProfile/" + picture);
        play.ClosePanels();
    }
};

// A tap on this portrait must lead on to the book, and the chooser must be gone and not just
// covered. The chooser is reached through the button in the settings, so that way is tried as
// well.
TEST_F(Faces, LeadToThePresentThatTheyComeWith) {
    play.Set("NPC_B", "24,6");
    UIManager::OpenUIPanel("UIPanel_Settings");
    play.Wait(1);
    play.Tap("UIPanel_Settings/btn_SetProfile");
    play.Wait(1);
    play.Tap("UIPanel_ChooseProfile/AlbumMan5");
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_HollowbyBook");
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_ChooseProfile")) << "it would hide the album";
}

// Goes through the three states of a coat: not owned, owned but not worn, and worn. The same tap
// on the picture does nothing in the first state and dresses her in the second.
TEST_F(Faces, WearWhatThePlayerHasAndChose) {
    Choose("NPC_A_Xmas_Icon");
    EXPECT_EQ(Looks(), Own) << "a coat that he hasn't got";
    play.Set("give", "NPC_A_Xmas,1");
    EXPECT_EQ(Looks(), Own) << "it hangs in the wardrobe";
    EXPECT_EQ(UIHelper::GetPrefabNameByString(Coat), InHerCoat[1]) << "sold and given by her picture, not by her house";
    EXPECT_TRUE(NpcSkinManager::IsHavePip(Annika));
    EXPECT_TRUE(PipManager::IsOn("btn_Profile"));

    // Now that she has the coat, one tap changes her looks and the player's portrait together, and
    // the pips go out because the new coat has been worn.
    Choose("NPC_A_Xmas_Icon");
    EXPECT_EQ(Looks(), InHerCoat);
    EXPECT_EQ(Picture(), "NPC_A_Xmas_Icon");
    EXPECT_FALSE(NpcSkinManager::IsHavePip());
    EXPECT_FALSE(PipManager::IsOn("btn_Profile"));
    play.Restart();
    EXPECT_EQ(Looks(), InHerCoat);

    // The coat was put on by choosing its portrait, so when it comes off the player keeps her
    // face, now in her own clothes: NPC_A_Xmas_Icon becomes NPC_A_Icon.
    NpcSkinManager::ChangeSkin(Annika, Annika);
    EXPECT_EQ(Looks(), Own);
    EXPECT_EQ(Picture(), "NPC_A_Icon");
    play.Restart();
    EXPECT_EQ(Looks(), Own);
    // Taking a coat off doesn't give it away.
    EXPECT_TRUE(NpcSkinManager::IsHaveSkin(Coat));
}

// Here she is dressed by ChangeSkin and not by way of the portrait. The pip must go out all the
// same, and the player's portrait follows her.
TEST_F(Faces, AreNoNewsOnceTheyAreWorn) {
    play.Set("give", "NPC_A_Xmas,1");
    ASSERT_TRUE(PipManager::IsOn("btn_Profile"));
    NpcSkinManager::ChangeSkin(Annika, Coat);
    EXPECT_FALSE(PipManager::IsOn("btn_Profile")) << "she was dressed in the album";
    EXPECT_EQ(Picture(), "NPC_A_Xmas_Icon");
    // The restart comes between dressing and undressing, so the portrait from before must have
    // been saved with the coat and not just remembered.
    play.Restart();
    NpcSkinManager::ChangeSkin(Annika, Annika);
    EXPECT_EQ(Picture(), "AlbumMan1") << "as before she put it on";
}

// Clothes belong to the save: loading another one must replace what she has and wears, in both
// directions.
TEST_F(Faces, GoWithTheGarden) {
    // Must be taken before the gift, so that there is a save in which the coat is unknown.
    const Json without = SavedOnline();
    play.Set("give", "NPC_A_Xmas,1");
    Choose("NPC_A_Xmas_Icon");
    const Json with = SavedOnline();
    // She wears the coat at this moment. The older save must take it off her and out of the
    // wardrobe, not add to what is there.
    GoOnWith(play, without);
    EXPECT_EQ(Looks(), Own);
    EXPECT_FALSE(NpcSkinManager::IsHaveSkin(Coat));
    GoOnWith(play, with);
    EXPECT_EQ(Looks(), InHerCoat);
    EXPECT_EQ(Picture(), "NPC_A_Xmas_Icon");

    // Clothes that this game doesn't know are worn on, until she takes them off.
    const NpcSkinManager::SkinData hat{Annika,       "NPC_A_Hat", "NPC_A_HatDialog", "NPC_A_Dialog",
                                       "AlbumMan39", "AlbumMan1", "NPC_A_Hat_Icon",  "NPC_A_Icon"};
    Json changed = with;
    // Replaces this one entry of the save and leaves the rest as it was. The order of the calls is
    // the layout of the bytes: a version, what each character wears, the skins that are owned, and
    // a last list that stays empty. The coat stays among the owned ones because she changes into
    // it at the end.
    changed.Set("mk_npcskin", *GetSaveStream([&](QZBinaryWriter& writer) {
                    writer.Version(std::uint8_t(1));
                    writer.Array(std::map<std::string, NpcSkinManager::SkinData>{{Annika, hat}});
                    writer.Array(std::vector<std::string>{"NPC_A_Hat", Coat});
                    writer.Array(std::vector<std::string>());
                }));
    GoOnWith(play, changed);
    // The names come from the saved SkinData, and the last entry shows that the wardrobe lists the
    // hat as well.
    const std::vector<std::string> inHerHat{"NPC_A_Hat", "NPC_A_HatDialog", "NPC_A_Hat_Icon", "NPC_A_Hat"};
    EXPECT_EQ(Looks(), inHerHat);
    play.Restart();
    EXPECT_EQ(Looks(), inHerHat);
    NpcSkinManager::ChangeSkin(Annika, Coat);
    EXPECT_EQ(Looks(), InHerCoat);
    EXPECT_TRUE(NpcSkinManager::IsHaveSkin("NPC_A_Hat"));
}

// ---- Those who are new

struct NewNeighbours : testing::Test {
    GamePlay play;
    // The purse just before NPC_B arrives; the tests expect it to grow by 5 once and no more.
    int gems = 0;
    NewNeighbours() {
        play.Boot();
        play.Set("level", "9"); // what comes with them is less than the next one needs
        // Several rounds, because closing one panel can make room for the next. What the level
        // brings must be over before the gems are counted.
        for (int i = 0; i < 3; ++i) {
            play.Wait(5);
            play.ClosePanels();
        }
        gems = Gems();
        // The panel has to be open before he arrives, so that his presentation finds the screen
        // taken and must wait.
        UIManager::OpenUIPanel("UIPanel_Settings");
        play.Set("NPC_B", "26,7");
    }
    static bool IsShown() { return bool(UIManager::GetUIByPrefabName("UIPanel_CharacterUnlock")); }
};

TEST_F(NewNeighbours, ArePresentedOnceAndNotOverAPanel) {
    play.Wait(5);
    EXPECT_FALSE(IsShown());
    play.Tap("UIPanel_Settings/btn_Close");
    play.Wait(5);
    ASSERT_TRUE(IsShown());
    // The gems are there while the popup is still open, so the button only closes it. The same sum
    // at the end shows that neither the tap, nor placing him again, nor the kill pays a second
    // time.
    EXPECT_EQ(Gems(), gems + 5);
    play.Tap("UIPanel_CharacterUnlock/btn_Collect");
    play.Set("take", "26,7");
    play.Set("NPC_B", "26,9"); // he is known by now
    play.Wait(5);
    EXPECT_FALSE(IsShown());
    play.Kill();
    play.Wait(5);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(Gems(), gems + 5);
}

// Whoever stops before he has seen them has what they bring all the same.
TEST_F(NewNeighbours, BringTheirGiftsAlsoUnseen) {
    // The settings still cover the screen, so he hasn't been presented and nothing is paid yet.
    // The save has to carry the debt over the kill.
    ASSERT_TRUE(Commit());
    EXPECT_EQ(Gems(), gems);
    play.Kill();
    play.Wait(5);
    EXPECT_EQ(Gems(), gems + 5);
}

TEST(NewCastles, ArePresentedOnce) {
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Wait(5);
    play.ClosePanels();
    int gems = 0;
    // Counts only gems earned by an unlock, so that those from levels or other gifts don't blur
    // the sum.
    Currencies::OnEarned->Connect([&](CurrencyID id, int amount, EnumEconEarnType from) {
        if (id == CurrencyID::Premium && from == EnumEconEarnType::UNLOCK) gems += amount;
    });
    play.Set("AMFake", "28,4");
    // Each round lays one piece on a free cell and drags it onto the site. The panels are closed
    // first, as one of them could catch the drag.
    for (const char* food : {"A7", "A7", "A7", "A7", "Boost_WR"}) { // what it is built of, and who builds it
        play.Set(food, "25,8");
        play.Wait(1);
        play.ClosePanels();
        play.DragCell(25, 8, 28, 4);
        play.Wait(1);
    }
    play.Wait(5);
    ASSERT_EQ(play.Value("panels[0]"), "UIPanel_CastleUnlock");
    play.Tap("UIPanel_CastleUnlock/btn_Collect");
    play.Wait(5);
    // Paying twice would make 20.
    EXPECT_EQ(gems, 10);
    play.Restart();
    play.Wait(5);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_CastleUnlock"));
}

// ---- Pictures that are won

struct Portraits : testing::Test {
    static constexpr const char* End = "UIPanel_EventScore_Event/label_Reward_Free";
    GamePlay play{"event"};
    Portraits() { play.Boot(); }
    // Closes what is open first, so that the taps reach the panel asked for.
    void Open(const char* panel = "UIPanel_EventScore_Event") {
        play.ClosePanels();
        UIManager::OpenUIPanel(panel);
        play.Wait(1);
    }
    // Far more tokens than the way to the last prize needs, so the tests don't depend on its
    // length.
    void GoToTheEnd() {
        play.Set("give", "EventToken,100000");
        play.Wait(3);
    }
    // Asks for the pictures 31 to 36 one by one, so other portraits don't count. Which of them is
    // won is left open: the tests check how many there are and take the name from here.
    static std::vector<std::string> Won() {
        std::vector<std::string> pictures;
        for (int i = 31; i <= 36; ++i)
            if (const std::string name = "AlbumMan" + std::to_string(i); EventProfileManager::IsUnlockProfile(name))
                pictures.push_back(name);
        return pictures;
    }
};

TEST_F(Portraits, WaitAtTheEndOfAnEvent) {
    Open();
    play.Tap(End);
    EXPECT_THAT(Won(), testing::IsEmpty()) << "there is a way to go";
    GoToTheEnd();
    Open();
    // The second tap must not win another picture.
    for (int taps = 0; taps < 2; ++taps) play.Tap(End);
    ASSERT_THAT(Won(), testing::SizeIs(1));
    const std::string picture = Won().front();
    EXPECT_TRUE(PlayerCharacterData::IsNew(picture));
    play.Kill();
    ASSERT_THAT(Won(), testing::ElementsAre(picture)) << "won is won";
    EXPECT_TRUE(PlayerCharacterData::IsNew(picture));
    // The prize stays taken after the kill too: a further tap on the end adds nothing.
    Open();
    play.Tap(End);
    EXPECT_THAT(Won(), testing::SizeIs(1)) << "one for each event";

    Open("UIPanel_ChooseProfile");
    play.Tap("UIPanel_ChooseProfile/" + picture);
    EXPECT_EQ(Picture(), picture);
    // A picture counts as new until it is chosen; winning it and starting again don't change that.
    EXPECT_FALSE(PlayerCharacterData::IsNew(picture));
    play.Restart();
    EXPECT_EQ(Picture(), picture);
}

// The prize is reached but never tapped. Once the player has been away for long enough, it must
// come to him by itself, and only once.
TEST_F(Portraits, ComeToWhoeverForgotThem) {
    GoToTheEnd();
    EXPECT_THAT(Won(), testing::IsEmpty());
    play.StayAway(5 * 24);
    play.Wait(5);
    play.Set("area", "Level_Home");
    play.Wait(5);
    EXPECT_THAT(Won(), testing::SizeIs(1));
}
} // namespace
