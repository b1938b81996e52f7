#pragma once
#include "board/DrawnObject.h"
#include "engine/Drawable.h"
#include "engine/widgets/Rect.h"
#include "engine/widgets/TextLayout.h"

class Brush;

// What stands over a thing of the board and goes with it: a bubble, an arrow, a bar. Seen from near it is as
// much larger as the thing is. A finger on it touches the thing.
//     Ref<LootMark> mark = ThingMark::Hang<LootMark>(thing, "PR_C5");
class ThingMark : public Drawable {
public:
    static constexpr float Unit = 1 / 90.f; // of its measures, in the world

    template <class Mark, class... About> static Mark& Hang(const DrawnObject& thing, About&&... about) {
        Mark* mark = nullptr;
        Scene::Instance().Instantiate([&]() -> Object& {
            Object& object = thing.GetObject().AddChild("Mark");
            object.SetPosition(Vec3(0, Above(thing)));
            mark = &object.Add<Mark>(std::forward<About>(about)...);
            return object;
        });
        return *mark;
    }
    // With whatever bears it.
    template <class Mark> static void TakeDown(Ref<Mark>& mark) {
        if (mark) Scene::Instance().Destroy(mark->GetObject());
        mark = nullptr;
    }

    // Where it stands: the head of the thing, from its root.
    static float Above(const DrawnObject& thing);

    // Grows out of nothing, and leaps a little now and then from there on.
    void Swing(float seconds = 0.5f, float wait = 0);

    void Draw(Canvas& canvas) final;
    Bounds WorldBounds() const override;
    bool Touched(WorldPoint at) const override;

protected:
    explicit ThingMark(Rect area) : area(area) { layer = SortingLayer::Above; }
    virtual void Paint(const Brush& brush) const = 0;
    // Seen there or not at all. It pops up each time it comes back.
    void PopUp(const Rect& room);
    Rect area;

private:
    float Leap() const;
    bool leaps = false;
};

// What the thing holds. A red one tells that a part of it is gone already.
class LootMark : public ThingMark {
public:
    const std::string what;
    const bool isWhole;
    explicit LootMark(std::string what, bool isWhole);
    // Makes the mark show that, or nothing when it is empty.
    static void Show(Ref<LootMark>& mark, const DrawnObject& over, const std::string& what, bool isWhole = true);
    void Awake() override { Swing(); }
    void Paint(const Brush& brush) const override;
};

// What it costs, at its foot: "<sprite name=icon_Crystals>45". It may change; while it is empty, nothing is seen.
class PriceMark : public ThingMark {
public:
    explicit PriceMark(std::function<std::string()> price);
    void Awake() override;
    void Update() override { caption.text = price(); }
    void Paint(const Brush& brush) const override;

private:
    const std::function<std::string()> price;
    Caption caption;
};

// Touch it! Many may hang there, so a finger reaches what stands behind them. It can leave room for another mark
// below it.
class ArrowMark : public ThingMark {
public:
    explicit ArrowMark(float room = 0);
    bool Touched(WorldPoint) const override { return false; }
    void Awake() override;
    void Paint(const Brush& brush) const override;

protected:
    float lean = 0; // to the right, in radians; its tip stays where it is
};
