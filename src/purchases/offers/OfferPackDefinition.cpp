/*
 * Fills offers from the sheet, lets the server's document change them, and turns one into the pack
 * that the store sells. One table of columns serves both Read and TryOverrideData, so the two
 * agree on which field is meant. The document is kept, because Apply runs both when it arrives and
 * after the sheet has loaded, whichever comes first.
 */
#include "purchases/offers/OfferPackDefinition.h"
#include "foundation/Clock.h"
#include "foundation/PartOf.h"

using Offer = OfferPackDefinition;

// How the sheet calls it, and how the server does.
struct Offer::Column {
    // A null remote name means that the server can't change that column, as with Uid and PayID. Of
    // text and number just one is set, and a null text sends the reader to number.
    const char *name, *remote;
    std::string Offer::* text;
    int Offer::* number = nullptr;
};
const Offer::Column Offer::columns[] = {
    {"Uid", nullptr, &Offer::Uid},
    {"PayID", nullptr, &Offer::PayID},
    {"Field", "field", &Offer::Field},
    {"Key - Name", "name", &Offer::KeyName},
    {"Key - Main", "main", &Offer::KeyMain},
    {"OfferIcon", "icon", &Offer::OfferIcon},
    {"Hero", "hero", &Offer::Hero},
    {"GooglePlayID", "googleId", &Offer::GooglePlayID},
    {"SaleDef_Type", "sale_type", &Offer::SaleDef_Type},
    {"SaleDef_Value", "sale_value", &Offer::SaleDef_Value},
    {"Limit", "limit", nullptr, &Offer::Limit},
    {"Duration", "duration", nullptr, &Offer::Duration},
};

namespace {
// What is no reward is left out.
void AddReward(std::vector<GiftReward>& rewards, const std::string& text) {
    // A reward with a number of 0 or less is dropped as well, so the list may be shorter than the
    // columns it came from.
    if (GiftReward reward = DefinitionUtils::SplitGiftReward(text); reward && reward.Num > 0)
        rewards.push_back(std::move(reward));
}
} // namespace
void Offer::Read(const SheetRow& cell) {
    for (const Column& column : columns)
        if (column.text)
            cell(column.name, this->*column.text);
        else
            cell(column.name, this->*column.number);
    for (int i = 1; i <= 6; ++i) AddReward(Rewards, cell.GetString("Rewards_" + std::to_string(i)));
    // Conditions keep their places, unlike rewards, because the server changes them by number.
    for (std::size_t i = 0; i < conditions.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        cell("Conditions_Name_" + number, conditions[i].first);
        cell("Conditions_Target_" + number, conditions[i].second);
    }
}
void Offer::AfterLoad() {
    OfferOverride::Apply();
}
void Offer::TryOverrideData(const Json& changes) {
    for (const Column& column : columns) {
        // A key that the server doesn't send leaves the value of the sheet.
        const Json* value = column.remote ? changes.Find(column.remote) : nullptr;
        if (!value) continue;
        if (column.text)
            this->*column.text = value->ToText();
        else
            this->*column.number = ConvertExtensions::Int(value->ToText());
    }
    // Tells "no reward was sent" from "none of those sent is any good". With reward_1 alone, the
    // whole list of up to six is replaced by that one; if it can't be read, the list becomes
    // empty.
    std::optional<std::vector<GiftReward>> rewards;
    for (const char* name : {"reward_1", "reward_2", "reward_3"}) {
        const Json* value = changes.Find(name);
        if (!value) continue;
        if (!rewards) rewards.emplace();
        AddReward(*rewards, value->ToText());
    }
    if (rewards) Rewards = std::move(*rewards);
    for (std::size_t i = 0; i < conditions.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        // Name and target fall back separately: "name1" without "target1" changes the name and
        // keeps the old target.
        conditions[i].first = changes.GetString("name" + number, conditions[i].first);
        conditions[i].second = changes.GetString("target" + number, conditions[i].second);
    }
}

// What stands after "Weekly" is not asked.
std::span<const Conditions::Pair> Offer::GetConditions() const {
    // Weekly itself is still asked: of Buy, Weekly, Piece the first two are returned. Without it
    // the span covers all four places, unused ones too.
    const auto weekly = std::ranges::find(conditions, "Weekly", &Conditions::Pair::first);
    return {conditions.begin(), weekly == conditions.end() ? weekly : weekly + 1};
}
bool Offer::HasCondition(std::string_view name, std::string_view target) const {
    // Looks through all four places, also those that GetConditions cuts off.
    return std::ranges::any_of(conditions, [&](const auto& one) { return one.first == name && one.second == target; });
}

PremiumCurrencyPackDefinition Offer::PremiumPackDefinition() const {
    using Pack = PremiumCurrencyPackDefinition;
    const std::string saveID = "offerpack_" + Uid;
    // A pack already known by this save ID is returned as it stands, with its own goods and not
    // these Rewards.
    if (const Pack* known = Pack::GetPackBySaveID(saveID)) return *known;
    Pack pack{.SaveID = saveID, .OrvelID = PayID, .BundleItems = Rewards};
    // The product found by GooglePlayID only helps out where the sheet gives no PayID.
    if (const Pack* product = Pack::GetPackByGooglePlayID(GooglePlayID); product && PayID.empty())
        pack.OrvelID = product->OrvelID;
    pack.TakeCost();
    return pack;
}

// ---- The server

void OfferOverride::Parse(const Json& document) {
    Instance().document = document;
    Apply();
}
void OfferOverride::Apply() {
    const Json& document = Instance().document;
    const DateTime now = TimerService::UtcNow();
    const auto begin = DateTime::Parse(document.GetString("active_time")),
               end = DateTime::Parse(document.GetString("end_time"));
    // A date that is missing leaves its side open, and both limits belong to the time: at exactly
    // end_time the changes still apply.
    if ((begin && now < *begin) || (end && now > *end)) return;
    const auto change = [](const std::string& id, const std::function<void(Offer&)>& how) {
        const Offer* known = Table<Offer>::Find(id);
        if (!known) return;
        // Rows are changed as a copy and put back whole. An ID that the table doesn't have is
        // passed over.
        Offer changed = *known;
        how(changed);
        Table<Offer>::Replace(std::move(changed));
    };
    // Packs taken out come first; an override of the same one then starts from the replaced row
    // and doesn't touch isDeleted.
    for (const Json& id : PartOf(document, "deletepack").Items())
        change(id.ToText(), [](Offer& offer) { offer.isDeleted = true; });
    for (const Json& changes : PartOf(document, "override").Items())
        change(changes.GetString("Uid"), [&](Offer& offer) { offer.TryOverrideData(changes); });
}
