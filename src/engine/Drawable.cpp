/*
 * Keeps lists of the enabled drawables, one for the world and one in each showcase, and paints
 * them sorted. Enabling puts a drawable into a list, disabling takes it out. To draw, the list is
 * cut down to what is in view, split into pieces, and sorted by one number per piece; in the world
 * each layer lays down its shadows before its things. A picture adds up the poses of its motions
 * and the wind, rounds them to small steps, and places itself on the canvas from them.
 */
#include "engine/Drawable.h"
#include "engine/Canvas.h"
#include "engine/Guard.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/Studio.h"
#include "engine/Weather.h"
#include <bit>
#include <numbers>

namespace {
PerRun<std::vector<Drawable*>> all;
PerRun<std::uint32_t> count;

// What is drawn first has the smaller key: layer, order, then the larger z.
struct Turn {
    std::uint64_t key;
    std::uint32_t age;
    int piece;
    Drawable* what;
    bool operator<(const Turn& o) const { return key != o.key ? key < o.key : age < o.age; }
};
// Packs the whole comparison into one number: 8 bits of layer, 24 of order, 32 of depth. The clamp
// keeps an order from spilling into the layer: order 0 becomes 0x800000, and the least one 1.
std::uint64_t KeyOf(const Drawable& d, float z) {
    const auto order = std::uint64_t(std::clamp(d.order, -0x7FFFFF, 0x7FFFFF) + 0x800000);
    // Negated, so that the larger z gets the smaller key: z 1 gives 0x407FFFFF, and z -1 gives
    // 0xBF800000, which is drawn later and so in front.
    const auto bits = std::bit_cast<std::uint32_t>(-z);
    // Bits of a float in the order of its value.
    const std::uint32_t depth = bits >> 31 ? ~bits : bits | 0x80000000;
    return std::uint64_t(d.layer) << 56 | order << 32 | depth;
}
} // namespace

void Drawable::SetSortingLayerOnAll(const Object& root, SortingLayer to, SortOrderTransferTypeID orders) {
    std::vector<Ref<Drawable>> drawn;
    root.AllInChildren(drawn, true);
    // Starts at 1, so that remapping only ever raises: orders -2, 0 and 3 become 1, 3 and 6, while
    // 2 and 5 stay.
    int least = 1;
    for (const Ref<Drawable>& one : drawn) least = std::min(least, one->order);
    for (const Ref<Drawable>& one : drawn) {
        one->layer = to;
        if (orders == SortOrderTransferTypeID::RemapTo1AsMinimum) one->order += 1 - least;
        if (orders != SortOrderTransferTypeID::CollapseToZ) continue;
        Vec3 place = one->GetObject().Local().position;
        // Half a unit nearer for each order: order 4 turns into a z that is 2 smaller, and order
        // 0.
        place.z -= 0.5f * float(std::exchange(one->order, 0));
        one->GetObject().SetPosition(place);
    }
}

const std::vector<Drawable*>& Drawable::All() {
    return *all;
}
std::vector<Drawable*>* Drawable::List() const {
    return !inShowcase ? &*all : showcase ? &showcase->drawn : nullptr;
}
void Drawable::OnEnable() {
    // Looked up only here: a change of parent while it is enabled leaves it in the old list.
    showcase = GetObject().GetInParents<Showcase>();
    inShowcase = bool(showcase);
    slot = std::uint32_t(List()->size());
    // Enabling again gives a new age, so it then stands in front of its equals.
    age = ++*count;
    List()->push_back(this);
}
void Drawable::OnDisable() {
    // The last of the list takes the freed slot, so nothing is searched or shifted. That mixes up
    // the list, which does no harm since drawing sorts it.
    std::vector<Drawable*>* list = List();
    if (!list) return;
    (*list)[slot] = list->back();
    (*list)[slot]->slot = slot;
    list->pop_back();
}

void Drawable::Pieces(const Bounds&, std::vector<Piece>& pieces) const {
    pieces.push_back({GetObject().World().position.z, 0});
}

namespace {
std::vector<Turn> Sorted(const std::vector<Drawable*>& list, const Bounds& view, SortingLayer first,
                         SortingLayer last) {
    std::vector<Turn> turns;
    std::vector<Drawable::Piece> pieces;
    for (Drawable* d : list) {
        if (d->layer < first || d->layer > last || d->GetObject().World().alpha <= 0) continue;
        const Bounds bounds = d->WorldBounds();
        // Two rectangles are apart when their centres are further from each other than both half
        // sides together: with 1 and 10, from beyond 11.
        if (std::abs(bounds.centre.x - view.centre.x) > bounds.extents.x + view.extents.x ||
            std::abs(bounds.centre.y - view.centre.y) > bounds.extents.y + view.extents.y)
            continue;
        pieces.clear();
        d->Pieces(view, pieces);
        for (const Drawable::Piece& piece : pieces) turns.push_back({KeyOf(*d, piece.z), d->Age(), piece.id, d});
    }
    std::ranges::sort(turns, std::less<Turn>());
    return turns;
}
Bounds Seen(const Canvas& canvas) {
    return {View::Instance().centre,
            Vec2{float(canvas.Width()), float(canvas.Height())} * (0.5f / View::PixelsPerUnit())};
}
// The turns are already sorted, so each layer is one unbroken run. It is walked twice, because a
// shadow must not fall on a thing of its own layer. Each call has its own guard, so one that
// throws doesn't keep the others from being drawn.
void DrawSorted(Canvas& canvas, const std::vector<Turn>& turns) {
    for (auto layer = turns.begin(); layer != turns.end();) {
        const auto end =
            std::find_if(layer, turns.end(), [&](const Turn& t) { return t.what->layer != layer->what->layer; });
        for (auto t = layer; t != end; ++t) {
            Drawable& what = *t->what;
            Guarded(typeid(what), "DrawShadow", [&] { what.DrawShadow(canvas); });
        }
        for (; layer != end; ++layer) {
            Drawable& what = *layer->what;
            Guarded(typeid(what), "Draw", [&] { what.DrawPiece(canvas, layer->piece); });
        }
    }
}
} // namespace

void Drawable::DrawAll(Canvas& canvas, SortingLayer first, SortingLayer last) {
    const SteadyView steady;
    DrawSorted(canvas, Sorted(*all, Seen(canvas), first, last));
}
void Drawable::DrawOnly(Canvas& canvas, const std::vector<Ref<Object>>& things) {
    std::vector<Ref<Drawable>> found;
    for (const Ref<Object>& thing : things)
        if (thing) thing->AllInChildren(found);
    std::vector<Drawable*> drawn;
    for (const Ref<Drawable>& one : found)
        if (one->Enabled()) drawn.push_back(one.Get());
    DrawSorted(canvas, Sorted(drawn, Seen(canvas), SortingLayer::Ground, SortingLayer::Lesson));
}

Pose& Pose::operator+=(const Pose& more) {
    shift += more.shift;
    // Stretches multiply while the rest adds up: 1.1 and 1.2 make 1.32.
    stretch = {stretch.x * more.stretch.x, stretch.y * more.stretch.y};
    angle += more.angle;
    light += more.light;
    bend += more.bend;
    return *this;
}
Pose Pose::Times(float share) const {
    // At rest a stretch is 1 and not 0, so only what differs from 1 is scaled: half of 1.2 is 1.1.
    return {shift * share, Vec2{1, 1} + (stretch - Vec2{1, 1}) * share, angle * share, light * share, bend * share};
}
void PictureMotion::OnEnable() {
    if (const Ref<Picture> picture = GetObject().Get<Picture>()) picture->motions.push_back(*this);
}
void PictureMotion::OnDisable() {
    // Clears away references to motions that are gone as well.
    if (const Ref<Picture> picture = GetObject().Get<Picture>())
        std::erase_if(picture->motions, [this](const Ref<PictureMotion>& m) { return !m || m.Get() == this; });
}

void Showcase::Draw(Canvas& canvas) const {
    for (const Turn& turn : Sorted(drawn, Seen(canvas), SortingLayer::Ground, SortingLayer::Lesson))
        Guarded(typeid(*turn.what), "Draw", [&] { turn.what->DrawPiece(canvas, turn.piece); });
}
void Showcase::Move(Object& thing, Object* parent) {
    const bool active = thing.Active();
    thing.SetActive(false); // what it draws leaves one list, and enters the other
    thing.SetParent(parent);
    thing.SetActive(active);
}

// The whole square canvas at rest: poses don't count. A mirrored object has a negative scale, but
// extents must not be negative.
Bounds Picture::WorldBounds() const {
    const Place& place = GetObject().World();
    const Vec3 centre = place.Out(Vec3(offset));
    return {centre.XY(), {std::abs(place.scale.x) * size / 2, std::abs(place.scale.y) * size / 2}};
}

namespace {
// It moves on only where somebody could see it: whatever breathes slowly is painted a few times a second, each at its
// own moments. Who only looks on doesn't see as much as who has it under his finger.
Pose InSteps(Pose pose, float pixels) {
    // A quarter of a pixel, or 0.6 of one, in sizes of the picture: at 100 pixels 0.0025 or 0.006.
    // Below one pixel it counts as one, so nothing is divided by zero.
    const float step = (Quiet::Seconds() > Quiet::Soft ? 0.6f : 0.25f) / std::max(pixels, 1.f);
    const auto round = [](float& part, float step) { part = std::round(part / step) * step; };
    for (float* part : {&pose.shift.x, &pose.shift.y, &pose.bend}) round(*part, step);
    // Rounded as the difference from 1, so that a picture at rest keeps a stretch of exactly 1.
    pose.stretch = pose.stretch - Vec2{1, 1};
    round(pose.stretch.x, 2 * step); // half of it on each side
    round(pose.stretch.y, step);
    pose.stretch += Vec2{1, 1};
    // The step as an arc one picture size away from the foot: 0.0025 is about 0.14 degrees.
    round(pose.angle, step * 180 / std::numbers::pi_v<float>);
    return pose;
}
} // namespace

void Picture::Draw(Canvas& canvas) {
    Pose pose;
    for (const Ref<PictureMotion>& motion : motions)
        if (motion) pose += motion->Now();
    const float pixels = size * std::abs(GetObject().World().scale.y) * View::PixelsPerUnit();
    // What stands on the ground lives there, unless it sleeps.
    const Recipe* recipe =
        shadow && tint.grey <= 0 && tint.look == Tint::Look::Plain ? Studio::Current()->Pictures().Find(name) : nullptr;
    if (!recipe) return Put(canvas, name, offset, size, InSteps(pose, pixels));
    const WorldPoint middle(GetObject().World().Out(Vec3(offset)).XY());
    // Added before the rounding, so that the wind moves the picture in steps too.
    if (recipe->wind > 0) pose.bend += recipe->wind / 100 * Weather::Wind(middle);
    pose = InSteps(pose, pixels);
    // With motions, only this layer takes the pose; the rest is put down unmoved.
    if (recipe->who && !motions.empty()) {
        const Recipe::Layer& who = *recipe->who;
        Put(canvas, recipe->rest, offset, size, {});
        // The layer's place is in hundredths from the upper left corner, y downwards: {50, 30} in
        // a picture of size 2 lies 0.4 above its middle.
        Put(canvas, who.what, offset + Vec2{who.at.x - 50, 50 - who.at.y} * (size / 100), who.size.x * size / 100,
            pose);
    } else
        Put(canvas, name, offset, size, pose);
    Weather::Draw(canvas, *recipe, middle, size);
}
void Picture::Put(Canvas& canvas, const std::string& part, Vec2 middle, float side, const Pose& pose) const {
    // The mean of both sides goes into the size, what remains into the stretch: a scale of 2 by
    // 0.5 keeps size 1 and stretches by 2 and 0.5.
    const Place& place = GetObject().World();
    // A breathing or squashed thing keeps its size; only its shape changes.
    const float scale = std::sqrt(std::abs(place.scale.x * place.scale.y));
    if (scale <= 0) return;
    constexpr float Foot = 0.3f; // below the middle, in sizes: there pictures end
    const float turn = pose.angle * std::numbers::pi_v<float> / 180, up = Foot * side * pose.stretch.y;
    // Moves the centre so that the foot stays put: with side 1 and a stretch of 1.2 upwards, it
    // rises by 0.06. A turn swings it around the foot in the same way.
    const Vec2 centre = middle + Vec2{-std::sin(turn) * up, std::cos(turn) * up - Foot * side} + pose.shift * side;
    const Vec2 stretch{pose.stretch.x * std::abs(place.scale.x) / scale,
                       pose.stretch.y * std::abs(place.scale.y) / scale};
    const float pixels = side * scale * View::PixelsPerUnit();
    Tint seen = tint;
    seen.light += pose.light;
    // An object mirrored by its scale and a flipped picture cancel each other out.
    canvas.DrawPicture(part, View::ToPixels(WorldPoint(place.Out(Vec3(centre)).XY())), pixels, seen, place.alpha,
                       place.angle + pose.angle, flipped != (place.scale.x < 0), stretch, pose.bend * pixels);
}
void Picture::DrawShadow(Canvas& canvas) {
    if (!shadow) return;
    const Place& place = GetObject().World();
    // The poses of motions are left out, so the shadow lies still while the picture moves.
    const Vec2 at = foot ? foot->World().position.XY() + offset : place.Out(Vec3(offset)).XY();
    canvas.DrawGroundShadow(name, View::ToPixels(WorldPoint(at)),
                            size * std::abs(place.scale.x) * View::PixelsPerUnit(), place.alpha);
}

bool Picture::Touched(WorldPoint at) const {
    const Bounds bounds = WorldBounds();
    if (!bounds.Contains(at) || bounds.extents.x <= 0 || bounds.extents.y <= 0) return false;
    // From 0 to 1, from the upper left corner: with bounds from 2 to 4, a touch at 2.5 is 0.25, or
    // 0.75 if mirrored.
    Vec2 on{(at.x - bounds.Left()) / (2 * bounds.extents.x), (bounds.Top() - at.y) / (2 * bounds.extents.y)};
    if (flipped != (GetObject().World().scale.x < 0)) on.x = 1 - on.x;
    return Studio::Current()->Pictures().IsPainted(name, on);
}
