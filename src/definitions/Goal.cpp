/*
 * Decides which actions count towards a goal and moves its progress. An action that passes Counts
 * is added through SetSatisfactionCount, which holds the count between 0 and TimesToComplete and
 * raises the signals of GoalManager. Count, completion and the viewed flag are separate values
 * that are saved side by side, so a goal can be completed while its count is below the target, as
 * after ForceComplete.
 */
#include "definitions/Goal.h"
#include "definitions/Currencies.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "persistence/LevelRecord.h"

std::string Goal::Fill(const std::string& term) const {
    if (term.empty()) return {};
    std::string text = Say(term);
    if (const auto* kind = MatchObjectDefinition::GetDefinition(PrefabName)) {
        text = Text::Replace(text, "{NAME}", kind->Name());
        text = Text::Replace(text, "{PLURAL}", kind->NamePlural());
        text = Text::Replace(text, "{Lvl}", Say("Script/ObjectLevelLabel") + " ?");
    }
    text = Text::Replace(text, "{DNW}", Say("Script/Goal_DoesNotWork"));
    return Text::Replace(text, "{#}", std::to_string(TimesToComplete));
}
std::string Goal::CountLabelText() const {
    return std::to_string(std::min(TimesDoneSoFar, TimesToComplete)) + " / " + std::to_string(TimesToComplete);
}
int Goal::PremiumLand() const {
    switch (GoalType) {
    case GameActionTypeID::PremiumLand:
        return 1;
    case GameActionTypeID::PremiumLand2:
        return 2;
    case GameActionTypeID::PremiumLand3:
        return 3;
    case GameActionTypeID::PremiumLand4:
        return 4;
    default:
        return 0;
    }
}
bool Goal::Counts(const GameAction& action) const {
    if (m_completed || action.type != GoalType) return false;
    switch (GoalType) { // done with land, not with a thing
    case GameActionTypeID::HealLandCell:
    case GameActionTypeID::HealAllLand:
    case GameActionTypeID::HealDeadLandWithMatch:
    case GameActionTypeID::KillGrumkins:
        return true;
    default:
        break;
    }
    if (!action.kind) return false;
    // A category goes before PrefabName, and "ANY" takes whatever kind there is.
    if (!TargetCategory.empty()) return TargetCategory == "ANY" || action.kind->HasCategory(TargetCategory);
    return action.kind->PrefabName == PrefabName;
}

void Goal::SetSatisfactionCount(int count) {
    TimesDoneSoFar = std::clamp(count, 0, TimesToComplete);
    GoalManager::OnCounted->Raise(*this);
    // The flag is set before OnComplete is raised, so a listener that counts this goal again can't
    // complete it twice. A count that falls later leaves the flag set.
    if (!TimesUpToStandard() || std::exchange(m_completed, true)) return;
    GoalManager::OnComplete->Raise(*this);
}
void Goal::ForceComplete() {
    m_completed = true;
}
void Goal::Skip() {
    m_completed = true;
    TimesDoneSoFar = TimesToComplete;
    GoalManager::OnCounted->Raise(*this);
}
void Goal::Reset() {
    m_completed = EverViewed = false;
    TimesDoneSoFar = 0;
    GoalManager::OnCounted->Raise(*this);
}
// Raises no signal and leaves m_completed alone. With a target of 5, 3 wands give 3 and 8 wands
// give 5.
void Goal::UpdateHomeMainFogsCount(bool isForSale) {
    const int wands = Currencies::GetCurrencyAmount(CurrencyID::MagicWand);
    TimesDoneSoFar = isForSale ? TimesToComplete : std::min(wands, TimesToComplete);
}

SaveData_Goal Goal::GetSaveDataObject() const {
    return {LocalID, TimesDoneSoFar, m_completed, EverViewed};
}
void Goal::InitFromSaveData(const SaveData_Goal& saved) {
    // The target may have changed since the goal was saved: a saved 5 becomes 3 when only 3 are
    // asked for now.
    TimesDoneSoFar = std::clamp(saved.timesDoneSoFar, 0, TimesToComplete);
    m_completed = saved.completed;
    EverViewed = saved.everViewed;
}
