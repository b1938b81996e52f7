/*
 * Takes the player's "messages" as SnapMessageSystem hands them over and gives what lies there to
 * the garden, then takes it out of the cloud. Apply keeps a strict order: it notes the gift under
 * Given, lets SnapData give it, commits both together, and confirms to the cloud last. If the
 * confirmation is lost and the same gift arrives again, the note matches, so that it is confirmed
 * once more but not given twice. The note goes when "snap" is no longer set, and the next gift
 * counts as new even if it is equal.
 */
#include "cloud/Snap_Message.h"
#include "bridge/SnapMessageSystem.h"
#include "cloud/LetterBox.h"
#include "cloud/ServerManager.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/ReadGoods.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"
#include "foundation/PartOf.h"
#include "persistence/Claims.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"

namespace {
// What this garden received last, until the cloud has heard of it: a confirmation may be lost.
constexpr const char* Given = "snap_given";
constexpr const char* Members[] = {"snap",         "add_gem",      "add_gold",        "add_coins",
                                   "add_mana",     "add_stone",    "add_energy",      "add_items",
                                   "retrybilling", "retrypayload", "first_login_time"};
// Other messages may lie beside it, and come and go.
Json GiftIn(const Json& messages) {
    Json gift{Json::Object()};
    // Null members are left out, so one that was nulled and one that was never there make equal
    // gifts when Apply compares them.
    for (const char* member : Members)
        if (const Json* value = messages.Find(member); value && !value->IsNull()) gift.Set(member, *value);
    return gift;
}

void GiveMoney(const std::string& name, int amount) {
    // An amount of 0 does nothing. With 50 the reward path is taken; with -50 the currency is
    // credited with -50 directly, which takes it away.
    if (amount > 0)
        Rewards::Grant({{name, amount}}, EnumEconEarnType::SNAP);
    else if (amount < 0) // it was too much
        Currencies::Credit(UIHelper::GetCurrencyIDByString(name), amount, true, EnumEconEarnType::SNAP);
}
void SendItems(const Json& items) {
    Json goods{Json::List()};
    // Each item is a copy, since "name" is added to it while the messages have to stay as they
    // came.
    for (Json item : items.Items()) {
        item.Set("name", item["item"]);
        goods.Add(std::move(item));
    }
    for (RewardItem& item : ReadGoods(goods)) {
        if (!item.Target) item.Target = RewardTargetType::Garden;
        if (Rewards::IsKnown(item.PrefabName)) Rewards::Owe(item);
    }
}
void RepeatPurchase(const Json& data) {
    const int payID = ConvertExtensions::Int(data["retrybilling"].ToText());
    const std::string payload = data.GetString("retrypayload");
    // The payload only matters beside "retrybilling": SnapData doesn't come here for
    // "retrypayload" alone.
    if (payload.empty())
        Billing::GiveBilling_Mail(payID);
    else
        Billing::GiveBillingWithPayload_Email(payID, payload);
}
void SetFirstSession(const Json& text) {
    // A text that is no date leaves FirstSession as it was.
    if (const auto time = DateTime::Parse(text.ToText())) InnerMetrics::Instance().FirstSession = TimeStamp(*time);
}
} // namespace

// What is given must be seen and saved; while another garden comes, neither is.
void Snap_Message::Apply(const Json& messages) {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    // Leaving here neither gives nor confirms, so the gift stays in the cloud until a later look
    // finds the garden ready.
    if (Game::State() != GameStateID::InLevel || !Game::StartsAgainIn().empty() || prefs.SavingHeld() ||
        prefs.HaveErrorNotSave() || !Claims::MayReceive())
        return;
    // Null is kept apart from a missing or false "snap": with null the note under Given stays,
    // while the other two clear it.
    const Json* snap = messages.Find("snap");
    if (snap && snap->IsNull()) return; // the cloud is being told
    if (!messages.GetBool("snap")) {
        if (!prefs.HasKey(Given)) return;
        prefs.ClearKey(Given);
        Commit(); // else the next one would be taken for this one, if it brings as much
        return;
    }
    const Json gift = GiftIn(messages);
    Json given; // older versions of the game kept all that lay there
    if (const std::string kept = prefs.GetString(Given); !kept.empty())
        ConvertExtensions::TryDeserializeObject(kept, given);
    // The note passes through GiftIn too, so that other members kept in it don't make an old gift
    // look new. Noted 5 gems and 5 gems now: nothing is given, only confirmed. Noted 5 and 8 now:
    // all 8 are given, not the difference.
    if (GiftIn(given) != gift) {
        // Held until the end of this block, so that no save has the note without the gift or the
        // gift without the note. It must be released before the Commit below.
        const auto together = prefs.HoldSaving();
        prefs.SetString(Given, gift.Write());
        ServerManager::Played();
        SnapData(gift);
    }
    if (!Commit()) return; // else the next run gives it
    std::vector<std::string> taken;
    // Only members of this gift are taken out; other messages beside it stay.
    for (const auto& [member, value] : gift.Members()) taken.push_back(member);
    SnapMessageSystem::TakeOut(taken, {{"snap", false}}); // by that the server knows
}
void Snap_Message::SnapData(const Json& data) {
    // Two members lead to "coins": add_gold 10 and add_coins 5 in one gift are given one after the
    // other, 15 in all.
    constexpr std::pair<const char*, const char*> money[] = {{"add_gem", "gems"},
                                                             {"add_gold", "coins"},
                                                             {"add_coins", "coins"},
                                                             {"add_mana", "magicwand"},
                                                             {"add_energy", "energy"}};
    // A missing member is passed over, and each that is there runs in a Guarded call of its own.
    const auto with = [&](const char* member, const std::function<void(const Json&)>& give) {
        if (const Json* value = data.Find(member)) Guarded("[Snap_Message]SnapData", [&] { give(*value); });
    };
    for (const auto& [member, name] : money)
        with(member, [&, name = name](const Json& value) { GiveMoney(name, ConvertExtensions::Int(value.ToText())); });
    with("add_stone", [](const Json& value) {
        Currencies::Credit(CurrencyID::Stone, ConvertExtensions::Int(value.ToText()), true, EnumEconEarnType::SNAP);
    });
    with("add_items", [&](const Json&) { SendItems(PartOf(data, "add_items")); });
    with("retrybilling", [&](const Json&) { RepeatPurchase(data); });
    with("first_login_time", SetFirstSession);
}

void Snap_Message::Install() {
    SnapMessageSystem::OnMessages->Connect(Apply);
    // It stays there: his other devices hear of it, too.
    SnapMessageSystem::Listen("mail_message", [](const std::string&, const Json& time) {
        LetterBox::ProgressSnapMessage(DateTime::FromUnixMilliseconds(ConvertExtensions::Long(time.ToText())));
        return false;
    });
    // Apply turns messages away outside a level or while saving is held, so they are looked for
    // again when an area is entered and when it is settled which garden is played.
    Moments::Enter("area entry", "rewards owed", SnapMessageSystem::Look);
    ServerManager::OnSettled->Connect(SnapMessageSystem::Look);
}
