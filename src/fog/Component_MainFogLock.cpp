/*
 * Hangs a bubble over a part of the fog that shows either a bar of light paid against a price, or
 * a row of pictures with texts. Show compares the new wishes with those on display and puts up a
 * fresh bubble when they differ, so Awake can build everything once from wishes that stay
 * constant. Settle then looks for a spot in sight over the same clouds and notes in isCut whether
 * it failed, and LateUpdate fades the bubble out or in accordingly.
 */
#include "fog/Component_MainFogLock.h"
#include "bubbles/Component_WorldPopup.h"
#include "bubbles/Faces.h"
#include "engine/Screen.h"
#include "engine/widgets/Views.h"
#include "fog/Component_FogArea.h"
#include "foundation/Game.h"
#include "foundation/NumberText.h"
#include "ui/GuiManager.h"
#include "ui/Parts.h"

namespace {
constexpr float Height = 84, Side = 64, Margin = 20; // of the whole, of a picture, around them

// On islands the way to the next prize hangs in the upper right corner.
constexpr Vec2 PrizeCorner{530, 270};
// Tests only the middle, so free must already be narrowed by half the bubble, as Settle does. In
// event areas the upper right corner of the bubble must also stay out of the prize corner: being
// left of it or below it is enough.
bool IsFree(const Bounds& free, WorldPoint at, Vec2 half) {
    if (!free.Contains(at)) return false;
    if (!Game::InAnEventArea() && !Game::InAnNpcEventArea()) return true;
    const Screen& screen = Screen::Instance();
    const Vec2 corner = PrizeCorner * (float(screen.height) / Screen::UIHeight);
    const WorldPoint bar = View::ToWorld(PixelPoint(float(screen.width) - corner.x, float(screen.height) - corner.y));
    return at.x + half.x < bar.x || at.y + half.y < bar.y;
}
} // namespace

void Component_MainFogLock::Show(Ref<Component_MainFogLock>& lock, Component& over, const Wishes& wishes) {
    // The language is part of the wishes, so after a change of language equal wishes still differ
    // and the bubble is built anew.
    if (lock && lock->wishes == wishes) return;
    if (lock) lock->Remove();
    lock = nullptr;
    if (!wishes.Empty())
        lock = Over<Component_MainFogLock>(Board::InWorldUIRoot(), over,
                                           wishes.price > 0 ? "WorldUI_Slider_Fog" : "WorldUI_MainFogLock", wishes);
}

// A price goes before all wishes. Otherwise a wish without text is named by its picture, so "Lv.
// 5" and a bare "icon_Tick" give "Lv. 5, icon_Tick".
std::string Component_MainFogLock::Text() const {
    if (wishes.price > 0) return NumberText::Whole(wishes.paid) + " / " + NumberText::Whole(wishes.price);
    std::string text;
    for (const Wish& wish : wishes.all)
        text += (text.empty() ? "" : ", ") + (wish.text.empty() ? wish.picture : wish.text);
    return text;
}
void Component_MainFogLock::Awake() {
    beside = {0, -0.5f}; // in the middle of the clouds
    if (wishes.price > 0)
        ShowPrice();
    else
        ShowWishes();
}
// The number stands beside the light, and makes the room that it needs.
void Component_MainFogLock::ShowPrice() {
    constexpr float light = Height - 6, bar = 46;
    const TextStyle style = Skin::OverMap(bar * 0.62f);
    // This label is made only to be measured. A text 100 wide needs 78 + 100 + 20 = 198 and gets
    // the least width of 250; one of 180 gets 278.
    const float text = Label(Text(), style).caption.Layout({}).Extent().x;
    size = {std::max(250.f, light + text + Margin), Height};
    const Rect room = Area().AtRight(size.x - Side / 2).Middle(size.x - Side / 2, bar);
    Add<ProgressBar>("slider", room, wishes.paid < wishes.price ? Look::Grape : Look::Leaf)
        .Set(float(wishes.paid) / float(wishes.price));
    Add<Sprite>("icon", Area().AtLeft(light), "icon_Mana");
    Add<Label>("count", room.AtRight(size.x - light), Text(), style);
}
void Component_MainFogLock::ShowWishes() {
    constexpr float tick = 34;
    // Every width is measured first, because Area() depends on size and the parts are cut from it
    // afterwards.
    std::vector<float> widths;
    for (const Wish& wish : wishes.all) {
        const float text = Label(wish.text, Skin::Dark(Skin::Value)).caption.Layout({}).Extent().x;
        widths.push_back(Side + (wish.text.empty() ? 0 : Skin::Pair + text));
    }
    // The loop adds a gap for each wish, but there is one gap fewer than wishes; taking one off
    // beforehand evens that out.
    size = {2 * Margin - Skin::Cards, Height};
    for (const float width : widths) size.x += width + Skin::Cards;
    Add<Box>("LvLockBase", Area(), Skin::Style(Look::Bubble));
    Rect room = Area().Inside(Margin, 10).Moved(0, 3);
    for (std::size_t i = 0; i < wishes.all.size(); ++i) {
        const Wish& wish = wishes.all[i];
        Rect part = room.CutLeft(widths[i], Skin::Cards);
        const Rect picture = part.CutLeft(Side, Skin::Pair);
        Add<Sprite>("imageIcon", picture, wish.picture);
        if (wish.isMet) Add<Sprite>("LvUnLock", picture.AtRight(tick).AtBottom(tick).Moved(6, -2), "icon_Tick");
        if (!wish.text.empty()) Add<Label>("LvLabel", part, wish.text, Skin::Dark(Skin::Value));
    }
}
void Component_MainFogLock::LateUpdate() {
    constexpr float fading = 0.1f; // in a frame
    WorldBubble::LateUpdate();
    // Counted in frames, so it takes ten to vanish or return. While a question hangs over the
    // owner the bubble is hidden at once, but seen runs on and the bubble comes back with that
    // value.
    seen = std::clamp(seen + (isCut ? -fading : fading), 0.f, 1.f);
    GetObject().SetAlpha(Owner() && Component_WorldPopup::IsOver(*Owner()) ? 0 : seen);
}

WorldPoint Component_MainFogLock::Settle(WorldPoint at, Vec2 half) {
    const View& view = View::Instance();
    const Sight now{view.centre, view.size, GuiManager::FreeScreen()};
    // As long as view and free screen stay the same, the old spot is returned and the at passed in
    // is ignored.
    if (std::exchange(sight, now) == now) return spot;
    const WorldPoint low = View::ToWorld(PixelPoint(now.free.Left(), now.free.Bottom())),
                     high = View::ToWorld(PixelPoint(now.free.Right(), now.free.Top()));
    // Bounds for the middle, not for the edges: with 0 to 10 free and a half width of 2, the
    // middle may lie from 2 to 8.
    const Bounds free = Bounds::Between(low + half, high + half * -1);
    // Sparing faces is only a preference. If no spot spares them, a bubble that is otherwise free
    // stays where it is; one that is cut looks again without regard to faces.
    if (!IsFree(free, at, half) || Faces::IsOnOne(at, half)) {
        std::optional<WorldPoint> better = SpotInSight(free, half, true);
        if (!better && !IsFree(free, at, half)) better = SpotInSight(free, half, false);
        at = better.value_or(at);
    }
    isCut = !IsFree(free, at, half);
    return spot = at;
}
// As near to the middle of its clouds as can be, with some of them on both sides.
std::optional<WorldPoint> Component_MainFogLock::SpotInSight(const Bounds& free, Vec2 half, bool sparesFaces) const {
    const Ref<Component_FogArea> area = Owner().As<Component_FogArea>();
    const Ref<Board> board = Board::Current();
    if (!area || !board) return {};
    const WorldPoint middle = area->Position2D();
    const auto isMine = [&](WorldPoint point) {
        const GridPoint cell = Board::MapWorldToGrid(point);
        // Rounded down rather than towards zero, or a point at -0.3 would count as lying in cell
        // 0.
        return board->Fog().GetFogGroupId(int(std::floor(cell.x)), int(std::floor(cell.y))) == area->Group();
    };
    const auto hasRoom = [&](WorldPoint at) {
        // The middle and both ends must lie over this group, so the bubble can't reach across into
        // a neighbouring part.
        return IsFree(free, at, half) && isMine(at) && isMine(at + Vec2{-half.x, 0}) && isMine(at + Vec2{half.x, 0}) &&
               !(sparesFaces && Faces::IsOnOne(at, half));
    };
    // The middle of the clouds, moved into the free bounds if it lies outside them. Only when this
    // has no room are the cells tried.
    const WorldPoint nearest{std::clamp(middle.x, free.Left(), free.Right()),
                             std::clamp(middle.y, free.Bottom(), free.Top())};
    if (hasRoom(nearest)) return nearest;
    std::optional<WorldPoint> best;
    for (const auto& [x, y] : area->Covered()) {
        const WorldPoint at = Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
        // The cheap tests come first: a cell no nearer than the best so far is dropped before its
        // room is checked.
        if (!free.Contains(at) || (best && (at - middle).Length() >= (*best - middle).Length())) continue;
        if (hasRoom(at)) best = at;
    }
    return best;
}
