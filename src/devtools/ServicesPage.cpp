/*
 * Shows the settings of the local services at the left and, at the right, buttons that call the
 * TarvoSdk, a field for typed messages and a list of those heard. A setting is changed through
 * ServiceSettings::Set under its key. Typed lines enter by TarvoSdkListener::Receive, and Heard
 * listens to that class's OnMessage, so it follows the messages without knowing who asked.
 */
#include "bridge/local/ServiceSettings.h"
#include "bridge/TarvoSdkListener.h"
#include "devtools/Pages.h"
#include "ui/Parts.h"

namespace {
using Align = TextStyle::Align;

void AddSettings(Widget& container, const Rect& room) {
    container.Add<Box>("inset", room, Skin::Style(Look::Inset));
    ScrollView& view = container.Add<ScrollView>("_ScrollView", room.Inside(24, 6));
    view.margin = Skin::Tabs;
    Grid& grid = view.Add<Grid>("_Grid", Rect());
    grid.cell = {view.size.x, 108};
    grid.gap = {0, 8};
    for (const ServiceSettings::Row& row : ServiceSettings::All()) {
        Widget& line = grid.Add(row.key, grid.cell);
        Rect place = line.Area();
        // The value is cut off the right first, so the label and the note share the width that
        // remains.
        const Rect value = place.CutRight(260, 16).Middle(260, 72);
        line.Add<Label>("label", place.CutTop(44)).caption = {row.key, Skin::Dark(Skin::Value, Align::Left)};
        line.Add<Label>("note", place).caption = {row.meaning, Skin::Dark(Skin::Note, Align::Left, Skin::Quiet)};
        const std::string now = ServiceSettings::Get(row.key);
        // A setting without a list of choices takes free text; one with choices gets a button that
        // steps through them.
        if (row.choices.empty()) {
            Field& field = line.Add<Field>("input", value, "-");
            field.SetText(now);
            field.onEnter = [key = row.key](const std::string& text) { ServiceSettings::Set(key, text); };
            continue;
        }
        // An empty choice is shown as "usual", but Set still gets the empty text.
        const auto name = [](const std::string& choice) { return choice.empty() ? std::string("usual") : choice; };
        PushButton& button = line.Add<PushButton>("btn_Next", value, Look::Sky, name(now), 30);
        button.onClick = [&button, row, name] {
            // The value is read again at each tap, so a change made elsewhere is followed. With
            // choices a, b, c a tap on b gives c, and one on c gives a. A value that is not in the
            // list also leads to the first.
            const auto at = std::ranges::find(row.choices, ServiceSettings::Get(row.key));
            const std::string next = at == row.choices.end() || at + 1 == row.choices.end() ? row.choices[0] : at[1];
            ServiceSettings::Set(row.key, next);
            button.SetText(name(next));
        };
    }
    grid.Reposition();
}

// The last messages, the newest below.
class Heard : public Label {
public:
    void Awake() override {
        caption.style = Skin::Dark(Skin::Note, Align::Left);
        TarvoSdkListener::OnMessage->Connect(*this, [this](const std::string& message, const std::string& text) {
            // Long texts are cut to their first 60 bytes, so a large answer can't fill the list.
            lines.push_back(message + " " + text.substr(0, 60));
            // Nine lines stay; the tenth pushes out the oldest.
            if (lines.size() > 9) lines.pop_front();
            std::string all;
            for (const std::string& line : lines) all += line + "\n";
            SetText(all);
        });
    }

private:
    std::deque<std::string> lines;
};

void AddQuestions(Widget& container, Rect room) {
    struct Row {
        const char *name, *text;
        void (*ask)(TarvoSdk&);
    };
    // The lambdas capture nothing and so turn into plain function pointers, which lets the table
    // be constexpr.
    constexpr Row rows[] = {
        {"btn_Film", "Film", [](TarvoSdk& sdk) { sdk.ShowRewardAd("Tester", 1); }},
        {"btn_Buy", "Buy", [](TarvoSdk& sdk) { sdk.PayWithPayload2(2, "Gems2", "Tester"); }},
        {"btn_Orders", "Open orders", [](TarvoSdk& sdk) { sdk.HasPaid(-1); }},
        {"btn_SignIn", "Sign in", [](TarvoSdk& sdk) { sdk.SignIn(); }},
        {"btn_Link", "Link", [](TarvoSdk& sdk) { sdk.SignInWithPlayGames(); }},
        {"btn_Read", "Read", [](TarvoSdk& sdk) { sdk.ReadFirestore("player_data"); }},
    };
    const std::vector<Rect> lines = room.CutTop(168, 16).Rows(2, 12);
    for (std::size_t i = 0; i < std::size(rows); ++i) {
        const Rect place = lines[i / 3].Columns(3, 12)[i % 3];
        container.Add<PushButton>(rows[i].name, place, Look::Leaf, rows[i].text, 30).onClick = [ask = rows[i].ask] {
            ask(TarvoSdk::Instance());
        };
    }
    container.Add<Field>("input_Message", room.CutTop(Field::Height, 16), "onGameMessage hello").onEnter =
        [](const std::string& line) {
            // The first space parts the name from its text: "onGameMessage hello" gives
            // "onGameMessage" and "hello". Without a space the whole line is the name. The text
            // then starts at the very end and is empty, where a start beyond the end would make
            // substr throw.
            const std::size_t end = std::min(line.find(' '), line.size());
            TarvoSdkListener::Receive(line.substr(0, end), line.substr(std::min(end + 1, line.size())));
        };
    container.Add<Box>("inset", room, Skin::Style(Look::Inset));
    container.Add<Heard>("label_Heard", room.Inside(24, 16));
}
} // namespace

void BuildServicesPage(Panel& container, Rect room) {
    // Both halves come from the same room, and each helper fills its own without touching the
    // other.
    const std::vector<Rect> halves = room.Columns(2, 30);
    AddSettings(container, halves[0]);
    AddQuestions(container, halves[1]);
}
