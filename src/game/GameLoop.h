#pragma once
#include "engine/Pch.h"

class Canvas;
class LoadingScreen;

// Carries out what is requested of Game: loading, travel, and the order of a frame. It is the first thing in the scene,
// so that its part of a frame comes before everybody else's, and it stays while the areas change.
class GameLoop : public Component {
public:
    // To the background, or back again.
    static void OnApplicationPause(bool away);
    static void RunShutdownTasks() { OnApplicationPause(true); }
    // What the player sees: the world, and the screen before it.
    static void Draw(Canvas& canvas);

    // Called by who loads the game, when everything is there or when that failed. The text is for the player.
    void LoadCompleted();
    void LoadFailed(std::string why);
    void EnterFirstLevel();

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

private:
    void LeaveLevel();
    void EnterLevel();
    void EnterCamp(); // another player's garden
    void CantEnter(const std::string& why);
    Ref<LoadingScreen> cover; // on the way
    bool cameBack = false;    // from an area that could not be entered
};
