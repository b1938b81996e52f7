/*
 * Writes numbers with the separators and per cent sign of the player's language. Signs cuts them
 * out of one sample text, and the functions set them around and between the plain digits.
 */
#include "foundation/NumberText.h"
#include "engine/Text.h"
#include "foundation/Terms.h"

namespace {
// What stands around and between the figures of "1,000.5%".
struct Signs {
    std::string before, thousands = ",", decimals = ".", after = "%";
    Signs() {
        if (!ScriptLocalization::Has("number.form")) return;
        const std::string form = Say("number.form");
        const std::size_t one = form.find('1'), noughts = form.find("000"), five = form.find('5');
        // find gives npos, the largest value, for what is missing, so an incomplete sample is
        // refused as well and the defaults stay. "%1.000,5" gives "%", ".", "," and nothing
        // behind.
        if (one > noughts || noughts > five || five == form.npos) return;
        before = form.substr(0, one);
        thousands = form.substr(one + 1, noughts - one - 1);
        decimals = form.substr(noughts + 3, five - noughts - 3);
        after = form.substr(five + 1);
    }
};
} // namespace

std::string NumberText::Whole(std::int64_t number) {
    std::string text = Text::FormatWithCommas(number);
    std::size_t comma = text.find(',');
    if (comma == text.npos) return text;
    const std::string between = Signs().thousands;
    // Goes on behind the inserted text, so a comma in it isn't replaced again.
    for (; comma != text.npos; comma = text.find(',', comma + between.size())) text.replace(comma, 1, between);
    return text;
}
std::string NumberText::Percent(int share) {
    const Signs signs;
    return signs.before + std::to_string(share) + signs.after;
}
std::string NumberText::Times(double number) {
    std::string text = Text::Of(std::round(number * 100) / 100);
    if (const std::size_t point = text.find('.'); point != text.npos) text.replace(point, 1, Signs().decimals);
    return text + "x";
}
std::string NumberText::PercentExact(int hundredths) {
    const Signs signs;
    // Adding 100 keeps the leading nought: 1205 leaves 5, which becomes 105 and then "05", for
    // "12.05%".
    const std::string digits = std::to_string(100 + hundredths % 100).substr(1);
    return signs.before + std::to_string(hundredths / 100) + signs.decimals + digits + signs.after;
}
