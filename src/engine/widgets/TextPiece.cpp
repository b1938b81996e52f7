/*
 * Cuts a text with its signs into the pieces that a line keeps whole, and divides those that are
 * too long. Parser eats the text from the front: it tries a line break, a colour or strike sign
 * and a picture, and else takes one letter, which joins the last piece or begins the next. What it
 * remembers of the letter before decides how well a line may begin there. Widths are measured when
 * the pieces are complete, for letters of size 1. TakeOff and Letters work on one finished piece.
 */
#include "engine/widgets/TextPiece.h"
#include "engine/Canvas.h"
#include "engine/Utf8.h"

namespace {
using Start = TextPiece::Start;

// Chinese and Japanese break between any two letters; Korean has blanks.
bool StandsAlone(char32_t c) {
    // Hangul syllables, from 0xAC00, lie between these ranges, so a Korean word stays one piece.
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
    // After hiragana, a word begins at the next letter of another kind: in 食べる猫 at 猫. After other
    // letters, it begins where katakana and the rest meet: in 東京タワー at タ.
    if (IsHiragana(before)) return before != U'お' && before != U'ご' && !IsHiragana(c);
    return StandsAlone(before) && !IsHiragana(c) && IsKatakana(before) != IsKatakana(c);
}
// "a", "с", "de" and "5" belong to the word that follows.
bool LeadsOn(std::string_view word) {
    // "de" leads on; "der" fails at its third letter, and "5," at the comma. An empty text, as of
    // a picture, doesn't lead on either.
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
    std::vector<TextPiece> Take() {
        while (!rest.empty())
            if (!TakeBreak() && !TakeColour() && !TakePicture()) TakeLetter();
        for (TextPiece& piece : pieces)
            if (piece.picture.empty()) piece.width = TextPiece::WidthOf(piece.text);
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
            // Colours nest: in "[FF0000]a[00FF00]b[-]c" the c is red again. A "[-]" too many
            // changes nothing.
            if (!colours.empty()) colours.pop_back();
            return fresh = true;
        }
        // It leaves fresh alone, so a word with such a sign inside stays one piece.
        if (Skip("[b]") || Skip("[/b]")) return true; // all of it is bold
        if (Skip("[s]")) return fresh = isStruck = true;
        if (Skip("[/s]")) {
            isStruck = false;
            return fresh = true;
        }
        const std::size_t end = rest.find(']');
        // A closing bracket at 7 or 9 leaves room for 6 or 8 digits. A bracket that begins no sign
        // is taken as a letter later.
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
        // What follows must not join the picture's piece. Without a blank it stays on the same
        // line, as the 50 in "<sprite name=icon_Coins>50".
        fresh = true;
        alone = neverEnds = false;
        last = 0;
        return true;
    }
    void TakeLetter() {
        if (Skip(" ")) {
            // Blanks belong to the piece before them; at the beginning of a line they get an empty
            // one, as a line break holds none.
            if (pieces.empty() || pieces.back().newLine) Begin(false);
            ++pieces.back().blanks;
            return;
        }
        const auto [length, code] = Utf8::First(rest);
        const bool byItself = StandsAlone(code);
        // Since fresh is true at the start, back() is not reached while there are no pieces.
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
        // Later lines overrule earlier ones. In "a cat", the blank makes "cat" a Phrase, and the
        // "a" before it lowers that to Word. In "Non !", the blank would give Phrase, but the sign
        // makes it Never.
        Start start = mayBreak ? Start::Letter : Start::Never;
        if (mayBreak && BeginsWord(last, letter)) start = Start::Word;
        if (afterBlank || (mayBreak && EndsPhrase(last))) start = Start::Phrase;
        if (afterBlank && LeadsOn(pieces.back().text)) start = Start::Word;
        if (afterBlank && NeverBegins(letter)) start = Start::Never; // as French writes them
        pieces.push_back({.start = start});
        if (!colours.empty()) pieces.back().colour = colours.back();
        pieces.back().isStruck = isStruck;
        fresh = false;
    }
    std::string_view rest;
    std::vector<TextPiece> pieces;
    std::vector<Colour> colours;
    // fresh: the next letter begins a piece, since line, colour or strike changed or a picture
    // came. alone: the letter before stands alone. neverEnds: it opens a bracket.
    bool fresh = true, alone = false, neverEnds = false, isStruck = false;
    char32_t last = 0;
};

// Where a word that is longer than a line is divided, in bytes: before the last syllable whose beginning still fits
// together with its hyphen, and not just before the end. 0: nowhere.
std::size_t Division(std::string_view word, float room, std::size_t leastBefore, std::size_t leastAfter) {
    constexpr std::u32string_view vowels = U"aeiouyäöüàáâãèéêëìíîïòóôõùúûıаеёиоуыэюя",
                                  beginnings = U" bl br ch dr fl fr gl gr kl kn kr pf pfl ph pl pr sch schl schm schn "
                                               U"schr schw sp spl spr st str th tr zw ";
    constexpr std::size_t longest = 4, longestWord = 200;
    if (word.size() > longestWord) return 0; // in no language
    std::u32string letters;
    std::vector<std::size_t> starts;
    for (std::size_t at = 0; at < word.size();) {
        const auto [length, code] = Utf8::First(word.substr(at));
        letters += code < 0x80 ? code | 0x20 : code;
        if (letters.back() < U'a' && letters.back() != U'\'') return 0; // numbers and the like
        starts.push_back(at);
        at += length;
    }
    const auto isVowel = [&](std::size_t i) { return vowels.find(letters[i]) != vowels.npos; };
    // From the back, so the first place that fits takes the most letters. leastBefore also keeps
    // vowel - 1 inside the word.
    for (std::size_t vowel = letters.size(); vowel-- > leastBefore;) {
        if (!isVowel(vowel) || isVowel(vowel - 1)) continue;
        // As many consonants go along as can begin a syllable, else one. In "einstellung", before
        // the second e, "inst" and "nst" aren't listed, but "st" is: "ein-stellung".
        std::size_t count = std::min(longest, vowel);
        while (count > 1 && beginnings.find(U" " + letters.substr(vowel - count, count) + U" ") == beginnings.npos)
            --count;
        const std::size_t next = vowel - count;
        if (next >= leastBefore && letters.size() - next >= leastAfter &&
            TextPiece::WidthOf(std::string(word.substr(0, starts[next])) + "-") <= room)
            return starts[next];
    }
    return 0;
}
// Behind the last hyphen of its own that fits, in bytes. 0: there is none.
std::size_t HyphenEnd(std::string_view word, float room) {
    // A hyphen at the very end divides nothing, nor does one at the beginning, as in "-5". Of
    // "Wi-Fi-Box" it tries "Wi-Fi-", then "Wi-". When none is left, npos + 1 wraps to 0 and ends
    // the loop.
    std::size_t end = word.find_last_of('-', word.size() - 2) + 1;
    while (end > 1 && TextPiece::WidthOf(std::string(word.substr(0, end))) > room)
        end = word.find_last_of('-', end - 2) + 1;
    return end > 1 ? end : 0;
}
} // namespace

std::vector<TextPiece> TextPiece::Read(std::string_view text) {
    return Parser(text).Take();
}
float TextPiece::WidthOf(std::string_view text) {
    constexpr float measured = 64; // large enough that rounding doesn't count
    return text.empty() ? 0 : Canvas::TextWidth(text, measured) / measured;
}
bool TextPiece::IsJapanese() const {
    return !text.empty() && IsHiragana(Utf8::First(text).code);
}

std::optional<TextPiece> TextPiece::TakeOff(float room) {
    const std::size_t hyphen = HyphenEnd(text, room);
    // Its own hyphen comes first and gets no second one. Otherwise at least 4 letters must stay
    // and 5 go to the next line.
    std::size_t end = hyphen > 0 ? hyphen : Division(text, room, 4, 5);
    if (end == 0) end = Division(text, room, 3, 3); // rather than torn anywhere
    if (end == 0) return {};
    // The part taken off keeps colour, strike and start; the blanks stay with the rest, which this
    // piece becomes.
    TextPiece first = *this;
    first.text = text.substr(0, end) + (hyphen > 0 ? "" : "-");
    first.blanks = 0;
    first.width = WidthOf(first.text);
    text.erase(0, end);
    width = WidthOf(text);
    return first;
}
std::vector<TextPiece> TextPiece::Letters() const {
    std::vector<TextPiece> letters;
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t length = Utf8::First(rest).length;
        TextPiece& letter = letters.emplace_back();
        letter.colour = colour;
        letter.isStruck = isStruck;
        letter.text = rest.substr(0, length);
        letter.width = WidthOf(letter.text);
        rest.remove_prefix(length);
        letter.blanks = rest.empty() ? blanks : 0;
    }
    return letters;
}
