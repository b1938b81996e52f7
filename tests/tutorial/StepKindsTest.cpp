/*
 * Runs one lesson that holds the kinds of steps one after another, in a copy of the game's content
 * where it is the only lesson. The "player" entry of a step is the command that the player's act
 * stands for, and a step without one has to go on by itself. Begin lays out the board and starts
 * the lesson, PlayOn answers each step that waits, and ExpectGame checks that nothing of it is
 * left. The tests differ in what they do while a step waits.
 */
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "engine/RunSettings.h"
#include "foundation/Terms.h"
#include "FreshFolder.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "play/driver/Script.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/UIManager.h"
#include <fstream>

namespace {
// Every kind of step, and what the player does where one waits for him.
constexpr const char* Steps = R"([
{"ShowInMenuName": "guide_是否显示主UI", "needLock": false},
{"ShowInMenuName": "相机控制", "endPos": {"x": "75.00", "y": "-3.50"}, "endSize": 7, "tweenMove": true,
 "tweenTime": 0.2, "delayAutoNextTutorTime": 0.1, "animatorState": -1},
{"ShowInMenuName": "guide_摄像机锁定控制", "needLock": true},
{"ShowInMenuName": "显示UI遮挡层", "FadeInTime_": 0.3, "EndAlpha_": 0.5, "GoNextTutorTime_": 0.2},
{"ShowInMenuName": "显示场景物体遮挡层", "highlightArea": true, "leftTopCellIdx": {"x": "28.00", "y": "10.00"},
 "rightCount": 1, "animatorState": -1},
{"ShowInMenuName": "添加高亮物体", "leftTopCellIdx": {"x": "29.00", "y": "8.00"}, "animatorState": -1},
{"ShowInMenuName": "闪烁地块", "leftTopCellIdx": {"x": "29.00", "y": "8.00"}, "animatorState": -1},
{"ShowInMenuName": "添加可操作物体", "leftTopCellIdx": "{\"x\": \"29.00\", \"y\": \"8.00\"}", "animatorState": -1},
{"ShowInMenuName": "添加可能的落点", "leftTopCellIdx": {"x": "29.00", "y": "10.00"}, "animatorState": -1},
{"ShowInMenuName": "手势操作", "handType": 1, "fromCellIdx": {"x": "29.00", "y": "8.00"},
 "toCellIdx": {"x": "29.00", "y": "10.00"}, "animatorState": -1},
{"ShowInMenuName": "阻塞事件", "actionType": 1, "targetCellIdx": {"x": "29.00", "y": "8.00"}, "animatorState": -1,
 "player": "drag-cell 29 8 29 10"},
{"ShowInMenuName": "手势操作", "handType": 3, "animatorState": -1},
{"ShowInMenuName": "隐藏场景物体遮挡层", "GoNextTutorTime_": 0.2, "animatorState": 1},
{"ShowInMenuName": "guide_隐藏物体", "leftTopCellIdx": {"x": "30.00", "y": "10.00"}, "rightCount": 3, "downCount": 3,
 "targetNames": "PR_C3"},
{"ShowInMenuName": "延迟", "DelayTime_": 0.5},
{"ShowInMenuName": "guide_抬高层级", "leftTopCellIdx": {"x": "27.00", "y": "9.00"}, "rightCount": 1},
{"ShowInMenuName": "guide_消除物体", "leftTopCellIdx": {"x": "28.00", "y": "9.00"}},
{"ShowInMenuName": "播放动画", "animatorState": 3, "player": "tap LessonPicture"},
{"ShowInMenuName": "guide_是否显示主UI", "needLock": true},
{"ShowInMenuName": "guide_手势控制2", "ControlName_": "btn_Profile"},
{"ShowInMenuName": "guide_展示高亮UI", "ControlName_": "btn_Profile", "player": "tap btn_Profile"},
{"ShowInMenuName": "guide_执行事件", "action": 5, "ControlName_": "btn_Profile", "player": "tap btn_Profile"},
{"ShowInMenuName": "guide_手势控制2", "hand2Clear": true},
{"ShowInMenuName": "打开UI窗口", "PanelName": "UIPanel_Market", "showUILayer": 1, "showType": 3, "delayTime": 0.6,
 "animatorState": -1},
{"ShowInMenuName": "点击UI控件", "controlParentName": "UIPanel_Market", "controlIdx": 1,
 "ControlName_": "btn_Close", "clickDelayDestroy": 0.5, "animatorState": 2, "player": "tap UIPanel_Market/btn_Close"},
{"ShowInMenuName": "guide_等待UI消失", "close": true},
{"ShowInMenuName": "guide_文本控制", "posType": 4, "tutorText": "guide.Boost.1", "player": "tap GuideText/button"},
{"ShowInMenuName": "执行事件", "action": 10, "delayTimeDo": 0.2, "delayTimeNext": 0.2, "paramValue1": "Worker"},
{"ShowInMenuName": "教学纯展示", "player": "tap-cell 31 5"},
{"ShowInMenuName": "guide_输入锁定"},
{"ShowInMenuName": "guide_遮罩", "show": true, "endAlpha": 0.7},
{"ShowInMenuName": "隐藏UI遮挡层", "fadeOutTime": 0.3, "EndAlpha_": 0.1},
{"ShowInMenuName": "结束教学", "delayTime": 0.3}
])";
} // namespace

// Each test gets its own content folder and its own game, which is booted and has run for a second
// when the test begins.
class StepKinds : public testing::Test {
protected:
    StepKinds() {
        // The game's own content, with this lesson in place of its others.
        const std::filesystem::path shipped = RunSettings::FindContent(), content = folder.path / "content";
        // This folder is a real one, because one file in it is to differ from the shipped ones.
        std::filesystem::create_directories(content / "home");
        // Links each entry of a folder but the one named, which the test supplies itself.
        const auto link = [&](const std::filesystem::path& from, const std::filesystem::path& to, const char* without) {
            for (const auto& entry : std::filesystem::directory_iterator(from))
                if (entry.path().filename() != without)
                    std::filesystem::create_symlink(entry.path(), to / entry.path().filename());
        };
        link(shipped, content, "home");
        // Leaving out guide.json matters: with a link in its place the lesson would be written
        // through it into the shipped file.
        link(shipped / "home", content / "home", "guide.json");
        Json lesson = Json::Object{{"Name", "AllKinds"}, {"tutorAnimatorName", "NPC_A_Dialog"}, {"dataList_", steps}};
        std::ofstream(content / "home" / "guide.json") << Json(Json::List{std::move(lesson)}).Write();
        // The content has to be named before the boot, which reads it.
        for (const std::string& line : {"content " + content.string(), std::string("boot"), std::string("wait 1")})
            play.Do(line);
    }
    bool Runs() const { return UI_TutorManager::IsTutoring(); }
    // The place in the lesson's own list, so it can be used as an index into steps. It is meant
    // for a lesson that runs.
    int Step() const { return UI_TutorManager::CurrentRunningDataIndex(); }
    // What the lesson waits for, if it does.
    std::string Wish() const { return Runs() ? steps[std::size_t(Step())].GetString("player") : ""; }

    // Plays the lesson as it asks for it, with something in between wherever it waits. What was asked, by its steps.
    std::vector<int> PlayOn(const std::function<void()>& between = [] {}) {
        std::vector<int> asked;
        // The bound ends the loop for a lesson that is stuck, and the tests then find it still
        // running or its list too short.
        for (int i = 0; i < 60 && Runs(); ++i) {
            play.Do("wait 0.5");
            if (Wish().empty()) continue;
            between();
            if (Wish().empty()) continue; // it is over, or goes on
            asked.push_back(Step());
            play.Do(Wish());
            // Gives the step time to end after the act. If it did not, the next round would note
            // the same step again.
            play.Do("wait 1.2");
        }
        return asked;
    }
    // It begins over the board as it knows it.
    void Begin() {
        // Clears the kinds that the lesson or an earlier ExpectGame has left, so that it can be
        // played again in the same game. The lists are copied because destroying changes them.
        for (const char* kind : {"PR_A1", "PR_C1", "PR_C2", "PR_C3"})
            for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetDefObject(kind)))
                thing->DestroyDrawnObject_Immediate();
        // The third PR_C1 lies apart at 29,8, and the lesson's drag to 29,10 brings it to the
        // other two. The lesson is started last, since its steps name these cells.
        for (const char* line : {"set PR_C1 28,10", "set PR_C1 29,10", "set PR_C1 29,8", "set PR_C2 27,9",
                                 "set PR_C2 28,9", "set PR_C3 31,9", "set lesson AllKinds"})
            play.Do(line);
    }
    // Nothing of the lesson is left, and the board is the player's.
    void ExpectGame() {
        EXPECT_FALSE(Runs());
        // Goes back once for each panel that is still open and waits a second after each, until
        // none is left.
        for (play.Do("wait 1"); UIManager::HasUI(); play.Do("wait 1")) play.Do("back");
        // The lesson hides the main screen and shows it again, so it has to be fully visible even
        // if it was cut short between.
        EXPECT_EQ(UIPanel_PellimarMainPanel::Current()->GetObject().Local().alpha, 1);
        // A step hides things on the board, and none may stay hidden. Things without a picture are
        // passed over.
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
            EXPECT_TRUE(!thing->GetPicture() || thing->GetPicture()->Enabled()) << thing->ToString();
        for (const char* line : {"set PR_A1 26,5", "drag-cell 26 5 27 5", "wait 1"}) play.Do(line);
        const auto& things = DrawnObject::GetDefObject("PR_A1");
        // Begin has removed earlier ones, so exactly this one is expected, and it is read by its
        // index below.
        ASSERT_EQ(things.size(), 1u);
        EXPECT_EQ(things[0]->GetMetaCell().Anchor()->XIndex(), 27);
    }

    // The order of these members counts: steps is ready when the constructor writes the lesson,
    // and the game is destroyed before the folder that it reads from.
    const Json::List steps = Json::Parse(Steps).Items();
    FreshFolder folder;
    Script play;
};

// Each waits for the player's own act, and one act brings the lesson on by one.
TEST_F(StepKinds, EndByWhatThePlayerDoes) {
    // Collected from the table itself: the steps 10, 17, 20, 21, 24, 26 and 28. The list of those
    // asked must be the same, so a step that is skipped or asked twice shows.
    std::vector<int> waiting;
    for (int i = 0; i < int(steps.size()); ++i)
        if (!steps[std::size_t(i)].GetString("player").empty()) waiting.push_back(i);
    for (const char* screen : {"screen 1024 768", "screen 1560 720"}) {
        play.Do(screen);
        // The lesson has an event step that names Worker. Set to due here, the state must be false
        // at the end, which shows that the step was carried out.
        UI_TutorManager::UpdateTutorState(TutorStep::Worker, true);
        Begin();
        EXPECT_EQ(PlayOn([this] {
                      play.Do("wait 2"); // nothing comes by itself
                      play.Do("back");
                      // Switches to the one of the two that is not in use, so that the language
                      // really changes each time.
                      ScriptLocalization::SetLanguage(ScriptLocalization::Language() == "ja" ? "de" : "ja");
                      play.Do("wait 0.1");
                  }),
                  waiting);
        EXPECT_FALSE(UI_TutorManager::GetTutorState(TutorStep::Worker));
        ExpectGame();
    }
}

TEST_F(StepKinds, LeaveAGameThatCanBePlayed) {
    struct Trouble {
        std::string_view at; // the kind that waits
        std::function<void()> comes;
    };
    // The first fills the board until no free cell is left. The others kill the game, leave the
    // scene and bring another progress, each at a step that waits for something else.
    const Trouble troubles[] = {
        {"阻塞事件", [] { while (DrawnObject::CreateInFreeCell("PR_D1", {.allowLootOrb = false})); }},
        {"播放动画", [this] { play.Do("kill"); }},
        {"点击UI控件", [] { UIManager::LeaveScene(); }}, // and with it what is to be clicked
        {"guide_展示高亮UI", [] { UIManager::Dispear(); }},
    };
    for (const auto& [at, comes] : troubles) {
        SCOPED_TRACE(at);
        Begin();
        bool isOver = false;
        PlayOn([&] {
            // The trouble comes once, at its own kind of step. Steps that wait before it are
            // played as usual.
            if (isOver || steps[std::size_t(Step())].GetString("ShowInMenuName") != at) return;
            isOver = true;
            comes();
            // Time for the lesson to recover or to give up before PlayOn looks at it again.
            play.Do("wait 12");
        });
        // Without this a case would pass although its step was never reached.
        EXPECT_TRUE(isOver);
        // The full board has to be emptied again, or ExpectGame would find no cell for its own
        // thing.
        for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetDefObject("PR_D1")))
            thing->DestroyDrawnObject_Immediate();
        ExpectGame();
    }
}

TEST_F(StepKinds, TakeTheirTimersWithThem) {
    Begin();
    play.Do("wait 0.2"); // the camera is on its way
    // The camera step takes 0.2 to move and 0.1 more before it goes on, so after 0.2 it still
    // runs.
    ASSERT_EQ(Step(), 1);
    UI_TutorManager::ClearAutoTutor();
    Begin();
    play.Do("wait 0.2"); // by now the first one would have gone on
    // 0.4 have passed since the first start but only 0.2 since the second. A timer left from the
    // first would have pushed this lesson on to step 2.
    EXPECT_EQ(Step(), 1);
}
