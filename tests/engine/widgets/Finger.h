/*
 * Plays a finger for widget tests by writing touches straight into Input and running frames, so
 * the game meets each change in a step of its own. Places are given in interface units and turned
 * into pixels by the current Screen.
 */
#pragma once
#include "engine/Screen.h"
#include "engine/widgets/Touches.h"
#include "Frames.h"

// A finger on the screen. Every movement takes a frame.
class Finger {
public:
    explicit Finger(int number = 0) : number(number) {}
    // In units from the middle of the screen.
    void Press(Vec2 at) { Move(at); }
    void Move(Vec2 to) {
        Put(to);
        Wait(1);
    }
    void Lift() {
        Input::Instance().TouchEnd(number);
        Wait(1);
    }
    // The last movement and the lifting fall into the same frame.
    void Lift(Vec2 at) {
        Put(at);
        Lift();
    }
    void Tap(Vec2 at) {
        Press(at);
        Lift();
    }
    // World positions count half the screen's height as 1, hence the factor.
    void Tap(const Widget& widget) { Tap(widget.GetObject().World().position.XY() * (Screen::UIHeight / 2)); }
    static void Wait(int frames) { Frames(frames); }
    static void SetScreen(int width, int height) {
        Screen::Instance().width = width;
        Screen::Instance().height = height;
    }

private:
    void Put(Vec2 at) {
        const Screen& screen = Screen::Instance();
        // Pixels to a unit; the middle, {0, 0}, lands on 400, 300 of an 800 by 600 screen.
        const float unit = float(screen.height) / Screen::UIHeight;
        Input::Instance().TouchTo(number,
                                  {float(screen.width) / 2 + at.x * unit, float(screen.height) / 2 + at.y * unit});
    }
    int number;
};
