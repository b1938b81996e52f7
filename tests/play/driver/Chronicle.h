#pragma once
#include "definitions/CurrencyID.h"
#include "engine/Ref.h"
#include "play/driver/GamePlay.h"

struct RewardTrack;

// What somebody meets in the live game: how many panels come up by themselves, how long he plays until there is
// something new, how far he gets with events and passes, and what he earns and spends his money by.
class Chronicle : public GamePlay::Watcher {
public:
    void RunBegins() override;
    void FrameEnds() override;
    std::string Sum() const;

    // A line of prizes that goes on now.
    struct Track {
        std::string name;
        const RewardTrack* track;
        int points;
    };
    static std::vector<Track> Tracks();

private:
    using Panels = std::vector<std::string>;
    void SeePanels();
    void Learn(const std::string& name);
    void SeeNews();
    void SeeTracks();
    using Waits =
        std::multimap<double, std::string, std::greater<>>; // seconds without anything new, and what ended them
    Waits LongestWaits(const std::string& until) const;
    std::string Money() const;
    struct {
        Panels inARow, inVisit;
        bool wasOpen = false, onPanel = false;
        double touched = -1e9;
    } now;
    Panels mostInARow, mostInVisit; // of a visit only those that don't answer to what he has done

    int frames = 0;
    double last = 0;              // of the clock that goes on while the game is closed
    double played = 0, newAt = 0; // seconds
    std::set<std::string> known;  // things, also of islands that are gone; quests, lands, levels, prizes
    std::size_t told = 0;         // of them, at the last look
    std::string latest;           // the last one
    Waits waits;                  // the longest
    int news = 0;
    struct Way {
        int points = 0, reached = 0, steps = 0;
    };
    std::map<std::string, std::vector<Way>> ways; // each turn of each track
    std::map<CurrencyID, std::map<std::string, int>> earned, spent;
    Living ears; // the run may go on without him
};
