#pragma once
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

class Raster;
struct Bitmap;
struct PixelArea;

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
        std::function<void()> letGo;     // memory runs low: what nobody needs just now may go
    };

    // Without a size it takes most of the screen; it never is larger than that. Throws NoScreen.
    explicit Window(const std::string& title, int width = 0, int height = 0);
    ~Window();
    Window(const Window&) = delete;

    // Sleeps until it is time, takes what the player did, runs the steps that are due, draws once.
    // False when the player closed the window.
    bool Frame(const Calls& calls);
    // To be called while it draws: puts these parts of the picture before the player. The others stay as they are.
    void Put(const Bitmap& picture, const std::vector<PixelArea>& changes);
    // Tells Screen how large the picture is: for each frame anew, as the window may have changed its size or its place,
    // and for a new run before it begins. In a window that is narrower than 4:3 the picture is lower, with bars.
    void Measure();
    // What the system shows for it in its lists.
    void SetIcon(const Raster& picture);
    // What the user of this device reads: "de_AT". Empty when he never said.
    static std::string UsersLanguage();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    void Collect(const Calls& calls, int patience);
    void TakeInput();
};
