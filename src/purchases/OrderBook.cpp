/*
 * Remembers what was bought and whether the player has received it. orders, kept in LocalStore,
 * holds each order under its purchase token; given, kept with the player's progress, holds the
 * tokens whose goods have arrived. Missing compares the two and returns what is still owed to the
 * present account. Give, OnConsumeSuccess and OnConsumeError change an order through Put, which
 * stores, saves and then raises the event. GetConsumeData and SetConsumeData exchange the orders
 * in a second form, the record.
 */
#include "purchases/OrderBook.h"
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkListener.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"

namespace {
constexpr const char *Key = "billings_purchase_token", *Given = "billings_given";

std::string WithOffset(DateTime time) {
    return time.ToGeneralString() + " +00:00";
}
// A date that is missing or can't be read becomes the empty DateTime, which for consumeDate means
// "not consumed yet".
DateTime TimeIn(const Json& record, std::string_view member) {
    return DateTime::Parse(record.GetString(member)).value_or(DateTime());
}
// None for a text that is no JSON object. Its words stay out of the log, as they hold what was bought.
std::optional<Json> ReadObject(const std::string& text) try {
    Json read = Json::Parse(text);
    // Valid JSON of another kind, such as a list, is refused too, since the callers go through its
    // members.
    return read.IsObject() ? std::optional(std::move(read)) : std::nullopt;
} catch (const JsonError&) {
    return {};
}
} // namespace

// Numbers are read by way of their text, so 12 and "12" give the same. A member that ToJson left
// out comes back as its default.
BillingInfo::BillingInfo(const Json& saved)
    : payID(ConvertExtensions::Int(saved["payID"].ToText())),
      orderID(saved.GetString("orderID")),
      purchaseToken(saved.GetString("purchaseToken")),
      payload(saved.GetString("payload")),
      purchaseDate(TimeIn(saved, "purchaseDate")),
      consumeDate(TimeIn(saved, "consumeDate")),
      consumeFail(ConvertExtensions::Int(saved["consumeFail"].ToText())),
      isDouble(saved.GetBool("double")),
      turn(saved.GetString("turn")),
      account(saved.GetString("account")) {}
Json BillingInfo::ToJson() const {
    Json json = Json::Object{{"payID", payID},
                             {"orderID", orderID},
                             {"purchaseToken", purchaseToken},
                             {"payload", payload},
                             {"purchaseDate", WithOffset(purchaseDate)}};
    // From here on members are written only when they differ from the default, which keeps the
    // usual order short.
    if (consumeDate != DateTime()) json.Set("consumeDate", WithOffset(consumeDate));
    if (consumeFail > 0) json.Set("consumeFail", consumeFail);
    if (isDouble) json.Set("double", true);
    if (!turn.empty()) json.Set("turn", turn);
    if (!account.empty()) json.Set("account", account);
    return json;
}
BillingInfo BillingInfo::FromRecord(const std::string& token, const Json& record) {
    BillingInfo order;
    order.payID = ConvertExtensions::Int(record["billId"].ToText());
    order.orderID = record.GetString("orderId");
    // The record doesn't contain its token; it is the key under which the record stood.
    order.purchaseToken = token;
    order.payload = record.GetString("payload");
    order.purchaseDate = TimeIn(record, "sendtime");
    order.consumeDate = TimeIn(record, "consumetime");
    order.consumeFail = ConvertExtensions::Int(record["fail"].ToText());
    order.isDouble = record.GetString("double") == "true";
    order.turn = record.GetString("turn");
    // ToRecord writes no account, so a record that is read belongs to whoever is signed in now.
    order.account = OrderBook::Account();
    return order;
}
Json BillingInfo::ToRecord() const {
    // Numbers and flags go out as text, a payID of 12 as "12" and isDouble as "true", just as
    // FromRecord expects them.
    Json record = Json::Object{
        {"billId", Text::Of(payID)}, {"orderId", orderID}, {"payload", payload}, {"sendtime", purchaseDate.ToString()}};
    if (consumeDate != DateTime()) record.Set("consumetime", consumeDate.ToString());
    if (consumeFail > 0) record.Set("fail", Text::Of(consumeFail));
    if (isDouble) record.Set("double", "true");
    if (!turn.empty()) record.Set("turn", turn);
    return record;
}

// A book that can't be read would let every open order be given again: the one of the last copy is better than none.
OrderBook::OrderBook() {
    LocalStore& store = LocalStore::Instance();
    const std::string text = store.GetString(Key);
    // An empty text is a device without orders so far and not a damaged book, so nothing is
    // repaired.
    if (text.empty() || Read(text)) return;
    Log::Error("The book of orders can't be read; it is set aside.");
    // Read is both the test and the loading: the copy it accepts is already in orders.
    store.Repair(Key, [this](const std::string& copy) { return Read(copy); });
}
bool OrderBook::Read(const std::string& text) {
    const auto book = ReadObject(text);
    if (!book) return false;
    // Filled apart and moved over at the end. If one member is no object the whole text is
    // refused, and orders stays as it was instead of being half replaced.
    std::map<std::string, BillingInfo> read;
    for (const auto& [token, order] : book->Members()) {
        if (!order.IsObject()) return false;
        read.insert_or_assign(token, BillingInfo(order));
    }
    orders = std::move(read);
    return true;
}
void OrderBook::Save() const {
    Json::Object book;
    // The whole book is written anew at each change, not just the order that changed.
    for (const auto& [token, order] : orders) book.emplace_back(token, order.ToJson());
    LocalStore::Instance().SetString(Key, Json(std::move(book)).Write());
    AutoCommit::Soon();
}
// A progress from before there was this list has received all that was bought here.
void OrderBook::LoadGiven() {
    const Json tokens = PlayerDataPrefs::Instance().GetCustomObject(Given);
    for (const Json& token : tokens.Items()) given.insert(token.ToText());
    // No list and an empty list differ: without one, the orders in the book count as given, so
    // that nothing is handed out twice; with an empty one, they are still owed.
    if (!tokens.IsList())
        for (const auto& [token, order] : orders) given.insert(token);
}
void OrderBook::SaveGiven() const {
    PlayerDataPrefs::Instance().SetCustomObject(Given, Json(std::vector(given.begin(), given.end())));
}
void OrderBook::Give(BillingInfo order) {
    // Noted before Put, because Put raises the event, and whoever listens should already find the
    // order given.
    given.insert(order.purchaseToken);
    Put(std::move(order));
}
std::vector<BillingInfo> OrderBook::Missing() {
    // Goes first, so that orders without an owner have their account before IsMine looks at it.
    Claim();
    std::vector<BillingInfo> missing;
    // A payID of 0 names no goods. Such an order arises when a consume answer comes for a token
    // the book doesn't know.
    for (const auto& [token, order] : orders)
        if (order.payID != 0 && !IsGiven(token) && IsMine(order.account)) missing.push_back(order);
    return missing;
}
// What was paid before anybody had signed in belongs to the first who does.
void OrderBook::Claim() {
    const std::string account = Account();
    bool any = false;
    // Without a signed-in account nothing is changed. The book is saved once after the loop, and
    // only if an order found its owner.
    for (auto& [token, order] : orders)
        if (!account.empty() && order.account.empty()) {
            order.account = account;
            any = true;
        }
    if (any) Save();
}
void OrderBook::Put(BillingInfo order) {
    // Stored and saved before the event, so listeners that ask the book find the new state.
    orders.insert_or_assign(order.purchaseToken, order);
    Save();
    OnChangeConsumePurchaseOrder->Raise(order);
}
BillingInfo OrderBook::Get(const std::string& token) const {
    BillingInfo order;
    order.purchaseToken = token;
    // An unknown token gives a fresh order that has just this token, so callers can fill it in and
    // Put it without a test of their own.
    return orders.contains(token) ? orders.at(token) : order;
}

void OrderBook::Install() {
    SavedModules::Add(
        {.key = Given, .saveValues = [] { Instance().SaveGiven(); }, .loadValues = [] { Instance().LoadGiven(); }});
    TarvoSdkListener::OnConsumeSuccess->Connect([](const std::string& token) { Instance().OnConsumeSuccess(token); });
    TarvoSdkListener::OnConsumeError->Connect([](const std::string& answer) { Instance().OnConsumeError(answer); });
}
void OrderBook::OnConsumeSuccess(const std::string& token) {
    unclosed.erase(token);
    BillingInfo order = Get(token);
    order.consumeDate = QZDate::UtcNow();
    Put(std::move(order));
}
void OrderBook::OnConsumeError(const std::string& answer) {
    const auto fields = Text::Split(answer, '|');
    // The answer must have three parts, as in "token|a|b"; the first is the token, and the others
    // are not used.
    if (fields.size() != 3) return;
    BillingInfo order = Get(std::string(fields[0]));
    // A known order that isn't consumed yet goes to unclosed and its failures are not counted. For
    // the rest, an unknown token or an order already consumed, consumeFail rises by one.
    if (orders.contains(order.purchaseToken) && order.consumeDate == DateTime()) { // it is asked again
        unclosed.insert(order.purchaseToken);
        return;
    }
    ++order.consumeFail;
    Put(std::move(order));
}

Json OrderBook::GetConsumeData() {
    Claim();
    Json::Object all;
    for (const auto& [token, order] : orders)
        if (IsMine(order.account)) all.emplace_back(token, order.ToRecord());
    return all;
}
void OrderBook::SetConsumeData(const std::string& json) {
    const auto records = ReadObject(json);
    // An unreadable or empty answer leaves the book alone.
    if (!records || records->Members().empty()) return;
    // A record replaces the order with the same token, and orders that aren't mentioned remain.
    // The map is changed directly and not by Put, so the book is saved once and no event is
    // raised.
    for (const auto& [token, record] : records->Members())
        orders.insert_or_assign(token, BillingInfo::FromRecord(token, record));
    Save();
}
