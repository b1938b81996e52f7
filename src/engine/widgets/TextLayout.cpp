#include "engine/widgets/TextLayout.h"
#include "engine/Utf8.h"
#include "engine/widgets/TextPiece.h"

namespace {
using Piece = TextPiece;
using Start = TextPiece::Start;

class Wrapping {
public:
    // All measures are shares of the letters' size.
    Wrapping(float width, float longest, float pictureSize, Start least)
        : width(width), longest(longest), pictureSize(pictureSize), blank(Piece::WidthOf(" ")), least(least) {}

    std::vector<TextLayout::Line> Take(std::span<const Piece> pieces) {
        for (std::size_t i = 0; i < pieces.size();) {
            if (pieces[i].newLine) {
                NewLine();
                ++i;
                continue;
            }
            // Up to the next place where a line may end.
            std::size_t end = i;
            float word = 0;
            do {
                if (end > i) word += GapBetween(pieces[end - 1].picture.empty(), pieces[end]);
                word += WidthOf(pieces[end++]);
            } while (end < pieces.size() && !MayEndBefore(pieces[end]));
            if (x > 0 && x + word > width) NewLine();
            cutsWords = cutsWords || word > width;
            isTooLarge = isTooLarge || (word > width && word <= longest);
            for (; i < end; ++i)
                if (word > width && pieces[i].picture.empty())
                    AddLong(pieces[i]);
                else
                    Add(pieces[i]);
        }
        return std::move(lines);
    }

    bool cutsWords = false;  // there was one longer than a line
    bool isTooLarge = false; // and smaller letters would help

private:
    bool MayEndBefore(const Piece& next) const { return next.newLine || next.start >= least; }
    // Between a picture and the number that touches it; a full stop stays close.
    static float GapBetween(bool wasText, const Piece& next) {
        const bool closes = std::string_view(".,!?:;)").find(next.text[0]) != std::string_view::npos;
        return wasText == next.picture.empty() || closes ? 0 : 0.2f;
    }
    float WidthOf(const Piece& piece) const { return piece.picture.empty() ? piece.width : pictureSize; }
    void NewLine() {
        lines.emplace_back();
        x = 0;
    }
    void AddLong(Piece piece) {
        while (x + piece.width > width && piece.text.size() > 1) {
            const std::optional<Piece> first = piece.TakeOff(width - x);
            if (!first) break;
            Add(*first);
            NewLine();
        }
        for (const Piece& letter : piece.Letters()) { // what can't be divided breaks anywhere
            if (x > 0 && x + letter.width > width) NewLine();
            Add(letter);
        }
    }
    void Add(const Piece& piece) {
        TextLayout::Line& line = lines.back();
        auto& runs = line.runs;
        if (!runs.empty() && line.width == x) x += GapBetween(runs.back().picture.empty(), piece);
        const std::string blanks(std::size_t(piece.blanks), ' ');
        const bool goesOn = !runs.empty() && piece.picture.empty() && runs.back().picture.empty() &&
                            runs.back().colour == piece.colour && runs.back().isStruck == piece.isStruck;
        if (goesOn)
            runs.back().text += piece.text + blanks;
        else
            runs.push_back({piece.text + blanks, piece.picture, piece.colour, piece.isStruck, x});
        x += WidthOf(piece);
        line.width = x;
        x += blank * float(piece.blanks);
        runs.back().width = line.width - runs.back().x;
    }
    float width, longest, pictureSize, blank, x = 0; // longest: what is no word any more
    Start least;
    std::vector<TextLayout::Line> lines = std::vector<TextLayout::Line>(1);
};

// A text from far away may be much longer than its room: then its beginning stays there, and lies over nothing else.
void Shorten(std::vector<TextLayout::Line>& lines, float height) {
    const auto linesIn = [](float room) { return std::size_t(std::max(1.f, (room - 1) / TextLayout::LineHeight + 1)); };
    if (lines.size() <= linesIn(2 * height)) return;
    lines.resize(linesIn(height));
    auto& runs = lines.back().runs;
    if (runs.empty() || !runs.back().picture.empty()) return;
    std::string& text = runs.back().text;
    for (int letters = 2; letters > 0 && !text.empty(); text.pop_back())
        letters -= (std::uint8_t(text.back()) & 0xC0) != 0x80;
    text += "…";
}

// Its runs as they come out: each is written in one font, also its blanks and figures, which by themselves have
// another.
void Measure(TextLayout::Line& line) {
    float moved = 0;
    for (TextLayout::Run& run : line.runs) {
        run.x += moved;
        if (!run.picture.empty()) continue;
        const float written = Piece::WidthOf(std::string_view(run.text).substr(0, run.text.find_last_not_of(' ') + 1));
        moved += written - std::exchange(run.width, written);
    }
    line.width += moved;
}
} // namespace

std::string TextLayout::Line::Text() const {
    std::string all;
    for (const Run& run : runs) all += run.picture.empty() ? run.text : "<" + run.picture + ">" + run.text;
    return all.substr(0, all.find_last_not_of(' ') + 1);
}
Vec2 TextLayout::Extent() const {
    float width = 0;
    for (const Line& line : lines) width = std::max(width, line.width);
    return {width, float(lines.size()) * size * LineHeight};
}

namespace {
// The length in bytes of so many letters, which are counted down.
std::size_t TakeLetters(std::string_view text, std::size_t& count) {
    std::size_t length = 0;
    for (; length < text.size() && count > 0; --count) length += Utf8::First(text.substr(length)).length;
    return length;
}
} // namespace
std::size_t TextLayout::CountLetters() const {
    std::size_t rest = std::string::npos;
    for (const Line& line : lines)
        for (const Run& run : line.runs)
            if (run.picture.empty())
                TakeLetters(run.text, rest);
            else
                --rest;
    return std::string::npos - rest;
}

namespace {
// As much as anybody reads in one place. Who sends a text may send any length, and each letter is measured.
std::string_view Legible(std::string_view text) {
    constexpr std::size_t longest = 12000; // bytes
    if (text.size() <= longest) return text;
    std::size_t end = longest;
    while (end > 0 && Utf8::GoesOn(text[end])) --end;
    return text.substr(0, end);
}

// Looks for the size of the letters and for the places where lines end.
class Fitting {
public:
    Fitting(std::vector<Piece> all, float wanted, Vec2 room, float pictureSize)
        : size(wanted),
          pieces(std::move(all)),
          wanted(wanted),
          least(std::min(wanted, std::max(TextLayout::LeastSize, wanted / 2))),
          pictureSize(pictureSize),
          room(room),
          hasWords(std::ranges::any_of(pieces, &Piece::IsJapanese)) {
        Wrap(Endless);
        for (TextLayout::Line& line : lines) Measure(line);
    }
    bool IsEmpty() const { return lines.size() == 1 && lines[0].width <= 0; }

    // On one line if it needn't shrink by much for that, else on as many as it takes, and only then smaller.
    void FindSize(float leastShare) {
        const float step = wanted / 20, alone = lines.size() == 1 ? room.x / lines[0].width : 0; // fills one line
        if (alone >= std::max(wanted * leastShare, least)) size = std::min(wanted, alone);
        width = room.x / size;
        while (alone < size) {
            // Japanese is rather small than broken inside a word.
            breaksAt = hasWords && size > wanted * TextLayout::LeastShare ? Start::Word : Start::Letter;
            Wrap(room.x / size);
            // Word by word it seems a little shorter than it is.
            while (lines.size() == 1 && !cutsWords) Wrap(width * 0.95f);
            if (Fits() || size <= least || room.y <= 0) break;
            size = std::max(least, size - step);
            if (alone >= size) {
                size = std::min(alone, size + step);
                Wrap(Endless);
            }
        }
    }
    // At the best places that need no more lines. For whole words there may be one more.
    void BreakWell() {
        const std::size_t count = lines.size();
        if (count == 1 || cutsWords) return;
        for (const Start start : {Start::Phrase, Start::Word, Start::Letter}) {
            breaksAt = start;
            Wrap(width);
            if (Fits() && lines.size() > 1 && lines.size() <= count + (start == Start::Word)) break;
        }
    }
    // Each paragraph as narrow as it gets without another line.
    void MakeEven() {
        if (lines.size() == 1 || cutsWords) return;
        lines.clear();
        for (auto from = pieces.begin();;) {
            const auto end = std::ranges::find(from, pieces.end(), true, &Piece::newLine);
            std::ranges::move(Narrowest({from, end}), std::back_inserter(lines));
            if (end == pieces.end()) break;
            from = end + 1;
        }
    }

    float size; // of the letters. Widths of lines are shares of it
    std::vector<TextLayout::Line> lines;

private:
    static constexpr float Endless = 1e9f;
    Wrapping Within(float width) const { return {width, 2 * room.x / least, pictureSize, breaksAt}; }
    void Wrap(float within) {
        width = within;
        Wrapping wrapping = Within(width);
        lines = wrapping.Take(pieces);
        cutsWords = wrapping.cutsWords;
        isTooLarge = wrapping.isTooLarge;
    }
    bool Fits() const {
        return !isTooLarge && (room.y <= 0 || (float(lines.size() - 1) * TextLayout::LineHeight + 1) * size <= room.y);
    }
    std::vector<TextLayout::Line> Narrowest(std::span<const Piece> paragraph) const {
        float narrow = width;
        std::vector<TextLayout::Line> narrowest = Within(narrow).Take(paragraph);
        while (narrowest.size() > 1) {
            Wrapping narrower = Within(narrow *= 0.95f);
            std::vector<TextLayout::Line> tried = narrower.Take(paragraph);
            if (tried.size() > narrowest.size() || narrower.cutsWords) break;
            narrowest = std::move(tried);
        }
        return narrowest;
    }
    const std::vector<Piece> pieces;
    const float wanted, least, pictureSize;
    const Vec2 room;
    const bool hasWords;
    float width = 0; // of the room, as the lines were wrapped last
    Start breaksAt = Start::Letter;
    bool cutsWords = false, isTooLarge = false;
};
} // namespace

TextLayout::TextLayout(std::string_view text, float wanted, Vec2 room, float pictureSize, float leastShare, bool even) {
    Fitting fitting(Piece::Read(Legible(text)), wanted, room, pictureSize);
    const bool wraps = room.x > 0 && !fitting.IsEmpty();
    if (wraps) fitting.FindSize(leastShare);
    if (wraps && even) {
        fitting.BreakWell();
        fitting.MakeEven();
    }
    size = fitting.size;
    lines = std::move(fitting.lines);
    if (wraps && room.y > 0) Shorten(lines, room.y / size);
    for (Line& line : lines) {
        Measure(line);
        line.width *= size;
        for (Run& run : line.runs) {
            run.x *= size;
            run.width *= size;
        }
    }
}

const TextLayout& Caption::Layout(Vec2 room) const {
    const bool even = style.align != TextStyle::Align::Right;
    Source source{text, style.size, pictureSize, leastShare, room, even};
    if (!(source == laidOut)) {
        layout = TextLayout(text, style.size, room, pictureSize, leastShare, even);
        laidOut = std::move(source);
    }
    return layout;
}
namespace {
// In one stroke, also over the gap between a picture and its number.
void Strike(const Brush& brush, const TextLayout::Line& line, Vec2 start, const TextStyle& style) {
    const auto isStruck = [](const TextLayout::Run& run) { return run.isStruck; };
    const auto first = std::ranges::find_if(line.runs, isStruck);
    if (first == line.runs.end()) return;
    const TextLayout::Run& last = *std::find_if(line.runs.rbegin(), line.runs.rend(), isStruck);
    const Colour colour = style.rimWidth > 0 ? style.rim : style.colour; // seen on the letters
    const float half = style.size * 0.065f, beyond = style.size * 0.15f;
    brush.Box({.radius = half, .face = colour, .faceBelow = colour},
              Rect::Sides(start.x + first->x - beyond, start.y - half, start.x + last.x + last.width + beyond,
                          start.y + half));
}
} // namespace
void Caption::Draw(const Brush& brush, const Rect& area) const {
    using Align = TextStyle::Align;
    const TextLayout& laid = Layout(area.Size());
    const float share = laid.size / style.size;
    TextStyle written = style;
    for (float* measure : {&written.size, &written.rimWidth, &written.drop}) *measure *= share;

    const float step = laid.size * TextLayout::LineHeight;
    float y = area.centre.y + step * float(laid.lines.size() - 1) / 2;
    std::size_t letters = shown;
    for (const TextLayout::Line& line : laid.lines) {
        float left = area.centre.x - line.width / 2;
        if (style.align == Align::Left) left = area.Left();
        if (style.align == Align::Right) left = area.Right() - line.width;
        written.align = Align::Left;
        for (const TextLayout::Run& run : line.runs) {
            if (letters == 0) return;
            const float middle = left + run.x + run.width / 2;
            if (!run.picture.empty()) {
                --letters;
                brush.Icon(run.picture, {middle, y}, laid.size * pictureSize);
                continue;
            }
            written.colour = run.colour.value_or(style.colour);
            brush.Text(std::string_view(run.text).substr(0, TakeLetters(run.text, letters)), {left + run.x, y},
                       written);
        }
        Strike(brush, line, {left, y}, written);
        y -= step;
    }
}
