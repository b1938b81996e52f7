/*
 * Checks two parts of the guide that the other lessons leave out. The first test puts a lesson of
 * its own in place of the game's and sees that the helper's popup stays lit and that he goes where
 * he is sent. The second writes a record of locks in the old layout, reads it through GuideManager
 * and writes it again in the present one.
 */
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "bubbles/ActionPopup.h"
#include "objects/WorkerObject.h"
#include "play/driver/ChangedContent.h"
#include "play/driver/GamePlay.h"
#include "tutorial/GuideManager.h"
#include "tutorial/LessonStage.h"
#include "tutorial/UI_TutorManager.h"

// No lesson of the game is about the work that is left in a helper, so this one brings it.
TEST(HelperLesson, ShowsWhatIsLeftInHimAndSendsHimOn) {
    // The function ignores the text that it is given and returns a list with this one lesson. The
    // content is declared before the game, so its folder outlives it, and its path is set before
    // Boot.
    const ChangedContent content("home/guide.json", [](const std::string&) {
        return R"([{"Name": "Worker", "dataList_": [
            {"ShowInMenuName": "guide_遮罩", "show": true, "maskType": 1, "tweenTime": 0.1, "endAlpha": 0.7},
            {"ShowInMenuName": "guide_执行事件", "action": "Guide_Worker_2", "kind": "Boost_WR"},
            {"ShowInMenuName": "guide_等待", "timeTween": 30}]}])";
    });
    GamePlay play;
    play.content = content.folder.path;
    play.Boot();
    for (const char* land : {"A4", "B4"}) play.Set("fog", land);
    play.Wait(4);
    play.ClosePanels();
    // The helper is to end up on this cell, so it has to be free.
    if (Board::Current()->GetCell(22, 9)->Occupied()) play.Set("take", "22,9");
    play.Set("Boost_WR", "26,5");
    play.Wait(1);
    play.Set("lesson", "Worker");
    play.Wait(1);
    play.TapCell(26, 5);
    play.Wait(1);
    const auto questions = WorldBubble::All<ActionPopup>(Board::InWorldNearUI());
    ASSERT_EQ(questions.size(), 1u);
    // The popup is what the player has to touch, so the veil must leave it out.
    EXPECT_TRUE(LessonVeil::Current()->Spares(*questions.front()));

    const Ref<WorkerObject> helper = DrawnObject::GetAllParts<WorkerObject>().front();
    helper->SetToWork(60);
    // Ends the work at once, and being idle he has to be found on the cell that was kept free.
    helper->SetToIdle();
    play.Wait(2);
    EXPECT_TRUE(helper->Thing().GetMetaCell().Anchor() == Board::Current()->GetCell(22, 9));
}

// Records of the second version and before hold the locks; a quest ends each of them.
TEST(OldLocks, AreReadAndEndWithTheirQuests) {
    GamePlay play;
    play.Boot();
    QZBinaryWriter old;
    old.Write(std::int32_t(2));
    // The old layout is a version number and one flag for each type up to and including
    // lockBattlePass. Even numbers are held and odd ones open, so a shift by one would turn the
    // results around.
    for (int i = 0; i <= int(SoftGuideType::lockBattlePass); ++i) old.Write(i % 2 == 0);
    QZBinaryReader reader(old.Bytes());
    GuideManager::ReadStream(reader);
    EXPECT_EQ(reader.Left(), 0u);
    EXPECT_FALSE(GuideManager::IsLegal(SoftGuideType::lockShovel)); // 1
    EXPECT_TRUE(GuideManager::IsLegal(SoftGuideType::lockOrder));   // 4
    // Set by hand, so that the outcome does not depend on the pattern above.
    GuideManager::SetLock(SoftGuideType::lockBook, true);
    EXPECT_TRUE(GuideManager::IsLegal(SoftGuideType::lockBook));
    GuideManager::Unlock(SoftGuideType::lockBook);
    EXPECT_FALSE(GuideManager::IsLegal(SoftGuideType::lockBook));

    QZBinaryWriter now;
    GuideManager::WriteStream(now);
    // The size goes by the number of lessons and not by the number of locks.
    EXPECT_EQ(now.Bytes().size(), 8u + TutorStepCount);
    QZBinaryReader again(now.Bytes());
    GuideManager::ReadStream(again);
    EXPECT_EQ(again.Left(), 0u);
}
