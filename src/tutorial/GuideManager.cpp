/*
 * Keeps which lessons are still to come and which parts of the game are locked until the player is
 * ready. Each lesson and each ended soft guide has a key in SaveUtils, and the lessons are
 * mirrored as one text from which Getmmkv fills in missing keys. IsLegal_Local works a guide out
 * from the state of the game, while IsLegal and Unlock use the softGuide map, which ReadStream
 * fills from old records; in both, true means that the lock still holds. ShowAction keeps hints by
 * name until the interface is free.
 */
#include "tutorial/GuideManager.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "energy_ads/LotteryManager.h"
#include "events/passes/BattlePassActivity.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "objects/Component_ArrowTip.h"
#include "objects/NPCObject.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/market/MarketManager.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "ui/PointerArrows.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Mirror = "mk_guide2";
const std::string& KeyOf(TutorStep step) {
    // Built once, in the order of the enum, so a step's number is its index; at() throws for one
    // out of range. The names are part of the keys, so renaming a step would lose its saved state.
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
    // Away from home, or before there is a board, the fog counts as present, so a lock that hangs
    // on it stays.
    return !Game::InAHomeArea() || !board || board->Fog().Has(ToFogGroupID(group));
}
bool BeforeGoal(const char* goal, int level) {
    // Either one ends it, the level or the goal. With a limit of 2, a player of level 1 is through
    // once the goal has arisen, and one of level 2 without it.
    return PlayerLevel() < level && !MainGoalsManager::IsAriseByGoalID(goal);
}

// What is not listed stays in force until its key is written.
struct SoftGuide {
    SoftGuideType type;
    bool (*holds)();
    bool isMarked; // its end is written down, and changes the main screen
};
using enum SoftGuideType;
// The first match counts, and holds is asked anew each time. Rows that are not marked leave no key
// behind.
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
    // Without a key a lesson is still to come, as the default is 1. A finished one must therefore
    // be written as 0, not deleted.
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
        // The shorter of the two counts ends the loop, so steps that the text lacks stay as they
        // are.
        for (int i = 0; i < std::min(TutorStepCount, int(states.Items().size())); ++i) {
            const auto step = TutorStep(i);
            // For these three the mirror wins even over a key that exists; for the others the key
            // wins.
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
        // firstOrder also ends by itself once the fog B4 is gone. Unlock_Local writes its key, so
        // the next call already stops at HasKey.
        if (type != firstOrder || FogRemains("B4")) return true;
        Unlock_Local(type);
        return false;
    }
    if (known->holds()) return true;
    // The key does not decide the answer, it only keeps the refresh from coming again with each
    // call. It is written before the refresh, so that asking for the same guide from there does
    // not lead back here.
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

// ---- Hints by name

namespace {
using Hints = std::set<GuideManager::SpecialAction>;
// asked holds the hints that wait for the interface, closed those that are not to come again.
const PerRun<Hints> asked, closed;

void PointAtButton(const char* name) {
    if (const auto button = WidgetRoot::Find(name)) UI_ArrowAlways::Show(*button->widget);
}
// What the bed bears, who asks for it, and where orders are filled.
void ShowOrders() {
    const std::vector<Ref<DrawnObject>> beds = DrawnObject::GetDefObject("PR_C4");
    if (!beds.empty()) Component_ArrowTip::Point(*beds.front());
    if (const Ref<NPCObject> mayor = NPCObject::TryGetNPC("NPC_A"))
        CameraManager::Instance().SwoopTo(mayor->Thing().Position2D(), {}, 0.05f);
    PointAtButton("btn_Order");
    // Closes itself once shown, so later requests for it return at once.
    GuideManager::ShowAction::CloseActionByName(GuideManager::SpecialAction::TaskEnd_65_CompleteOrder);
}
} // namespace

void GuideManager::ShowAction::RunActionByName(SpecialAction action) {
    if (closed->contains(action)) return;
    asked->insert(action);
    UIManager::AddActionAfterUI([action] {
        // Tested again, as he may have left home or the hint may have been closed while it waited.
        // erase succeeds just for the first of several waiting calls, so a hint asked for twice
        // shows once. Away from home the test ends before erase, and the hint stays in asked for
        // TryContinue.
        if (!Game::InAHomeArea() || closed->contains(action) || !asked->erase(action)) return;
        if (action == SpecialAction::TaskEnd_65_CompleteOrder) ShowOrders();
        if (action == SpecialAction::TaskEnd_10_OpenChest) PointAtButton("btn_Book");
    });
}
void GuideManager::ShowAction::CloseActionByName(SpecialAction action) {
    // insert tells whether the hint is newly closed, so the arrow on the book is taken away once.
    if (!closed->insert(action).second || action != SpecialAction::TaskEnd_10_OpenChest) return;
    if (const auto button = WidgetRoot::Find("btn_Book")) UI_ArrowAlways::Hide(*button->widget);
}
void GuideManager::ShowAction::TryContinue() {
    // Goes through a copy, because RunActionByName changes asked, and an action that ran at once
    // would erase from it during the loop.
    for (const SpecialAction action : Hints(*asked)) RunActionByName(action);
}

// ---- The locks of old records

void GuideManager::ClearLocalGuide() {
    // Goes by number, so a type that stands after secondEnergy in the enum keeps its key.
    for (int i = 0; i <= int(secondEnergy); ++i) SaveUtils::DeleteKey(KeyOf(SoftGuideType(i)));
}
namespace {
const PerRun<std::map<SoftGuideType, bool>> softGuide;

// A lock ends when its goal has arisen. A type with neither a row here nor a case in IsOver does
// not end by itself.
constexpr std::pair<SoftGuideType, const char*> EndsWith[] = {
    {lockLevel, "1_CreatePiece_PR_C4"}, {lockWorker, "1_CreatePiece_PR_C4"}, {lockOrder, "65_CompleteOrder"},
    {lockBook, "10_OpenChest"},         {lockTask, "92_CreatePiece_NPC_C4"}, {lockLevelUI, "21_OpenChest"},
    {lockMarket, "21_OpenChest"},
};
bool IsOver(SoftGuideType type) {
    if (type == lockShovel) return Game::InAHomeArea() && !FogRemains("F4");
    if (type == lockBattlePass) return BattlePassActivity::Instance().GetCurrentLevel() >= 1;
    const auto quest = std::ranges::find(EndsWith, type, [](const auto& row) { return row.first; });
    return quest != std::end(EndsWith) && MainGoalsManager::IsAriseByGoalID(quest->second);
}
} // namespace
bool GuideManager::IsLegal(SoftGuideType type) {
    const auto lock = softGuide->find(type);
    if (lock == softGuide->end() || !lock->second) return false;
    // Unlock returns true, so a lock that is over is taken off during the question and the answer
    // is already false.
    return !IsOver(type) || !Unlock(type);
}
bool GuideManager::Unlock(SoftGuideType type) {
    // exchange clears the lock and gives its old value, so what follows runs once for each lock. A
    // type not yet in the map is entered as false and returns here.
    if (!std::exchange((*softGuide)[type], false)) return true;
    if (type == lockMarket) MarketManager::Instance().Refresh();
    if (const auto button = type == firstOrder ? WidgetRoot::Find("btn_Order") : std::nullopt)
        UI_ArrowAlways::Hide(*button->widget);
    MainScreen::Refresh();
    Setmmkv();
    return true;
}
void GuideManager::SetLock(SoftGuideType type, bool isLocked) {
    (*softGuide)[type] = isLocked;
    Setmmkv();
}
void GuideManager::WriteStream(QZBinaryWriter& writer) {
    // The order is format, count, then one bool for each step. The count lets ReadStream skip the
    // right number even after TutorStepCount has changed.
    constexpr std::int32_t format = 3;
    writer(format, std::int32_t(TutorStepCount));
    for (int i = 0; i < TutorStepCount; ++i) writer.Write(GetTutorState(TutorStep(i)));
}
void GuideManager::ReadStream(QZBinaryReader& reader) {
    if (reader.Read<std::int32_t>() > 2) { // each lesson has a key of its own, and that counts
        // The values are dropped but must be read, or whatever follows in the stream would be
        // taken from the wrong place.
        for (auto left = reader.Read<std::int32_t>(); left > 0; --left) reader.Read<bool>();
        return;
    }
    // Old records have no count: the bools follow the format directly, one for each type up to
    // lockBattlePass. A new type put before that one in the enum would shift all that come after
    // it.
    for (int i = 0; i <= int(lockBattlePass); ++i) (*softGuide)[SoftGuideType(i)] = reader.Read<bool>();
    const auto isLocked = [](SoftGuideType type) { return (*softGuide)[type]; };
    LotteryManager::TakeOldLocks({.disableAddEnergy = isLocked(disableAddEnergy),
                                  .firstEnergy = isLocked(firstEnergy),
                                  .secondEnergy = isLocked(secondEnergy),
                                  .lockSecondEnergy = isLocked(lockSecondEnergy)});
}
