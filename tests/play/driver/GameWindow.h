#pragma once
#include "engine/SdlCanvas.h"
#include "play/driver/GamePlay.h"

// The game as a player has it before him: each frame is drawn and brought to a screen, and what took long is noted.
//     const auto window = std::make_shared<GameWindow>();
//     play.Watch(window);
//     player.Play(10);
//     std::cout << window->Slow();
class GameWindow : public GamePlay::Watcher {
public:
    GameWindow() = default; // as large as the screen is in the first frame
    GameWindow(const GameWindow&) = delete;

    // The frames that a player sees as a stutter: how many of all, and the longest with what was on the screen.
    std::string Slow() const;

    void RunBegins() override { start.reset(); }
    void FrameBegins() override;
    void FrameEnds() override;

private:
    void Open();
    Bitmap screen;
    std::unique_ptr<SdlCanvas> canvas;

    struct Cause {
        int count = 0;
        double longest = 0; // milliseconds
        double at = 0;      // game time
    };
    std::map<std::string, Cause> slow;
    std::string before;          // what was on the screen
    std::optional<double> start; // of this frame; none in one that a new run came into
    int frames = 0;
};
