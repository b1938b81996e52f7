#pragma once
#include "engine/Screen.h"
#include "engine/widgets/Touches.h"

// A finger on a screen of one pixel for each unit. Every movement takes a frame.
class Finger {
public:
    explicit Finger(int number = 0) : number(number) {}
    // From the middle of the screen.
    void Press(Vec2 at) { Put(at, Touch::Phase::Began); }
    void Move(Vec2 to) { Put(to, Touch::Phase::Moved); }
    void Lift() { Put(last, Touch::Phase::Ended); }
    void Lift(Vec2 at) { Put(at, Touch::Phase::Ended); }
    void Tap(Vec2 at) {
        Press(at);
        Lift(at);
    }
    void Tap(const Widget& widget) { Tap(widget.GetObject().World().position.XY() * (Screen::UIHeight / 2)); }
    static void Wait(int frames) {
        for (; frames > 0; --frames) {
            Scene::Instance().Frame();
            Input::Instance().EndStep();
        }
    }
    static void SetScreen(int width, int height) {
        Screen::Instance().width = width;
        Screen::Instance().height = height;
    }

private:
    void Put(Vec2 at, Touch::Phase phase) {
        last = at;
        const Screen& screen = Screen::Instance();
        const float unit = float(screen.height) / Screen::UIHeight;
        const PixelPoint pixel(float(screen.width) / 2 + at.x * unit, float(screen.height) / 2 + at.y * unit);
        auto& touches = Input::Instance().touches;
        std::erase_if(touches, [&](const Touch& t) { return t.finger == number; });
        touches.push_back({number, pixel, phase});
        Wait(1);
    }
    int number;
    Vec2 last;
};
