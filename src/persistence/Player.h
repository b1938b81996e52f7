#pragma once
#include "engine/Hook.h"
#include "engine/Pch.h"

// Somebody who plays, as others see him.
class QZUserModel {
public:
    class Player;
    std::string Id, Name, ProfilePicUrl;
    int curentLevel = 1;
};

// The player himself. Experience gathers towards his next level; reaching one is the moment "level-up", in whose steps
// the features find the new level here.
class QZUserModel::Player : public QZUserModel, public Singleton<QZUserModel::Player> {
public:
    int curentExperience = 0;
    int uiShowCurentExperience = 0; // what the bar shows while it still runs after the real one

    // What it takes to leave a level; none for a level that there isn't.
    inline static const Hook<std::optional<int>(int level)> RequireExperience{[](int) { return std::optional<int>(); }};
    int RequireNextExprience() const { return RequireExperience(curentLevel).value_or(0); }
    // Only a home area gives it. Beyond the last level it just gathers.
    void UpdateExprience(int delta);

    // Saved with the player's values.
    void Save() const;
    void Load();
};

// The level that the player has reached.
inline int PlayerLevel() {
    return QZUserModel::Player::Instance().curentLevel;
}
