#pragma once
#include "engine/Space.h"
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

struct SDL_Renderer;

// The window that shows the game, and all that comes through it: fingers, mouse, keys, and real time, which it cuts
// into the game's steps. It outlives a run: the next one is shown in the same window.
class Window {
public:
    // Its text is for the player.
    struct NoScreen : std::runtime_error {
        using runtime_error::runtime_error;
    };
    struct Calls {
        std::function<void()> step;      // 1/60 s of the game
        std::function<bool(bool)> draw;  // when something changed, or in any case if true; says whether it drew
        std::function<void(bool)> pause; // true: to the background, false: back again
    };

    // Throws NoScreen.
    explicit Window(const std::string& title, int width = 1280, int height = 720);
    ~Window();
    Window(const Window&) = delete;

    // Sleeps until it is time, takes what the player did, runs the steps that are due, draws once.
    // False when the player closed the window.
    bool Frame(const Calls& calls);
    SDL_Renderer& Renderer() const;
    // What the user of this device reads: "de_AT". Empty when he never said.
    static std::string UsersLanguage();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    void Collect(const Calls& calls, int patience);
    void TakeInput();
    void Measure();
    PixelPoint ToPixel(float x, float y) const;
};
