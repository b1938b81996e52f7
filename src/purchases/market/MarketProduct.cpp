/*
 * Turns a slot of the market sheet into something that can be bought, both when the slot is filled
 * anew and when it is read back from a save. The constructor, MeetSeason and Restore first choose
 * a Weight_Uid and then call Settle, which drops names that can't be given and derives kind,
 * Amount and Price. A product left without a slot or a name is false as a bool.
 */
#include "purchases/market/MarketProduct.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/Rewards.h"
#include "foundation/RandomUtil.h"
#include "persistence/Player.h"

namespace {
// The slot names nothing: what it sells is drawn.
bool IsDrawn(const MarketDefinition& slot) {
    return slot.Weight_Uid.empty() || slot.Weight_Uid == "Empty";
}
bool IsGood(const std::string& name) {
    return MatchObjectDefinition::ContainsKey(name) || UIHelper::GetCurrencyIDByString(name) != CurrencyID::NONE ||
           Rewards::IsForReceiver(name);
}
} // namespace

MarketProduct::MarketProduct(const MarketDefinition& slot, MarketDraws& draws) : slot(&slot), Capacity(slot.Capacity) {
    if (IsDrawn(slot)) {
        if (const auto* drawn = draws.Draw(slot)) Weight_Uid = drawn->PrefabName;
    } else
        Weight_Uid = ComplexDefinition::TryGetParsePrefabNameSafe(slot.Weight_Uid);
    Settle();
    // Chests of the event come once the player has found one.
    if (slot.Random == RandomType::EventChest && kind && !kind->IsDiscovered()) Weight_Uid.clear();
}

void MarketProduct::MeetSeason() {
    if (slot->Random != RandomType::Season) return;
    Weight_Uid = ComplexDefinition::TryGetParsePrefabNameSafe(slot->Weight_Uid);
    Settle();
}

// What nobody can be given is not sold.
void MarketProduct::Settle() {
    if (!IsGood(Weight_Uid)) Weight_Uid.clear();
    kind = MatchObjectDefinition::GetDefinition(Weight_Uid);
    // A fixed amount in the sheet wins. Else one already in range is kept: with 2 to 5, a saved 3
    // stays 3, while 0 is drawn anew.
    if (slot->Amount != 0)
        Amount = slot->Amount;
    else if (Amount < slot->MinAmout || Amount > slot->MaxAmout)
        Amount = RandomUtil::RandomInt(slot->MinAmout, slot->MaxAmout);
    Price = slot->Price;
    // A drawn thing without a price of its own costs its exchange price for each piece: 20 times 3
    // makes 60. The product is formed in 64 bits and capped, so it can't overflow int.
    if (!Price && IsDrawn(*slot) && kind && kind->ExchangePrice)
        Price = {kind->ExchangePrice.name,
                 int(std::min<std::int64_t>(std::int64_t(kind->ExchangePrice.num) * Amount, INT32_MAX))};
}

// After the sheet has changed, a thing must not be had for the price of another one.
void MarketProduct::Restore(const std::string& id) {
    const auto place = Text::ToWhole<int>(id);
    // Without a good name, a whole number and a slot of that number, the id is kept as text, and
    // Fields writes it out again.
    slot = place && IsGood(Weight_Uid) ? MarketDefinition::GetDefinition(*place) : nullptr;
    if (!slot) {
        unknownSlot = id;
        return;
    }
    const std::string named = IsDrawn(*slot) ? "" : ComplexDefinition::TryGetParsePrefabNameSafe(slot->Weight_Uid);
    // The sheet names another thing now: a seasonal slot takes it over, and another slot is
    // emptied, which makes it false.
    if (IsGood(named) && named != Weight_Uid) Weight_Uid = slot->Random == RandomType::Season ? named : "";
    Capacity = std::clamp(Capacity, 0, slot->Capacity);
    Settle();
}

bool MarketProduct::IsLocked() const {
    return PlayerLevel() < slot->UnlockLevel;
}
