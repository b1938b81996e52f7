/*
 * Sends gifts on the wind while their buffs last: a thing in a wave may bring a sack, the end of a
 * wave may bring energy. Both depend on a chance and a daily limit from the remote settings, with
 * the day's count kept on the device. How many sacks a wave brings is drawn once and kept in
 * leftInWave until the wave ends.
 */
#include "events/BuffWind.h"
#include "definitions/Remote.h"
#include "engine/Text.h"
#include "events/BuffEventActivity.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/TimeStamp.h"
#include "levels/WindLoot.h"
#include "persistence/Prefs.h"

namespace {
// How many came today: on this device, under these names.
struct Today {
    const char *count, *day;
    int Count() const {
        // A stored day that is no number is read as 0, a moment long past, so the count is 0.
        const TimeStamp last(Text::ToWhole<std::int64_t>(SaveUtils::GetString(day)).value_or(0));
        return last.IsToday() ? SaveUtils::GetInt(count) : 0;
    }
    void Add() const {
        // Count has to be asked before the new day is written: after 12 yesterday it gives 0 and 1
        // is stored, while the other order would give 13.
        const int now = Count() + 1;
        SaveUtils::SetInt(count, now);
        SaveUtils::SetString(day, std::to_string(TimerService::UtcNow().UnixSeconds()));
    }
};
constexpr Today Energy{"buffEnergy_fly_times", "buffEnergy_fly_next_time"},
    Sacks{"buff_product_times", "buff_product_time"};

void SendEnergy() {
    constexpr const char* rule = "event_buff_floatenergy";
    if (!Game::InAHomeArea() || !BuffEventActivity::IsEnergyInTheWind() ||
        Energy.Count() >= RemoteConfig::Member(rule, "limit", 10) ||
        RandomUtil::RandomFloat() > RemoteConfig::Member(rule, "weight", 0.6f))
        return;
    Energy.Add();
    WindLoot::Send("FlyEnergy_Root", WindLoot::Mark::Arrow);
}

// Some waves bring them, one with each of their first things.
PerLevel<std::optional<int>> leftInWave;
void SendSack() {
    constexpr const char* rule = "event_buff_product_config";
    if (!BuffEventActivity::IsOpen(BuffEventActivity::BuffEventType::Product)) return;
    std::optional<int>& left = *leftInWave;
    // Empty means not drawn yet, 0 that this wave brings none. With 2, the first two things send a
    // sack each and the third finds 0.
    if (!left) {
        const bool comes = RandomUtil::RandomFloat() <= RemoteConfig::Member(rule, "weight", 0.8f);
        left = comes ? RandomUtil::RandomInt(1, std::max(1, RemoteConfig::Member(rule, "limit_per", 2))) : 0;
    }
    if (*left <= 0 || Sacks.Count() >= RemoteConfig::Member(rule, "limit_day", 12)) return;
    --*left;
    Sacks.Add();
    WindLoot::Send("Fly_Product_Root", WindLoot::Mark::GlowAndArrow);
}
} // namespace

void InstallBuffWind() {
    WindLoot::OnThing->Connect(SendSack);
    WindLoot::OnWaveEnds->Connect([] {
        SendEnergy();
        leftInWave->reset();
    });
}
