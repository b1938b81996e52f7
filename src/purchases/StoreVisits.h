#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include "engine/Signal.h"
#include "foundation/DateTime.h"
#include <map>
#include <set>

// What the player went to the store for.
struct StoreVisit {
    std::string payload; // the pack with its goods, as PayLoadData writes it
    DateTime time;
    bool isDouble = false;   // everything counted double then
    std::string turn;        // what his purchase belongs to: a turn of an offer or an event, see PackSeller
    std::string account;     // whose purchase it is; none: that of the first who signs in
    bool isAwaited = true;   // the store hasn't answered
    bool isOfThisRun = true; // else the game ended in front of the store's window, or right after
};

// It is written down before the store is asked, and goes online at once. So an order that comes late brings what he was
// promised, also on another device, and when the store has lost what it was given with it.
class StoreVisits : public Singleton<StoreVisits> {
public:
    StoreVisits();

    void Note(int payID, StoreVisit visit);
    // The latest one for that; when the payload says nothing, for that product.
    const StoreVisit* Find(int payID, const std::string& payload) const;
    // Its order was handed out.
    void Forget(int payID, const std::string& payload);
    // Its order is there, or the store said no, or the player did. Nobody waits for it any more.
    void Answered(int payID);
    // Something may be on its way that was paid. For one product only a little while ago, and no longer than the store
    // is in doubt.
    bool IsAnyAwaited() const;
    bool IsAwaited(int payID) const;
    // Whoever closed the game in front of the store's window has bought nothing, and may buy at once. But only the
    // store knows: these products it is to be asked about, and of this one it has no open order. False: that was known.
    std::vector<int> InDoubt() const;
    bool NoteNoOrder(int payID);

    // For the cloud's record: those of a product, all, and what another device has noted.
    inline static PerRun<Signal<int>> OnChanged;
    Json ToRecord(int payID) const;
    Json ToRecord() const;
    void TakeRecord(const Json& record);

private:
    using Visits = std::vector<StoreVisit>; // the latest comes last
    void Save() const;
    void Changed(int payID);
    static bool IsAwaited(const StoreVisit& visit, double longest);
    std::map<int, Visits> visits;
    std::set<int> withoutOrder; // as the store said in this run
};
