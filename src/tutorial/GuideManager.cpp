#include "tutorial/GuideManager.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "objects/NPCObject.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "ui/PointerArrows.h"

namespace {
constexpr const char* Mirror = "mk_guide2";
const std::string& KeyOf(TutorStep step) {
    static const auto keys = [] {
        std::array<std::string, TutorStepCount> all;
        for (int i = 0; i < TutorStepCount; ++i)
            all[std::size_t(i)] = "Tutor_" + std::string(EnumNames<TutorStep>::Of(TutorStep(i)));
        return all;
    }();
    return keys.at(std::size_t(step));
}
std::string KeyOf(SoftGuideType type) {
    return "localGuide_" + std::string(EnumNames<SoftGuideType>::Of(type));
}

// At home, as long as a part of the fog is there; elsewhere always.
bool FogRemains(const char* group) {
    const Ref<Board> board = Board::Current();
    return !Game::InAHomeArea() || !board || board->Fog().Has(ToFogGroupID(group));
}
bool BeforeGoal(const char* goal, int level) {
    return PlayerLevel() < level && !MainGoalsManager::IsAriseByGoalID(goal);
}

// What is not listed stays in force until its key is written.
struct SoftGuide {
    SoftGuideType type;
    bool (*holds)();
    bool isMarked; // its end is written down, and changes the main screen
};
using enum SoftGuideType;
constexpr SoftGuide SoftGuides[] = {
    {lockShovel, [] { return FogRemains("F4"); }, true},
    {lockLevel, [] { return BeforeGoal("1_CreatePiece_PR_C4", 2); }, true},
    {lockWorker, [] { return BeforeGoal("1_CreatePiece_PR_C4", 2); }, true},
    {lockOrder, [] { return PlayerLevel() < 2; }, false},
    {lockBook, [] { return BeforeGoal("10_OpenChest", 4); }, true},
    {lockTask,
     [] { return BeforeGoal("92_CreatePiece_NPC_C4", 7) && DrawnObject::GetAllParts<NPCObject>().size() < 3; }, false},
    {lockLevelUI, [] { return PlayerLevel() < 7; }, true},
    {lockMarket, [] { return BeforeGoal("21_OpenChest", 6); }, true},
    {lockOB, [] { return FogRemains("C4"); }, false},
    {firstBuild, [] { return !MainGoalsManager::IsAriseByGoalID("428_CreatePiece_A4"); }, false},
    {firstMana, [] { return FogRemains("A4"); }, false},
    {lockBattlePass, [] { return !UIGridInTask::GetBPCurentTask(); }, true}, // there is none as long as it asks nothing
};
} // namespace

bool GuideManager::GetTutorState(TutorStep step) {
    return SaveUtils::GetInt(KeyOf(step), 1) > 0;
}
void GuideManager::UpdateTutorState(TutorStep step, bool toCome) {
    SaveUtils::SetInt(KeyOf(step), toCome);
}
void GuideManager::Setmmkv() {
    std::string states; // [1,0,0]
    for (int i = 0; i < TutorStepCount; ++i) (states += i == 0 ? '[' : ',') += GetTutorState(TutorStep(i)) ? '1' : '0';
    PlayerDataPrefs::Instance().SetString(Mirror, states + "]");
}
void GuideManager::Getmmkv() {
    const std::string text = PlayerDataPrefs::Instance().GetString(Mirror);
    if (text.empty()) return;
    Guarded("Getmmkv", [&] {
        const Json states = Json::Parse(text);
        for (int i = 0; i < std::min(TutorStepCount, int(states.Items().size())); ++i) {
            const auto step = TutorStep(i);
            const bool isCousins =
                step == TutorStep::Cousin || step == TutorStep::Cousin1 || step == TutorStep::Cousin2;
            if (isCousins || !SaveUtils::HasKey(KeyOf(step))) // a garden that came from the cloud brings no keys along
                SaveUtils::SetInt(KeyOf(step), states[std::size_t(i)] == Json(1));
        }
    });
}

bool GuideManager::IsLegal_Local(SoftGuideType type) {
    const auto known = std::ranges::find(SoftGuides, type, &SoftGuide::type);
    if (known == std::end(SoftGuides)) {
        if (SaveUtils::HasKey(KeyOf(type))) return false;
        if (type != firstOrder || FogRemains("B4")) return true;
        Unlock_Local(type);
        return false;
    }
    if (known->holds()) return true;
    if (known->isMarked && !SaveUtils::HasKey(KeyOf(type))) {
        SaveUtils::SetInt(KeyOf(type), 1);
        MainScreen::Refresh();
    }
    return false;
}
void GuideManager::Unlock_Local(SoftGuideType type) {
    if (type != firstOrder && type != firstWindLoot) return;
    if (const auto button = type == firstOrder ? WidgetRoot::Find("btn_Order") : std::nullopt)
        UI_ArrowAlways::Hide(*button->widget);
    SaveUtils::SetInt(KeyOf(type), 1);
}
