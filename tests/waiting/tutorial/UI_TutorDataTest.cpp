/*
 * Edits the list of lessons and undoes each change, so that the text written at the end can be
 * compared with that at the start.
 */
#include "waiting/tutorial/UI_TutorData.h"
#include "play/driver/GamePlay.h"

// What is written back into the file is what the game had.
TEST(TutorData, LessonsAreWrittenAndReadAgain) {
    GamePlay play;
    play.Boot();
    UI_TutorData lessons = UI_TutorData::GetData();
    const Json before = Json::Parse(lessons.ToText());
    const Json& ring = before[0];
    EXPECT_EQ(ring.GetString("ring"), "30,8");
    EXPECT_EQ(ring["dataList_"].Items().size(), 6);

    // A name that is already taken is refused.
    EXPECT_FALSE(lessons.AddTutorAtomData("Market", ""));
    EXPECT_TRUE(lessons.AddTutorAtomData("Kite", "flying the kite"));
    // Renaming to a name in use does nothing, so Kite is still found below.
    lessons.RenameTutorAtomData("Kite", "Market", "");
    lessons.CloneAndAddTutorAtomDataByName("Market", "Fair", "as the market");
    ASSERT_TRUE(lessons.Find("Kite") && lessons.Find("Fair"));
    EXPECT_EQ(lessons.Find("Fair")->steps.size(), lessons.Find("Market")->steps.size());
    // A clone gets the steps but not the panels.
    EXPECT_TRUE(lessons.Find("Fair")->panels.empty());
    EXPECT_TRUE(lessons.DeleteTutorData("Kite") && lessons.DeleteTutorData("Fair"));
    EXPECT_EQ(Json::Parse(lessons.ToText()), before);
}
