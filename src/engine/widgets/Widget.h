#pragma once
#include "engine/Object.h"
#include "engine/Tint.h"
#include "engine/widgets/Rect.h"
#include <optional>

class Brush;
class Canvas;

// A rectangle of the user interface, centred on its object, in units of a screen 1080 high. Widgets are drawn in the
// order of the tree: what holds them first, then the children, the last one in front.
class Widget : public Component {
public:
    Vec2 size;

    virtual void Draw(const Brush& brush) {}
    // How far what it holds is pushed down, as by a finger on a button.
    virtual float Sink() const { return 0; }
    // Whether what it holds is seen and touched only inside it.
    virtual bool Clips() const { return false; }
    // Whether what it holds hears of no touch. It still keeps them from what lies behind.
    virtual bool Deaf() const { return false; }
    // Whether fingers go through it, and through all that it holds.
    virtual bool Ghost() const { return false; }

    Rect Area() const { return size; }
    // Its place in the widget that holds it.
    void Put(const Rect& at);
    void Show(bool on) { GetObject().SetActive(on); }

    // A widget inside this one, on an object of its own.
    template <class W = Widget, class... A> W& Add(std::string name, const Rect& at, A&&... how) {
        return Make<W>(GetObject(), std::move(name), at, std::forward<A>(how)...);
    }
    // The one of this name, made at first use: for what is filled again and again.
    template <class W, class... A> W& GetOrAdd(const std::string& name, const Rect& at, A&&... how) {
        if (const Ref<Object> there = GetObject().Find(name))
            if (const Ref<W> widget = there->Get<W>()) {
                widget->Put(at);
                return *widget;
            }
        return Add<W>(name, at, std::forward<A>(how)...);
    }
    template <class W = Widget, class... A>
    static W& Make(Object& parent, std::string name, const Rect& at, A&&... how) {
        W* made = nullptr;
        Scene::Instance().Instantiate([&]() -> Object& {
            Object& object = parent.AddChild(std::move(name));
            made = &object.Add<W>(std::forward<A>(how)...);
            made->Put(at);
            return object;
        });
        return *made;
    }
};

// A group of widgets that is moved, faded, clipped or closed to fingers as a whole.
class Panel : public Widget {
public:
    Panel();
    bool clips = false, deaf = false, ghost = false;
    bool UseCircle = false; // nothing is seen outside the circle in it
    // How it looks while it comes or goes, as one picture; the widgets stay where they are.
    struct Motion {
        float scale = 1, alpha = 1;
        Vec2 shift;
        bool operator==(const Motion&) const = default;
    } motion;
    const std::string picture; // under which a canvas keeps it meanwhile

    bool Clips() const override { return clips || UseCircle; }
    bool Deaf() const override { return deaf; }
    bool Ghost() const override { return ghost; }
};

// The foot of a tree of widgets: on the screen, or over things in the world. Those of a higher layer lie in front.
class WidgetRoot : public Component {
public:
    enum class Space : std::uint8_t { Screen, World };
    WidgetRoot(Space space, int layer) : space(space), layer(layer) {}
    // One on the screen, scaled so that it is 1080 units high.
    static WidgetRoot& OnScreen(std::string name, int layer);

    PixelPoint ToPixels(Vec2 point) const;
    float PixelsPerUnit() const;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override; // brings the fingers to the widgets

    // A widget where it can be seen now.
    struct Seen {
        Widget* widget;
        PixelPoint centre;
        Vec2 unit;        // pixels in one of its own
        Bounds clip;      // nothing of it is seen outside
        bool deaf, ghost; // by what holds it
        std::size_t end;  // in the list, behind all that it holds
        Bounds Area() const {
            return {centre, {widget->size.x / 2 * std::abs(unit.x), widget->size.y / 2 * std::abs(unit.y)}};
        }
    };
    // Those of all roots, from back to front.
    static std::vector<Seen> AllSeen();
    // The front-most of a name that is on the screen: "UIPanel_Market/btn_Refresh". Names between may be left out.
    static std::optional<Seen> Find(std::string_view path);
    static void DrawAll(Canvas& canvas);
    // Whether a panel stands before a kept picture of the world, so that nobody needs to draw it.
    static bool HidesWorld(const Canvas& canvas);

private:
    // The place of the lowest backdrop, or the end.
    static std::size_t FindScene(const std::vector<Seen>& seen);
    Space space;
    int layer;
};

// What lies behind a panel: the scene as it was when the panel opened, blurred and darkened. Panels over panels only
// darken what they cover.
class Backdrop : public Widget {
public:
    explicit Backdrop(Colour veil) : veil(veil) {}
    void Draw(const Brush& brush) override;

private:
    friend class WidgetRoot;
    Colour veil;
    bool lowest = false;
};
