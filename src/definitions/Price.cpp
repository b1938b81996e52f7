#include "definitions/Price.h"
#include "definitions/Rewards.h"

PrefabItem::PrefabItem(std::string_view cell) {
    RewardItem read(cell);
    name = std::move(read.PrefabName);
    num = read.Num;
}

bool PrefabItem::IsCharge() const {
    const CurrencyID currency = UIHelper::GetCurrencyIDByString(name);
    return currency != CurrencyID::NONE && num >= 0 && Currencies::CanAffordOrTip(currency, num);
}

bool PrefabItem::Charge(EnumEconSpendType spent, const MatchObjectDefinition* source) const {
    if (!IsCharge()) return false;
    Currencies::Charge(UIHelper::GetCurrencyIDByString(name), num, spent, source);
    return true;
}
