/*
 * Turns the names of rewards into pictures, and shows them as flat pictures or as living objects
 * inside a widget. An icon resolves its name in Set, and builds an object from Templates only if
 * asked to and if there is one; otherwise DrawIn paints the picture. A living thing hangs below a
 * frame of its own, and it is the frame that FitInto scales and moves, so the thing's own scale
 * stays untouched.
 */
#include "ui/Icons.h"
#include "definitions/CategoryID.h"
#include "definitions/Currencies.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Drawable.h"
#include "engine/ObjectTweens.h"
#include "engine/Studio.h"
#include "ui/Templates.h"

// The order decides: experience first, then money, then the definitions. Only things of the skin
// category get the "Dialog" ending; a name that nobody knows comes back unchanged.
std::string UIHelper::GetPrefabNameByString(const std::string& name) {
    if (name == "Experience" || name == "experience") return "icon_Experience";
    if (const CurrencyID money = GetCurrencyIDByString(name); money != CurrencyID::NONE)
        return std::string(GetPrefabNameByCurrencyID(money));
    const MatchObjectDefinition* thing = MatchObjectDefinition::GetDefinition(name);
    return thing && thing->HasCategory(CategoryID::skin) ? name + "Dialog" : name;
}

namespace {
struct Heap {
    CurrencyID id;
    int few, some; // at most
    const char *small, *middle, *large, *quick, *reward;
};
constexpr Heap heaps[] = {
    {CurrencyID::Emblems, 100, 500, "icon_Coins", "CoinsShopIcon2", "CoinsShopIcon3", "CoinsShopIcon3",
     "CoinsShopIcon3"},
    {CurrencyID::Premium, 50, 200, "icon_Crystals", "PremiumPack_Handful", "PremiumPack_Medium", "HeroChestOffer",
     "HardShopIcon6"},
    {CurrencyID::Energy, 50, 150, "icon_Energy", "icon_Energy4", "icon_Energy3", "icon_Energy3", "icon_Energy3"},
};
const Heap* HeapOf(CurrencyID id) {
    const auto heap = std::ranges::find(heaps, id, &Heap::id);
    return heap == std::end(heaps) ? nullptr : heap;
}
} // namespace
std::string UIHelper::GetCurrencyIDPrefabNameByCount(CurrencyID id, int amount) {
    const Heap* heap = HeapOf(id);
    if (!heap) return std::string(GetPrefabNameByCurrencyID(id));
    // Both limits belong to the smaller heap: 50 Premium give icon_Crystals, 51 to 200
    // PremiumPack_Handful, and 201 PremiumPack_Medium.
    return amount <= heap->few ? heap->small : amount <= heap->some ? heap->middle : heap->large;
}
std::string UIHelper::GetCurrencyQuickIconPrefabName(CurrencyID id) {
    const Heap* heap = HeapOf(id);
    return heap ? heap->quick : std::string(GetPrefabNameByCurrencyID(id));
}
std::string UIHelper::GetCurrencyNameOrPrefabName(const std::string& name) {
    const CurrencyID id = GetCurrencyIDByString(name);
    if (const Heap* heap = HeapOf(id)) return heap->reward;
    // MagicWand is money without a heap, yet it keeps the name it came with, as things do.
    return id == CurrencyID::NONE || id == CurrencyID::MagicWand ? name : std::string(GetPrefabNameByCurrencyID(id));
}

void Component_UIDrawnObjectIcon::Set(const std::string& to, bool alive) {
    std::string picture = UIHelper::GetPrefabNameByString(to);
    // Compared after resolving, since name holds the resolved picture. Setting the same again
    // leaves a living thing as it stands instead of building it anew.
    if (picture == name && alive == isAlive) return;
    isAlive = alive;
    // The thing is a child of the frame and goes with it, so both references are cleared together.
    if (frame) Scene::Instance().Destroy(*frame);
    frame = thing = nullptr;
    name = std::move(picture);
    // The name is already stored here, so a living icon without a template still draws as a
    // picture.
    if (!alive || !Templates::Has(name)) return;
    if (const Ref<Object> made = Templates::Make(name)) AttachDrawnObject(*made);
}
void Component_UIDrawnObjectIcon::AttachDrawnObject(Object& to) {
    if (frame) Scene::Instance().Destroy(*frame);
    GetObject().GetOrAdd<Showcase>();
    frame = GetObject().AddChild("SuperRootForAnchor");
    thing = to;
    Showcase::Move(to, frame.Get());
    to.SetPosition({});
    // Zero means not fitted yet: the next DrawIn measures the thing, and until then OnEnable
    // starts no punch.
    fittedScale = 0;
    shownTint = {};
}
void Component_UIDrawnObjectIcon::OnEnable() {
    if (!frame || fittedScale == 0) return;
    // The punch is a twentieth of the fitted scale, so large and small icons bounce alike.
    ObjectTweens::Start(*frame, {NamedTween::Kind::PunchScale, "NewUIIconObjectAppear_Scale_ObjectAnim", 1.5f,
                                 frame->Local().scale * 0.05f});
}
void Component_UIDrawnObjectIcon::Draw(const Brush& brush) {
    DrawIn(brush, Area());
}
void Component_UIDrawnObjectIcon::DrawIn(const Brush& brush, const Rect& room) {
    const float wanted = scale * (IsAdjustScaleByChainSize ? Globals::ScaleByChainSize(name) : 1);
    if (!thing) {
        if (name.empty()) return;
        const float side = std::min(room.Width(), room.Height()) * wanted;
        // The canvas is enlarged until the longer seen side measures the wanted side, then shifted
        // so that the foot meets the edge. Say the seen part is centred at (50, 60) with extents
        // (20, 30): for a side of 90 the canvas becomes 150, the foot lies at (50, 90), and the
        // centre goes 60 above the edge. An empty area counts as a full canvas. Flipping mirrors
        // the sideways shift.
        if (alignToBottom) { // all that is seen of it fills the room, with its own foot on the edge
            const Bounds& seen = Studio::Current()->Pictures().Area(name); // of a canvas of 100, from its top
            const float longest = 2 * std::max(seen.extents.x, seen.extents.y);
            const float canvas = longest > 0 ? side * 100 / longest : side;
            const Vec2 foot = longest > 0 ? Vec2{seen.centre.x, seen.centre.y + seen.extents.y} : Vec2{50, 100};
            const Vec2 off = (foot - Vec2{50, 50}) * (canvas / 100);
            return brush.Picture(name, {room.centre.x + (flipped ? off.x : -off.x), room.Bottom() + off.y}, canvas,
                                 tint, flipped);
        }
        return brush.Icon(name, room.centre, side, tint, flipped);
    }
    // Measured again only when the scale or the room changes. The tweens stop first, because
    // FitInto sets the frame's scale itself and a punch still running would work against it.
    if (fittedScale != wanted || !(fittedTo == room)) {
        ObjectTweens::Stop(*frame);
        if (!Globals::FitInto(*frame, room, wanted, alignToBottom)) return; // perhaps there is more of it next time
        fittedScale = wanted;
        fittedTo = room;
    }
    // This overwrites the tint of each picture found. A newly attached thing keeps its own tints
    // as long as the icon's tint is the default one.
    if (!(shownTint == tint)) {
        std::vector<Ref<Picture>> pictures;
        frame->AllInChildren(pictures, true);
        for (const Ref<Picture>& picture : pictures) picture->tint = tint;
        shownTint = tint;
    }
    brush.Things(*GetObject().Get<Showcase>());
}

void Component_ObjectIcon::AttachDrawnObject(Object& to, bool alignToBottom) {
    // The parent is the frame made below for the former thing; destroying it removes both.
    if (thing) Scene::Instance().Destroy(*thing->Parent());
    thing = to;
    Object& frame = GetObject().AddChild("SuperRootForAnchor");
    to.SetParent(&frame);
    to.SetPosition({});
    // Fitted once, here: a later change of size has no effect until something is attached again.
    Globals::FitInto(frame, size, 1, alignToBottom);
}

std::optional<Bounds> Globals::SeenBounds(const Object& root) {
    const Place& place = root.World();
    // A SpriteRange outweighs the pictures, which then aren't measured at all.
    if (const Ref<SpriteRange> mark = root.GetInChildren<SpriteRange>(true)) {
        const Bounds& range = mark->range;
        return Bounds::Between(place.Out({range.Left(), range.Bottom()}).XY(),
                               place.Out({range.Right(), range.Top()}).XY());
    }
    std::optional<Bounds> seen;
    std::vector<Ref<Picture>> pictures;
    root.AllInChildren(pictures);
    for (const Ref<Picture>& picture : pictures) {
        // The first picture starts the union with its own area, so the origin isn't drawn in by
        // mistake. Without pictures the result stays empty.
        const Bounds area = picture->WorldBounds(), all = seen.value_or(area);
        seen = Bounds::Between({std::min(all.Left(), area.Left()), std::min(all.Bottom(), area.Bottom())},
                               {std::max(all.Right(), area.Right()), std::max(all.Top(), area.Top())});
    }
    return seen;
}
bool Globals::FitInto(Object& frame, const Rect& room, float scale, bool alignToBottom) {
    // An earlier fit must not count in the measuring, so the frame goes back to the origin and
    // scale 1. It stays like that when the result is false.
    frame.SetPosition({});
    frame.SetScale(1);
    const std::optional<Bounds> all = SeenBounds(frame);
    if (!all || all->extents.x <= 0 || all->extents.y <= 0) return false;
    const auto inside = [&](float x, float y) { return frame.World().In({x, y}).XY(); };
    const Bounds seen = Bounds::Between(inside(all->Left(), all->Bottom()), inside(all->Right(), all->Top()));
    // The tighter direction decides. Something 2 wide and 1 high in a room of 100 by 100 gives
    // min(50, 100) = 50; if its centre lies at x = 0.5, the frame moves 25 to the left of the
    // room's centre.
    const float fit = scale * std::min(room.extents.x / seen.extents.x, room.extents.y / seen.extents.y);
    const float y = alignToBottom ? room.Bottom() - seen.Bottom() * fit : room.centre.y - seen.centre.y * fit;
    frame.SetScale(fit);
    frame.SetPosition({room.centre.x - seen.centre.x * fit, y});
    return true;
}
float Globals::ScaleByChainSize(const std::string& name) {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
    float step = 1;
    if (kind && kind->HasChain && kind->ChainObj)
        step = std::clamp(float(kind->ChainPosition) / float(kind->ChainObj->ChainSize()), 0.f, 1.f);
    constexpr float square = 1.2f; // which all pictures are
    // The first of five gives (0.65 + 0.1) * 1.2 = 0.9, the last 1.38. What has no chain counts as
    // a last step.
    return (0.65f + 0.5f * step) * square;
}

bool Globals::ApplySprite(Sprite& widget, const std::string& name) {
    if (!Studio::Current()->Pictures().All().contains(name)) return false;
    widget.name = name;
    return true;
}
