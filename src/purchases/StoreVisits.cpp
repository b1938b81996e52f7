/*
 * Keeps a short list of visits to the store for each product, saves it under one key and tells
 * from it what may still be on its way. Note adds a visit, Answered ends the waiting, and Forget
 * removes it. These go through Changed, which saves first and then raises OnChanged. ToRecord and
 * TakeRecord exchange the same visits with the cloud. InDoubt and NoteNoOrder deal with visits
 * left over from an earlier run.
 */
#include "purchases/StoreVisits.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "purchases/OrderBook.h"
#include "purchases/PayLoadData.h"

namespace {
constexpr const char* Key = "billings_visits";
constexpr std::size_t Most = 4; // of one product

// Only what differs from the usual is written, and Read takes a missing member for the usual
// value: no "answered" means still awaited. The account is left out, since ToRecord uses this too;
// Save adds it.
Json Write(const StoreVisit& visit) {
    Json json = Json::Object{{"payload", visit.payload}, {"time", visit.time.ToString()}};
    if (visit.isDouble) json.Set("double", true);
    if (!visit.turn.empty()) json.Set("turn", visit.turn);
    if (!visit.isAwaited) json.Set("answered", true);
    return json;
}
StoreVisit Read(const Json& saved) {
    return {.payload = saved.GetString("payload"),
            .time = DateTime::Parse(saved.GetString("time")).value_or(DateTime()),
            .isDouble = saved.GetBool("double"),
            .turn = saved.GetString("turn"),
            .account = saved.GetString("account"),
            .isAwaited = !saved.GetBool("answered")};
}
} // namespace

StoreVisits::StoreVisits() {
    Json saved;
    if (!ConvertExtensions::TryDeserializeObject(SaveUtils::GetString(Key), saved)) return;
    for (const auto& [payID, list] : saved.Members())
        for (const Json& visit : list.Items()) {
            visits[ConvertExtensions::Int(payID)].push_back(Read(visit));
            // Read leaves this true, but whatever comes from the save was noted before this start.
            // InDoubt relies on it.
            visits[ConvertExtensions::Int(payID)].back().isOfThisRun = false;
        }
}
void StoreVisits::Changed(int payID) {
    Save();
    OnChanged->Raise(payID);
}
void StoreVisits::Save() const {
    Json::Object all;
    for (const auto& [id, list] : visits) {
        Json::List written;
        for (const StoreVisit& visit : list) {
            written.push_back(Write(visit));
            if (!visit.account.empty()) written.back().Set("account", visit.account);
        }
        // A product whose visits are all forgotten vanishes from the save.
        if (!written.empty()) all.emplace_back(Text::Of(id), Json(std::move(written)));
    }
    SaveUtils::SetString(Key, Json(std::move(all)).Write());
    AutoCommit::Soon();
}

void StoreVisits::Note(int payID, StoreVisit visit) {
    Visits& list = visits[payID];
    list.push_back(std::move(visit));
    // With a fifth visit the oldest goes.
    if (list.size() > Most) list.erase(list.begin());
    // What the store said about open orders was before this visit. Were it kept, IsAwaited would
    // stay false for the new one. It has to go before Changed, whose listeners may ask.
    withoutOrder.erase(payID);
    Changed(payID);
}
const StoreVisit* StoreVisits::Find(int payID, const std::string& payload) const {
    const auto list = visits.find(payID);
    if (list == visits.end()) return nullptr;
    // A readable payload must match exactly, and without a match there is none; only an unreadable
    // one settles for the latest visit.
    const bool isReadable = PayLoadData::Read(payID, payload).has_value();
    for (auto visit = list->second.rbegin(); visit != list->second.rend(); ++visit)
        if (!isReadable || visit->payload == payload) return &*visit;
    return nullptr;
}
void StoreVisits::Forget(int payID, const std::string& payload) {
    const StoreVisit* visit = Find(payID, payload);
    if (!visit) return;
    Visits& list = visits[payID];
    // Find points into this very list, so the distance from its start is the position. The pointer
    // is dead after the erase.
    list.erase(list.begin() + (visit - list.data()));
    Changed(payID);
}
void StoreVisits::Answered(int payID) {
    bool any = false;
    // The exchange stands before any, so it runs for each visit. The other way round, the first
    // awaited one would end the work and the rest would stay awaited.
    for (StoreVisit& visit : visits[payID]) any = std::exchange(visit.isAwaited, false) || any;
    if (any) Changed(payID);
}
bool StoreVisits::IsAwaited(const StoreVisit& visit, double longest) {
    return visit.isAwaited && TimerService::UtcNow() - visit.time < longest && OrderBook::IsMine(visit.account);
}
bool StoreVisits::IsAnyAwaited() const {
    // In seconds, 259200. Here withoutOrder isn't looked at.
    constexpr double days = 3 * 86400;
    return std::ranges::any_of(visits, [](const auto& product) {
        return std::ranges::any_of(product.second, [](auto& visit) { return IsAwaited(visit, days); });
    });
}
bool StoreVisits::IsAwaited(int payID) const {
    constexpr double hour = 3600;
    const auto list = visits.find(payID);
    // Two things end the waiting besides an answer: an hour gone by, or the store's word that
    // there is no open order.
    return list != visits.end() && !withoutOrder.contains(payID) &&
           std::ranges::any_of(list->second, [](auto& visit) { return IsAwaited(visit, hour); });
}
std::vector<int> StoreVisits::InDoubt() const {
    std::vector<int> products;
    for (const auto& [payID, list] : visits)
        if (IsAwaited(payID) && std::ranges::none_of(list, &StoreVisit::isOfThisRun)) products.push_back(payID);
    return products;
}
bool StoreVisits::NoteNoOrder(int payID) {
    // Once it is in withoutOrder, IsAwaited is false and InDoubt no longer names the product, so a
    // second call returns false.
    return Contains(InDoubt(), payID) && withoutOrder.insert(payID).second;
}

Json StoreVisits::ToRecord(int payID) const {
    Json::List list;
    if (const auto found = visits.find(payID); found != visits.end())
        for (const StoreVisit& visit : found->second)
            if (OrderBook::IsMine(visit.account)) list.push_back(Write(visit));
    return Json(std::move(list));
}
Json StoreVisits::ToRecord() const {
    Json::Object all;
    for (const auto& [payID, list] : visits) all.emplace_back(Text::Of(payID), ToRecord(payID));
    return Json(std::move(all));
}
void StoreVisits::TakeRecord(const Json& record) {
    for (const auto& [product, received] : record.Members()) {
        Visits& list = visits[ConvertExtensions::Int(product)];
        for (const Json& one : received.Items()) {
            StoreVisit visit = Read(one);
            // The record doesn't name an account, so its visits get the current one.
            visit.account = OrderBook::Account();
            const auto isSame = [&](const StoreVisit& mine) {
                // Payload and whole second make a visit the same, so taking a record twice adds
                // nothing. What is here already stays as it is.
                return mine.payload == visit.payload && mine.time.UnixSeconds() == visit.time.UnixSeconds();
            };
            if (std::ranges::none_of(list, isSame)) list.push_back(std::move(visit));
        }
        // Received visits were put at the end whatever their age. Sorting brings the latest to the
        // end again, where Find starts, and must come before the cut: of six the two oldest go.
        std::ranges::stable_sort(list, {}, &StoreVisit::time);
        if (list.size() > Most) list.erase(list.begin(), list.end() - Most);
    }
    // Save and not Changed: what came from the cloud raises no OnChanged.
    Save();
}
