/*
 * Runs one ring puzzle at a time, from its start to its prize, and keeps which ones are solved.
 * StartRingLevel sets nowLevel, isTutor and callback and opens the panel; Solve settles the prize,
 * and EndRingLevel hands it out, calls back and commits. The held panel is the sign that a puzzle
 * runs. PrizeOf looks into ClearLevel, so a prize has to be settled before its level is
 * remembered.
 */
#include "rings/RingSenceManager.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "rings/Map.h"
#include "rings/UIPanel_RingGame.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
using Kept = BringSceneRewards::UIRewardManager;
// Puzzles 1 to 3 need player level 1, and puzzle 4 needs level 2: (4 + 2) / 3 = 2. At level 5,
// when the list opens, 15 are unlocked.
constexpr int PerPlayerLevel = 3, FirstPlayerLevel = 5;
} // namespace

bool RingSenceManager::IsOpen() {
    return Game::InAHomeArea() && PlayerLevel() >= FirstPlayerLevel;
}
int RingSenceManager::LevelOfUnlock(int level) {
    return (level + PerPlayerLevel - 1) / PerPlayerLevel;
}
bool RingSenceManager::IsUnlock(int level) {
    return PlayerLevel() >= LevelOfUnlock(level);
}
bool RingSenceManager::IsPlayedLevel(int level) {
    return level == 1 || level == 2 || Instance().IsClear(level);
}
bool RingSenceManager::IsRealFinishLevel_1() {
    return PlayerLevel() > 1 || Instance().IsClear(RealFinish);
}

bool RingSenceManager::StartRingLevel(int level, bool isPlayed, std::function<void()> callback, bool isTutor) {
    RingSenceManager& self = Instance();
    if (IsPlayRing() || !RingButtonGame::Map::Find(level) || !GuideGate::MayOpen("UIPanel_RingGame")) return false;
    // A new player has nowhere to go from the very first one.
    const bool mayQuit = level != 1 || IsFirstGuided() || PlayerLevel() > 1;
    // mayQuit is settled before this, because Remember(1) below makes IsFirstGuided true.
    self.nowLevel = level;
    self.isTutor = isTutor;
    self.callback = std::move(callback);
    if (level == 1) self.Remember(1);
    if (isTutor && level == 5) self.PackFirstChest(); // it lay on the chest, which may be opened from now on
    AutoCommit::Soon();
    self.panel = UIManager::OpenUIPanel<UIPanel_RingGame>(
        {.level = level, .isPlayed = isPlayed, .isTutor = isTutor, .mayQuit = mayQuit}, UILayer::Popup);
    return IsPlayRing();
}

// Needs a level that Map::Find knows. A new level 7 with 3 rewards gives 3 gems, and 1 experience
// once it is in ClearLevel. Level 1 goes by RealFinish, since its mere start puts 1 there.
RingSenceManager::Prize RingSenceManager::PrizeOf(int level, bool isTutor) {
    const int gems = int(RingButtonGame::Map::Find(level)->rewards.size());
    const bool isNew = !Instance().IsClear(level);
    if (level == 1 && !IsRealFinishLevel_1()) return {{"RingBlock", 1}, true, true};
    if (isTutor && isNew) {
        if (level == 2) return {{"NPC_A1", gems}, true, true};
        if (level == 3) return {{"PR_C1", gems}, true, true};
        return {{"gems", gems - 1}, false, true}; // beside them hangs what the lesson is about
    }
    return level > 2 && isNew && gems > 0 ? Prize{{"gems", gems}} : Prize{{"experience", 1}};
}

// A lesson has it solved again if the game ends before it went on.
RingSenceManager::Prize RingSenceManager::Solve() {
    RingSenceManager& self = Instance();
    self.won = PrizeOf(self.nowLevel, self.isTutor);
    if (self.isTutor || self.won->isOnBoard) return *self.won;
    self.rewardID = Kept::SaveReward({self.won->item});
    if (self.rewardID >= 0) self.Remember(self.nowLevel);
    Commit();
    return *self.won;
}
void RingSenceManager::EndRingLevel(bool isSuccess) {
    RingSenceManager& self = Instance();
    // Taken out first, so that the panel's OnRemove no longer finds itself played and doesn't end
    // the puzzle again. The rest is emptied before next runs, which may start another puzzle.
    const Ref<UIPanel_RingGame> panel = std::exchange(self.panel, {});
    if (!panel) return;
    const int level = self.nowLevel;
    const bool isTutor = std::exchange(self.isTutor, false);
    const auto next = std::exchange(self.callback, {});
    const std::optional<Prize> won = std::exchange(self.won, {});
    const int rewardID = std::exchange(self.rewardID, -1);
    UIManager::CloseUIPanel(*panel);
    // A lesson goes on, also for who has no mind for puzzles.
    if (!isSuccess && !isTutor) return;

    // won is empty when a lesson is left unsolved; its prize is worked out before Remember makes
    // the level an old one.
    const Prize prize = won.value_or(PrizeOf(level, isTutor));
    if (level == 1) self.Remember(RealFinish);
    self.Remember(level);
    if (!prize.isOnBoard)
        Rewards::Grant(rewardID >= 0 ? Kept::GetRewardByID(rewardID) : std::vector{prize.item},
                       EnumEconEarnType::REWARDED);
    if (next) Guarded("What follows ring level " + std::to_string(level), next);
    Commit(); // with what followed: nobody gets it twice
    MainScreen::Refresh();
}
void RingSenceManager::PackFirstChest() {
    if (!std::exchange(IsGuidedFirstChest, true)) Remember(FirstChestWaits);
}
std::vector<std::string> RingSenceManager::TakeFirstChestLoot(const MatchObjectDefinition& chest) {
    // The chain is compared first, so a chest of another chain leaves the mark in place. Erasing
    // it makes the loot come once.
    if (chest.ChainLocID() != GuidedFirstChestChain || std::erase(Instance().ClearLevel, FirstChestWaits) == 0)
        return {};
    return {FirstChestLoot.begin(), FirstChestLoot.end()};
}
void RingSenceManager::ClearRingLevel() {
    // Without callback and isTutor, EndRingLevel(false) closes the panel and returns before any
    // prize.
    Instance().callback = {};
    Instance().isTutor = false;
    EndRingLevel(false);
}
