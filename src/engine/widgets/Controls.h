#pragma once
#include "engine/widgets/Touches.h"
#include "engine/widgets/Views.h"

// What answers to fingers.

// A box that keeps touches from what lies behind it: windows, bubbles over the world.
class Pane : public TouchArea {
public:
    const BoxStyle* style;

    explicit Pane(const BoxStyle& style) : style(&style) {}
    void Draw(const Brush& brush) override { brush.Box(*style, Area()); }
};

// A box with a text that sinks under the finger. Its text may hold pictures: "<sprite name=icon_Coins>450".
class Button : public TouchArea {
public:
    // What the finger takes of the lip below its face.
    static constexpr float Depth = 5;
    const BoxStyle* style = nullptr; // none: only the text
    Caption caption;

    Button() { caption.leastShare = 0.68f; } // rather small than on two lines
    void SetText(std::string text) { caption.text = std::move(text); }
    float Sink() const override { return Pressed() ? std::min(Depth, style ? style->lipHeight : Depth) : 0; }
    void Draw(const Brush& brush) override;
    // The room for its words.
    Rect Face() const;

protected:
    // The box as it stands now; gives the room on it.
    Rect DrawFace(const Brush& brush) const;
};

// On or off.
class Toggle : public TouchArea {
public:
    const BoxStyle *track, *fill, *knob;
    std::function<void(bool on)> onChange;

    Toggle(const BoxStyle& track, const BoxStyle& fill, const BoxStyle& knob)
        : track(&track), fill(&fill), knob(&knob) {}
    bool On() const { return on; }
    void Set(bool to) { on = to; } // without a word to onChange
    void Click() override;
    void Draw(const Brush& brush) override;

private:
    bool on = false;
};

// A value from 0 to 1, moved by dragging its knob.
class Slider : public TouchArea {
public:
    const BoxStyle *track, *fill, *knob;
    std::function<void(float value)> onChange;

    Slider(const BoxStyle& track, const BoxStyle& fill, const BoxStyle& knob)
        : track(&track), fill(&fill), knob(&knob) {}
    float Value() const { return value; }
    void Set(float to) { finger = value = to > 0 ? std::min(to, 1.f) : 0; }
    bool WantsDrag(Vec2 moved) const override { return std::abs(moved.x) >= std::abs(moved.y); }
    void Drag(Vec2 moved) override;
    void EndDrag() override;
    void Draw(const Brush& brush) override;

private:
    float value = 0, finger = 0; // which may be beyond the ends
};

// A line to type into. A tap gives it the keys; Enter, the back key or a touch elsewhere take them away.
class TextInput : public TouchArea {
public:
    const BoxStyle* style;
    TextStyle writing;
    Caption hint;             // stands there while it is empty
    std::size_t longest = 60; // in letters
    float taken = 0;          // of its right end, by a button that lies there
    std::function<void(const std::string&)> onChange, onEnter;

    explicit TextInput(const BoxStyle& style) : style(&style) {}
    const std::string& Text() const { return text; }
    void SetText(std::string to);

    // The one that has the keys, or none: the board leaves them alone then, and a phone shows its keyboard.
    static Ref<TextInput> Focused();
    void Focus();
    void Click() override;
    void OnDisable() override;
    void Update() override;
    void Draw(const Brush& brush) override;

private:
    void Type(std::string_view letters);
    void Erase();
    std::string text;
    std::size_t caret = 0; // in bytes
};
