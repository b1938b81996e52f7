/*
 * Lays out grids of equal cells and moves the content of scroll views. Every scroll, whether by
 * finger, wheel, glide or jump, ends in MoveTo, which stores the position, places the content and
 * reports the change. Update decides who moves the list: a finger comes first, then a running
 * glide, then its own speed, the stops and the pull back from the ends. A grid directly inside a
 * view has the view settle after each layout, since its new size changes how far the list can go.
 */
#include "engine/widgets/Lists.h"
#include "engine/Ease.h"
#include "engine/Time.h"

void Grid::FitColumns(float width, float narrowest) {
    // With width 500, narrowest 100 and gap 20, 520 / 120 gives 4 columns, and each becomes 520 /
    // 4 - 20 = 110 wide. The added gap makes up for the last column, which has none after it.
    columns = std::max(1, int((width + gap.x) / (narrowest + gap.x)));
    cell.x = (width + gap.x) / float(columns) - gap.x;
}
void Grid::Reposition() {
    std::vector<Object*> shown;
    for (Object* child : GetObject().Children())
        if (child->Active() && !child->Destroyed()) shown.push_back(child);
    const int count = int(shown.size()), across = columns > 0 ? std::min(columns, count) : count;
    const int down = across > 0 ? (count + across - 1) / across : 0;
    const Vec2 before = size;
    const auto length = [](float one, float between, int n) {
        return n > 0 ? (one + between) * float(n) - between : 0;
    };
    size = {length(cell.x, gap.x, across), length(cell.y, gap.y, down)};
    Object& object = GetObject();
    // Positions are centres, so growth moves the centre by half of it, right and down; the upper
    // left corner stays.
    object.SetPosition(object.Local().position + Vec3((size.x - before.x) / 2, (before.y - size.y) / 2));

    for (int i = 0; i < count; ++i) {
        const float x = float(i % across) * (cell.x + gap.x), y = float(i / across) * (cell.y + gap.y);
        shown[std::size_t(i)]->SetPosition({(cell.x - size.x) / 2 + x, (size.y - cell.y) / 2 - y});
    }
    if (object.Parent())
        if (Ref<ScrollView> view = object.Parent()->Get<ScrollView>()) view->Settle();
}

// ---- ScrollView

Ref<Widget> ScrollView::Content() const {
    for (Object* child : GetObject().Children())
        if (!child->Destroyed()) return child->Get<Widget>();
    return {};
}
float ScrollView::Hidden() const {
    const Ref<Widget> content = Content();
    if (!content) return 0;
    return std::max(0.f, 2 * margin + (Upright() ? content->size.y - size.y : content->size.x - size.x));
}
float ScrollView::Value() const {
    const float hidden = Hidden();
    return hidden > 0 ? std::clamp(position / hidden, 0.f, 1.f) : 0;
}
void ScrollView::MoveTo(float to) {
    const Ref<Widget> content = Content();
    if (!content) return;
    // The content is placed even if the position is the same, because its size may have changed;
    // onMove hears only of a new position.
    const bool moved = std::exchange(position, to) != to;
    const Vec2 room = (size - content->size) * 0.5f;
    Object& object = content->GetObject();
    // A view 400 high with content of 1000 and no margin has room.y = -300: at position 0 the
    // upper edges meet, at 600 the lower ones.
    const Vec3 place = Upright() ? Vec3(0, room.y - margin + position) : Vec3(margin - room.x - position, 0);
    if (!(object.Local().position == place)) object.SetPosition(place);
    if (auto call = onMove; call && moved) call();
}
void ScrollView::Reveal(const Widget& widget) {
    Reveal({GetObject().World().In(widget.GetObject().World().position).XY(), widget.size});
}
void ScrollView::Reveal(const Rect& place) {
    const Vec2 room = (size - place.Size()) * 0.5f;
    const float half = Upright() ? room.y : room.x, off = Upright() ? -place.centre.y : place.centre.x;
    speed = 0;
    // The middle of the place may lie up to half from the middle of the view. With half 150 and
    // off 230 the list moves by 80. A place longer than the view makes half negative, and then its
    // beginning is shown.
    JumpTo(std::clamp(position + off - std::clamp(off, -half, std::max(-half, half)), 0.f, Hidden()));
    if (!stops.empty()) MoveTo(std::min(NearestStop(), Hidden()));
}

void ScrollView::GlideTo(float value, Glide how) {
    GlideToPlace(std::clamp(value, 0.f, 1.f) * Hidden(), std::move(how));
}
void ScrollView::GlideToPlace(float units, Glide how) {
    speed = 0;
    // Counts up from minus the wait; GlideOn moves nothing until it is above zero.
    const float passed = -how.wait;
    gliding = Way{std::move(how), position, units, passed};
}
void ScrollView::GlideFromStart(Glide how) {
    // Must be read before the reset, which sets the position to 0.
    const float here = position;
    ResetPosition();
    GlideToPlace(here, std::move(how));
}
void ScrollView::GlideOn() {
    Way& way = *gliding;
    way.passed += Time::Step;
    if (way.passed <= 0) return;
    const float left = way.to - position;
    float next = way.to;
    if (way.how.seconds > 0) {
        if (way.passed < way.how.seconds) next = way.from + (way.to - way.from) * OutQuad(way.passed / way.how.seconds);
    } else if (way.how.speed > 0) {
        const float step = way.how.speed * Time::Step;
        // The last step is cut to what is left, so it doesn't run past the goal.
        next = position + std::clamp(left, -step, step);
    } else if (std::abs(left) >= 0.5f)
        next = position + left * way.how.spring / 64;
    std::function<void()> atEnd;
    if (next == way.to) {
        // Taken out before the reset, which destroys what way refers to. It is called last, so it
        // may begin another glide.
        atEnd = std::move(way.how.atEnd);
        gliding.reset();
    }
    MoveTo(next);
    if (atEnd) atEnd();
}

bool ScrollView::WantsDrag(Vec2 moved) const {
    const bool mine = Upright() ? std::abs(moved.y) >= std::abs(moved.x) : std::abs(moved.x) >= std::abs(moved.y);
    return mine && !isHeld && Hidden() > 0;
}
void ScrollView::Drag(Vec2 moved) {
    const float by = Upright() ? moved.y : -moved.x;
    gliding.reset();
    dragged = true;
    speed = speed * 0.6f + by / Time::Step * 0.4f;
    // Beyond the ends it follows only half.
    const bool beyond = position < 0 || position > Hidden();
    MoveTo(position + (beyond ? by / 2 : by));
    TouchArea::Drag(moved);
}
void ScrollView::EndDrag() {
    dragged = false;
    TouchArea::EndDrag();
}
bool ScrollView::Wheel(float turned) {
    if (isHeld || Hidden() <= 0) return false;
    gliding.reset();
    speed -= turned * 1500;
    return true;
}
bool ScrollView::Catch() {
    const bool moves = gliding || speed != 0 || position != std::clamp(position, 0.f, Hidden());
    gliding.reset();
    speed = 0;
    // A list caught in motion counts as dragged, so Update leaves it where it is until EndDrag.
    return dragged = moves;
}
float ScrollView::NearestStop() const {
    const float hidden = Hidden();
    // The stops must be in ascending order. The beginning and the end count as stops, too. Between
    // 100 and 200, 140 goes to 100, but 150 to 200, as a tie goes onward.
    const auto next = std::ranges::lower_bound(stops, position);
    const float before = next == stops.begin() ? 0 : *std::prev(next);
    const float after = next == stops.end() ? hidden : std::min(*next, hidden);
    return position - before < after - position ? before : after;
}
void ScrollView::Update() {
    // The speed of a finger that rests is forgotten.
    if (dragged) {
        speed *= 0.85f;
        return;
    }
    if (gliding) return GlideOn();
    const float hidden = Hidden();
    const bool glides = std::abs(speed) > 60;
    // While it is fast only the ends hold it; below 60 units in a second the nearest stop draws it
    // in.
    const float end = std::clamp(stops.empty() || glides ? position : NearestStop(), 0.f, hidden);
    if (position != end) {
        speed = 0;
        const float way = end - position;
        MoveTo(std::abs(way) < 0.5f ? end : position + way * 0.2f);
    } else if (glides) {
        // It may run up to 60 units past an end; the next frame finds it outside, drops the speed
        // and pulls it back.
        MoveTo(std::clamp(position + speed * Time::Step, -60.f, hidden + 60));
        speed *= 0.94f;
    } else
        speed = 0;
}
