/*
 * Plays with the album of discovered things and with its counterpart in the zoo, where animals are
 * merged and bought. The tests set up a state by driver commands, tap what the player would tap,
 * and then read money, marks and discovery states. Many of them tap twice or kill the game right
 * after, because a gift, a merge or a purchase must happen once and must be saved at once. The two
 * fixtures boot the home and the zoo and clear away the panels of the start.
 */
#include "board/Board.h"
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "books/PlayerCharacterData.h"
#include "books/UI_Book_Item.h"
#include "books/UIPanel_HollowbyBook_Zoo.h"
#include "books/UIPanel_MergePellimarBook.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "FreshFolder.h"
#include "hud/PipManager.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"
#include "zoo/ZooSystem.h"

namespace {
using enum DiscoveryItemStateID;

// The name has to exist: the definition is dereferenced without a look.
const MatchObjectDefinition& Kind(const char* name) {
    return *MatchObjectDefinition::GetDefinition(name);
}
int Amount(const GamePlay& play, const char* money) {
    return std::stoi(play.Value(std::string("currencies.") + money));
}

// As fast as a finger can, wherever the first tap has led.
void TapTwice(GamePlay& play, const char* path) {
    // Looked up once, before the first tap. The second tap goes to the same pixels, even if the
    // widget has moved or gone by then.
    const auto seen = WidgetRoot::Find(path);
    ASSERT_TRUE(seen) << path;
    for (int tap = 0; tap < 2; ++tap) {
        play.MoveFinger(1, seen->centre, 0.02f);
        Input::Instance().TouchEnd(1);
        play.Frames(1);
    }
}

// In the row of a chain: the page may show the gifts of others, too.
PixelPoint GiftOf(const char* first) {
    for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
        // Gift icons share one name, so the row around the icon tells whose it is, by the first
        // thing of its chain.
        const Ref<UI_Book_ItemContainer> row = seen.widget->GetObject().GetInParents<UI_Book_ItemContainer>();
        if (seen.widget->GetObject().Name() == "icon_GiftBox" && row && row->First() == &Kind(first))
            return seen.centre;
    }
    throw std::runtime_error(std::string(first) + " has no gift on the screen");
}

struct Album : testing::Test {
    GamePlay play;
    Album() {
        play.Boot();
        play.Set("level", "4");
        play.Wait(5);
        play.ClosePanels();
    }
    // One character for each page, '!' where something is new: "..!......." means the third page
    // alone.
    static std::string Marked() { // the pages
        std::string marked;
        for (const auto& page : UIPanel_MergePellimarBook::PagesHere())
            marked += UIPanel_MergePellimarBook::HasNews(page) ? '!' : '.';
        return marked;
    }
    // Works only while a page with a character is open, since the title must be found.
    static std::string Shown() {
        return WidgetRoot::Find("characterContainer/label_Title")->widget->GetObject().Get<Ribbon>()->caption.text;
    }
};

// What is new marks the button and its page until the player has opened it, and gives its gift once.
TEST_F(Album, AGiftIsTakenOnce) {
    play.Set("album", "3");
    EXPECT_FALSE(PipManager::IsOn("btn_Book"));
    play.Set("PR_K4", "24,6"); // of the last chain on its page
    play.Wait(1);
    EXPECT_TRUE(PipManager::IsOn("btn_Book"));

    // Taken before the album opens. A gift of 0 would let the sums below agree though nothing was
    // given, so it is ruled out first.
    const int before = Amount(play, "Coins"), gift = Kind("PR_K4").UnlockBonus.Num;
    ASSERT_GT(gift, 0);
    play.Tap("btn_Book");
    play.Wait(1);
    EXPECT_EQ(Marked(), "..!.......");
    play.Tap("tabGrid/tab_3");
    play.Wait(1); // it goes there by itself
    TapTwice(play, "content0/icon_GiftBox");
    // Two quick taps, one gift.
    EXPECT_EQ(Amount(play, "Coins"), before + gift);
    EXPECT_EQ(Marked(), "..........");
    // Killed without a Commit in the test: taking the gift must have saved both the money and the
    // state.
    play.Kill();
    EXPECT_EQ(Amount(play, "Coins"), before + gift);
    EXPECT_EQ(Kind("PR_K4").DiscoveryState, Discovered);
    EXPECT_FALSE(PipManager::IsOn("btn_Book"));
}

TEST_F(Album, OneTapOpensAllGiftsOfAChain) {
    play.Set("album", "0 4");
    UIPanel_MergePellimarBook::Open("PR_K1");
    play.Wait(3); // it goes there by itself
    // A drag with a single point is the one tap.
    play.Drag({GiftOf("PR_K1")});
    play.Wait(2);
    std::string found;
    // Four things of the one chain and one of the next, written as plus or minus, so a failure
    // shows which of them is wrong.
    for (const char* thing : {"PR_K1", "PR_K2", "PR_K3", "PR_K4", "PR_L1"})
        found += Kind(thing).DiscoveryState == Discovered ? '+' : '-';
    EXPECT_EQ(found, "++++-") << "that is another chain";
}

// With a neighbour come the gifts of all his things, also of those that the player never saw.
TEST_F(Album, ANeighbourIsGreetedOnce) {
    play.Set("album", "0");
    Kind("NPC_C1").DiscoveryState = Discovered;
    // He waits to be greeted, while NPC_C1 counts as discovered already. That is why the sum below
    // leaves NPC_C1 out.
    Kind("NPC_C").DiscoveryState = JustDiscoveredAndUnlockable;
    std::map<std::string, int> gifts;
    for (const char* thing : {"NPC_C2", "NPC_C3", "NPC_C4", "NPC_C"})
        if (const RewardItem& gift = Kind(thing).UnlockBonus) gifts[gift.PrefabName] += gift.Num;
    // Gems go by the prefab name Crystals. A kind that no gift has is added to the map as 0.
    const int coins = Amount(play, "Coins") + gifts["Coins"], gems = Amount(play, "Gems") + gifts["Crystals"];
    play.Tap("btn_Book");
    play.Wait(1);
    // Until he is greeted the title doesn't give his name; after the taps it is the name of his
    // chain.
    EXPECT_EQ(Shown(), "Sleepy Neighbour");
    for (int tap = 0; tap < 2; ++tap) play.Tap("characterContainer/sprite_CharacterIcon");
    EXPECT_EQ(Shown(), Kind("NPC_C").ChainName());
    // The greeting doesn't use up the mark of a new character.
    EXPECT_TRUE(PlayerCharacterData::IsNew("NPC_C"));
    play.Kill();
    EXPECT_EQ(Amount(play, "Coins"), coins);
    EXPECT_EQ(Amount(play, "Gems"), gems);
    EXPECT_EQ(Kind("NPC_C3").DiscoveryState, Discovered);
}

TEST_F(Album, IsPointedAtAfterTheFirstChest) {
    // The arrow hangs below the button in the object tree. The button itself has to be on the
    // screen.
    const auto isPointedAt = [] {
        return bool(WidgetRoot::Find("btn_Book")->widget->GetObject().GetInChildren<UI_ArrowAlways>());
    };
    play.Set("fog", "A4");
    play.Wait(1);
    play.Set("quest", "1_CreatePiece_PR_C4");
    play.Wait(5);
    play.ClosePanels();
    play.Set("stories", "1");
    play.Set("quest", "10_OpenChest");
    play.Wait(3);
    // Taps the talk away, however many lines it has. The limit of 20 keeps a dialog that won't
    // close from holding up the test for ever.
    for (int tap = 0; tap < 20 && WidgetRoot::Find("label_DialogContent"); ++tap, play.Wait(1))
        play.Tap("UIPanel_DialogAbout/BgMask");
    play.Wait(2);
    play.ClosePanels();
    play.Wait(2);
    ASSERT_TRUE(isPointedAt());
    play.Tap("btn_Book"); // that the next quests are shown ends with any tap
    play.Wait(3);
    play.Tap("btn_Book");
    play.Wait(1);
    play.ClosePanels();
    // Once the album has been opened, the arrow doesn't come back.
    EXPECT_FALSE(isPointedAt());
}

TEST_F(Album, OpensAtAThing) {
    play.Set("album", "9");
    ASSERT_TRUE(UIPanel_MergePellimarBook::Open("PR_K2"));
    play.Wait(1);
    const auto seen = WidgetRoot::AllSeen();
    // A caption that is scrolled out of the page is seen as well, so its centre must also lie
    // within the visible clip.
    EXPECT_TRUE(std::ranges::any_of(seen, [](const WidgetRoot::Seen& one) {
        const Label* label = dynamic_cast<const Label*>(one.widget);
        return label && label->Text() == Kind("PR_K2").ChainName() && one.clip.Contains(one.centre);
    }));
}

// It begins with the neighbour of whom a lesson spoke, at his clothes.
TEST_F(Album, ShowsWhomALessonSpeaksOf) {
    play.Set("album", "5");
    play.Set("give", "NPC_A_Xmas,1");
    play.Wait(5);
    play.ClosePanels();
    play.Set("lesson", "NpcSkin3");
    // Written down before the kill, so the next run has to know of the lesson from what was saved.
    Commit();
    play.Kill();
    play.Wait(3);
    play.Tap("btn_Book");
    play.Wait(1);
    play.Tap("UI_SkinSlot_NPC_A_Xmas");
    // at(1) throws if the coat never arrived, where an index would read past the end.
    EXPECT_TRUE(NpcSkinManager::CoatsOf("NPC_A").at(1).isOn);
    EXPECT_EQ(Marked()[0], '.');
}

// Whoever has a coat for somebody may see her in it before he has greeted her.
TEST_F(Album, ACoatWaitsForNoGreeting) {
    play.Set("album", "0 1");
    play.Set("give", "NPC_A_Xmas,1");
    play.Wait(5);
    play.ClosePanels();
    // Discovered but not greeted yet; the coat must be open to her all the same.
    Kind("NPC_A").DiscoveryState = JustDiscoveredAndUnlockable;
    UIPanel_MergePellimarBook::Open("NPC_A");
    play.Wait(1);
    play.Tap("characterContainer/skinButton");
    play.Tap("UI_SkinSlot_NPC_A_Xmas");
    EXPECT_TRUE(NpcSkinManager::CoatsOf("NPC_A").at(1).isOn);
    // With the coat on, one portrait is exchanged for another. A portrait that the coat has
    // nothing for comes back under its own name.
    EXPECT_EQ(NpcSkinManager::TryFindChangeProfile("AlbumMan1"), "AlbumMan38");
    EXPECT_EQ(NpcSkinManager::TryFindChangeProfile("AlbumMan2"), "AlbumMan2");
}

TEST_F(Album, DescriptionsAreReadWhenTheyAreAskedFor) {
    // The question mark shows that a failed search empties the text rather than leaving it alone.
    std::string des = "?";
    EXPECT_FALSE(UIPanel_MergePellimarBook::TryGetDesString("PR_A1", des));
    EXPECT_EQ(des, "");
    const FreshFolder content;
    RunSettings::Instance().content = content.path;
    // The file appears only after a search has failed. The next one must find it, so the failure
    // may not be remembered.
    Files::Write(content.path / "object_des.json", R"({"PR_A1": "Seeds, mostly."})");
    EXPECT_TRUE(UIPanel_MergePellimarBook::TryGetDesString("PR_A1", des));
    EXPECT_EQ(des, "Seeds, mostly.");
}

struct ZooBook : testing::Test {
    GamePlay play{"zoo"};
    ZooBook() {
        play.Boot();
        play.ClosePanels();
        // Ducks that the saved zoo already has would spoil the counts, so every test starts from 0
        // and 0. The function returns the animals themselves, whatever its name says.
        for (const char* egg : {"CR_E1", "CR_E2"})
            for (const Ref<DrawnObject>& one : ZooSystem::GetAnimalObjectCountInScene(Kind(egg)))
                one->DestroyDrawnObject_Immediate();
        play.Wait(1);
    }
    // How many there are of the first steps of the ducks.
    std::vector<int> Ducks() const {
        return {ZooSystem::GetAnimalCountInScene(Kind("CR_E1")), ZooSystem::GetAnimalCountInScene(Kind("CR_E2"))};
    }
    void Bring(int eggs) {
        for (int i = 0; i < eggs; ++i) DrawnObject::CreateInFreeCell("CR_E1", {});
        play.Wait(2);
    }
    // He taps twice.
    void Merge() {
        play.Tap("btn_Book");
        play.Wait(0.5f);
        TapTwice(play, "UI_Book_Zoo_CardItem1/btn");
    }
};
using testing::ElementsAre;

TEST_F(ZooBook, BringsAnimalsTogether) {
    // Five go and two come: 10 eggs leave 5 and 2. The second tap must not merge the other five as
    // well.
    Bring(10);
    Merge();
    play.Wait(3);
    EXPECT_THAT(Ducks(), ElementsAre(5, 2));
    Merge();
    play.Wait(3);

    // The second merge has left 0 and 4, so there are now 4 and 4. Four eggs are enough for a
    // merge of three, and the button is marked.
    Bring(4);
    EXPECT_TRUE(PipManager::IsOn("btn_Book"));
    play.Tap("btn_Book");
    play.Wait(0.5f);
    // In fives only, four eggs are too few: the merge button and the mark both go. The choice has
    // to outlive the restart.
    play.Tap("widget_setting/btn_setting");
    EXPECT_FALSE(WidgetRoot::Find("UI_Book_Zoo_CardItem1/btn"));
    EXPECT_FALSE(PipManager::IsOn("btn_Book"));
    play.Restart();
    EXPECT_TRUE(ZooAlbum::OnlyInFives());
    ZooAlbum::SetOnlyInFives(false);
    // Three of the four eggs become one duck, which makes 1 and 5.
    Merge(); // one stays
    play.Wait(3);
    EXPECT_THAT(Ducks(), ElementsAre(1, 5));
}

// While the view goes there, one of them is taken away: the others stay as they are, and merge another time.
TEST_F(ZooBook, LosesNobodyWhoWasToMerge) {
    Bring(3);
    Merge();
    play.Wait(0.2f);
    // This falls into the short time between the tap and the merge. With two left, the merge is
    // dropped and both stay.
    ASSERT_TRUE(ZooSystem::GetAnimalObjectCountInScene(Kind("CR_E1"))[0]->TrySetToSetToDying(DeathReasonID::Clear, 0));
    play.Wait(3);
    EXPECT_THAT(Ducks(), ElementsAre(2, 0));
    // Two and one make three again, so none of them may still be held by the merge that was
    // dropped.
    Bring(1);
    Merge();
    play.Wait(3);
    EXPECT_THAT(Ducks(), ElementsAre(0, 1));
}

TEST_F(ZooBook, IsWholeAgainWhenTheShopOverItCloses) {
    play.Set("Coins", "0");
    play.Tap("btn_Book");
    play.Wait(1);
    play.Tap("btn_buy");
    play.Wait(1);
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(1);
    ASSERT_FALSE(WidgetRoot::Find("UIPanel_HollowbyBook_Zoo/btn_buy")) << "coins are sold to who lacks them";
    play.Press(Input::Key::Back);
    play.Wait(1);
    const auto window = WidgetRoot::Find("UIPanel_HollowbyBook_Zoo/Window");
    ASSERT_TRUE(window);
    // The window was hidden for the shop and must be fully opaque again.
    EXPECT_EQ(window->widget->GetObject().Local().alpha, 1);
}

TEST_F(ZooBook, SellsTheYoungest) {
    Bring(2);
    const int price = Kind("CR_E1").ExchangePrice.num;
    // Money for exactly two. The double tap below may spend the price once, the purchase without
    // room spends the rest, and 0 at the end shows that both were paid.
    play.Set("Coins", std::to_string(2 * price));
    play.Tap("btn_Book");
    play.Wait(0.5f);
    for (int i = 0; i < 2; ++i) play.Tap("btn_buy"); // a second quick tap means the same
    EXPECT_THAT(Ducks(), ElementsAre(3, 0));
    play.Wait(1);
    EXPECT_TRUE(WidgetRoot::Find("UI_Book_Zoo_CardItem1/btn")) << "three can merge at once";

    // Without room it waits for a balloon.
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        play.Set("CR_E5", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    // Paid for with no cell free, and killed at once: the egg must already be written down as owed
    // to the zoo.
    play.Tap("btn_buy");
    play.Kill();
    EXPECT_EQ(Amount(play, "Coins"), 0);
    EXPECT_THAT(Ducks(), ElementsAre(3, 0));
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo);
    EXPECT_TRUE(std::ranges::any_of(owed, [](const BundleItem& item) { return item.PrefabName == "CR_E1"; }));
}
} // namespace
