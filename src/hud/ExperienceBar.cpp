/*
 * Lets the shown level and points run after the player's real ones. The points pass through three
 * stages: curentExperience is the truth, uiShowCurentExperience takes it over once no icons are
 * held, and currentLevelPoint climbs towards that in the timed steps of Update. When the level is
 * behind, the old bar is filled first and the new one starts at 0. The static method for a new
 * level reaches the bar through current, which Awake sets.
 */
#include "hud/ExperienceBar.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "motion/FlyTargets.h"
#include "persistence/Player.h"

namespace {
constexpr float StartDelay = 0.75f;
QZUserModel::Player& Player() {
    return QZUserModel::Player::Instance();
}
bool IsAtTheTop() {
    // If nothing is required for the next level, there is none.
    return !Player().RequireExperience(Player().curentLevel + 1);
}
PerRun<Ref<ExperienceBar>> current;
} // namespace

void ExperienceBar::Awake() {
    LevelBar::Awake();
    *current = this;
    InitPlayerUIData();
}
void ExperienceBar::InitPlayerUIData() {
    currentLevel = Player().curentLevel;
    currentLevelPoint = Player().uiShowCurentExperience;
    currentLevelTotalPoint = Player().RequireNextExprience();
    Write();
}
void ExperienceBar::Write() {
    if (currentLevel == Player().curentLevel && IsAtTheTop()) return ShowFull(std::to_string(Player().curentLevel));
    Show(std::to_string(Player().curentLevel), currentLevelPoint, currentLevelTotalPoint);
}

void ExperienceBar::CalculateExpIncreaseSpeedWhenExpAdd(int to, int seconds) {
    const int gain = to - currentLevelPoint;
    if (gain < 1) return;
    // Whole numbers are divided, so the rest is lost: 25 points in 2 seconds give 12. Larger gains
    // step more often: 40 points give 0.1 / 5 = 0.02 seconds between steps.
    expIncreaseSpeed = float(gain / seconds);
    expIncreaseTime = gain < 5 ? 0.1f : gain <= 10 ? 0.05f : 0.1f / float(gain / 10 + 1);
    // A delay that already runs is not begun anew, so further gains don't put the climb off.
    if (delay <= 0) delay = StartDelay;
}
void ExperienceBar::CalculateExpIncreaseSpeedWhenLevelUp() {
    if (!*current) return;
    (*current)->isLevelUp = true;
    (*current)->CalculateExpIncreaseSpeedWhenExpAdd(Player().RequireExperience(Player().curentLevel - 1).value_or(0),
                                                    1);
}
void ExperienceBar::SetExpChange() {
    const float share = expIncreaseSpeed >= 250 ? 100 : expIncreaseSpeed >= 50 ? 10 : 0;
    // Below a speed of 50 the share is 0 and a step is 1 point. For 100 points in 1 second it is
    // 100 * 0.1 / 11 * 10, so 9.
    currentLevelPoint += std::max(1, int(expIncreaseSpeed * expIncreaseTime * share));
    // Keeps a large step from passing the target. While the old level still fills, the target
    // belongs to the new one and can't be the limit.
    if (!isLevelUp && currentLevel == Player().curentLevel)
        currentLevelPoint = std::min(currentLevelPoint, Player().uiShowCurentExperience);
}

void ExperienceBar::Update() {
    QZUserModel::Player& player = Player();
    if (Game::State() != GameStateID::InLevel) return;
    if (player.uiShowCurentExperience != player.curentExperience && !FlyTargets::IsHeld("icon_Experience")) {
        player.uiShowCurentExperience = player.curentExperience;
        // During a new level the pace for filling the old bar stays.
        if (!isLevelUp) CalculateExpIncreaseSpeedWhenExpAdd(player.curentExperience, 2);
    }
    if (delay > 0) {
        delay -= Time::Delta();
        return;
    }
    if ((timer += Time::Delta()) <= expIncreaseTime) return;
    timer = 0;
    const bool isBehind = currentLevel != player.curentLevel;
    if (!isBehind && IsAtTheTop()) return;
    if (isBehind ? currentLevelPoint < currentLevelTotalPoint : currentLevelPoint < player.uiShowCurentExperience)
        SetExpChange();
    else if (!isBehind)
        return;
    // The old bar is full, or it had no length. Then the player's level is taken over at once,
    // even if it is several further, and the climb is timed anew from 0.
    if (currentLevelTotalPoint > 0 ? currentLevelPoint >= currentLevelTotalPoint : isBehind) {
        currentLevel = player.curentLevel;
        currentLevelPoint = 0;
        currentLevelTotalPoint = player.RequireNextExprience();
        isLevelUp = false;
        CalculateExpIncreaseSpeedWhenExpAdd(player.uiShowCurentExperience, 1);
    }
    Write();
}
