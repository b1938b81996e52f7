/*
 * Lays out a long list or grid in a ScrollView with only as many widgets as are in sight.
 * InitWrapContent takes cells of equal length, SetItemSize a length for each line; both go through
 * Resize, which sets the size and the view's stops and fills the cells anew. After that LateUpdate
 * follows the scrolling and hands widgets that went out of sight to the indices that came in.
 * FitAcross and FitAlong only change the cell, so they belong before those calls, FitAcross first,
 * because FitAlong counts lines with `across`.
 */
#include "engine/widgets/CustomWrapContent.h"

// Nearly everything here asks the view for its direction, so nothing may be laid out before this
// has run.
void CustomWrapContent::Awake() {
    view = GetObject().Parent()->Get<ScrollView>();
}
void CustomWrapContent::FitAcross(float room) {
    float& side = view->Upright() ? cell.x : cell.y;
    const float between = view->Upright() ? gap.x : gap.y;
    // The last cell has no gap after it, so one gap is added to the room. A room of 300 with cells
    // of 90 and gaps of 10 gives 310 / 100 = 3 across, and the cells grow to 93.3 to fill it.
    across = side > 0 ? std::max(1, int((room + between) / (side + between))) : 1;
    side = (room + between) / float(across) - between;
}
void CustomWrapContent::FitAlong(int count) {
    constexpr float shortest = 0.93f, longest = 1.2f, rim = 22;
    const bool upright = view->Upright();
    const float between = upright ? gap.y : gap.x, lines = float((count + across - 1) / across);
    const float room = (upright ? view->size.y : view->size.x) - 2 * view->margin + between;
    float& length = upright ? cell.y : cell.x;
    if (lines * Length() <= room) { // side by side they share what is left
        if (!upright && lines > 0) length = std::min(length * longest, room / lines - between);
        return;
    }
    // When not all lines fit, the next one shall peek in by `rim`. A view of 500 with margin 20,
    // gap 10 and cells of 100 has 458 up to there: 4 whole lines of 104.5, and the fifth starts 22
    // before the edge.
    const float seen = room + view->margin - between - rim;
    // Cells may shrink to 0.93 of their length if one more line fits that way. If all lines fit
    // then, they share the room and nothing peeks in.
    const float whole = std::max(1.f, std::floor(seen / (Length() * shortest)));
    length = (whole < lines ? seen / whole : room / lines) - between;
}
float CustomWrapContent::Length() const {
    return view->Upright() ? cell.y + gap.y : cell.x + gap.x;
}
float CustomWrapContent::LineStart(int line) const {
    return starts.empty() ? float(line) * Length() : starts[std::size_t(line)];
}
int CustomWrapContent::LineAt(float distance) const {
    const int lines = (count + across - 1) / across;
    const int line = starts.empty() ? int(std::floor(distance / Length()))
                                    : int(std::ranges::upper_bound(starts, distance) - starts.begin()) - 1;
    return std::clamp(line, 0, std::max(0, lines - 1));
}

void CustomWrapContent::InitWrapContent(int to) {
    count = to;
    starts.clear();
    Resize();
}
void CustomWrapContent::SetItemSize(std::vector<float> lengths) {
    count = int(lengths.size());
    const float between = view->Upright() ? gap.y : gap.x;
    // One more start than lengths: LineStart(lines) and PlaceOf read the end of the last line from
    // it. The starts are looked up by line, so this is for one item across.
    starts = {0};
    for (const float length : lengths) starts.push_back(starts.back() + length + between);
    Resize();
}
void CustomWrapContent::Resize() {
    const bool upright = view->Upright();
    const float between = upright ? gap.y : gap.x;
    const int lines = (count + across - 1) / across;
    // The gap after the last line doesn't count; with no lines at all that would fall below 0.
    const float length = std::max(0.f, LineStart(lines) - between);
    view->stops.clear();
    for (int line = 0; line < lines; ++line) view->stops.push_back(LineStart(line));
    const float side = upright ? float(across) * (cell.x + gap.x) - gap.x : float(across) * (cell.y + gap.y) - gap.y;
    size = upright ? Vec2{side, length} : Vec2{length, side};
    // The view needs the stops and the new size before it settles, and the items come last, as
    // they are placed by where the content stands.
    view->Settle();
    RefreshAllItem();
}
Rect CustomWrapContent::PlaceOf(int index) const {
    const bool upright = view->Upright();
    const int line = index / across, beside = index % across;
    const float start = LineStart(line), between = upright ? gap.y : gap.x;
    const float length = LineStart(line + 1) - start - between;
    const Rect all(size);
    if (!upright) {
        const float top = all.Top() - float(beside) * (cell.y + gap.y);
        return Rect::Sides(all.Left() + start, top - cell.y, all.Left() + start + length, top);
    }
    const float left = all.Left() + float(beside) * (cell.x + gap.x);
    return Rect::Sides(left, all.Top() - start - length, left + cell.x, all.Top() - start);
}
void CustomWrapContent::Reveal(int index) {
    if (index < 0 || index >= count) return;
    const Vec2 at = GetObject().Local().position.XY();
    Rect place = PlaceOf(index).Moved(at.x, at.y);
    const Rect shown = view->Area();
    const bool isSeen = view->Upright() ? place.Bottom() >= shown.Bottom() && place.Top() <= shown.Top()
                                        : place.Left() >= shown.Left() && place.Right() <= shown.Right();
    if (isSeen) return;
    // The rect asked for is as large as the view with the item in its middle, not just the item's
    // own.
    view->Reveal({place.centre, shown.Size()});
    LateUpdate();
}
int CustomWrapContent::GetItemRealIndex(const Widget& widget) const {
    // Hidden widgets have index -1, so they give the same answer as strangers.
    for (const Item& item : items)
        if (item.widget == &widget) return item.index;
    return -1;
}

void CustomWrapContent::RefreshAllItem() {
    for (Item& item : items) item.index = -1;
    shownFrom = -1;
    LateUpdate();
}
void CustomWrapContent::LateUpdate() {
    const Vec2 at = GetObject().Local().position.XY(), hidden = (size - view->size) * 0.5f;
    // How far the view's start lies behind the content's. Both are measured from their centres:
    // content of 1000 in a view of 400 gives 0 at y = -300 and 200 at y = -100.
    const float from = view->Upright() ? at.y + hidden.y : hidden.x - at.x;
    if (from == shownFrom) return;
    shownFrom = from;
    // A little more than fits: shadows and tags reach out of their cells.
    constexpr float reach = 30;
    const float to = from + (view->Upright() ? view->size.y : view->size.x);
    const int first = LineAt(from - reach) * across, end = std::min(count, (LineAt(to + reach) + 1) * across);

    std::vector<bool> shown(std::size_t(std::max(0, end - first)));
    // Items still in sight keep their widget and are not filled again; the others are free before
    // any new index looks for one.
    for (Item& item : items)
        if (item.index >= first && item.index < end)
            shown[std::size_t(item.index - first)] = true;
        else
            item.index = -1;
    auto free = items.begin();
    for (int index = first; index < end; ++index) {
        if (shown[std::size_t(index - first)]) continue;
        // The search goes on from the last find, since all before it are taken by now. Only when
        // none is free is another widget created.
        free = std::find_if(free, items.end(), [](const Item& item) { return item.index < 0; });
        if (free == items.end()) free = items.insert(free, {onCreateItem()});
        free->index = index;
        free->widget->Show(true);
        free->widget->Put(PlaceOf(index));
        // One that can't be filled leaves the others their things.
        Guarded("CustomWrapContent.onInitializeItem", [&] { onInitializeItem(*free->widget, index); });
    }
    // Hidden only now, so a widget that was reused above isn't switched off and on in between.
    for (const Item& item : items)
        if (item.index < 0) item.widget->Show(false);
}
