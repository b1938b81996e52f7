#include "hud/ExperienceBar.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "motion/FlyTargets.h"
#include "persistence/Player.h"

namespace {
constexpr float StartDelay = 0.75f;
constexpr float Narrow = 240; // too little room for both numbers
QZUserModel::Player& Player() {
    return QZUserModel::Player::Instance();
}
PerRun<Ref<ExperienceBar>> current;
} // namespace

Rect ExperienceBar::Pill() const {
    Rect room = Area();
    room.CutLeft(Height / 2);
    return room.Middle(room.Width(), 58);
}
void ExperienceBar::Draw(const Brush& brush) {
    brush.Box(Skin::Style(Look::Pill), Pill());
}
void ExperienceBar::Awake() {
    *current = this;
    Rect track = Pill().Moved(0, 3).Inside(9, 9);
    track.CutLeft(20);
    slider_Score = Add<ProgressBar>("slider_Score", track, Look::Sun);
    Widget& star = Add<Sprite>("icon_Level", Area().AtLeft(Height), "icon_Level");
    FlyTargets::Set("icon_Experience", star);
    label_Level =
        star.Add<Label>("label_Level", star.Area().Moved(0, 2).Inside(18, 20), "", Skin::Light(42, Look::Sun));
    InitPlayerUIData();
}
void ExperienceBar::InitPlayerUIData() {
    currentLevel = Player().curentLevel;
    currentLevelPoint = Player().uiShowCurentExperience;
    currentLevelTotalPoint = Player().RequireNextExprience();
    Write();
}
void ExperienceBar::Write() {
    const int points = currentLevelPoint, total = currentLevelTotalPoint;
    // Beyond the last level there is nothing to reach.
    const float share = total > 0 ? float(points) / float(total) : 1;
    std::string text = std::to_string(points);
    if (total > 0 && size.x < Narrow)
        text = std::to_string(int(share * 100)) + "%";
    else if (total > 0)
        text += "/" + std::to_string(total);
    slider_Score->Set(share, std::move(text));
    label_Level->SetText(std::to_string(Player().curentLevel));
}

void ExperienceBar::CalculateExpIncreaseSpeedWhenExpAdd(int to, int seconds) {
    const int gain = to - currentLevelPoint;
    if (gain < 1) return;
    expIncreaseSpeed = float(gain / seconds);
    expIncreaseTime = gain < 5 ? 0.1f : gain <= 10 ? 0.05f : 0.1f / float(gain / 10 + 1);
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
    currentLevelPoint += std::max(1, int(expIncreaseSpeed * expIncreaseTime * share));
    if (!isLevelUp && currentLevel == Player().curentLevel)
        currentLevelPoint = std::min(currentLevelPoint, Player().uiShowCurentExperience);
}

void ExperienceBar::Update() {
    QZUserModel::Player& player = Player();
    if (Game::State() != GameStateID::InLevel) return;
    if (player.uiShowCurentExperience != player.curentExperience && !FlyTargets::IsHeld("icon_Experience")) {
        player.uiShowCurentExperience = player.curentExperience;
        if (!isLevelUp) CalculateExpIncreaseSpeedWhenExpAdd(player.curentExperience, 2);
    }
    if (delay > 0) {
        delay -= Time::Delta();
        return;
    }
    if ((timer += Time::Delta()) <= expIncreaseTime) return;
    timer = 0;
    const bool isBehind = currentLevel != player.curentLevel;
    if (isBehind ? currentLevelPoint < currentLevelTotalPoint : currentLevelPoint < player.uiShowCurentExperience)
        SetExpChange();
    else if (!isBehind)
        return;
    if (currentLevelTotalPoint > 0 ? currentLevelPoint >= currentLevelTotalPoint : isBehind) {
        currentLevel = player.curentLevel;
        currentLevelPoint = 0;
        currentLevelTotalPoint = player.RequireNextExprience();
        isLevelUp = false;
        CalculateExpIncreaseSpeedWhenExpAdd(player.uiShowCurentExperience, 1);
    }
    Write();
}
