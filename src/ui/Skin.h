#pragma once
#include "engine/Canvas.h"

// The faces of the game's boxes, and the colours that go with them.
enum class Look : std::uint8_t {
    // Buttons, by what they do: go, collect, free · a price in coins · neutral, waiting time · premium, passes ·
    // close, delete · not possible now.
    Leaf,
    Sun,
    Sky,
    Grape,
    Coral,
    Off,
    // What things lie on: cards are plain, ready, premium or locked.
    Window,
    Inset,
    Card,
    CardGold,
    CardPass,
    CardOff,
    Bubble,
    Tip,
    Field,
    Pill,
    Well,
    Round,
    Tab,
    TabOn,
    Dot,
    Count
};

// The look of every screen: its colours, its measures, and the one box that all parts are made of. Measures are in
// units of a screen 1080 high.
class Skin {
public:
    // Heights of letters. Tiny is for dark plates only.
    static constexpr float Tiny = 22, Note = 24, Body = 28, Value = 32, Speech = 38, Heading = 50, Prize = 64;
    // Room inside a pair, between tabs, between cards, inside a window, to the edge of the screen.
    static constexpr float Pair = 8, Tabs = 12, Cards = 20, Padding = 36, Edge = 28;

    static constexpr Colour Ink = Rgb(0x5A3426), Quiet = Rgb(0x7A5039), Faint = Rgb(0x8E8174), White = Rgb(0xFFFFFF);
    // Over the scene behind a panel; the deeper one behind rewards.
    static constexpr Colour Veil = Rgb(0x10305C, 0.45f), DeepVeil = Rgb(0x10305C, 0.62f);

    // How much wider than 16:9 the screen is: so much wider are windows, and whoever holds a phone reads larger notes.
    static float Widening();

    static const BoxStyle& Style(Look look);
    // What fills a bar, in the colours of a button.
    static const BoxStyle& Filling(Look button);

    // On light faces.
    static TextStyle Dark(float size, TextStyle::Align align = TextStyle::Align::Centre, Colour colour = Ink);
    // On coloured faces, with a rim in the face's dark colour; over the map the rim is Ink.
    static TextStyle Light(float size, Look on, TextStyle::Align align = TextStyle::Align::Centre);
    static TextStyle OverMap(float size, TextStyle::Align align = TextStyle::Align::Centre);
    // In dark plates.
    static TextStyle Plain(float size, Colour colour = White);
};
