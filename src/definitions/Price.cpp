/*
 * Parses prices, charges those that are in a currency, and works out the crystals for skipping a
 * wait. Both Charge methods go through IsCharge, so nothing is taken unless the price can be paid.
 */
#include "definitions/Price.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/RewardItem.h"

PrefabItem::PrefabItem(std::string_view cell) {
    const RewardItem read(cell);
    // An unreadable "abc" is kept as one "?abc", while an empty cell leaves the price at its
    // defaults.
    if (CanRead(cell))
        *this = {read.PrefabName, read.Num};
    else if (!cell.empty())
        *this = {"?" + std::string(cell), 1};
}
bool PrefabItem::CanRead(std::string_view cell) {
    return RewardItem::CanRead(cell);
}

bool PrefabItem::IsCharge() const {
    const CurrencyID currency = UIHelper::GetCurrencyIDByString(name);
    // Goods that are no currency fail before the purse is asked.
    return currency != CurrencyID::NONE && num >= 0 && Currencies::CanAffordOrTip(currency, num);
}

bool PrefabItem::Charge(EnumEconSpendType spent, const MatchObjectDefinition* source) const {
    if (!IsCharge()) return false;
    Currencies::Charge(UIHelper::GetCurrencyIDByString(name), num, spent, source);
    return true;
}

bool PrefabItem::Charge() const {
    return Charge(EnumEconSpendType::BUY_ITEM);
}

int UIUtils::GetSkipTimeCrystal(int secondsLeft) {
    // Integer division throughout: 31 seconds cost 0 - 0 + 1 = 1, and 600 cost 10 - 3 + 1 = 8.
    return secondsLeft <= 30 ? 0 : secondsLeft / 60 - secondsLeft / 180 + 1;
}
int UIUtils::GetSkipTimeCrystal(const TimeStamp& end) {
    return GetSkipTimeCrystal(end.SecondsLeft());
}
std::string UIUtils::GetCurrencyOrPrefabIconName(const std::string& name) {
    const CurrencyID currency = UIHelper::GetCurrencyIDByString(name);
    return currency == CurrencyID::NONE ? name : std::string(UIGlobal::GetCurrencyPrefabByCurrencyID(currency));
}
