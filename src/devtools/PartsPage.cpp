/*
 * Lays out samples of the interface's parts on one page: a line of buttons at the top, a showcase
 * of cards, counters and letter sizes at the bottom, and between them list rows beside a field,
 * bars and a tip. The values are fixed samples, and none is read from the game. Each helper gets
 * its own rectangle and cuts it up from the edges, so the order of the cuts is the layout. Groups
 * that need a certain width go through Shrunk before their children are placed.
 */
#include "devtools/Pages.h"
#include "ui/Parts.h"
#include "ui/Toast.h"

namespace {
using Align = TextStyle::Align;

// On a narrow screen all that needs this width becomes smaller.
Widget& Shrunk(Widget& widget, float width) {
    // The scale goes on the object and its inverse on the size, so children are laid out in the
    // full width and drawn smaller. With 1360 of a wanted 1700 the scale is 0.8 and the size
    // becomes 1700 again, while the height grows by the same 1.25. A widget that is wide enough
    // keeps scale 1. Take Area() after this call, or it still has the old size.
    const float scale = std::min(1.f, widget.size.x / width);
    widget.GetObject().SetScale(scale);
    widget.size = widget.size * (1 / scale);
    return widget;
}

void AddButtons(Widget& in, const Rect& room) {
    struct Row {
        Look look;
        const char *name, *text;
    };
    // Names and texts are literals, so the taps below may keep the pointer after this table is
    // gone.
    constexpr Row rows[] = {
        {Look::Leaf, "btn_Collect", "Collect"},
        {Look::Sun, "btn_Price", "<sprite name=icon_Coins>450"},
        {Look::Sky, "btn_Refresh", "<sprite name=icon_Crystals>Refresh"},
        {Look::Grape, "btn_Pass", "<sprite name=icon_Pass>Pass"},
        {Look::Coral, "btn_Delete", "Delete"},
        {Look::Off, "btn_Locked", "<sprite name=icon_Lock>Lv 18"},
    };
    const std::vector<Rect> places = room.Columns(int(std::size(rows)), Skin::Cards);
    for (std::size_t i = 0; i < places.size(); ++i)
        in.Add<PushButton>(rows[i].name, places[i], rows[i].look, rows[i].text, 34).onClick = [text = rows[i].name] {
            // A tap shows the button's own name, which tells which one was hit.
            Toast::ShowScreenTipFlyTip(text, InfoTextColorID::Red, UILayer::UITutor);
        };
}

void AddRows(Widget& in, const Rect& room) {
    const char* const rows[][3] = {{"Music", "icon_Mail", "Music"},
                                   {"Notifications", "icon_Settings", "Notifications"},
                                   {"Languages", "icon_Clock", "Русский  简体中文  日本語  한국어"}};
    // The 3 must match the number of rows above, since the index of a place also picks its row.
    const std::vector<Rect> places = room.Rows(3, 16);
    for (std::size_t i = 0; i < places.size(); ++i) {
        ListRow& row = in.Add<ListRow>(rows[i][0], places[i], rows[i][1], rows[i][2]);
        // The controls go by index: a slider on the first row, a switch on the second, nothing on
        // the third. Whoever reorders the rows must change these too.
        if (i == 0) row.AtRight<VolumeSlider>("slider", 290).Set(0.6f);
        if (i == 1) row.AtRight<Switch>("toggle", Switch::Width).Set(true);
    }
}

void AddFieldAndBars(Widget& in, Rect room) {
    Field& field = in.Add<Field>("input", room.CutTop(Field::Height, 32), "Enter a gift code");
    // The same 144 as the width of the OK button below; change both together.
    field.taken = 144;
    field.Add<PushButton>("btn_OK", field.Area().Inside(12, 10).AtRight(144), Look::Leaf, "OK", 30);

    Rect bars = room.CutLeft(room.Width() * 0.55f, 44);
    // The share and the text are given separately and must agree: 40 of 100 is 0.4.
    in.Add<ProgressBar>("bar", bars.CutTop(44, 16), Look::Leaf).Set(0.4f, "40 / 100");
    // The first pair is spelled out so that the type of the list can be deduced; the braces after
    // it then follow.
    for (const auto& [look, value] : {std::pair(Look::Sky, 0.7f), {Look::Sun, 0.25f}, {Look::Grape, 0.55f}})
        in.Add<ProgressBar>("bar", bars.CutTop(34, 16), look).Set(value);

    Pane& tip = in.Add<Pane>("tip", room.CutTop(106, 40), Skin::Style(Look::Tip));
    tip.Add<Label>("label", tip.Area().AtTop(66).Inside(15, 0), "Merge 5, get 2", Skin::Plain(Skin::Body));
    tip.Add<Label>("label_Note", tip.Area().AtBottom(56).Inside(15, 0), "Hold to see the chain",
                   Skin::Plain(Skin::Tiny, Rgb(0xEBCFB2)));
    // The four parts and their gaps add up to 48+20+124+20+50+14+50 = 326, which is why 330 is
    // asked for. A new part needs a larger number here.
    Widget& small = Shrunk(in.Add("small", room.CutTop(52)), 330);
    Rect line = small.Area();
    small.Add<Dot>("dot", line.CutLeft(48, 20), "3");
    small.Add<Plate>("clock", line.CutLeft(124, 20).Middle(124, Plate::Height), "3h 12m");
    small.Add<Sprite>("tick", line.CutLeft(50, 14), "icon_Tick");
    small.Add<Sprite>("lock", line.CutLeft(50), "icon_Lock");
}

void AddShowcase(Widget& container, Rect place) {
    container.Add<Box>("inset", place, Skin::Style(Look::Inset));
    // The columns below take 4×176 for the cards, 190 for the round button, 262 for the counters
    // and 220 for the sizes, 1376 in all. Of 1700 less the inset, some 280 remain for the titles
    // and the bubble of 250.
    Widget& in = Shrunk(container.Add("all", place), 1700);
    Rect room = in.Area().Inside(22, 16);
    // The note is cut off before the columns, so that it runs below all of them.
    in.Add<Label>("label_Note", room.CutBottom(50), "ink on light faces, white with a dark rim on colour",
                  Skin::Dark(26, Align::Left, Skin::Quiet));
    struct Row {
        Look look;
        const char *name, *picture;
    };
    constexpr Row cards[] = {{Look::Card, "card", "B4"},
                             {Look::CardGold, "ready", "CH1_A"},
                             {Look::CardPass, "premium", "CR_A5"},
                             {Look::CardOff, "locked", "A7"}};
    for (const Row& row : cards)
        in.Add<GoodsCard>(row.name, room.CutLeft(160, 16).Moved(0, -4),
                          Goods{.name = row.name, .picture = row.picture, .look = row.look});

    RoundButton& round =
        in.Add<RoundButton>("btn_Market", room.CutLeft(150, 40).Middle(132, 132), "icon_Market", "Market");
    round.SetDot("!");
    Rect counters = room.CutLeft(222, 40);
    counters.CutTop(26);
    in.Add<Counter>("btn_Coins", counters.CutTop(Counter::Height, 26), "icon_Coins").SetText("12,480");
    in.Add<Counter>("btn_Crystals", counters.CutTop(Counter::Height), "icon_Crystals").SetText("320");

    Rect sizes = room.CutLeft(200, 20);
    constexpr std::pair<const char*, float> letters[] = {
        {"24 note", Skin::Note}, {"28 text", Skin::Body}, {"34 button", 34}, {"42 head", 42}};
    for (const auto& [text, size] : letters)
        in.Add<Label>("label", sizes.CutTop(52), text, Skin::Dark(size, Align::Left));
    in.Add<Label>("label", room.CutTop(64), "50 title", Skin::Light(Skin::Heading, Look::Coral));
    in.Add<Label>("label", room.CutTop(84, 8), "64 prize", Skin::Light(Skin::Prize, Look::Sun));
    Pane& bubble = in.Add<Pane>("bubble", room.AtTop(98).Middle(250, 98), Skin::Style(Look::Bubble));
    bubble
        .Add<Label>("label", bubble.Area().Moved(0, 3), "<sprite name=PR_A2> ×3 › <sprite name=PR_A3>", Skin::Dark(26))
        .caption.pictureSize = 2.6f;
}
} // namespace

void BuildPartsPage(Panel& container, Rect room) {
    room = room.Inside(20, 0);
    AddButtons(container, room.CutTop(92, 30));
    // Top and bottom come off before the halves are made, so the halves get the height between
    // them. The showcase is added last but its place is already fixed here.
    const Rect showcase = room.CutBottom(300, 30);
    const std::vector<Rect> halves = room.Columns(2, 40);
    AddRows(container, halves[0]);
    AddFieldAndBars(container, halves[1]);
    AddShowcase(container, showcase);
}
