/*
 * Ties the player's state to the services for analytics and messages, and translates enum values
 * into the words that reports use. Install only leaves callbacks behind; each reads level,
 * currencies or waiting time when it is called, so the services get the values of that moment. The
 * other functions don't depend on Install.
 */
#include "definitions/Reports.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/Catalogue.h"
#include "definitions/EconTypes.h"
#include "engine/Moments.h"
#include "foundation/EnumNames.h"
#include "persistence/Player.h"

namespace {
// A value that isn't in the list goes out under its enumerator's own name, so a new one is still
// reported. E is deduced from the first argument alone; the nested braces take no part in it.
template <class E> std::string NameOf(E value, std::initializer_list<std::pair<E, const char*>> names) {
    for (const auto& [one, name] : names)
        if (one == value) return name;
    return std::string(EnumNames<E>::Of(value));
}
} // namespace

std::string Reports::ConvertEarnType(EnumEconEarnType earned) {
    using enum EnumEconEarnType;
    return NameOf(earned, {{COLLECT, "collect"},
                           {IAP, "iap"},
                           {DAILY, "daily"},
                           {TIME_PASS, "time_pass"},
                           {BUY_ENERGY, "buy_energy"},
                           {BUY_COIN, "buy_coin"},
                           {REWARDED, "rewarded"}});
}
std::string Reports::ConvertSpendType(EnumEconSpendType spent) {
    using enum EnumEconSpendType;
    // The list is needed where a report's word isn't the enumerator's: BOOSTER_PURCHASE goes out
    // as "booster".
    return NameOf(spent, {{UNLOCK, "unlock"},
                          {BUY_ENERGY, "buy_energy"},
                          {BUY_COIN, "buy_coin"},
                          {BUY_ITEM, "buy_item"},
                          {BUY_TIME, "buy_time"},
                          {BOOSTER_PURCHASE, "booster"},
                          {SKIP_GOAL, "skip_goal"}});
}
std::pair<std::string, int> Reports::getCurrencyStrValue(CurrencyID id) {
    // Emblems are reported as coins and Premium as gems, the same pairing that Install uses for
    // the player's figures.
    constexpr std::pair<CurrencyID, const char*> names[] = {{CurrencyID::Emblems, "coin"},
                                                            {CurrencyID::Premium, "gem"},
                                                            {CurrencyID::Energy, "energy"},
                                                            {CurrencyID::MagicWand, "magicwand"},
                                                            {CurrencyID::EventEnergy, "eventenergy"}};
    for (const auto& [one, name] : names)
        if (one == id) return {name, Currencies::GetCurrencyAmount(id)};
    // A currency outside the table gets an empty name and 0, which says nothing about how much the
    // player has.
    return {id == CurrencyID::LevelKey ? "key" : "", 0}; // keys aren't counted here
}
// Appends the same four fields with or without a pack, so the shape of a report doesn't change;
// only the values tell the two cases apart. Fields already in the list stay as they are.
void Reports::addPackFields(AnalyticsUtils::Pairs& pairs, const PremiumCurrencyPackDefinition* pack) {
    // Spaces are taken out: "Gem Pack 1" becomes "GemPack1".
    pairs.emplace_back("item", pack ? Text::Replace(pack->DebugAnalyticsStoreItemName, " ", "") : "");
    pairs.emplace_back("item_level", pack ? "0" : "-1");
    pairs.emplace_back("item_fid", pack ? "PremiumCurrencyPack" : "");
    pairs.emplace_back("item_iid", "-1");
}

void Reports::Install() {
    QZAnalyticsHelper::Player.Answer([]() -> std::optional<PlayerFigures> {
        const QZUserModel::Player& player = QZUserModel::Player::Instance();
        // Without an Id it answers with no figures at all, rather than with zeros that would look
        // like a real player's.
        if (player.Id.empty()) return {};
        return PlayerFigures{.id = player.Id,
                             .level = player.curentLevel,
                             .experience = player.curentExperience,
                             .energy = Currencies::GetCurrencyAmount(CurrencyID::Energy),
                             .gems = Currencies::GetCurrencyAmount(CurrencyID::Premium),
                             .coins = Currencies::GetCurrencyAmount(CurrencyID::Emblems)};
    });
    // The level is read when the moment comes, not when this is entered.
    Moments::Enter("level-up", "analytics", [] { QZAnalyticsHelper::OnLevelUp(PlayerLevel()); });
    Currencies::OnCantAfford->Connect([](CurrencyID id) {
        // A currency that isn't listed here causes no event. Stone has one, though
        // getCurrencyStrValue has no name for it.
        constexpr std::pair<CurrencyID, const char*> events[] = {{CurrencyID::Emblems, "ia_coins_lack"},
                                                                 {CurrencyID::Stone, "ia_stone_lack"},
                                                                 {CurrencyID::Premium, "ia_gems_lack"},
                                                                 {CurrencyID::Energy, "ia_energy_lack"},
                                                                 {CurrencyID::EventEnergy, "ia_eventenergy_lack"}};
        for (const auto& [one, event] : events)
            if (one == id) QZAnalyticsHelper::AdjustEventTrack(event);
    });
    UPushNotification::OnLeave->Connect([] {
        const int seconds = Currencies::GetEnergyToFullTime();
        // A short wait isn't worth a message: 15 seconds give none, 16 do. The time is worked out
        // anew at each leaving, since energy may have been spent or gained in between.
        if (seconds > 15) UPushNotification::AddMessage(PushMessageID::EnergyFull, "energy", TimeStamp(seconds));
    });
}
