/*
 * Looks through the widgets on the screen for captions that don't show properly. CutTexts finds
 * the caption of each known kind of widget and the room it has, and three tests judge the layout
 * of the one in the other. A caption that fails any of them gives one line with its parent, its
 * widget, the text and both widths.
 */
#include "play/driver/CutTexts.h"
#include "ui/Parts.h"

namespace {
bool IsCut(const Caption& caption, Vec2 room) {
    // A room without width can't be judged. One without height is judged by width and size of
    // letters only.
    if (caption.text.empty() || room.x <= 0) return false;
    const TextLayout& laid = caption.Layout(room);
    constexpr float rounding = 2, together = 1.03f; // side by side words are a little longer
    // The last line counts without the gap below it: three lines of size 20 with a LineHeight of
    // 1.2 are (2 * 1.2 + 1) * 20 = 68 high. In width, a room of 100 lets 105 pass.
    const float height = (float(laid.lines.size() - 1) * TextLayout::LineHeight + 1) * laid.size;
    // Letters may be smaller than LeastSize only if the style itself asks for that.
    return laid.Extent().x > room.x * together + rounding || (room.y > 0 && height > room.y + rounding) ||
           laid.size < std::min(TextLayout::LeastSize, caption.style.size) - 0.1f;
}
// A word goes on in the next line, without a hyphen. Chinese, Japanese and Korean may do that.
bool IsTorn(const Caption& caption, Vec2 room) {
    const std::vector<TextLayout::Line>& lines = caption.Layout(room).lines;
    for (std::size_t i = 1; i < lines.size(); ++i) {
        const std::string before = lines[i - 1].Text(), after = lines[i].Text();
        // In UTF-8 a first byte from 0xE0 on begins a character of three bytes or more, and such a
        // character of three bytes at the end of a line begins three bytes before it.
        const bool isAfterAsian = before.size() >= 3 && std::uint8_t(before[before.size() - 3]) >= 0xE0;
        if (before.empty() || before.ends_with('-') || after.empty()) continue;
        if (isAfterAsian || std::uint8_t(after[0]) >= 0xE0) continue;
        // Joins the last word of one line to the first of the next. "gar" and "den" give "garden",
        // which the text contains, so it was torn; "my" and "garden" give "mygarden", which it
        // doesn't.
        const std::string word = before.substr(before.find_last_of(' ') + 1) + after.substr(0, after.find(' '));
        if (caption.text.find(word) != word.npos) return true;
    }
    return false;
}
// Longer than the list that it stands in shows at once.
bool IsCutByList(const Caption& caption, Vec2 room, const WidgetRoot::Seen& seen) {
    constexpr float rounding = 2; // pixels
    // The clip's extents are half its size. The layout is brought to pixels by unit before the two
    // are compared.
    const Vec2 extent = caption.Layout(room).Extent(), shown = seen.clip.extents * 2;
    return extent.x * seen.unit.x > shown.x + rounding || extent.y * seen.unit.y > shown.y + rounding;
}
} // namespace

std::vector<std::string> CutTexts() {
    std::vector<std::string> cut;
    for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) {
        const Widget& widget = *seen.widget;
        const auto look = [&](const Caption& caption, Vec2 room) {
            if (IsCut(caption, room) || IsTorn(caption, room) || IsCutByList(caption, room, seen))
                cut.push_back(widget.GetObject().Parent()->Name() + "/" + widget.GetObject().Name() + ": " +
                              caption.text + " (" + std::to_string(int(caption.Layout(room).Extent().x)) + " of " +
                              std::to_string(int(room.x)) + ")");
        };
        // The first kind that fits decides on the room, so a kind that derives from another has to
        // be asked before it.
        if (const auto* label = dynamic_cast<const Label*>(&widget))
            look(label->caption, label->size);
        else if (const auto* ribbon = dynamic_cast<const Ribbon*>(&widget))
            look(ribbon->caption, ribbon->Area().Inside(30, 12).Size());
        else if (const auto* tab = dynamic_cast<const Tab*>(&widget))
            look(tab->caption, tab->Room().Size());
        else if (const auto* counter = dynamic_cast<const Counter*>(&widget))
            look(counter->caption, counter->Room().Size());
        else if (const auto* round = dynamic_cast<const RoundButton*>(&widget))
            look(round->caption, {round->size.x + 20, 30});
        else if (const auto* button = dynamic_cast<const Button*>(&widget))
            look(button->caption, button->Face().Size());
    }
    return cut;
}
