/*
 * Shows the clocks, the energy countdown and the state of the save as rows of readings, above two
 * buttons that commit the save. A row of the table carries a function instead of a value, and the
 * Reading is handed that function. The second button also writes the player's data out as text
 * once the commit has returned.
 */
#include "definitions/Currencies.h"
#include "devtools/Pages.h"
#include "foundation/Clock.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/DevPages.h"
#include "ui/Parts.h"

namespace {
// Says "now" both when no time is set and when the countdown is no longer going.
std::string NextEnergy() {
    const auto& next = Currencies::NextEnergyTime();
    return next && next->Going() ? next->GetDisplayStringOfCountdown(true, 3) : "now";
}
std::string Saved() {
    // An unreadable save outranks a store error: the store's text is shown only when
    // HaveErrorNotSave() is false.
    const std::string& problem = LocalStore::Instance().Error();
    if (PlayerDataPrefs::Instance().HaveErrorNotSave()) return "no: something was not read whole";
    return problem.empty() ? "yes" : "no: " + problem;
}
} // namespace

void BuildTimePage(Panel& container, Rect room) {
    struct Row {
        const char *name, *text;
        std::string (*read)();
    };
    // The lambdas capture nothing, so they convert to plain function pointers. The difference
    // between the clocks is rounded, so 2.6 reads as 3.
    constexpr Row rows[] = {
        {"device", "Device", [] { return Clock::UtcNow().ToString(); }},
        {"game", "Game", [] { return TimerService::UtcNow().ToString(); }},
        {"lacks", "Seconds between", [] { return Text::Of(int(std::lround(TimerService::RemoteLocalTimeDelta()))); }},
        {"energy", "Next energy", NextEnergy},
        {"saved", "Saved", Saved},
    };
    const std::vector<Rect> foot = room.CutBottom(84, Skin::Cards).Middle(900, 84).Columns(2, Skin::Cards);
    container.Add<PushButton>("btn_Save", foot[0], Look::Leaf, "Save now").onClick = [] { Commit(); };
    container.Add<PushButton>("btn_Print", foot[1], Look::Sky, "Write as text").onClick = [] {
        Commit();
        MMKVPrefs::PrintSaveDataToFile("player_data", PlayerDataPrefs::Instance().GetServerData().Write());
    };
    const std::vector<Rect> places = room.Rows(int(std::size(rows)), Skin::Pair);
    for (std::size_t i = 0; i < places.size(); ++i) {
        // A copy, because CutLeft takes the label's strip off it and leaves the rest for the
        // reading.
        Rect place = places[i];
        container.Add<Label>("label", place.CutLeft(420, Skin::Cards)).caption = {
            rows[i].text, Skin::Dark(Skin::Value, TextStyle::Align::Right, Skin::Quiet)};
        container.Add<Reading>(rows[i].name, place, rows[i].read).caption.style =
            Skin::Dark(Skin::Value, TextStyle::Align::Left);
    }
}
