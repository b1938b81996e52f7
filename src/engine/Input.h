#pragma once
#include "engine/Run.h"
#include "engine/Space.h"
#include <string>
#include <utility>
#include <vector>

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
    int finger = 0;
    PixelPoint position;
    Phase phase = Phase::Began;
};

// What fingers, mouse and keys do. It stands still for a frame; the window or a test fills it in before.
// What was pressed, released, typed or wheeled counts in the first step of a drawn frame only.
class Input : public Singleton<Input> {
public:
    enum class Key { Back, Space, Enter, Backspace, Delete, Left, Right, Up, Down, Console, Count };

    // In the order in which they began. An ended touch is still listed in its last frame.
    std::vector<Touch> touches;
    // The mouse is no touch, but it stays where the first finger was.
    PixelPoint mouse;
    bool mouseDown = false, mousePressed = false, mouseReleased = false;
    float wheel = 0; // notches, away from the player counts up
    std::string typed;
    bool IsTouched() const { return mouseDown || !touches.empty(); }

    bool Held(Key key) const { return keys[int(key)].held; }
    bool Pressed(Key key) const { return keys[int(key)].pressed; }
    bool Released(Key key) const { return keys[int(key)].released; }
    // Whoever answers to a released key takes it, and nobody after him hears of it.
    bool TakeReleased(Key key) { return std::exchange(keys[int(key)].released, false); }

    // What happens, as the window or a test tells it.
    void TouchTo(int finger, PixelPoint at); // puts the finger down, or moves it
    void TouchEnd(int finger, bool cancelled = false);
    void MouseButton(bool down);
    void SetKey(Key key, bool held); // told again that it is held, it counts as pressed again
    // The game is no longer looked at: nobody will tell it what is let go meanwhile.
    void LetGo();
    // After a step: ended touches go, began ones stay, and nothing is newly pressed any more.
    void EndStep();

private:
    struct State {
        bool held = false, pressed = false, released = false;
    };
    State keys[int(Key::Count)];
};
