#pragma once
#include "engine/Registry.h"
#include "foundation/Clock.h"
#include "hud/PipManager.h"

class Widget;

// What a tap does: a call, or the name of the panel that it opens.
class MainScreenTap {
public:
    MainScreenTap() = default;
    MainScreenTap(const char* panel) : panel(panel) {}
    template <class F>
        requires std::invocable<F&>
    MainScreenTap(F call) : call(std::move(call)) {}
    void operator()() const;
    // False for a panel that nobody has made.
    bool Exists() const;

private:
    std::string panel;
    std::function<void()> call;
};

// The screen over the board. Whatever hangs on it is a row that its feature enters when the game starts:
//     MainScreen::AddIcon({.icon = "icon_Orders",
//                          .name = "btn_Order",
//                          .title = "screen.main.orders",
//                          .place = MainScreen::Place::LowerRight,
//                          .rank = 20,
//                          .dot = OrderPage::Waiting,
//                          .tap = "UIPanel_Orders"});
// The rows are asked once a second. Who knows that something has changed says Refresh().
class MainScreen {
public:
    enum Area : std::uint8_t { Home = 1, Zoo = 2, Event = 4, Neighbours = 8, Everywhere = 15 };
    static Area CurrentArea();
    // Below this width all in the upper corners is smaller.
    static constexpr float NarrowScreen = 1700;
    // "2d 5h", as it stands below icons.
    static std::string TimeLeft(double seconds);

    // Where it hangs. Each line begins in its corner.
    enum class Place : std::uint8_t {
        UpperLeft,  // a row: the level
        UpperRight, // a row: settings, counters
        Right,      // a column below the counters: what comes and goes, each with its time
        LowerRight, // a row: what the player uses all the time, with its name
        LowerLeft,  // a row: travel, tools, what he does today
        Left,       // a column below the level: what people ask for
        Count
    };
    // The ranks of what comes and goes begin here: what is played for some days, what is sold meanwhile, and what will
    // be there tomorrow too. Where there is no room for all, a dot lifts an icon by one kind. Of what is sold only the
    // first one is in sight; the others lie together on the shelf.
    static constexpr int Events = 100, Sales = 200, Always = 300;
    struct Icon {
        std::string icon;                    // its picture
        std::string name;                    // of the widget, of its dot, and as a target of flights
        std::string title;                   // a term
        std::function<std::string()> called; // in place of it, where that changes
        std::string word;                    // a short term: below what comes and goes, whose title is on the shelf
        Place place = Place::Right;
        int rank = 100; // the lowest hangs in the corner
        int area = Home;
        std::function<bool()> open;                    // whether it is there now; none: always
        std::function<std::optional<DateTime>()> ends; // the time until then stands below it
        std::function<std::string()> count;            // stands there instead: "3/8"
        PipTest dot;
        MainScreenTap tap;
        // Something else than a round button: makes a widget of that name, as large as it likes.
        std::function<Widget&(Widget& parent, const std::string& name)> make;
    };
    static void AddIcon(Icon icon);
    // In the player's language; empty when it has none.
    static std::string NameOf(const Icon& icon);
    // What stands below its picture.
    static std::string WordOf(const Icon& icon);
    // Whether it belongs onto the screen now. One that can't tell doesn't.
    static bool IsOpen(const Icon& icon);
    static std::vector<const Icon*> IconsOf(Place place); // sorted

    // In the next frame.
    static void Refresh() { *isDirty = true; }
    static bool TakeDirty() { return std::exchange(*isDirty, false); }

private:
    inline static const Registry<Icon> icons{"icons of the main screen"};
    inline static PerRun<bool> isDirty;
};
