#include "engine/Drawable.h"
#include "engine/Canvas.h"
#include "engine/Screen.h"
#include <bit>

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
std::uint64_t KeyOf(const Drawable& d, float z) {
    const auto order = std::uint64_t(std::clamp(d.order, -0x7FFFFF, 0x7FFFFF) + 0x800000);
    const auto bits = std::bit_cast<std::uint32_t>(-z);
    // Bits of a float in the order of its value.
    const std::uint32_t depth = bits >> 31 ? ~bits : bits | 0x80000000;
    return std::uint64_t(d.layer) << 56 | order << 32 | depth;
}
} // namespace

void Drawable::SetSortingLayerOnAll(const Object& root, SortingLayer to, SortOrderTransferTypeID orders) {
    std::vector<Ref<Drawable>> drawn;
    root.AllInChildren(drawn, true);
    int least = 1;
    for (const Ref<Drawable>& one : drawn) least = std::min(least, one->order);
    for (const Ref<Drawable>& one : drawn) {
        one->layer = to;
        if (orders == SortOrderTransferTypeID::RemapTo1AsMinimum) one->order += 1 - least;
        if (orders != SortOrderTransferTypeID::CollapseToZ) continue;
        Vec3 place = one->GetObject().Local().position;
        place.z -= 0.5f * float(std::exchange(one->order, 0));
        one->GetObject().SetPosition(place);
    }
}

const std::vector<Drawable*>& Drawable::All() {
    return *all;
}
void Drawable::OnEnable() {
    slot = std::uint32_t(all->size());
    age = ++*count;
    all->push_back(this);
}
void Drawable::OnDisable() {
    auto& list = *all;
    list[slot] = list.back();
    list[slot]->slot = slot;
    list.pop_back();
}

void Drawable::Pieces(const Bounds&, std::vector<Piece>& pieces) const {
    pieces.push_back({GetObject().World().position.z, 0});
}

void Drawable::DrawAll(Canvas& canvas, SortingLayer first, SortingLayer last) {
    const SteadyView steady;
    const Bounds view{View::Instance().centre,
                      Vec2{float(canvas.Width()), float(canvas.Height())} * (0.5f / View::PixelsPerUnit())};
    std::vector<Turn> turns;
    std::vector<Piece> pieces;
    for (Drawable* d : *all) {
        if (d->layer < first || d->layer > last || d->GetObject().World().alpha <= 0) continue;
        const Bounds bounds = d->WorldBounds();
        if (std::abs(bounds.centre.x - view.centre.x) > bounds.extents.x + view.extents.x ||
            std::abs(bounds.centre.y - view.centre.y) > bounds.extents.y + view.extents.y)
            continue;
        pieces.clear();
        d->Pieces(view, pieces);
        for (const Piece& piece : pieces) turns.push_back({KeyOf(*d, piece.z), d->age, piece.id, d});
    }
    std::ranges::sort(turns, std::less<Turn>());
    for (auto layer = turns.begin(); layer != turns.end();) {
        const auto end =
            std::find_if(layer, turns.end(), [&](const Turn& t) { return t.what->layer != layer->what->layer; });
        for (auto t = layer; t != end; ++t) Guarded("Drawable.DrawShadow", [&] { t->what->DrawShadow(canvas); });
        for (; layer != end; ++layer) Guarded("Drawable.Draw", [&] { layer->what->DrawPiece(canvas, layer->piece); });
    }
}

Bounds Picture::WorldBounds() const {
    const Place& place = GetObject().World();
    const Vec3 centre = place.Out(Vec3(offset));
    return {centre.XY(), {std::abs(place.scale.x) * size / 2, std::abs(place.scale.y) * size / 2}};
}

void Picture::Draw(Canvas& canvas) {
    const Place& place = GetObject().World();
    // A breathing or squashed thing keeps its size; only its shape changes.
    const float scale = std::sqrt(std::abs(place.scale.x * place.scale.y));
    if (scale <= 0) return;
    const Vec2 stretch{std::abs(place.scale.x) / scale, std::abs(place.scale.y) / scale};
    canvas.DrawPicture(name, View::ToPixels(WorldPoint(place.Out(Vec3(offset)).XY())),
                       size * scale * View::PixelsPerUnit(), tint, place.alpha, place.angle,
                       flipped != (place.scale.x < 0), stretch);
}
void Picture::DrawShadow(Canvas& canvas) {
    if (!shadow) return;
    const Place& place = GetObject().World();
    const Vec2 at = foot ? foot->World().position.XY() + offset : place.Out(Vec3(offset)).XY();
    canvas.DrawGroundShadow(name, View::ToPixels(WorldPoint(at)),
                            size * std::abs(place.scale.x) * View::PixelsPerUnit(), place.alpha);
}

// Only the middle of the canvas is surely painted. Further out things hide behind each other's empty corners.
bool Picture::Touched(WorldPoint at) const {
    constexpr float painted = 0.55f;
    const Bounds bounds = WorldBounds();
    const Vec2 off = at - WorldPoint(bounds.centre);
    return Vec2{off.x / bounds.extents.x, off.y / bounds.extents.y}.Length() < painted;
}
