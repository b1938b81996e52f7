#pragma once
#include "play/driver/Gardener.h"
#include "ui/UIManager.h"
#include <cstdlib>

// The garden of somebody who played for two hours, and then came back three times a day for a month. To play all that
// takes minutes: OLD_GARDEN names a folder in which it stays for the next time.
inline const std::filesystem::path& OldGarden() {
    static const FreshFolder folder;
    [[maybe_unused]] static const bool isMade = [] {
        const char* kept = std::getenv("OLD_GARDEN");
        const auto copy = [](const auto& from, const auto& to) {
            std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
        };
        if (kept && std::filesystem::exists(kept)) {
            copy(kept, folder.path);
            return true;
        }
        GamePlay play("first", 1, folder.path);
        play.stories = true;
        play.Boot();
        Gardener player(play);
        player.Play(120);
        for (int visit = 0; visit < 90; ++visit) player.Visit(8, 5);
        play.Restart();
        if (kept) copy(folder.path, kept);
        return true;
    }();
    return folder.path;
}

// He is back in it, a month later, and nothing covers it. In the week before Christmas everything is live at once.
constexpr std::int64_t SomeDay = 0, BusyDay = 1;
inline std::unique_ptr<GamePlay> ComeToOldGarden(std::int64_t day = SomeDay) {
    auto play = std::make_unique<GamePlay>("first", 1, OldGarden());
    play->Boot();
    play->StayAway(day == BusyDay ? float((DateTime(2026, 12, 17, 12) - TimerService::UtcNow()) / 3600) : 31 * 24);
    for (int quiet = 0; quiet < 70; ++quiet) { // news may come one a minute
        play->Wait(1);
        if (!UIManager::HasUI()) continue;
        play->ClosePanels();
        quiet = 0;
    }
    return play;
}
