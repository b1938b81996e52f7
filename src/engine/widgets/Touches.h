#pragma once
#include "engine/Input.h"
#include "engine/Signal.h"
#include "engine/widgets/Widget.h"

// A place that can be touched; it shows nothing. The front-most one takes the touch and keeps it until the finger is
// lifted. Disabled, it lets touches through.
class TouchArea : public Widget {
public:
    std::function<void()> onClick;
    std::function<void(bool down)> onPress;
    std::function<void(Vec2 moved)> onDrag; // in units
    // Comes after every drag, wherever the finger is lifted, and also when the widget goes before that.
    std::function<void()> onDragEnd;
    // The world feels the finger too: for what stands over it, is tapped now and then, and must not hold up the map.
    bool sharesFinger = false;
    // A slip would cost something: only what hits it counts, however small it is, and no hurried tap that was meant for
    // what was there before.
    bool wantsAim = false;
    std::uint64_t costsSince = 0; // the frame in which it began to cost that
    // It costs something, or closes what it stands on: nobody means it whose hurried finger has just opened that.
    bool wantsThought = false;
    // Any of them was clicked; heard before it does what it is there for.
    inline static PerRun<Signal<TouchArea&>> OnClicked;
    bool Pressed() const { return pressed; }

    // What fingers do to it. Kinds of widgets add to these.
    virtual void Press(bool down);
    virtual void Click();
    virtual bool WantsDrag(Vec2 moved) const { return bool(onDrag); }
    virtual void Drag(Vec2 moved);
    virtual void EndDrag();
    virtual bool Wheel(float turned) { return false; }
    // It stops gliding. True if it did: then the finger holds it, and clicks nothing.
    virtual bool Catch() { return false; }
    // Whether it takes a touch there. Others go to what lies behind it.
    virtual bool Feels(PixelPoint at) const { return true; }
    void OnDisable() override;

private:
    friend class Touches;
    bool pressed = false, dragged = false;
};

// Brings fingers, mouse and wheel to the widgets, once a frame, before anything in the world looks at them.
class Touches : public Singleton<Touches> {
public:
    static constexpr int Mouse = -1;
    // Nobody hits a small button exactly: so much around its middle counts, unless something else is there.
    static constexpr float SmallestReach = 96;
    // How far a finger moves until it drags, in inches.
    static constexpr float DragDistance = 0.1f;

    void Step();
    // Whether a widget keeps this finger, so that it is none of the world's business.
    bool Has(int finger) const;
    // Whether any finger that is down has moved so far that it drags.
    bool HaveMoved() const;
    // The finger that holds this belongs to the world from now on: what it drew out of a panel hangs on it there.
    void GiveToWorld(TouchArea& area);
    // Whether a touch there would be kept from the world.
    static bool Covers(PixelPoint at) { return Find(at).taken; }
    // Who would hear of a touch there.
    static Ref<TouchArea> Under(PixelPoint at) { return Find(at).area; }

private:
    friend class TouchArea;
    struct Hit {
        Ref<TouchArea> area; // none when it hears of no touch
        bool taken = false;  // from the world
    };
    struct Held {
        int finger;
        bool taken;
        Ref<TouchArea> area, dragged;
        PixelPoint start, last;
        bool over = false; // listed until the next step, like the touch itself
    };
    static Hit Find(PixelPoint at);
    Held* Get(int finger);
    static Ref<TouchArea> Around(const TouchArea& area); // the next one that holds it
    void Begin(int finger, PixelPoint at);
    void Move(int finger, PixelPoint to);
    static bool IsDrag(Vec2 moved);
    void End(int finger, PixelPoint at, bool click);
    void Forget(TouchArea& area);
    void Turn(float wheel, PixelPoint at);
    std::vector<Held> held;
    std::uint64_t lastStep = 0;
};
