#pragma once
#include "engine/widgets/Touches.h"

// Lays what it holds into equal cells, row by row, and grows from its upper left corner. Hidden children take no room.
class Grid : public Widget {
public:
    Vec2 cell;
    int columns = 1; // 0: all in one row
    Vec2 gap{20, 20};

    // As many columns as fit; what is left of the width goes to them.
    void FitColumns(float width, float narrowest);
    // Called after children came, went or changed their order.
    void Reposition();
    template <class W> void Sort(std::function<bool(const W&, const W&)> before) {
        std::vector<Ref<W>> sorted;
        for (Object* child : GetObject().Children())
            if (Ref<W> widget = child->Get<W>()) sorted.push_back(widget);
        std::ranges::stable_sort(sorted, [&](auto& a, auto& b) { return before(*a, *b); });
        for (std::size_t i = 0; i < sorted.size(); ++i) sorted[i]->GetObject().SetOrder(i);
        Reposition();
    }
};

// How a list goes somewhere by itself: by a spring, or in some seconds, or at a speed.
struct Glide {
    float spring = 8;            // in each frame so many 64ths of the way that is left
    float seconds = 0;           // if set, it takes so long
    float speed = 0;             // if set, so many units in a second
    float wait = 0;              // seconds before it begins
    std::function<void()> atEnd; // not when a finger takes the list on its way
};

// A window on something longer, the first widget inside it. Fingers and wheel move it; it glides on and springs back.
class ScrollView : public TouchArea {
public:
    enum class Along : std::uint8_t { Vertical, Horizontal };
    float margin = 0;         // before and after what it shows
    std::vector<float> stops; // where it comes to rest, and at the end: so nothing is left cut in two; none: anywhere
    bool isHeld = false;      // no finger moves it
    explicit ScrollView(Along along = Along::Vertical) : along(along) {}
    bool Upright() const { return along == Along::Vertical; }

    // From 0, the beginning, to 1.
    float Value() const;
    void SetValue(float value) { JumpTo(value * Hidden()); }
    void ResetPosition() { JumpTo(0); }
    // Moves as little as it takes to see a widget somewhere inside, or a place measured from the middle of the view.
    void Reveal(const Widget& widget);
    void Reveal(const Rect& place);
    // Goes there by itself, until a finger takes it: to a value from 0 to 1, where -1 is its beginning, too.
    void GlideTo(float value, Glide how = {});
    // So many units from the beginning. Beyond its ends nothing is seen any more; when it is there it springs back.
    void GlideToPlace(float units, Glide how = {});
    // From its beginning to where it stands now.
    void GlideFromStart(Glide how = {});
    // After the size of what it shows has changed.
    void Settle() {
        if (!gliding) MoveTo(std::clamp(position, 0.f, Hidden()));
    }
    std::function<void()> onMove;
    // How much of it lies hidden on either side.
    float Before() const { return std::clamp(position, 0.f, Hidden()); }
    float After() const { return Hidden() - Before(); }

    bool Clips() const override { return true; }
    bool WantsDrag(Vec2 moved) const override;
    void Drag(Vec2 moved) override;
    void EndDrag() override;
    bool Wheel(float turned) override;
    bool Catch() override;
    void Update() override;

private:
    Ref<Widget> Content() const;
    float Hidden() const; // the length that doesn't fit
    float NearestStop() const;
    void MoveTo(float to);
    void JumpTo(float to) {
        gliding.reset();
        MoveTo(to);
    }
    void GlideOn();
    struct Way {
        Glide how;
        float from, to, passed;
    };
    Along along;
    float position = 0, speed = 0; // units from the beginning, and in a second
    std::optional<Way> gliding;
    bool dragged = false;
};
