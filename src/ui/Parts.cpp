/*
 * Draws and lays out the widgets that panels and the main screen share, from ribbons and buttons
 * to cards and rows of goods. The Draw methods work from the present size and state, and shapes
 * painted pixel by pixel or from figures go through Baked under names that tell their variants
 * apart. Goods take a longer path: GoodsPane::Set fills the parts from the data, calls Lay, which
 * cards and list rows do in their own ways, and then matches the size of the names among its
 * siblings. Lay must therefore come after the parts are filled and before the names are compared.
 */
#include "ui/Parts.h"
#include "definitions/Currencies.h"
#include "engine/drawing/Ink.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include <numbers>

namespace {
using Align = TextStyle::Align;
constexpr float TabMargin = 14; // of its words
constexpr float PlusSide = 48;
// The look's number goes into the name, so that ribbons of different colours don't share one baked
// picture.
std::string Named(const char* what, Look look) {
    return what + std::to_string(int(look));
}
} // namespace

// ---- Ribbon

namespace {
// A little warmer than the buttons' own: they cover more.
struct RibbonColours {
    Colour face, faceBelow, line;
};
// Looks without a row of their own borrow the button's two face colours and the rim of its light
// letters.
RibbonColours ColoursOf(Look look) {
    switch (look) {
    case Look::Coral:
        return {Rgb(0xFF9A6B), Rgb(0xF2663F), Rgb(0xA8371C)};
    case Look::Grape:
        return {Rgb(0xC79BFF), Rgb(0x8A55E6), Rgb(0x4B2796)};
    case Look::Sun:
        return {Rgb(0xFFD24A), Rgb(0xF59A1F), Rgb(0xA8500C)};
    case Look::Leaf:
        return {Rgb(0x8FDB55), Rgb(0x4FAE28), Rgb(0x2F7314)};
    default:
        return {Skin::Style(look).face, Skin::Style(look).faceBelow, Skin::Light(1, look).rim};
    }
}
} // namespace

Ribbon::Ribbon(Look look, std::string text) : look(look) {
    caption = {std::move(text), Skin::Light(Skin::Heading, look)};
    caption.style.rim = ColoursOf(look).line;
}
void Ribbon::Draw(const Brush& brush) {
    constexpr float tail = 62, under = 46, drop = 16, fold = 22;
    const RibbonColours colours = ColoursOf(look);
    for (const float side : {-1.f, 1.f}) {
        // An end is 62 + 46 = 108 wide, 46 of it under the box and 62 beyond it. On a ribbon 400
        // wide the right one is centred at 208 and reaches from 154 to 262.
        const Vec2 end{side * (size.x / 2 + (tail - under) / 2), -drop};
        brush.Baked(Named(side < 0 ? "ribbon left " : "ribbon right ", look), {end, {tail + under, Height + 8}},
                    [&](Raster& on) {
                        const float w = float(on.Width()), h = float(on.Height()), edge = h / 25;
                        // The left end is the right one mirrored: in is the side under the box,
                        // out the free side with the notch. The edge kept free all round is where
                        // the outline goes.
                        const float in = side < 0 ? w - edge : edge, out = side < 0 ? edge : w - edge;
                        const float notch = out - side * w * fold / (tail + under);
                        const Figure shape =
                            Figure::Polygon({{in, edge}, {out, edge}, {notch, h / 2}, {out, h - edge}, {in, h - edge}});
                        // The grown shape lies below in the line's colour, and what the second one
                        // leaves uncovered is the outline.
                        on.Draw(shape.Grown(edge), colours.line);
                        on.Draw(shape, Mix(colours.faceBelow, colours.line, 0.3f));
                    });
    }
    // Drawn after the two ends, so that it covers their inner parts.
    brush.Box({.radius = 22,
               .face = colours.face,
               .faceBelow = colours.faceBelow,
               .line = colours.line,
               .lineWidth = 4,
               .lip = colours.line,
               .lipHeight = 7,
               .gloss = 0.22f,
               .shadowBlur = 7,
               .shadowDrop = 8,
               .shadow = 0.38f},
              Area());
    caption.Draw(brush, Area().Moved(0, 4).Inside(30, 12));
}

// ---- Buttons

PushButton::PushButton(Look look, std::string text, float letters) : look(look), letters(letters) {
    caption.text = std::move(text);
}
void PushButton::Awake() {
    // Letters of 0 mean a size by the button's height: at a height of 70 at least 28, and up to
    // 32.2 if Skin::Body allows it. It must be settled before SetLook, which builds the caption's
    // style from it.
    if (letters == 0) letters = std::max(size.y * 0.4f, std::min(Skin::Body, size.y * 0.46f));
    SetLook(look);
}
void PushButton::SetLook(Look to) {
    look = to;
    style = &Skin::Style(to);
    caption.style = Skin::Light(letters, to);
}

void PriceButton::Awake() {
    PushButton::Awake();
    // The price is taken out first, so that SetPrice compares it with an empty one; a price above
    // 0 then counts as risen and starts the waiting time of Click.
    SetPrice(std::exchange(price, {}));
}
// Two quick taps are one, also when the panel was built anew between them.
void PriceButton::Click() {
    struct Tapped {
        std::uint64_t frame = 0;
        Vec2 at;
    };
    // One record for all price buttons. It knows a button by its place in the world and not by its
    // address, because a panel built anew has new buttons in the same places.
    static const PerRun<Tapped> last;
    constexpr std::uint64_t asleep = 30, hurry = 24; // frames
    const std::uint64_t now = Time::Instance().frame;
    const Vec2 at = GetObject().World().position.XY();
    // A premium price that has just appeared or risen takes no taps for 30 frames: one that rose
    // in frame 100 can be tapped from frame 130 on. Such a tap isn't recorded either.
    if (price.num > 0 && wantsAim && now - costsSince < asleep) return; // the store asks by itself
    // After a tap in frame 200, one at the same place counts again from frame 224. A dropped tap
    // doesn't renew the time, and a frame of 0 means that there was no tap yet.
    if (last->frame > 0 && now - last->frame < hurry && last->at == at) return;
    *last = {now, at};
    PushButton::Click();
}
void PriceButton::SetPrice(const PrefabItem& to) {
    // Must be compared before the price is replaced. A lower price in the same currency starts no
    // new wait; a higher one or another currency does.
    if (to.num > price.num || to.name != price.name) costsSince = Time::Instance().frame;
    price = to;
    wantsThought = price.num > 0;
    wantsAim = price.num > 0 && UIHelper::GetCurrencyIDByString(price.name) == CurrencyID::Premium;
    struct Row {
        CurrencyID id;
        Look look;
    };
    constexpr Row rows[] = {{CurrencyID::Emblems, Look::Sun}, {CurrencyID::Premium, Look::Grape}};
    // An empty or unreadable price hides the button. Whoever wants it shown with words of its own
    // must call Show after this, as GoodsPane::Set does.
    Show(price && price.IsReadable());
    if (price.num <= 0) {
        SetText(Say("common.button.free"));
        return SetLook(Look::Leaf);
    }
    SetText("<sprite name=" + UIHelper::GetPrefabNameByString(price.name) + ">" + NumberText::Whole(price.num));
    // A currency that has no row here gets the Sky look.
    const auto* row = std::ranges::find(rows, UIHelper::GetCurrencyIDByString(price.name), &Row::id);
    SetLook(row == std::end(rows) ? Look::Sky : row->look);
}

CloseButton::CloseButton() {
    style = &Skin::Style(Look::Coral);
    wantsThought = true;
}
void CloseButton::Draw(const Brush& brush) {
    const Rect face = DrawFace(brush);
    brush.Baked("cross", face.Middle(44, 44), [](Raster& on) {
        const float side = float(on.Width()), middle = side / 2;
        const auto bar = [&](float turn) {
            return Figure::Box({middle, middle}, {side * 0.86f, side * 0.23f}, side * 0.09f).Turned(turn);
        };
        const Colour rim = Skin::Light(1, Look::Coral).rim;
        // Both rims are drawn before both bars; otherwise the rim of the second bar would cut
        // across the first.
        for (const float turn : {45.f, -45.f}) on.Draw(bar(turn).Grown(side * 0.057f), rim);
        for (const float turn : {45.f, -45.f}) on.Draw(bar(turn), Skin::White);
    });
}

// ---- Dot, Plate, Tag

void Dot::Set(std::string to) {
    const bool was = !text.empty();
    text = std::move(to);
    // Only coming and going matter: from "3" to "4" the text changes and the motion goes on
    // undisturbed. When it becomes empty, Rest stops the motion and Throb returns at once.
    if (was == !text.empty()) return;
    Rest();
    if (ActiveAndEnabled()) Throb();
}
void Dot::Rest() {
    if (throbbing) throbbing->Kill();
    throbbing = nullptr;
    // A sequence that is killed halfway leaves its scale behind, so it is put back by hand.
    motion.scale = 1;
}
// Twice, and then it keeps still: it is no news any more.
void Dot::Throb() {
    if (text.empty() || throbbing) return;
    Sequence& sequence = Tweens::New(*this).Unscaled();
    // Appends one straight change of scale. The numbers are captured by value, since the steps run
    // long after this method has returned.
    const auto scale = [&](float from, float to, float seconds) {
        sequence.Append(*this, seconds, [=](Dot& dot, float t) { dot.motion.scale = from + (to - from) * t; });
    };
    // Between 0.55 and 1.55 seconds, so that dots which appear together don't beat in step.
    sequence.Wait(Random::Looks().Range(0.f, 1.f) + 0.55f);
    // Either beat goes up, below its size and back to 1, so the dot ends at its true size. The
    // second one swings wider.
    scale(1, 1.35f, 0.35f);
    scale(1.35f, 0.85f, 0.35f);
    scale(0.85f, 1, 0.1f);
    sequence.Wait(0.55f);
    scale(1, 1.5f, 0.35f);
    scale(1.5f, 0.6f, 0.35f);
    scale(0.6f, 1, 0.1f);
    throbbing = sequence;
}
void Dot::Draw(const Brush& brush) {
    if (text.empty()) return;
    constexpr std::string_view picture = "<sprite name=";
    if (text.starts_with(picture))
        return brush.Picture(text.substr(picture.size(), text.size() - picture.size() - 1), {}, Side * 1.2f);
    // Short texts get a round dot; longer ones stretch it sideways to their width and 20 more.
    const float width = std::max(Side, Canvas::TextWidth(text, Skin::Note) + 20);
    brush.Box(Skin::Style(Look::Dot), Area().Middle(width, Side));
    brush.Text(text, {0, 1}, Skin::Plain(Skin::Note));
}

Plate::Plate(std::string text) {
    caption.text = std::move(text);
    caption.style = Skin::Plain(Skin::Tiny);
}
void Plate::Draw(const Brush& brush) {
    if (caption.text.empty()) return;
    const float words = caption.Layout({}).Extent().x;
    // The size is only the least width: words 100 wide on a plate of 112 make it 124, and it grows
    // to both sides alike.
    brush.Box(Skin::Style(Look::Tip), Area().Middle(std::max(size.x, words + 24), size.y));
    caption.Draw(brush, Area().Middle(words, size.y));
}

void Tag::Set(std::string text, Look to) {
    look = to;
    caption = {std::move(text), Skin::Light(Skin::Note, look)};
}
void Tag::Draw(const Brush& brush) {
    BoxStyle plate = Skin::Style(look);
    plate.radius = 16;
    const float words = caption.Layout({}).Extent().x;
    // Its left end stays where it is.
    const Rect at = Area().AtLeft(std::max(size.x, words + 28));
    brush.Box(plate, at);
    caption.Draw(brush, at.Moved(0, 3));
}

// ---- Tab

namespace {
// Its words stand below it.
bool HasPictureAbove(const std::string& text) {
    // Looks for the end of a tag right before a line break, as in "<sprite name=gift>\nGifts".
    return text.find(">\n") != text.npos;
}
} // namespace

Tab::Tab(std::string text, float letters) : letters(letters) {
    caption.text = std::move(text);
    caption.pictureSize = HasPictureAbove(caption.text) ? 1.8f : 2;
    SetOn(false);
}
void Tab::SetOn(bool to) {
    on = to;
    caption.style = Skin::Dark(letters, Align::Centre, on ? Skin::Ink : Rgb(0x8A5A38));
}
void Tab::SetDot(std::string text) {
    // Made at the first call and then kept. Its place comes from the tab's size at that moment.
    if (!dot) dot = Add<Dot>("dot", {{size.x / 2 - 14, size.y / 2 - 12}, {Dot::Side, Dot::Side}});
    dot->Set(std::move(text));
}
void Tab::Draw(const Brush& brush) {
    // A tab that isn't chosen ends 8 lower at the top.
    const Rect face = on ? Area() : Area().AtBottom(size.y - 8);
    {
        // The clip reaches 20 beyond the tab, to spare what the box draws outside its edges, but
        // takes away the lowest Foot of it. The block ends the clip before the caption is drawn.
        Rect seen = Area().Inside(-20);
        seen.CutBottom(20 + Foot);
        const Brush::Clip clip(brush, seen);
        brush.Box(Skin::Style(on ? Look::TabOn : Look::Tab), face);
    }
    caption.Draw(brush, Room());
}
Rect Tab::Room() const {
    const float lower = HasPictureAbove(caption.text) ? 9 : 0; // it is higher than the words
    // Follows the same two heights as the face in Draw, moved up because the foot of the box isn't
    // seen.
    return (on ? Area() : Area().AtBottom(size.y - 8)).Moved(0, Foot - lower).Inside(TabMargin, 12);
}

namespace {
// How narrow a text can be on two lines.
float NarrowestOnTwo(const std::string& text, float letters) {
    // Tries a break at one blank after the other; the wider half counts, and the least of these
    // wins. Halves of 60 and 90 need 90, halves of 110 and 40 need 110, so the answer is 90. A
    // text without a blank needs its whole width.
    float least = Canvas::TextWidth(text, letters);
    for (std::size_t blank = text.find(' '); blank != text.npos; blank = text.find(' ', blank + 1))
        least = std::min(least, std::max(Canvas::TextWidth(text.substr(0, blank), letters),
                                         Canvas::TextWidth(text.substr(blank + 1), letters)));
    return least;
}
} // namespace

void TabRow::Awake() {
    // When there is too little room, first the pictures go, then the letters of all become smaller, then words stand
    // below each other.
    struct Way {
        float letters;
        bool hasPictures = false, onTwoLines = false, hasWords = true;
    };
    // From the most wanted way to the last resort. The first one that fits is taken, and if none
    // does, the last one stays.
    constexpr Way beside[] = {{30, true}, {30}, {28}, {26}, {26, false, true}, {24, false, true}, {22, false, true}};
    constexpr Way below[] = {{26, true}, {24, true}, {22, true}, {30, true, false, false}};
    const bool areBelow = std::ranges::all_of(texts, HasPictureAbove);
    const std::span<const Way> ways = areBelow ? std::span<const Way>(below) : beside;
    constexpr float widest = 270;
    const float room = size.x - 48, count = float(texts.size());
    // The width at which count tabs and the gaps between them fill the room. With a room of 600,
    // three tabs and a gap of 6 it is 606 / 3 - 6 = 196. There must be at least one text, here and
    // for the widest width below.
    const float equal = std::min(widest, (room + Skin::Tabs) / count - Skin::Tabs);
    std::vector<std::string> words;
    std::vector<float> widths;
    float letters = 0, spare = 0;
    for (const Way& way : ways) {
        // Taken afresh for each way, since a way cuts pictures or words out of its copy.
        words = texts;
        widths.clear();
        letters = way.letters;
        spare = room + Skin::Tabs;
        for (std::string& text : words) {
            // Removes a tag at the very beginning: "<sprite name=gift>Gifts" becomes "Gifts".
            if (!way.hasPictures && text.starts_with("<")) text.erase(0, text.find('>') + 1);
            // Keeps the picture before the line break. Only a way from below comes here, and those
            // are used when all texts have that break; without one, erase would throw.
            if (!way.hasWords) text.erase(text.find('\n'));
            const float needed =
                way.onTwoLines ? NarrowestOnTwo(text, letters) : TextLayout(text, letters, {}, 2).Extent().x;
            widths.push_back(needed + 2 * TabMargin + 2);
            // One gap is taken off per tab although the last has none, which is why spare began
            // with one gap more than the room.
            spare -= widths.back() + Skin::Tabs;
        }
        if (spare >= 0) break;
    }
    // As wide as each other, if they can be.
    const bool areEqual = std::ranges::max(widths) <= equal;
    Rect rest = Rect(room, Tab::Height).Moved(0, (Height - Tab::Height) / 2);
    for (int i = 0; i < int(texts.size()); ++i) {
        // Tabs of unequal width share what is left over. If no way fitted, spare is negative and
        // all of them give up the same amount, so that the row still keeps to its room.
        const float width = areEqual ? equal : widths[std::size_t(i)] + spare / count;
        Tab& tab = Add<Tab>("tab_" + std::to_string(i + 1), rest.CutLeft(width, Skin::Tabs),
                            std::move(words[std::size_t(i)]), letters);
        tab.onClick = [this, i] { Select(i); };
        tab.SetOn(i == selected);
        tabs.push_back(tab);
    }
}
void TabRow::Select(int page) {
    At(selected).SetOn(false);
    selected = page;
    At(page).SetOn(true);
    // Before Open, a choice only marks the tab. The tabs are switched before the call, so the
    // callback finds the new page already selected.
    if (auto call = onSelect; call && opened) call(page);
}
void TabRow::Open() {
    opened = true;
    // Chooses the present page once more, now that opened is set, so that onSelect hears of the
    // first page too.
    Select(selected);
}

// ---- MoreButton, RoundButton, Counter

MoreButton::MoreButton() {
    style = &Skin::Style(Look::Pill);
    caption.style = Skin::Dark(Skin::Body);
}
void MoreButton::Set(int below) {
    // Nothing left below turns the arrow upwards and takes the number away.
    isEnd = below == 0;
    caption.text = isEnd ? "" : "+" + std::to_string(below);
}
void MoreButton::Draw(const Brush& brush) {
    // With a number, 84 holds the arrow's 30, a gap and the words. CutRight takes the arrow's part
    // out of room, and the caption gets the rest.
    Rect room = DrawFace(brush).Middle(caption.text.empty() ? 30 : 84, 40);
    const Rect arrow = room.CutRight(30, Skin::Pair);
    brush.Picture(isEnd ? "icon_Up" : "icon_Down", arrow.centre, 30);
    caption.Draw(brush, room);
}

RoundButton::RoundButton(std::string picture, std::string name) : picture(std::move(picture)) {
    style = &Skin::Style(Look::Round);
    caption.text = std::move(name);
    caption.style = Skin::OverMap(25);
}
void RoundButton::SetDot(std::string text) {
    if (!dot) dot = Add<Dot>("dot", {{size.x * 0.36f, size.x * 0.38f}, {Dot::Side, Dot::Side}});
    dot->Set(std::move(text));
}
void RoundButton::SetName(std::string name) {
    caption.text = std::move(name);
    // The clock hangs below the name, so it has to move when a name comes or goes.
    if (clock) PutClock();
}
void RoundButton::SetClock(std::string text) {
    if (!clock) clock = Add<Plate>("clock", Rect());
    PutClock();
    clock->Show(!text.empty());
    clock->SetText(std::move(text));
}
void RoundButton::PutClock() {
    const float name = caption.text.empty() ? 4 : 32; // which is above it
    // On a button 100 high the clock's centre is at -82 below a name, and at -54 without one.
    clock->Put({{0, -size.y / 2 - name}, {112, Plate::Height}});
}
void RoundButton::Draw(const Brush& brush) {
    const Rect face = DrawFace(brush);
    brush.Picture(picture, face.centre, size.y * 0.7f);
    // The name hangs over the lower edge.
    if (!caption.text.empty()) caption.Draw(brush, {{0, 2 - size.y / 2}, {size.x + 20, 30}});
}

Counter::Counter(std::string picture, bool plus) : plus(plus), picture(std::move(picture)) {
    style = &Skin::Style(Look::Pill);
    caption.style = Skin::Dark(Skin::Value);
}
void Counter::Awake() {
    // The picture hangs over the left end: its centre is 8 inside the pill, so it covers from 27
    // outside to 43 inside. Room leaves it 8 + 36 = 44.
    icon = Add<Sprite>("icon", {{8 - size.x / 2, 3}, {70, 70}}, picture);
}
Rect Counter::Room() const {
    Rect room = Area().Moved(0, 3).Inside(8, 4);
    room.CutLeft(36); // the picture
    if (plus) room.CutRight(PlusSide);
    return room;
}
void Counter::Draw(const Brush& brush) {
    brush.Box(*style, Area());
    if (plus) {
        // Only the plus moves with Sink(); the pill and the value keep their places.
        const Vec2 at{size.x / 2 - 4 - PlusSide / 2, 1 - Sink()};
        BoxStyle button = Skin::Style(plusLook);
        button.radius = 18;
        brush.Box(button, {at, {PlusSide, PlusSide}});
        brush.Text("+", at + Vec2{0, 4}, Skin::Light(38, plusLook));
    }
    caption.Draw(brush, Room());
}

// ---- ProgressBar

ProgressBar::ProgressBar(Look look) : Bar(Skin::Style(Look::Well), Skin::Filling(look)) {}
// The letters are 0.62 of the height, unless LeastSize asks for more, and then at most 0.74. On a
// bar 32 high that is between 19.84 and 23.68. It is worked out at each drawing and so follows a
// changed size.
void ProgressBar::Draw(const Brush& brush) {
    // On a low one they fill it more, to be read at all.
    caption.style = Skin::OverMap(std::clamp(TextLayout::LeastSize, size.y * 0.62f, size.y * 0.74f));
    Bar::Draw(brush);
}

Field::Field(std::string text) : TextInput(Skin::Style(Look::Field)) {
    writing = Skin::Dark(30, Align::Left);
    hint = {std::move(text), Skin::Dark(30, Align::Left, Skin::Quiet)};
}

// ---- Rays

namespace {
// Sixteen rays that grow pale outwards, and a glow in the middle.
void PaintRays(Raster& on) {
    const float middle = float(on.Width()) / 2;
    const Colour colour = Rgb(0xFFE27A);
    for (int y = 0; y < on.Height(); ++y)
        for (int x = 0; x < on.Width(); ++x) {
            const float dx = float(x) - middle, dy = float(y) - middle, r = std::hypot(dx, dy) / middle;
            if (r > 1) continue;
            // Turns the angle into a number from -8 to 8, so one round passes through sixteen
            // units, one for each ray.
            const float turn = std::atan2(dy, dx) * 8 / std::numbers::pi_v<float>;
            // The value before Smooth is 1 at whole numbers and 0 halfway between them: a ray is
            // brightest at 3.0 and gone at 3.5. The narrow span from 0.44 to 0.56 gives it soft
            // sides and about half of the unit.
            const float ray = Smooth(0.44f, 0.56f, std::abs(turn - std::floor(turn) - 0.5f) * 2);
            // The rays fade from 0.2 of the radius to its end, the glow is gone at 0.55. In the
            // middle of a ray near the centre they add up to 1.17, hence the limit of 1.
            const float a = std::min(1.f, ray * 0.42f * (1 - Smooth(0.2f, 1, r)) + 0.75f * (1 - Smooth(0, 0.55f, r)));
            // The colours are multiplied by the alpha before they are stored.
            on.Row(y)[x] = Ink{colour.r * a, colour.g * a, colour.b * a, a};
        }
}
} // namespace

void Rays::Draw(const Brush& brush) {
    brush.Baked("rays", Area(), PaintRays, Canvas::Painting::Beside);
}

void Switch::Click() {
    if (ToggleOnPress) return Toggle::Click();
    // Goes past Toggle::Click, so the tap is reported without the switch turning by itself.
    TouchArea::Click();
}
void Switch::Draw(const Brush& brush) {
    Toggle::Draw(brush);
    if (!showLabel) return;
    const std::string text = Say(On() ? OnText : OffText) + (ShowElipsisAfterText ? "..." : "");
    // The words keep clear of 46 at the right when it is on, and at the left when it is off.
    Rect room = Area().Middle(size.x, Height).Inside(14, 4);
    if (On())
        room.CutRight(46, 4);
    else
        room.CutLeft(46, 4);
    Caption(text, Skin::Light(Skin::Note, On() ? Look::Leaf : Look::Well)).Draw(brush, room);
}

// ---- Thing, Step

Thing::Thing(std::string name, std::string count)
    : Component_UIDrawnObjectIcon(std::move(name)), count(std::move(count), Skin::Dark(Skin::Body)) {}
void Thing::Draw(const Brush& brush) {
    Rect room = Area();
    // Without a count the foot takes no room, and the picture may use the full height.
    const Rect foot = count.text.empty() ? Rect() : room.CutBottom(30);
    const float side = std::min(room.Width(), room.Height()), light = side * 1.1f;
    if (hasGlow)
        brush.Baked("glow", {room.centre, {light, light}}, [](Raster& on) {
            const float side = float(on.Width());
            on.Draw(Figure::Ellipse({side / 2, side / 2}, {side * 0.68f, side * 0.68f}), Rgb(0xFFE3A8, 0.9f));
            on.Blur(side * 0.09f);
        });
    DrawIn(brush, room);
    if (isDone) {
        // About a quarter of the picture, but at least 38, and in no case more than 0.6 of it: a
        // side of 200 gives 52, one of 100 gives 38, one of 50 gives 30.
        const float tick = std::min(std::max(38.f, side * 0.26f), side * 0.6f);
        brush.Picture("icon_Tick", room.centre + Vec2{side * 0.42f, -side * 0.2f}, tick);
    }
    count.Draw(brush, foot);
}

void Step::Set(int to, float far, bool first, bool last) {
    number = to;
    reached = far;
    isFirst = first;
    isLast = last;
}
// Steps side by side look like one long track, though each draws only its own piece. A piece is
// widened by half the gap at both sides to meet its neighbours, and the clip cuts off the rest.
void Step::Draw(const Brush& brush) {
    constexpr float end = 60, side = 52; // beyond the outer steps; of the number's plate
    const Rect column = Area().Inside(-gap / 2, 0);
    const Brush::Clip clip(brush, column.Inside(0, -10));
    // Towards a neighbour the track runs 60 beyond the clip, so that its rounded end isn't seen.
    // The first and the last step show their outer end, 60 from the number.
    const float left = isFirst ? -end : column.Left() - end, right = isLast ? end : column.Right() + end;
    const Rect track = Rect::Sides(left, -17, right, 17);
    brush.Box(Skin::Style(Look::Well), track);
    // A reached value of 3 fills step 3 up to its middle; 3.5 fills it up to its right edge, where
    // step 4 begins with nothing.
    const float to = column.Left() + column.Width() * (reached - float(number) + 0.5f);
    if (to > column.Left())
        brush.Box(Skin::Filling(Look::Sun), Rect::Sides(left, -17, std::min(to, right), 17).Inside(Bar::Edge));
    const bool isReached = float(number) <= reached;
    BoxStyle plate = Skin::Style(isReached ? Look::CardGold : Look::Round);
    plate.radius = side / 2;
    brush.Box(plate, Rect(side, side));
    brush.Text(std::to_string(number), {0, 3}, Skin::Dark(Skin::Body));
}

// ---- Goods

void GoodsPane::Awake() {
    icon = Add<Thing>("icon", Rect());
    label_Name = Add<Label>("label_Name", Rect());
    label_Note = Add<Label>("label_Note", Rect());
    btn = Add<PriceButton>("btn", {0, 70}, PrefabItem(), Skin::Value);
    // Set takes its argument by value, so handing it the member that it then overwrites loses
    // nothing.
    Set(goods);
}
void GoodsPane::Set(Goods to) {
    goods = std::move(to);
    // Goods that are done also wear CardOff, so that look alone doesn't mean locked.
    const bool isLocked = goods.look == Look::CardOff && !goods.isDone;
    style = &Skin::Style(goods.isDone ? Look::CardOff : goods.look);
    icon->Set(goods.picture, goods.isAlive);
    icon->tint = isLocked ? Tint{.look = Tint::Look::Locked} : Tint{};
    icon->hasGlow = goods.look != Look::CardOff && !goods.isDone;
    icon->GetObject().SetAlpha(goods.isDone ? 0.5f : 1);
    label_Name->caption.text = goods.name;
    label_Name->caption.style.colour = isLocked ? Skin::Faint : Skin::Ink;
    label_Note->SetText(goods.note);
    btn->SetPrice(goods.price);
    // Has to follow SetPrice, which sets visibility, words and look by the price. Words of the
    // goods' own replace all three, even where there is no price.
    if (!goods.button.empty()) {
        btn->Show(true);
        btn->SetText(goods.button);
        btn->SetLook(goods.buttonLook);
    }
    // The parts from here on exist only for goods that call for them. The bodies read what the
    // condition has checked, such as *goods.progress, so the two must be changed together.
    if (auto* part = Need(bar, "bar", goods.progress.has_value())) part->Set(*goods.progress, goods.count);
    if (auto* part = Need(clock, "clock", goods.clock.end != DateTime())) Countdown::On(*part, goods.clock);
    if (auto* part = Need(tag, "tag", !goods.tag.empty())) part->Set(goods.tag, goods.tagLook);
    if (auto* part = Need(dot, "dot", !goods.dot.empty())) part->Set(goods.dot);
    if (auto* part = Need(corner, "corner", !goods.corner.empty())) part->name = goods.corner;
    if (auto* part = Need(tick, "tick", goods.isDone)) part->name = "icon_Tick";
    Lay();

    // Side by side their names are written alike: as small as the smallest needs it.
    std::vector<Ref<GoodsPane>> row;
    float letters = label_Name->caption.style.size;
    // Siblings that haven't made their label yet, are hidden or show no name have no say in the
    // common size. Those that do are compared by the size at which their name fits its label.
    for (Object* child : GetObject().Parent()->Children())
        if (const Ref<GoodsPane> other = child->Get<GoodsPane>(); other && other->label_Name) {
            const Label& name = *other->label_Name;
            if (!child->Active() || name.Text().empty() || !name.GetObject().Active()) continue;
            row.push_back(other);
            letters = std::min(letters, name.caption.Layout(name.size).size);
        }
    for (const Ref<GoodsPane>& other : row) {
        Caption& name = other->label_Name->caption;
        // Keeps the smallest allowed size the same in absolute terms: 0.6 of 40 is 24, and at
        // letters of 30 that is a share of 0.8. It must be worked out before the size is replaced.
        name.leastShare = std::min(1.f, name.leastShare * name.style.size / letters); // of what it was at first
        name.style.size = letters;
    }
}

// Cuts the card's room piece by piece, and the picture gets what remains. The order of the cuts is
// the order in which things stand, from the foot upwards: button, name, bar, clock.
void GoodsCard::Lay() {
    Rect room = Area().Inside(12, 10);
    const bool hasButton = btn->GetObject().Active();
    if (hasButton) {
        // Its centre is 44 above the lower edge, so it ends at 79; the margin of 10 and the cut of
        // 70 keep 80 free for it.
        btn->Put({{0, 44 - size.y / 2}, {size.x - 36, 70}});
        room.CutBottom(70);
    }
    // Stands where the name would be, which isn't shown once the goods are done.
    if (tick) tick->Put(room.AtBottom(58).Middle(54, 54));
    // Words stand above what can be taken, and below what is only shown.
    label_Name->caption.style =
        Skin::Dark(hasButton ? Skin::Body : Skin::Value, Align::Centre, label_Name->caption.style.colour);
    constexpr float line = 40, lines = 68;
    // Beside a button two lines are kept even for a short name. Otherwise the name is laid out to
    // see whether it needs them, for which its style must be set already.
    const bool isLong = hasButton || label_Name->caption.Layout({room.Width(), lines}).lines.size() > 1;
    const bool hasName = !goods.name.empty() && !goods.isDone;
    label_Name->Show(hasName);
    if (const float height = isLong ? lines : line; hasName && hasButton)
        label_Name->Put(room.CutTop(height));
    else if (hasName || goods.isDone)
        label_Name->Put(room.CutBottom(height + 14).AtTop(height));
    if (goods.progress) bar->Put(room.CutBottom(32, 4).Inside(6, 0));
    if (goods.clock.end != DateTime()) clock->Put(room.CutBottom(Plate::Height, 4).Middle(130, Plate::Height));
    Rect middle = room;
    if (hasButton && !goods.note.empty()) middle.CutBottom(20); // the note stands at the picture's foot
    // Wants 0.54 of the card's height and at least 138, but no more than there is: a card 300 high
    // asks for 162 and gets 120 if only that is free.
    const float side = std::min({std::max(138.f, size.y * 0.54f), middle.Width(), middle.Height()});
    icon->Put(middle.Middle(side, side));
    label_Note->caption.style = Skin::Dark(Skin::Note, Align::Right, Skin::Quiet);
    label_Note->Put(room.AtBottom(30).Inside(6, 0));
    // Sticks out 12 at the left, as its centre is 34 inside and its half is 46. With a button it
    // hangs lower, to leave the name on top free.
    if (tag) tag->Put({{34 - size.x / 2, size.y / 2 - (hasButton ? 70 : 26)}, {92, Tag::Height}});
    if (dot) dot->Put({size * 0.5f - Vec2{4, 6}, {Dot::Side, Dot::Side}});
    if (corner) corner->Put({size * 0.5f - Vec2{16, 14}, {52, 52}});
}

void SoftEdges::Draw(const Brush& brush) {
    constexpr float reach = 18;
    // Has to be a child of the ScrollView whose edges it covers, and measures by that view's size
    // and not its own.
    const Ref<ScrollView> view = GetObject().Parent()->Get<ScrollView>();
    const Rect area(view->size);
    const bool upright = view->Upright();
    const auto fade = [&](const char* name, const Rect& at, bool fromStart) {
        brush.Baked(name, at, [=](Raster& on) {
            const Colour& hollow = Skin::Style(Look::Inset).face;
            for (int y = 0; y < on.Height(); ++y)
                for (int x = 0; x < on.Width(); ++x) {
                    // Runs from 0 to 1 along the way of scrolling, so that the colour is full at
                    // the outer edge and gone towards the middle.
                    const float way = (upright ? float(y) / float(on.Height()) : float(x) / float(on.Width()));
                    const float a = fromStart ? 1 - way : way;
                    on.Row(y)[x] = Ink{hollow.r * a, hollow.g * a, hollow.b * a, a};
                }
        });
    };
    // Fades only where more than 1 unit is scrolled out of sight, so a rounding error at the end
    // shows nothing.
    if (view->Before() > 1)
        fade(upright ? "fade top" : "fade left", upright ? area.AtTop(reach) : area.AtLeft(reach), true);
    if (view->After() > 1)
        fade(upright ? "fade bottom" : "fade right", upright ? area.AtBottom(reach) : area.AtRight(reach), false);
}

// Sets the goods in one line or in two, whichever gives the wider cards. In 1000 by 300 with gaps
// of 10, eight goods would be 116 wide in one line and 142 in two, where the height sets the
// limit, so two are taken. An odd number puts the extra one into the first line.
void GoodsRow::Awake() {
    const std::size_t count = goods.size(), half = (count + 1) / 2;
    const auto widthOf = [this](std::size_t across, float height, float gap) {
        return std::min(height * 0.98f, (size.x + gap) / float(across) - gap);
    };
    const std::vector<Rect> two = Area().Rows(2, Skin::Pair);
    const float one = widthOf(count, size.y, Skin::Cards), less = widthOf(half, two[0].Height(), Skin::Pair);
    const bool isOne = one >= less;
    const float width = isOne ? one : less, gap = isOne ? Skin::Cards : Skin::Pair;
    std::size_t next = 0;
    for (const Rect& line : isOne ? std::vector{Area()} : two) {
        const std::size_t end = isOne || next > 0 ? count : half;
        // Just as wide as the cards of this line, so that a shorter second line stands in the
        // middle. The goods are moved into their cards and are empty afterwards.
        Rect rest = line.Middle((width + gap) * float(end - next) - gap, line.Height());
        while (next < end) Add<GoodsCard>("item", rest.CutLeft(width, gap), std::move(goods[next++]));
    }
}

// Cuts the row from the right for button, tick, further widgets and clock, then from the left for
// the picture; the words get what remains. What is hidden or not called for takes no room, so the
// words grow into it.
void ListRow::Lay() {
    Rect room = Area().Moved(0, 3).Inside(22, 10);
    if (btn->GetObject().Active()) btn->Put(room.CutRight(210, 24).Middle(210, 70));
    if (goods.isDone) tick->Put(room.CutRight(58, 24));
    for (const Ref<Widget>& widget : right)
        if (widget->GetObject().Active()) widget->Put(room.CutRight(widget->size.x, 24));
    if (goods.clock.end != DateTime()) clock->Put(room.CutRight(130, 24).Middle(130, Plate::Height));
    // Without a picture both its side and the gap after it are 0, and the words begin at the
    // margin.
    const float side = goods.picture.empty() ? 0 : std::min(72.f, room.Height());
    icon->Put(room.CutLeft(side, side > 0 ? 16 : 0));
    icon->hasGlow = false;
    if (!goods.note.empty() || goods.progress) {
        // Bar and note share the lower 0.42 of the room, and the name keeps the upper part. The
        // note begins after the bar, or at the left if there is none.
        Rect below = room.CutBottom(room.Height() * 0.42f);
        if (goods.progress) bar->Put(below.CutLeft(std::min(below.Width(), 300.f), 16).Middle(300, 32));
        label_Note->caption.style = Skin::Dark(Skin::Note, Align::Left, Skin::Quiet);
        label_Note->Put(below);
    }
    // Back to the full size, since an earlier match with the siblings may have made it smaller;
    // only the colour chosen in Set is kept.
    label_Name->caption.style = Skin::Dark(Skin::Value, Align::Left, label_Name->caption.style.colour);
    label_Name->Put(room);
    if (tag) tag->Put({{34 - size.x / 2, size.y / 2 - 14}, {92, Tag::Height}});
    if (dot) dot->Put({size * 0.5f - Vec2{4, 6}, {Dot::Side, Dot::Side}});
    if (corner) corner->Put({size * 0.5f - Vec2{8, 10}, {56, 56}});
}
