/*
 * Turns the object trees below the roots into one flat list, from back to front, and draws from
 * it. Walk puts a widget before its children, with its place in pixels and what it inherits, and
 * marks with end where its subtree stops. Drawing goes through the list from back to front; Find
 * goes the other way, so the front-most answers first. The list holds plain pointers and is made
 * anew for each drawing or search, so it shouldn't be kept longer than that.
 */
#include "engine/widgets/Widget.h"
#include "engine/drawing/Ink.h"
#include "engine/Guard.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "engine/widgets/Brush.h"
#include "engine/widgets/Touches.h"
#include "engine/widgets/Veil.h"

namespace {
using Seen = WidgetRoot::Seen;
PerRun<std::vector<WidgetRoot*>> roots; // from back to front

// A name that no other picture of this run has.
std::string NewPicture() {
    static const PerRun<int> count;
    return "widgets " + std::to_string(++*count);
}

Bounds Common(const Bounds& a, const Bounds& b) {
    const Vec2 low{std::max(a.Left(), b.Left()), std::max(a.Bottom(), b.Bottom())};
    // Areas that lie apart give an empty one, not a negative one: from 0 to 10 and from 20 to 30
    // make 20 to 20.
    const Vec2 high{std::max(low.x, std::min(a.Right(), b.Right())), std::max(low.y, std::min(a.Top(), b.Top()))};
    return Bounds::Between(low, high);
}
bool Meet(const Bounds& a, const Bounds& b) {
    return std::abs(a.centre.x - b.centre.x) < a.extents.x + b.extents.x &&
           std::abs(a.centre.y - b.centre.y) < a.extents.y + b.extents.y;
}

struct Walk {
    const WidgetRoot& root;
    std::vector<Seen>& seen;
    std::vector<Seen>* spared; // by the veil that comes, if any

    void Enter(Object& object, Bounds clip, bool deaf, bool ghost, float sunk) {
        // An inactive object takes its children with it; a disabled widget is merely left out
        // itself.
        if (!object.Active() || object.Destroyed()) return;
        const std::size_t index = seen.size();
        const Ref<Widget> widget = object.Get<Widget>();
        // The spared subtree waits in a list of its own until the veil is reached; its end values
        // count from that list's beginning.
        if (widget && spared && Veil::Current()->Spares(*widget))
            return Walk{root, *spared, nullptr}.Enter(object, clip, deaf, ghost, sunk);
        if (widget && widget->Enabled()) {
            const Place& place = object.World();
            const float unit = root.PixelsPerUnit();
            seen.push_back({widget.Get(), root.ToPixels(place.position.XY()) + Vec2{0, -sunk}, place.scale * unit, clip,
                            deaf, ghost, 0});
            // From here on the values are for the children: its own clip, deafness and sinking
            // don't touch the widget itself. Only ghost is written back to its entry.
            if (widget->Clips()) clip = Common(clip, seen.back().Area());
            deaf = deaf || widget->Deaf();
            ghost = seen.back().ghost = ghost || widget->Ghost();
            sunk += widget->Sink() * std::abs(seen.back().unit.y);
            if (spared && widget == Veil::Current()) {
                // They come right after the veil and so in front of it. With the veil at 7, the
                // spared entry 2 with end 4 arrives at 10 with end 12.
                for (Seen s : std::exchange(*spared, {})) {
                    s.end += index + 1;
                    seen.push_back(s);
                }
                // What comes later, in the next roots too, is in front of the veil already and
                // keeps its place.
                spared = nullptr;
            }
        }
        for (Object* child : object.Children()) Enter(*child, clip, deaf, ghost, sunk);
        if (widget && widget->Enabled()) seen[index].end = seen.size();
    }
};

void CutToCircle(Raster& picture) {
    const Vec2 middle{float(picture.Width()) / 2, float(picture.Height()) / 2};
    const float radius = std::min(middle.x, middle.y);
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            const float far = std::hypot(float(x) + 0.5f - middle.x, float(y) + 0.5f - middle.y);
            // The edge fades over one pixel: half a pixel inside the radius counts in full, on it
            // by half, half a pixel outside not at all.
            picture.Row(y)[x] *= All(std::clamp(radius - far + 0.5f, 0.f, 1.f));
        }
}

class Drawing {
public:
    Drawing(Canvas& canvas, const std::vector<Seen>& seen) : canvas(canvas), seen(seen) {}
    ~Drawing() { SetClip(nullptr); }

    void Draw(std::size_t from, std::size_t to) {
        for (std::size_t i = from; i < to;) i = DrawOne(i);
    }

private:
    // A panel that is round or in motion draws its whole subtree here, so the result says where to
    // go on.
    std::size_t DrawOne(std::size_t i) {
        const Seen& s = seen[i];
        auto* panel = dynamic_cast<Panel*>(s.widget);
        // The clip set inside is lifted inside, so pushes and pops match within the panel's
        // picture.
        const auto drawAll = [&] {
            DrawAlone(s);
            Draw(i + 1, s.end);
            SetClip(nullptr);
        };
        if (panel && panel->UseCircle && panel->motion == Panel::Motion{}) {
            SetClip(nullptr);
            canvas.DrawThrough(panel->picture + " round", s.Area(), drawAll, CutToCircle);
            return s.end;
        }
        if (!panel || panel->motion == Panel::Motion{}) {
            DrawAlone(s);
            return i + 1;
        }
        SetClip(nullptr);
        const Panel::Motion& motion = panel->motion;
        const Vec2 shift{motion.shift.x * s.unit.x, motion.shift.y * s.unit.y};
        canvas.DrawTogether(panel->picture, drawAll, s.centre, motion.scale, shift, motion.alpha);
        return s.end;
    }
    void DrawAlone(const Seen& s) {
        // Shadows and ribbons reach over the edge.
        constexpr float reach = 80;
        Bounds area = s.Area();
        area.extents += Vec2{reach, reach} * std::abs(s.unit.y);
        const Place& place = s.widget->GetObject().World();
        if (!Meet(area, s.clip) || place.alpha <= 0) return;
        SetClip(&s.clip);
        Guarded(typeid(*s.widget), "Draw",
                [&] { s.widget->Draw(Brush(canvas, s.centre, s.unit, place.alpha, place.angle)); });
    }
    void SetClip(const Bounds* area) {
        const Bounds whole = Bounds::Between({}, {float(canvas.Width()), float(canvas.Height())});
        // The whole canvas counts as no clip. Neighbours with the same clip share one push, and
        // the old one is popped before the next comes.
        const std::optional<Bounds> wanted = area && !(*area == whole) ? std::optional(*area) : std::nullopt;
        if (wanted == clip) return;
        if (clip) canvas.PopClip();
        if (wanted) canvas.PushClip(*wanted);
        clip = wanted;
    }
    Canvas& canvas;
    const std::vector<Seen>& seen;
    std::optional<Bounds> clip;
};

// One picture of the scene serves all panels, until a frame comes without any.
PerRun<int> scenes;
PerRun<bool> hidden;
std::string ScenePicture() {
    return "scene " + std::to_string(*scenes);
}
// Whether nothing is seen of what lies behind it: while the backdrop comes, both are.
bool Hides(const Canvas& canvas, const std::vector<Seen>& seen, std::size_t scene) {
    // Without a backdrop, scene is seen.size(). Until the canvas has the picture, nothing is left
    // out.
    return scene < seen.size() && seen[scene].widget->GetObject().World().alpha >= 1 &&
           canvas.HasBehind(ScenePicture());
}
} // namespace

void Widget::Put(const Rect& at) {
    GetObject().SetPosition(Vec3(at.centre));
    size = at.Size();
}

WidgetRoot& WidgetRoot::OnScreen(std::string name, int layer) {
    Object& object = Scene::Instance().Create(std::move(name));
    // UIHeight units then span 2, from -1 to 1, which matches the half screen height in
    // PixelsPerUnit.
    object.SetScale(2 / Screen::UIHeight);
    return object.Add<WidgetRoot>(Space::Screen, layer);
}
PixelPoint WidgetRoot::ToPixels(Vec2 point) const {
    return space == Space::Screen ? Screen::ToPixels(UIPoint(point)) : View::ToPixels(WorldPoint(point));
}
float WidgetRoot::PixelsPerUnit() const {
    return space == Space::Screen ? float(Screen::Instance().height) / 2 : View::PixelsPerUnit();
}

void WidgetRoot::OnEnable() {
    // Of equal layers, the one enabled last goes in front.
    const auto inFront = [&](const WidgetRoot* other) { return other->layer > layer; };
    roots->insert(std::ranges::find_if(*roots, inFront), this);
}
void WidgetRoot::OnDisable() {
    std::erase(*roots, this);
}
void WidgetRoot::Update() {
    Touches::Instance().Step();
}

std::vector<Seen> WidgetRoot::AllSeen() {
    const Screen& screen = Screen::Instance();
    const Bounds whole = Bounds::Between({}, {float(screen.width), float(screen.height)});
    std::vector<Seen> seen, spared;
    std::vector<Seen>* behind = Veil::Current() ? &spared : nullptr;
    for (const WidgetRoot* root : *roots) {
        Walk walk{*root, seen, behind};
        walk.Enter(root->GetObject(), whole, false, false, 0);
        behind = walk.spared;
    }
    return seen;
}
namespace {
// Whether an object answers to the last of these names, which may be its place among its brothers and sisters.
bool AnswersTo(const Object& object, std::span<const std::string_view> names) {
    const std::string_view name = names.back();
    if (!name.starts_with('[')) return object.Name() == name;
    const Object* parent = object.Parent();
    // atoi stops at the bracket: "[2]" is the third child, and "Shop/[2]" also wants its parent to
    // be named Shop.
    const auto place = std::size_t(std::atoi(std::string(name.substr(1)).c_str()));
    return parent && place < parent->Children().size() && parent->Children()[place] == &object &&
           (names.size() == 1 || parent->Name() == names[names.size() - 2]);
}
} // namespace

std::optional<Seen> WidgetRoot::Find(std::string_view path) {
    const std::vector<std::string_view> names = Text::Split(path, '/');
    const std::vector<Seen> seen = AllSeen();
    for (std::size_t i = seen.size(); i-- > 0;) {
        const Object* object = &seen[i].widget->GetObject();
        // The widget itself must answer to the last name, or a child could be found in place of
        // its parent.
        if (!AnswersTo(*object, names)) continue;
        std::size_t left = names.size();
        // Generations may be skipped: "Shop/Buy" finds a Buy anywhere below a Shop.
        for (; object && left > 0; object = object->Parent())
            if (AnswersTo(*object, std::span(names).first(left))) --left;
        if (left == 0 && seen[i].clip.Contains(seen[i].centre)) return seen[i];
    }
    return {};
}
std::size_t WidgetRoot::FindScene(const std::vector<Seen>& seen) {
    std::size_t first = seen.size();
    // From front to back: the one found before loses lowest, so in the end the rearmost has it.
    // Backdrop::Draw relies on this, so it must run before the drawing.
    for (std::size_t i = seen.size(); i-- > 0;)
        if (auto* backdrop = dynamic_cast<Backdrop*>(seen[i].widget)) {
            if (first < seen.size()) static_cast<Backdrop*>(seen[first].widget)->lowest = false;
            backdrop->lowest = true;
            first = i;
        }
    return first;
}
void WidgetRoot::DrawAll(Canvas& canvas) {
    const SteadyView steady;
    const std::vector<Seen> seen = AllSeen();
    const std::size_t scene = FindScene(seen);
    const bool hides = scene < seen.size();
    // In the first frame without a backdrop the number goes up, so the next one gets a new picture
    // name.
    if (std::exchange(*hidden, hides) && !hides) ++*scenes;
    Drawing(canvas, seen).Draw(Hides(canvas, seen, scene) ? scene : 0, seen.size());
}
bool WidgetRoot::HidesWorld(const Canvas& canvas) {
    const std::vector<Seen> seen = AllSeen();
    return Hides(canvas, seen, FindScene(seen));
}

Panel::Panel() : picture(NewPicture()) {}

void Backdrop::Draw(const Brush& brush) {
    // The rearmost shows the scene; one further in front lays its veil over what is drawn already.
    if (lowest)
        brush.canvas.DrawBehind(ScenePicture(), veil, brush.Alpha());
    else
        brush.Fill(Area(), veil);
}
