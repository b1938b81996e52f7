#include "definitions/MatchObjectDefinition.h"
#include "play/driver/GamePlay.h"
#include "quests/UI_TaskObjectTargetPrefabName_Item.h"
#include "ui/UIManager.h"

TEST(QuestPlay, TheWayToAThingHidesWhatThePlayerHasNotMet) {
    GamePlay play;
    play.Boot();
    const auto* thing = MatchObjectDefinition::GetDefinition("Soft3");
    auto& step = Widget::Make<UI_TaskObjectTargetPrefabName_Item>(UIManager::GetUIParent(UILayer::MostTop), "step",
                                                                  Rect(200, 100), *thing, false);
    EXPECT_EQ(play.Says("step/questionIcon"), "?");
    thing->DiscoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable;
    step.PageRefresh();
    EXPECT_THROW(play.Says("step/questionIcon"), std::exception);
}
