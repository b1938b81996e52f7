/*
 * Fills the panel for a single quest and closes it again once the quest is complete. InitPanel
 * asks AddMessage for extra height and gets back the free room, which it then cuts from the top:
 * the progress bar, the chain of steps if there is one, and the rewards in what is left. The
 * heights added up beforehand have to agree with those cuts. The find button hands the search to
 * QuestFinder, while Update watches the goal.
 */
#include "quests/UIPanel_TaskQuest.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "quests/MainGoalsManager.h"
#include "quests/QuestFinder.h"
#include "quests/UI_TaskObjectTargetPrefabName_Item.h"
#include "ui/GiveReward.h"
#include "ui/GuideGate.h"

namespace {
constexpr float StepSide = 104, Prizes = 150;

// An empty chain is the answer for goals that aren't about creating something, and for targets
// that are unknown or have no chain. InitPanel then leaves out the row of steps and shows the key
// help in the text.
DiscoveryChain::Members ChainTo(const MainGoalDefinition& row) {
    const auto* target = MatchObjectDefinition::GetDefinition(row.ObjectTargetPrefabName);
    return row.ObjectiveType == GameActionTypeID::Create && target && target->HasChain
               ? DiscoveryChain::GetChainListByKeyChain(target->ChainLocID())
               : DiscoveryChain::Members();
}
} // namespace

void UIPanel_TaskQuest::InitPanel() {
    // Without a goal nothing is built, and Update closes the panel.
    if (!data.mainGoals || !data.mainGoals->GoalDefinition) return;
    const MainGoals& goal = *data.mainGoals;
    const MainGoalDefinition& row = *goal.GoalDefinition;
    const DiscoveryChain::Members chain = ChainTo(row);
    std::string text = row.Task();
    if (chain.empty() && !row.KeyHelp.empty()) text += "\n" + Say(row.KeyHelp);

    const MainGoals::Progress progress = goal.Shown();
    const float bar = 44, steps = chain.empty() ? 0 : StepSide + Skin::Cards;
    Rect room = AddMessage({.title = Say(row.KeyText),
                            .text = text,
                            .look = row.IsEventNpcGoal() ? Look::Grape : Look::Leaf,
                            .picture = row.IconPrefab,
                            .more = bar + Skin::Cards + steps + Prizes});
    Container()
        .Add<ProgressBar>("label_Progress", room.CutTop(bar, Skin::Cards).Middle(420, bar))
        .Set(float(progress.done) / float(progress.all), progress.Text());
    if (!chain.empty()) {
        const Rect line = room.CutTop(StepSide, Skin::Cards);
        // A step is at most 126 wide and shrinks when the line is too short: six steps on a line
        // of 600 get 100 each.
        const float count = float(chain.size()), width = std::min(StepSide + 22, line.Width() / count);
        std::size_t i = 0;
        for (const Rect& place : line.Middle(width * count, StepSide).Columns(int(count))) {
            const MatchObjectDefinition& step = *chain[i];
            if (step.PrefabName == row.ObjectTargetPrefabName) {
                Rect behind = place;
                // The strip for the arrow is left out, so the gold lies behind the thing alone.
                behind.CutLeft(UI_TaskObjectTargetPrefabName_Item::ArrowWidth);
                Container().Add<Box>("target", behind, Skin::Style(Look::CardGold));
            }
            Container().Add<UI_TaskObjectTargetPrefabName_Item>("_Item", place, step, i++ == 0);
        }
    }
    std::vector<Goods> rewards;
    for (const RewardItem& reward : MainGoalsManager::RewardsOf(goal))
        rewards.push_back(
            {.name = "+" + std::to_string(reward.Num), .picture = UIGlobal::GetGiftRewardShowPrefabName(reward)});
    Container().Add<GoodsRow>("rewards", room, std::move(rewards));
    // The definition belongs to the goal, not to this method, so the reference outlives InitPanel;
    // it has to stay valid as long as the button can be pressed.
    AddAnswer("btn_Find", Look::Leaf, Say("common.button.find"), [&row] {
        // The market's first lesson shows the way itself.
        if (GuideGate::IsTutoring() && row.GoalID == "21_OpenChest") return;
        // An animal that keeps the fog is what he has to find, not the fog.
        const MatchObjectDefinition* keeper = MatchObjectDefinition::GetDefinition(row.IconPrefab);
        // If no such keeper is found, the search by the goal's own type and target below still
        // runs.
        if (keeper && keeper->IsSpecialObstacle() && QuestFinder::FindPrefab(keeper->PrefabName)) return;
        QuestFinder::Find(row.ObjectiveType, row.ObjectTargetPrefabName, "", row.KeyHelp);
    });
}
void UIPanel_TaskQuest::Update() {
    if (!data.mainGoals || data.mainGoals->Complete()) CloseBtnClickedEvent();
}
