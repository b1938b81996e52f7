#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include "engine/Signal.h"
#include "foundation/DateTime.h"
#include <map>

// What the player went to the store for.
struct StoreVisit {
    std::string payload; // the pack with its goods, as PayLoadData writes it
    DateTime time;
    bool isDouble = false; // everything counted double then
    std::string turn;      // what his purchase belongs to: a turn of an offer or an event, see PackSeller
    std::string account;   // whose purchase it is; none: that of the first who signs in
    bool isAwaited = true; // the store hasn't refused it, and nothing came yet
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
    // The store said no, or the player did. An order may still come.
    void Refuse(int payID);
    // Something may be on its way that was paid: for this product, or for any.
    bool IsAwaited(int payID) const;
    bool IsAnyAwaited() const;

    // For the cloud's record: those of a product, all, and what another device has noted.
    inline static PerRun<Signal<int>> OnChanged;
    Json ToRecord(int payID) const;
    Json ToRecord() const;
    void TakeRecord(const Json& record);

private:
    using Visits = std::vector<StoreVisit>; // the latest comes last
    void Save() const;
    void Changed(int payID);
    static bool IsAwaited(const StoreVisit& visit);
    std::map<int, Visits> visits;
};
