/*
 * Shows how the game's words look in the chosen language. From top to bottom there are buttons to
 * switch language, one duration in four formats, a line of speech with a sprite in it, and buttons
 * labelled with real terms. BuildWordsPage cuts a strip for each of the upper parts, and the term
 * buttons scroll in what remains.
 */
#include "devtools/Pages.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "ui/Countdown.h"
#include "ui/LanguageManager.h"
#include "ui/Parts.h"

namespace {
void AddLanguages(Panel& container, const Rect& room) {
    const auto& languages = LanguageManager::LocalizedLanguageNameToCode();
    std::vector<Rect> places;
    // Two rows, each with half the languages rounded up: 9 languages give 5 columns and 10 places,
    // the last left empty. So there is always a place for each index below.
    for (const Rect& row : room.Rows(2, Skin::Pair))
        std::ranges::copy(row.Columns(int(languages.size() + 1) / 2, Skin::Pair), std::back_inserter(places));
    for (std::size_t i = 0; i < languages.size(); ++i) {
        const auto& [name, code] = languages[i];
        const Look look = code == LanguageManager::CurrentLanguageCode() ? Look::Leaf : Look::Sky;
        // The name is copied into the handler, because the language is selected by its name and
        // not by the code.
        container.Add<PushButton>("btn_" + code, places[i], look, name, Skin::Body).onClick = [name] {
            LanguageManager::PlayerSelectedNewLanguage(name);
        };
    }
}

void AddDurations(Panel& container, const Rect& room) {
    constexpr double Left = 93784; // a day, two hours, three minutes and four seconds
    constexpr std::string (*forms[])(double) = {TimeText::GetFormatTime, TimeText::FormatTimeSpan,
                                                TimeText::FormatTimeSpanWithUnits, TimeText::GetFormatCountDownTime};
    const std::vector<Rect> places = room.Columns(int(std::size(forms)), Skin::Cards);
    for (std::size_t i = 0; i < places.size(); ++i) {
        Label& label = container.Add<Label>("label_Time", places[i]);
        label.caption.style = Skin::Dark(Skin::Value);
        // The countdown gets a moment to end at, not a length, so it is reckoned from the game's
        // clock at the time the page is built.
        Countdown::On(label, {.end = TimerService::UtcNow() + Left, .form = forms[i]});
    }
}

// With samples in the place of what the game puts in.
std::string Sample(const std::string& term, const Json& about) {
    // Placeholders are numbered by the order of the members under "args", and their keys are not
    // used. With samples 3 and 5, "{0} of {1}" becomes "3 of 5".
    std::string text = Say(term);
    int number = 0;
    for (const auto& [what, sample] : about["args"].Members())
        text = Text::Replace(std::move(text), "{" + std::to_string(number++) + "}", sample.ToText());
    return text;
}
void AddButtons(Panel& container, const Rect& room) {
    container.Add<Box>("inset", room, Skin::Style(Look::Inset));
    ScrollView& view = container.Add<ScrollView>("_ScrollView", room.Inside(Skin::Pair));
    view.margin = Skin::Tabs;
    Grid& grid = view.Add<Grid>("_Buttons", Rect());
    grid.cell = {290, 84};
    grid.gap = {Skin::Tabs, Skin::Tabs};
    // A row of n cells has only n - 1 gaps, so one gap is added to the width before dividing. With
    // a gap of 10, a width of 1190 gives 1200 / 300 = 4 columns.
    grid.columns = int((view.size.x + grid.gap.x) / (grid.cell.x + grid.gap.x));
    const Json terms = Files::ReadJson(RunSettings::Instance().content / "texts" / "terms.json");
    constexpr Vec2 OnCards{194, 70};
    for (const auto& [term, about] : terms.Members()) {
        const int room = about.GetInt("room"); // in letters
        // Terms with room for more than 16 letters are left out. Those with 15 or 16 get the full
        // cell, and those with 14 or fewer the smaller size.
        if (room <= 16 && about.GetString("place").find("button") != std::string::npos)
            grid.Add<PushButton>(term, room > 14 ? grid.cell : OnCards, Look::Leaf, Sample(term, about));
    }
    grid.Reposition();
}
} // namespace

void BuildWordsPage(Panel& container, Rect room) {
    // Two rows of 64 and the gap between them, which has to agree with how AddLanguages divides
    // its room.
    AddLanguages(container, room.CutTop(2 * 64 + Skin::Pair, Skin::Cards));
    AddDurations(container, room.CutTop(50, Skin::Tabs));
    Label& speech = container.Add<Label>("label_Speech", room.CutTop(100, Skin::Tabs));
    speech.caption = {Say("window.notHave.message.crystals", "<sprite name=icon_Crystals>"), Skin::Dark(Skin::Speech)};
    AddButtons(container, room);
}
