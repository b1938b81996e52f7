/*
 * Holds two labels with a life of their own: one shows its letters one after another, the other
 * draws them singly along a curve. Show sets the timing of the first, and Update turns its age
 * into a number of visible letters. The curve is worked out anew in each Draw.
 */
#include "ui/LivelyTexts.h"
#include "engine/Time.h"

void TextFade::Show(std::string text, float secondsForOne, float stay) {
    isShowing = stay > 0 && !text.empty();
    if (!isShowing) return GetObject().Parent()->SetActive(false);
    SetText(std::move(text));
    letters = caption.Layout({}).CountLetters();
    dt = secondsForOne;
    duration = stay;
    age = 0;
    caption.shown = 1;
}
void TextFade::Update() {
    if (!isShowing) return;
    age += Time::Delta();
    // The first letter is there at once: at 0.07 seconds each, an age of 0.15 shows three. A dt of
    // 0 shows all and is never divided by.
    caption.shown = dt > 0 ? std::min(letters, 1 + std::size_t(age / dt)) : letters;
    // The stay counts from the last letter: ten letters at 0.07 and a stay of 4.5 end after 5.13
    // seconds.
    isShowing = age < dt * float(letters - 1) + duration;
}
std::string TextFade::RGBColorToHex(Colour colour) {
    const auto part = [](float share) { return int(std::nearbyint(share * 255)); }; // halves to the even neighbour
    char text[32];
    std::snprintf(text, sizeof text, "%02X%02X%02X", part(colour.r), part(colour.g), part(colour.b));
    return text;
}

// The straight bottom lands on the lower circle, the top on the upper one, and heights between are
// shared out evenly. With the default circles the middle runs from -30 to 30. Beyond either radius
// there is no root to take, and the result is 0.
float CurveForLabel::GetFinal_Y(float x, float y, float top, float bottom) const {
    const float up = up_radis * up_radis - x * x, down = down_radis * down_radis - x * x;
    if (up <= 0 || down <= 0) return 0;
    const float low = std::sqrt(down) + down_y, high = std::sqrt(up) + up_y;
    return low + (y - bottom) * (high - low) / (top - bottom);
}
void CurveForLabel::Draw(const Brush& brush) {
    const std::string& text = caption.text;
    const float half = caption.style.size / 2, left = -Canvas::TextWidth(text, caption.style.size) / 2;
    for (std::size_t i = 0, next = 0; i < text.size(); i = next) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character, so a letter of several bytes
        // stays whole.
        for (next = i + 1; next < text.size() && (text[next] & 0xC0) == 0x80;) ++next;
        const std::string_view before = std::string_view(text).substr(0, i),
                               letter = std::string_view(text).substr(i, next - i);
        const float x =
            left + Canvas::TextWidth(before, caption.style.size) + Canvas::TextWidth(letter, caption.style.size) / 2;
        const float low = GetFinal_Y(x, -half, half, -half), high = GetFinal_Y(x, half, half, -half);
        TextStyle style = caption.style;
        style.align = TextStyle::Align::Centre;
        brush.Text(letter, {x, (low + high) / 2}, style, 0, {1, (high - low) / caption.style.size});
    }
}
