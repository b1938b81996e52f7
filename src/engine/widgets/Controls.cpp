/*
 * Draws the controls and turns touches and keys into changes of their state, which owners hear of
 * through callbacks. Text fields share one `focused` reference: only the field it points at takes
 * keys in Update, and a click, Tab, Enter, a touch elsewhere or disabling moves or clears it. Text
 * is UTF-8 while the caret counts bytes, so typing, erasing and the arrow keys have to treat the
 * bytes of a letter as one.
 */
#include "engine/widgets/Controls.h"
#include "engine/Time.h"
#include "engine/Utf8.h"

Rect Button::DrawFace(const Brush& brush) const {
    if (!style) return Area();
    // The lower edge stays where it is, while the rest has moved down with what the button holds.
    BoxStyle now = *style;
    // With a lip of 8 and a sink of 5, a lip of 3 is left, and the box starts 5 lower and is 5
    // less high.
    now.lipHeight -= Sink();
    Rect box = Area().Moved(0, -Sink());
    box.CutBottom(Sink());
    brush.Box(now, box);
    return Face();
}
// Moved but not shortened by the sink, so the whole lip is cut off here; this ends at the same
// height as the shortened box with its shortened lip in DrawFace.
Rect Button::Face() const {
    if (!style) return Area();
    Rect face = Area().Moved(0, -Sink());
    face.CutBottom(style->lipHeight);
    return face.Inside(style->lineWidth + 12, style->lineWidth);
}
void Button::Draw(const Brush& brush) {
    caption.Draw(brush, DrawFace(brush));
}

// ---- Toggle, Slider

namespace {
constexpr float KnobSize = 58;
void DrawKnob(const Brush& brush, const BoxStyle& style, float x) {
    brush.Box(style, Rect(Vec2{x, 0}, Vec2{KnobSize, KnobSize}));
}
} // namespace

void Toggle::Click() {
    on = !on;
    // A copy is called, so the handler may replace onChange while it runs.
    if (auto call = onChange) call(on);
    TouchArea::Click();
}
void Toggle::Draw(const Brush& brush) {
    const Rect bar = Area().Middle(size.x, 52);
    brush.Box(*track, bar);
    if (on) brush.Box(*fill, bar.Inside(4));
    // The knob reaches 2 beyond the bar: at a width of 120 its centre is at 33 and its edge at 62,
    // the bar's at 60.
    const float end = (size.x - KnobSize) / 2 + 2;
    DrawKnob(brush, *knob, on ? end : -end);
}

void Slider::Drag(Vec2 moved) {
    const float before = value, to = finger + moved.x / size.x;
    // Set cuts both value and finger to 0 to 1, so the uncut finger is put back after it. From
    // 0.9, a drag by 0.3 of the width gives value 1 and finger 1.2; the knob stays at the end
    // until the finger has come back those 0.2.
    Set(to);
    finger = to;
    if (auto call = onChange; call && value != before) call(value);
    TouchArea::Drag(moved);
}
void Slider::EndDrag() {
    // The next drag starts from the knob, not from where the last finger went beyond the end.
    finger = value;
    TouchArea::EndDrag();
}
void Slider::Draw(const Brush& brush) {
    const Rect bar = Area().Middle(size.x, 26);
    brush.Box(*track, bar);
    const Rect inside = bar.Inside(Bar::Edge);
    // Never shorter than it is high, however small the value, so that the box keeps room for its
    // round ends.
    if (value > 0) brush.Box(*fill, inside.AtLeft(std::max(inside.Height(), inside.Width() * value)));
    DrawKnob(brush, *knob, size.x * (value - 0.5f));
}

// ---- TextInput

namespace {
PerRun<Ref<TextInput>> focused;

// Of those beside it; after the last one the first.
TextInput& Next(TextInput& field) {
    std::vector<Ref<TextInput>> all;
    field.GetObject().Parent()->AllInChildren(all);
    const auto own = std::ranges::find(all, Ref<TextInput>(field));
    if (own == all.end()) return field; // it is going
    return own + 1 == all.end() ? *all.front() : *own[1];
}
} // namespace

Ref<TextInput> TextInput::Focused() {
    return *focused;
}
void TextInput::Focus() {
    *focused = *this;
    caret = text.size();
}
void TextInput::Click() {
    Focus();
    TouchArea::Click();
}
void TextInput::OnDisable() {
    if (*focused == this) *focused = nullptr;
    TouchArea::OnDisable();
}
void TextInput::SetText(std::string to) {
    text = std::move(to);
    caret = std::min(caret, text.size()); // where he types, also while a password is drawn as stars
}
void TextInput::Type(std::string_view letters) {
    for (const char letter : letters) {
        // Letters are counted, not bytes: those that only continue a letter are left out. They
        // also pass the limit below, or the last letter that fits would be cut in the middle.
        const auto length = std::size_t(std::ranges::count_if(text, std::not_fn(Utf8::GoesOn)));
        if (length >= longest && !Utf8::GoesOn(letter)) return;
        // Without the cast, the bytes of letters beyond ASCII would be negative where char is
        // signed, and be dropped as control signs.
        if (std::uint8_t(letter) < ' ') continue;
        text.insert(text.begin() + std::ptrdiff_t(caret++), letter);
    }
}
// Goes back to the first byte of the letter before the caret. After "aé" the caret is at 3, passes
// the second byte of é, stops at 1 and two bytes go. At 0 nothing is erased.
void TextInput::Erase() {
    const std::size_t end = caret;
    while (caret > 0 && Utf8::GoesOn(text[--caret])) {}
    text.erase(caret, end - caret);
}
void TextInput::Update() {
    if (!(*focused == this)) return;
    using Key = Input::Key;
    Input& input = Input::Instance();
    const std::string before = text;
    const std::size_t tab = input.typed.find('\t'); // what follows is for the next one
    Type(input.typed.substr(0, tab));
    const auto toNext = [this] {
        while (++caret < text.size() && Utf8::GoesOn(text[caret])) {}
    };
    if (input.Pressed(Key::Backspace)) Erase();
    // Delete is a step to the right and a Backspace. toNext moves on before it looks, so the caret
    // must not be at the end yet.
    if (input.Pressed(Key::Delete) && caret < text.size()) {
        toNext();
        Erase();
    }
    if (input.Pressed(Key::Left))
        while (caret > 0 && Utf8::GoesOn(text[--caret])) {}
    if (input.Pressed(Key::Right) && caret < text.size()) toNext();
    if (input.Pressed(Key::Up)) caret = 0; // Home and End are the same keys to the game
    if (input.Pressed(Key::Down)) caret = text.size();
    if (auto call = onChange; call && text != before) call(text);

    const bool touched = input.mousePressed ||
                         std::ranges::any_of(input.touches, [](auto& t) { return t.phase == Touch::Phase::Began; });
    // The keys are given up before onEnter is called, so its handler can focus this field or
    // another and that holds.
    if (input.Pressed(Key::Enter) || input.TakeReleased(Key::Back) || (touched && !Pressed())) *focused = nullptr;
    if (auto call = onEnter; call && input.Pressed(Key::Enter)) call(text);
    if (tab == std::string::npos) return;
    // The tab goes too, so the next field finds only its own part: of "anna\tpw" this one types
    // "anna" and leaves "pw".
    input.typed.erase(0, tab + 1);
    Next(*this).Focus();
}
void TextInput::Draw(const Brush& brush) {
    brush.Box(*style, Area());
    Rect room = Area();
    room.CutRight(taken);
    const Rect line = room.Inside(28, 0);
    const bool typing = *focused == this;
    if (text.empty() && !typing) return hint.Draw(brush, line);

    // What is typed last stays in sight. It is shown as it is, whatever signs are in it.
    const Brush::Clip clip(brush, room.Inside(20, 0));
    const float before = Canvas::TextWidth(std::string_view(text).substr(0, caret), writing.size);
    // Once the text before the caret is wider than the line, all moves left by the excess: 260 in
    // a line of 200 starts 60 further left, with the caret at the right end.
    const float x = line.Left() - std::max(0.f, before - line.Width());
    TextStyle written = writing;
    written.align = TextStyle::Align::Left;
    if (!text.empty()) brush.Text(text, {x, 0}, written);
    if (typing && std::fmod(Time::UnscaledNow(), 1) < 0.6)
        brush.Fill({{x + before + 2, 0}, {3, writing.size * 1.1f}}, writing.colour);
}
