#include "engine/widgets/TextLayout.h"
#include "engine/Utf8.h"

namespace {
// How well a line may begin there. Chinese and Japanese may break nearly anywhere, but read best in whole phrases.
enum class Start : std::uint8_t { Never, Letter, Word, Phrase };

// What can't be broken: a word with its blanks, a Chinese letter, a picture. Widths are those of letters 1 high.
struct Piece {
    std::string text, picture;
    std::optional<Colour> colour;
    int blanks = 0;
    float width = 0; // without the blanks
    Start start = Start::Never;
    bool newLine = false;
};

float Width(std::string_view text) {
    constexpr float measured = 64; // large enough that rounding doesn't count
    return text.empty() ? 0 : Canvas::TextWidth(text, measured) / measured;
}

// Chinese and Japanese break between any two letters; Korean has blanks.
bool StandsAlone(char32_t c) {
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) || c >= 0x20000;
}
bool NeverBegins(char32_t c) {
    constexpr std::u32string_view signs =
        U"、。，．！？：；）」』】〉》〕］｝ー…％ぁぃぅぇぉっゃゅょァィゥェォッャュョを!?:;»%";
    return signs.find(c) != signs.npos;
}
bool NeverEnds(char32_t c) {
    constexpr std::u32string_view signs = U"（「『【〈《〔［｛";
    return signs.find(c) != signs.npos;
}

bool EndsPhrase(char32_t c) {
    constexpr std::u32string_view signs = U"、。，．！？：；";
    return signs.find(c) != signs.npos;
}
bool IsHiragana(char32_t c) {
    return c > 0x3040 && c < 0x30A0;
}
bool IsKatakana(char32_t c) {
    return c > 0x30A0 && c < 0x3100;
}
// Most Japanese words end in hiragana and begin with other letters, but for two polite beginnings; and words from
// abroad have letters of their own.
bool BeginsWord(char32_t before, char32_t c) {
    if (IsHiragana(before)) return before != U'お' && before != U'ご' && !IsHiragana(c);
    return StandsAlone(before) && !IsHiragana(c) && IsKatakana(before) != IsKatakana(c);
}
// "a", "с", "de" and "5" belong to the word that follows.
bool LeadsOn(std::string_view word) {
    constexpr std::size_t most = 2;
    std::size_t letters = 0;
    for (; !word.empty(); ++letters) {
        const auto [length, code] = Utf8::First(word);
        const bool isWritten = (code >= U'0' && code <= U'9') || (code | 0x20) >= U'a';
        if (letters == most || !isWritten || code >= 0x2000) return false;
        word.remove_prefix(length);
    }
    return letters > 0;
}

class Parser {
public:
    explicit Parser(std::string_view text) : rest(text) {}
    std::vector<Piece> Take() {
        while (!rest.empty())
            if (!TakeBreak() && !TakeColour() && !TakePicture()) TakeLetter();
        for (Piece& piece : pieces)
            if (piece.picture.empty()) piece.width = Width(piece.text);
        return std::move(pieces);
    }

private:
    bool Skip(std::string_view word) {
        if (!rest.starts_with(word)) return false;
        rest.remove_prefix(word.size());
        return true;
    }
    // Sheets keep line breaks as the signs \ and n, some with a second \.
    bool TakeBreak() {
        if (!Skip("\n") && !Skip("\\n") && !Skip("\\\\n")) return false;
        pieces.push_back({.newLine = true});
        fresh = true;
        return true;
    }
    bool TakeColour() {
        if (Skip("[-]")) {
            if (!colours.empty()) colours.pop_back();
            return fresh = true;
        }
        if (Skip("[b]") || Skip("[/b]")) return true; // all of it is bold
        const std::size_t end = rest.find(']');
        if (rest[0] != '[' || (end != 7 && end != 9)) return false;
        const std::string_view code = rest.substr(1, end - 1);
        if (code.find_first_not_of("0123456789abcdefABCDEF") != code.npos) return false;
        colours.push_back(Colour::Hex("#" + std::string(code)));
        rest.remove_prefix(end + 1);
        return fresh = true;
    }
    bool TakePicture() {
        constexpr std::string_view begin = "<sprite name=";
        const std::size_t end = rest.find('>');
        if (!rest.starts_with(begin) || end == rest.npos) return false;
        Begin(alone);
        pieces.back().picture = rest.substr(begin.size(), end - begin.size());
        rest.remove_prefix(end + 1);
        fresh = true;
        alone = neverEnds = false;
        last = 0;
        return true;
    }
    void TakeLetter() {
        if (Skip(" ")) {
            if (pieces.empty() || pieces.back().newLine) Begin(false);
            ++pieces.back().blanks;
            return;
        }
        const auto [length, code] = Utf8::First(rest);
        const bool byItself = StandsAlone(code);
        if (fresh || byItself || alone || pieces.back().blanks > 0)
            Begin((byItself || alone) && !neverEnds && !NeverBegins(code), code);
        pieces.back().text += rest.substr(0, length);
        rest.remove_prefix(length);
        alone = byItself;
        neverEnds = NeverEnds(code);
        last = code;
    }
    void Begin(bool mayBreak, char32_t letter = 0) {
        const bool afterBlank = !pieces.empty() && pieces.back().blanks > 0;
        Start start = mayBreak ? Start::Letter : Start::Never;
        if (mayBreak && BeginsWord(last, letter)) start = Start::Word;
        if (afterBlank || (mayBreak && EndsPhrase(last))) start = Start::Phrase;
        if (afterBlank && LeadsOn(pieces.back().text)) start = Start::Word;
        if (afterBlank && NeverBegins(letter)) start = Start::Never; // as French writes them
        pieces.push_back({.start = start});
        if (!colours.empty()) pieces.back().colour = colours.back();
        fresh = false;
    }
    std::string_view rest;
    std::vector<Piece> pieces;
    std::vector<Colour> colours;
    bool fresh = true, alone = false, neverEnds = false;
    char32_t last = 0;
};

// Where a word that is longer than a line is divided, in bytes: before the last syllable whose beginning still fits
// together with its hyphen, and not just before the end. 0: nowhere.
std::size_t Division(std::string_view word, float room) {
    constexpr std::u32string_view vowels = U"aeiouyäöüàáâãèéêëìíîïòóôõùúûıаеёиоуыэюя",
                                  beginnings = U" bl br ch dr fl fr gl gr kl kn kr pf pfl ph pl pr sch schl schm schn "
                                               U"schr schw sp spl spr st str th tr zw ";
    constexpr std::size_t leastBefore = 4, leastAfter = 5, longest = 4, longestWord = 200;
    if (word.size() > longestWord) return 0; // in no language
    std::u32string letters;
    std::vector<std::size_t> starts;
    for (std::size_t at = 0; at < word.size();) {
        const auto [length, code] = Utf8::First(word.substr(at));
        letters += code < 0x80 ? code | 0x20 : code;
        if (letters.back() < U'a') return 0; // numbers and the like
        starts.push_back(at);
        at += length;
    }
    const auto isVowel = [&](std::size_t i) { return vowels.find(letters[i]) != vowels.npos; };
    for (std::size_t vowel = letters.size(); vowel-- > leastBefore;) {
        if (!isVowel(vowel) || isVowel(vowel - 1)) continue;
        std::size_t count = std::min(longest, vowel);
        while (count > 1 && beginnings.find(U" " + letters.substr(vowel - count, count) + U" ") == beginnings.npos)
            --count;
        const std::size_t next = vowel - count;
        if (next >= leastBefore && letters.size() - next >= leastAfter &&
            Width(std::string(word.substr(0, starts[next])) + "-") <= room)
            return starts[next];
    }
    return 0;
}
// Behind the last hyphen of its own that fits, in bytes. 0: there is none.
std::size_t HyphenEnd(std::string_view word, float room) {
    std::size_t end = word.find_last_of('-', word.size() - 2) + 1;
    while (end > 1 && Width(std::string(word.substr(0, end))) > room) end = word.find_last_of('-', end - 2) + 1;
    return end > 1 ? end : 0;
}
// What can't be divided breaks anywhere.
std::vector<Piece> Broken(const Piece& piece) {
    std::vector<Piece> letters;
    for (std::string_view rest = piece.text; !rest.empty();) {
        const std::size_t length = Utf8::First(rest).length;
        Piece& letter = letters.emplace_back();
        letter.colour = piece.colour;
        letter.text = rest.substr(0, length);
        letter.width = Width(letter.text);
        rest.remove_prefix(length);
        letter.blanks = rest.empty() ? piece.blanks : 0;
    }
    return letters;
}

class Wrapping {
public:
    // All measures are shares of the letters' size.
    Wrapping(float width, float longest, float pictureSize, Start least)
        : width(width), longest(longest), pictureSize(pictureSize), blank(Width(" ")), least(least) {}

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
            const std::size_t hyphen = HyphenEnd(piece.text, width - x);
            const std::size_t end = hyphen > 0 ? hyphen : Division(piece.text, width - x);
            if (end == 0) break;
            Piece first = piece;
            first.text = piece.text.substr(0, end) + (hyphen > 0 ? "" : "-");
            first.blanks = 0;
            first.width = Width(first.text);
            Add(first);
            NewLine();
            piece.text.erase(0, end);
            piece.width = Width(piece.text);
        }
        for (const Piece& letter : Broken(piece)) {
            if (x > 0 && x + letter.width > width) NewLine();
            Add(letter);
        }
    }
    void Add(const Piece& piece) {
        TextLayout::Line& line = lines.back();
        auto& runs = line.runs;
        if (!runs.empty() && line.width == x) x += GapBetween(runs.back().picture.empty(), piece);
        const std::string blanks(std::size_t(piece.blanks), ' ');
        const bool goesOn =
            !runs.empty() && piece.picture.empty() && runs.back().picture.empty() && runs.back().colour == piece.colour;
        if (goesOn)
            runs.back().text += piece.text + blanks;
        else
            runs.push_back({piece.text + blanks, piece.picture, piece.colour, x});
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
        const float written = Width(std::string_view(run.text).substr(0, run.text.find_last_not_of(' ') + 1));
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
} // namespace
TextLayout::TextLayout(std::string_view text, float wanted, Vec2 room, float pictureSize, float leastShare, bool even)
    : size(wanted) {
    const std::vector<Piece> pieces = Parser(Legible(text)).Take();
    bool cutsWords = false, isTooLarge = false;
    // Japanese is rather small than broken inside a word; Chinese doesn't show where words end.
    const bool hasWords = std::ranges::any_of(
        pieces, [](const Piece& piece) { return !piece.text.empty() && IsHiragana(Utf8::First(piece.text).code); });
    Start breaksAt = Start::Letter;
    const float least = std::min(wanted, std::max(LeastSize, wanted / 2)), step = wanted / 20;
    const auto wrap = [&](float width) {
        Wrapping wrapping(width, 2 * room.x / least, pictureSize, breaksAt);
        lines = wrapping.Take(pieces);
        cutsWords = wrapping.cutsWords;
        isTooLarge = wrapping.isTooLarge;
    };
    // As narrow as it gets without another line.
    const auto evenest = [&](std::span<const Piece> paragraph, float width) {
        std::vector<Line> narrowest = Wrapping(width, 2 * room.x / least, pictureSize, breaksAt).Take(paragraph);
        while (narrowest.size() > 1) {
            Wrapping narrower(width *= 0.95f, 2 * room.x / least, pictureSize, breaksAt);
            std::vector<Line> tried = narrower.Take(paragraph);
            if (tried.size() > narrowest.size() || narrower.cutsWords) break;
            narrowest = std::move(tried);
        }
        return narrowest;
    };
    constexpr float endless = 1e9f;
    wrap(endless);
    for (Line& line : lines) Measure(line);
    // So large it could be on one line.
    const float alone = lines.size() == 1 && lines[0].width > 0 ? room.x / lines[0].width : 0;
    const auto fits = [&] {
        return !isTooLarge && (room.y <= 0 || (float(lines.size() - 1) * LineHeight + 1) * size <= room.y);
    };
    if (room.x > 0 && (lines.size() > 1 || lines[0].width > 0)) {
        if (alone >= std::max(wanted * leastShare, least)) size = std::min(wanted, alone);
        float width = room.x / size;
        while (alone < size) {
            breaksAt = hasWords && size > wanted * LeastShare ? Start::Word : Start::Letter;
            wrap(width = room.x / size);
            // Word by word it seems a little shorter than it is.
            while (lines.size() == 1 && !cutsWords) wrap(width *= 0.95f);
            if (fits() || size <= least || room.y <= 0) break;
            size = std::max(least, size - step);
            if (alone >= size) {
                size = std::min(alone, size + step);
                wrap(endless);
            }
        }
        // At the best places that need no more lines. For whole words there may be one more.
        if (const std::size_t count = lines.size(); even && count > 1 && !cutsWords)
            for (const Start start : {Start::Phrase, Start::Word, Start::Letter}) {
                breaksAt = start;
                wrap(width);
                if (fits() && lines.size() > 1 && lines.size() <= count + (start == Start::Word)) break;
            }
        if (even && lines.size() > 1 && !cutsWords) {
            lines.clear();
            for (auto from = pieces.begin();;) {
                const auto end = std::ranges::find(from, pieces.end(), true, &Piece::newLine);
                std::ranges::move(evenest({from, end}, width), std::back_inserter(lines));
                if (end == pieces.end()) break;
                from = end + 1;
            }
        }
        if (room.y > 0) Shorten(lines, room.y / size);
        for (Line& line : lines) Measure(line);
    }
    for (Line& line : lines) {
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
        y -= step;
    }
}
