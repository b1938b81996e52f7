#include "definitions/Reports.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/Currencies.h"
#include "engine/Moments.h"
#include "persistence/Player.h"

void Reports::Install() {
    QZAnalyticsHelper::Player.Answer([]() -> std::optional<PlayerFigures> {
        const QZUserModel::Player& player = QZUserModel::Player::Instance();
        if (player.Id.empty()) return {};
        return PlayerFigures{.id = player.Id,
                             .level = player.curentLevel,
                             .experience = player.curentExperience,
                             .energy = Currencies::GetCurrencyAmount(CurrencyID::Energy),
                             .gems = Currencies::GetCurrencyAmount(CurrencyID::Premium),
                             .coins = Currencies::GetCurrencyAmount(CurrencyID::Emblems)};
    });
    Moments::Enter("level-up", "analytics", [] { QZAnalyticsHelper::OnLevelUp(PlayerLevel()); });
    Currencies::OnCantAfford->Connect([](CurrencyID id) {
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
        if (seconds > 15) UPushNotification::AddMessage(PushMessageID::EnergyFull, "energy", TimeStamp(seconds));
    });
}
