#pragma once
#include "engine/Object.h"
#include "engine/Tint.h"

class Canvas;
class Showcase;

// Sorting layers, back to front. Inside one: the order, then the smaller z in front.
enum class SortingLayer : std::uint8_t { Ground, Default, Effects, Above, ScreenUI, Lesson };

// What becomes of the orders when drawn things move to another layer together: they stay, or begin at 1, or turn into
// depth.
enum class SortOrderTransferTypeID : std::int32_t { LeaveAlone, RemapTo1AsMinimum, CollapseToZ };

// A component that draws something in the world: things sorted with each other by layer, order and depth.
class Drawable : public Component {
public:
    SortingLayer layer = SortingLayer::Default;
    int order = 0;

    virtual void Draw(Canvas& canvas) = 0;
    // What it leaves on the ground, below all things of its layer.
    virtual void DrawShadow(Canvas& canvas) {}
    // Many small things in one, like clouds, are sorted singly with all others: each piece has its own z.
    struct Piece {
        float z;
        int id;
    };
    virtual void Pieces(const Bounds& view, std::vector<Piece>& pieces) const;
    virtual void DrawPiece(Canvas& canvas, int id) { Draw(canvas); }
    // In the world; it decides what is on the screen, where bubbles stand.
    virtual Bounds WorldBounds() const = 0;
    // Whether a finger there touches it.
    virtual bool Touched(WorldPoint at) const { return false; }

    // All that an object and those below it draw, hidden ones too.
    static void SetSortingLayerOnAll(const Object& root, SortingLayer layer,
                                     SortOrderTransferTypeID orders = SortOrderTransferTypeID::LeaveAlone);

    void OnEnable() override;
    void OnDisable() override;
    std::uint32_t Age() const { return age; } // of two in the same place the newer is in front
    // All that are active in the world, in no order.
    static const std::vector<Drawable*>& All();
    // The world: those of these layers that are on the screen, sorted.
    static void DrawAll(Canvas& canvas, SortingLayer first = SortingLayer::Ground,
                        SortingLayer last = SortingLayer::Lesson);
    // These alone, with all that is below them in the scene: once more, in front of what covers the world.
    static void DrawOnly(Canvas& canvas, const std::vector<Ref<Object>>& things);

private:
    friend class Showcase;
    std::vector<Drawable*>* List() const; // in which it is; none when its showcase has gone before it
    Ref<Showcase> showcase;
    bool inShowcase = false; // else in the world
    std::uint32_t slot = 0;  // in its list
    std::uint32_t age = 0;
};

// What stands below its object isn't seen in the world, but only where the owner of the showcase shows it: in a panel.
class Showcase : public Component {
public:
    const std::vector<Drawable*>& All() const { return drawn; }
    // Sorted like the world, without shadows.
    void Draw(Canvas& canvas) const;
    // Moves something here, or away from here, with all that it draws.
    static void Move(Object& thing, Object* parent);

private:
    friend class Drawable;
    std::vector<Drawable*> drawn;
};

// How a picture is bent while it is drawn: a breath, a nod, a hop. What stands there isn't moved by it.
struct Pose {
    Vec2 shift;         // in sizes of the picture
    Vec2 stretch{1, 1}; // from its foot
    float angle = 0;    // degrees, around its foot
    float light = 0;    // as in a tint
    float bend = 0;     // how far its head leans to the right, in sizes of the picture
    Pose& operator+=(const Pose& more);
    Pose Times(float share) const; // from none of it to all
};
// What moves the picture of its object without moving the object. It is asked only while the picture is on the screen,
// so that a thousand of them cost next to nothing.
class PictureMotion : public Component {
public:
    virtual Pose Now() = 0;
    void OnEnable() override;
    void OnDisable() override;
};

// A picture of content/art that stands in the world.
class Picture : public Drawable {
public:
    std::string name;
    float size = 1; // the side of its square canvas, in world units
    Vec2 offset;    // of the canvas centre from the object
    Tint tint;
    bool shadow = false; // its own outline, laid on the ground
    Ref<Object> foot;    // where the shadow lies while the picture hops; without one, below the picture
    bool flipped = false;
    std::vector<Ref<PictureMotion>> motions;

    void Draw(Canvas& canvas) override;
    void DrawShadow(Canvas& canvas) override;
    Bounds WorldBounds() const override;
    bool Touched(WorldPoint at) const override;

private:
    // That picture, or a part of it: its middle from the object, and its side.
    void Put(Canvas& canvas, const std::string& part, Vec2 middle, float side, const Pose& pose) const;
};
