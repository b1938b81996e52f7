#include "ui/Parts.h"
#include "engine/drawing/Raster.h"
#include <numbers>

namespace {
using Align = TextStyle::Align;
constexpr Colour Between(Colour a, Colour b, float share) {
    return {a.r + (b.r - a.r) * share, a.g + (b.g - a.g) * share, a.b + (b.b - a.b) * share};
}
std::string Named(const char* what, Look look) {
    return what + std::to_string(int(look));
}
// A soft light behind a picture.
void DrawGlow(const Brush& brush, Vec2 at, float size) {
    brush.Baked("glow", {at, {size, size}}, [](Raster& on) {
        const float side = float(on.Width());
        on.Draw(Figure::Ellipse({side / 2, side / 2}, {side * 0.68f, side * 0.68f}), Rgb(0xFFE3A8, 0.9f));
        on.Blur(side * 0.09f);
    });
}
} // namespace

// ---- Ribbon

namespace {
// A little warmer than the buttons' own: they cover more.
struct RibbonColours {
    Colour face, faceBelow, line;
};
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
        const Vec2 end{side * (size.x / 2 + (tail - under) / 2), -drop};
        brush.Baked(Named(side < 0 ? "ribbon left " : "ribbon right ", look), {end, {tail + under, Height + 8}},
                    [&](Raster& on) {
                        const float w = float(on.Width()), h = float(on.Height()), edge = h / 25;
                        const float in = side < 0 ? w : 0, out = side < 0 ? edge : w - edge;
                        const float notch = out - side * w * fold / (tail + under);
                        const Figure shape =
                            Figure::Polygon({{in, edge}, {out, edge}, {notch, h / 2}, {out, h - edge}, {in, h - edge}});
                        on.Draw(shape.Grown(edge), colours.line);
                        on.Draw(shape, Between(colours.faceBelow, colours.line, 0.3f));
                    });
    }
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

// ---- PushButton, CloseButton

PushButton::PushButton(Look look, std::string text, float letters) : look(look), letters(letters) {
    caption.text = std::move(text);
}
void PushButton::Awake() {
    if (letters == 0) letters = size.y * 0.4f;
    SetLook(look);
}
void PushButton::SetLook(Look to) {
    look = to;
    style = &Skin::Style(to);
    caption.style = Skin::Light(letters, to);
}

CloseButton::CloseButton() {
    style = &Skin::Style(Look::Coral);
}
void CloseButton::Draw(const Brush& brush) {
    const Rect face = DrawFace(brush);
    brush.Baked("cross", face.Middle(44, 44), [](Raster& on) {
        const float side = float(on.Width()), middle = side / 2;
        const auto bar = [&](float turn) {
            return Figure::Box({middle, middle}, {side * 0.86f, side * 0.23f}, side * 0.09f).Turned(turn);
        };
        const Colour rim = Skin::Light(1, Look::Coral).rim;
        for (const float turn : {45.f, -45.f}) on.Draw(bar(turn).Grown(side * 0.057f), rim);
        for (const float turn : {45.f, -45.f}) on.Draw(bar(turn), Skin::White);
    });
}

// ---- Dot, Plate

void Dot::Draw(const Brush& brush) {
    if (text.empty()) return;
    brush.Box(Skin::Style(Look::Dot), Area().Middle(Side, Side));
    brush.Text(text, {0, 1}, Skin::Plain(Skin::Note));
}

Plate::Plate(std::string text) {
    caption.text = std::move(text);
    caption.style = Skin::Plain(Skin::Tiny);
}
void Plate::Draw(const Brush& brush) {
    if (caption.text.empty()) return;
    brush.Box(Skin::Style(Look::Tip), Area());
    caption.Draw(brush, Area().Inside(12, 0));
}

// ---- Tab

Tab::Tab(std::string text) {
    caption.text = std::move(text);
    caption.pictureSize = 2;
    SetOn(false);
}
void Tab::SetOn(bool to) {
    on = to;
    caption.style = Skin::Dark(30, Align::Centre, on ? Skin::Ink : Rgb(0x8A5A38));
}
void Tab::SetDot(std::string text) {
    if (!dot) dot = Add<Dot>("dot", {{size.x / 2 - 14, size.y / 2 - 12}, {Dot::Side, Dot::Side}});
    dot->Set(std::move(text));
}
void Tab::Draw(const Brush& brush) {
    const Rect face = on ? Area() : Area().AtBottom(size.y - 8);
    brush.Box(Skin::Style(on ? Look::TabOn : Look::Tab), face);
    caption.Draw(brush, face.Moved(0, 8).Inside(15, 12));
}

void TabRow::Awake() {
    constexpr float widest = 270;
    Rect rest = Rect(size.x - 48, Tab::Height).Moved(0, (Height - Tab::Height) / 2);
    const float width = std::min(widest, rest.Columns(int(texts.size()), Skin::Tabs)[0].Width());
    for (int i = 0; i < int(texts.size()); ++i) {
        Tab& tab = Add<Tab>("tab_" + std::to_string(i + 1), rest.CutLeft(width, Skin::Tabs), texts[std::size_t(i)]);
        tab.onClick = [this, i] { Select(i); };
        tab.SetOn(i == selected);
        tabs.push_back(tab);
    }
}
void TabRow::Select(int page) {
    At(selected).SetOn(false);
    selected = page;
    At(page).SetOn(true);
    if (auto call = onSelect) call(page);
}

// ---- RoundButton, Counter

RoundButton::RoundButton(std::string picture, std::string name) : picture(std::move(picture)) {
    style = &Skin::Style(Look::Round);
    caption.text = std::move(name);
    caption.style = Skin::OverMap(25);
}
void RoundButton::SetDot(std::string text) {
    if (!dot) dot = Add<Dot>("dot", {{size.x * 0.36f, size.x * 0.38f}, {Dot::Side, Dot::Side}});
    dot->Set(std::move(text));
}
void RoundButton::SetClock(std::string text) {
    if (!clock) clock = Add<Plate>("clock", {{0, -size.y / 2 - 4}, {112, Plate::Height}});
    clock->SetText(std::move(text));
}
void RoundButton::Draw(const Brush& brush) {
    const Rect face = DrawFace(brush);
    brush.Picture(picture, face.centre, size.y * 0.7f);
    // The name hangs over the lower edge.
    if (!caption.text.empty()) caption.Draw(brush, {{0, 2 - size.y / 2}, {size.x + 20, 30}});
}

Counter::Counter(std::string picture, bool plus) : picture(std::move(picture)), plus(plus) {
    style = &Skin::Style(Look::Pill);
    caption.style = Skin::Dark(Skin::Value);
}
void Counter::Draw(const Brush& brush) {
    constexpr float side = 48, reach = 30;
    brush.Box(*style, Area());
    brush.Picture(picture, {8 - size.x / 2, 3}, 70);
    Rect room = Area().Moved(0, 3).Inside(6, 4);
    room.CutLeft(reach);
    if (plus) {
        const Rect button = room.CutRight(side).Middle(side, side).Moved(2, -2 - Sink());
        BoxStyle leaf = Skin::Style(Look::Leaf);
        leaf.radius = 18;
        brush.Box(leaf, button);
        brush.Text("+", button.centre + Vec2{0, 4}, Skin::Light(38, Look::Leaf));
    }
    caption.Draw(brush, room);
}

// ---- ProgressBar

ProgressBar::ProgressBar(Look look) : Bar(Skin::Style(Look::Well), Skin::Filling(look)) {}
void ProgressBar::Awake() {
    caption.style = Skin::OverMap(size.y * 0.62f);
}

Field::Field(std::string text) : TextInput(Skin::Style(Look::Field)) {
    writing = Skin::Dark(30, Align::Left);
    hint = {std::move(text), Skin::Dark(30, Align::Left, Skin::Quiet)};
}

// ---- Rays

namespace {
float Smooth(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}
// Sixteen rays that grow pale outwards, and a glow in the middle.
void PaintRays(Raster& on) {
    const float middle = float(on.Width()) / 2;
    const Colour colour = Rgb(0xFFE27A);
    for (int y = 0; y < on.Height(); ++y)
        for (int x = 0; x < on.Width(); ++x) {
            const float dx = float(x) - middle, dy = float(y) - middle, r = std::hypot(dx, dy) / middle;
            if (r > 1) continue;
            const float turn = std::atan2(dy, dx) * 8 / std::numbers::pi_v<float>;
            const float ray = Smooth(0.44f, 0.56f, std::abs(turn - std::floor(turn) - 0.5f) * 2);
            const float a = std::min(1.f, ray * 0.42f * (1 - Smooth(0.2f, 1, r)) + 0.75f * (1 - Smooth(0, 0.55f, r)));
            on.Row(y)[x] = Ink{colour.r * a, colour.g * a, colour.b * a, a};
        }
}
} // namespace

void Rays::Draw(const Brush& brush) {
    brush.Baked("rays", Area(), PaintRays, Canvas::Painting::Beside);
}

// ---- GoodsCard

GoodsCard::GoodsCard(Goods goods) : Pane(Skin::Style(Look::Card)) {
    name.style = Skin::Dark(Skin::Body);
    note.style = Skin::Dark(Skin::Note, Align::Right, Skin::Quiet);
    this->goods = std::move(goods);
}
void GoodsCard::Awake() {
    const Rect foot{{0, 44 - size.y / 2}, {size.x - 36, 70}};
    btn = Add<PushButton>("btn", foot, Look::Sun, "", Skin::Value);
    Set(goods);
}
void GoodsCard::Set(Goods to) {
    goods = std::move(to);
    style = &Skin::Style(goods.look);
    name.text = goods.name;
    name.style.size = goods.button.empty() ? Skin::Value : Skin::Body; // how much it is, or what
    name.style.colour = goods.look == Look::CardOff ? Skin::Faint : Skin::Ink;
    note.text = goods.note;
    btn->Show(!goods.button.empty());
    btn->SetText(goods.button);
    btn->SetLook(goods.buttonLook);
}
void GoodsCard::Draw(const Brush& brush) {
    Pane::Draw(brush);
    Rect room = Area().Inside(12, 10);
    const bool hasButton = !goods.button.empty(), locked = goods.look == Look::CardOff;
    // Words stand above what can be taken, and below what is only shown.
    if (!goods.name.empty()) name.Draw(brush, hasButton ? room.CutTop(40) : room.CutBottom(54).AtTop(40));
    if (hasButton) room.CutBottom(66);
    const float side = std::min({138.f, room.Width(), room.Height()});
    if (!locked) DrawGlow(brush, room.centre, side * 1.1f);
    brush.Picture(goods.picture, room.centre, side, locked ? Tint{.look = Tint::Look::Locked} : Tint{});
    note.Draw(brush, room.AtBottom(30).Inside(6, 0));
    if (goods.tag.empty()) return;
    BoxStyle plate = Skin::Style(goods.tagLook);
    plate.radius = 16;
    const Rect at = {{34 - size.x / 2, size.y / 2 - 66}, {92, 44}};
    brush.Box(plate, at);
    brush.Text(goods.tag, at.centre + Vec2{0, 3}, Skin::Light(Skin::Note, goods.tagLook));
}

void GoodsRow::Awake() {
    const float count = float(goods.size());
    const float width = std::min(size.y * 0.98f, (size.x + Skin::Cards) / count - Skin::Cards);
    Rect rest = Area().Middle((width + Skin::Cards) * count - Skin::Cards, size.y);
    for (Goods& one : goods) Add<GoodsCard>("item", rest.CutLeft(width, Skin::Cards), std::move(one));
}

// ---- ListRow

ListRow::ListRow(std::string picture, std::string text, std::string note)
    : Pane(Skin::Style(Look::Card)),
      picture(std::move(picture)),
      text(std::move(text), Skin::Dark(Skin::Value, Align::Left)),
      note(std::move(note), Skin::Dark(Skin::Note, Align::Left, Skin::Quiet)) {}
Rect ListRow::CutRight(float width) {
    Rect inside = Area().Moved(0, 3).Inside(22, 10);
    inside.CutRight(taken);
    taken += width + 30;
    return inside.AtRight(width);
}
void ListRow::Draw(const Brush& brush) {
    Pane::Draw(brush);
    Rect room = Area().Moved(0, 3).Inside(22, 10);
    room.CutRight(taken);
    const float side = std::min(72.f, room.Height());
    if (!picture.empty()) brush.Picture(picture, room.CutLeft(side, 16).centre, side);
    if (!note.text.empty()) note.Draw(brush, room.CutBottom(room.Height() * 0.42f));
    text.Draw(brush, room);
}
