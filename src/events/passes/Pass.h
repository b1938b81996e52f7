#pragma once
#include "events/TakeTrack.h"
#include "foundation/TimeStamp.h"
#include "persistence/SavedModules.h"
#include "purchases/PackSeller.h"
#include "purchases/TrackPanel.h"
#include "ui/UIManager.h"

// What the garden pass, the pass for levels and the treasure hunt share: a track of prizes, a golden ticket that opens
// its second row, and the panel that shows both. Each says how far the player is, and saves its track.
class Pass {
public:
    using Row = RewardTrack::Row;
    virtual ~Pass() = default;
    RewardTrack track;

    virtual bool IsOpen() const = 0;
    virtual int Points() const = 0;
    int Waiting() const { return IsOpen() ? track.Waiting(Points()) : 0; } // prizes that can be taken: for the dot

    // All that waits is given: money at once, what is for the board by balloon. It is his also when a season is over.
    void TakeAll();
    // That prize was touched.
    virtual void Take(int, Row) { TakeAll(); }

protected:
    struct Names {
        const char *panel, *ticketPanel;
        AfterTaking then = AfterTaking::MakesRoom;
        bool isForEver = false; // there is no next season, in which he could use another ticket
        EnumEconEarnType earned = EnumEconEarnType::REWARDED; // what reports call its money
    };
    explicit Pass(Names names) : names(names) {}
    // What the panel shows beside the track.
    virtual TrackPanel::Data Tell() const = 0;
    virtual void Report(int, Row) {} // that prize was taken
    // It was paid. False: not now.
    virtual bool TakeTicket(const PremiumCurrencyPackDefinition& pack) = 0;
    void Refresh() const; // whoever shows it

    // As streams of passes save moments.
    template <class Archive> static void Seconds(Archive& archive, TimeStamp& moment) {
        std::uint64_t seconds = moment.GetTime();
        archive(seconds);
        moment.SetToTime(seconds);
    }
    void Enter(const std::string& seller, decltype(PackSeller::owns) owns);
    const Names names;

private:
    TrackPanel::Data Now();
};
