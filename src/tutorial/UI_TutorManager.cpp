#include "tutorial/UI_TutorManager.h"
#include <algorithm>

namespace {
// What each lesson works with.
constexpr std::pair<std::string_view, std::string_view> Needed[] = {
    {"Daily", "UIPanel_DailyObjectives"},
    {"Market", "UIPanel_Market"},
    {"Market", "UIPanel_TaskQuest"},
    {"BattlePass", "UIPanel_BattlePass"},
    {"Tiger", "UIPanel_Travel"},
    {"Cousin", "UIPanel_Travel"},
    {"Cousin1", "UIPanel_Travel"},
    {"BuyEventPass", "UIPanel_EventScore_Event"},
    {"SanXiaoInit", "UIPanel_SelectLevel"},
    {"SanXiao3End", "UIPanel_LevelChest"},
    {"ZooInit", "UIPanel_Travel"},
    {"ZooLevel4", "UIPanel_Market"},
    {"ZooLevel5a1", "UIPanel_Market"},
    {"NpcChest_5", "UIPanel_TaskQuest"},
    {"UnlockOrder", "UIPanel_Orders"},
};
} // namespace

bool UI_TutorManager::MayOpen(const std::string& panel) {
    return !IsTutoring() || std::ranges::any_of(Needed, [&](const auto& row) {
        return row.first == Instance().runningLesson && row.second == panel;
    });
}
bool UI_TutorManager::MayDrag() {
    const std::string& lesson = Instance().runningLesson;
    return lesson != "Mist" && lesson != "ZooLevel5";
}
