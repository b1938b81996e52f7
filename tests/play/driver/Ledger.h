#pragma once
#include "definitions/CurrencyID.h"
#include "play/driver/GamePlay.h"

// Keeps books of what the player owns, and hears from the game why it changes. Whatever changes without a cause, is
// lost or comes out of nothing is told as an error of the game. When the process was killed, or he goes on with another
// device, all must be as it was at the last commit: money, things, quests, prizes and purchases of one moment.
class Ledger : public GamePlay::Watcher {
public:
    explicit Ledger(const GamePlay& play) : play(play) {}
    void RunBegins() override;
    void FrameEnds() override;

private:
    using Things = std::map<std::string, int>;
    struct Prizes {
        int points = 0;
        std::set<std::string> taken;
    };
    struct Turn { // of an event: with each its island begins anew
        std::string key;
        DateTime end;
        Things worth; // what lies there and goes home then
    };
    struct Books {
        std::map<CurrencyID, std::int64_t> money;
        std::int64_t experience = 0;         // since his first day
        std::map<std::string, Things> areas; // as he left them, with what lies inside of things
        std::map<std::string, Turn> turns;   // of the events there
        Things inside;                       // of them, in the last one
        Things owed;
        std::set<std::string> quests;         // done
        std::map<std::string, Prizes> prizes; // of each track
        std::set<std::string> orders;         // of the store, that were handed out
        int purchases = 0;                    // so often something was
        void Write();
        void WriteMoney();
        void WriteArea();
        void WriteOwed();
        void WritePrizes();
    };
    void Look();
    void Compare(const Books& now);
    void CompareDevices(const Books& now);
    void CompareThings(const Books& now);
    void EndTurns();
    void ComparePurchases(const Books& now);
    void Hear();
    void Tell(const std::string& what) const;
    const GamePlay& play;

    Books before, saved;
    // Since the last look: what was earned and spent, what was used up or came out of merges.
    std::map<CurrencyID, std::int64_t> flow;
    std::int64_t learnt = 0;
    Things used;
    Things came; // wherever it went, in this frame
    struct Lack {
        int count = 0, looks = 0; // below 0, and since when
    };
    std::map<std::string, std::map<std::string, Lack>> missing; // by areas: what he left on its way is there later
    int lastCause = 0;               // the frame in which something happened that things may come from
    std::map<std::string, int> open; // orders that were paid and not handed out, and for how many looks
    bool wasElsewhere = false;       // on another device, since the last look
    bool isGiven = false;            // something came since the last look
    int frames = 0;
};
