/*
 * Puts a film on a shelf of the shop and pays its reward, limited by a count for the day and by a
 * rest after each one. Two saved values carry this: when the rest ends, and how many were watched.
 * The day of the last film isn't saved but reckoned back from the end of the rest, so both values
 * must be changed in the right order.
 */
#include "purchases/shop/ShopFilm.h"
#include "definitions/EconTypes.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "persistence/Prefs.h"
#include "purchases/shop/UIPanel_NewShop.h"
#include "ui/AdManager.h"

namespace {
constexpr const char *RestKey = "shop_ad", *CountKey = "shopad_times";
const Json& Rules() {
    return RemoteConfig::Document("ad_shop_limit");
}
// A missing time, or one below 1, means three hours.
int RestSeconds() {
    const int seconds = Rules().GetInt("time");
    return seconds < 1 ? 10800 : seconds;
}
} // namespace

bool ShopFilm::HasAD() {
    return GameNetConfig::ConfigSetting().GetBool("open_adshop") && Rules().GetInt("num") != 0 &&
           AdManager::CanShowAD_Normal();
}
bool ShopFilm::CanAD() {
    return LastWatchADTimes() < Rules().GetInt("num") && TimerService::UtcNow() >= RestsUntil();
}
std::vector<RewardItem> ShopFilm::GetReward_AD() {
    return ReadGoods(Rules()["items"]);
}

DateTime ShopFilm::RestsUntil() {
    const DateTime end = DateTime::FromUnixSeconds(ConvertExtensions::Long(SaveUtils::GetString(RestKey)));
    // With a rest of three hours at 12:00, a saved end of 20:00 lies beyond 15:00, so a new rest
    // until 15:00 is saved instead. Merely asking can therefore write.
    if (end <= TimerService::UtcNow() + RestSeconds()) return end;
    return BeginRest(); // the clock was wrong when it began, and no rest is longer than that
}
DateTime ShopFilm::BeginRest() {
    const DateTime end = TimerService::UtcNow() + RestSeconds();
    SaveUtils::SetString(RestKey, std::to_string(end.UnixSeconds()));
    return end;
}
int ShopFilm::LastWatchADTimes() {
    // A three-hour rest that ends at 01:00 began at 22:00 the day before, so the saved count no
    // longer holds and today's is 0.
    const DateTime watched = RestsUntil() - RestSeconds();
    return watched.Date() == TimerService::Today() ? SaveUtils::GetInt(CountKey) : 0;
}
void ShopFilm::SaveShopADTime() {
    // The count goes first, because BeginRest moves the last film to today. After 5 films
    // yesterday this saves 1; the other way round it would save 6.
    SaveUtils::SetInt(CountKey, LastWatchADTimes() + 1);
    BeginRest();
}

void ShopFilm::Watch(const Rewards::From& from) {
    AdManager::PlayAd(AdManager::ADTag::PayShop,
                      [from] {
                          Rewards::Send(GetReward_AD(), EnumEconEarnType::ENERGY_SHOP_AD, from);
                          SaveShopADTime();
                          OfferPanel::ShowWhatIsTrue<UIPanel_NewShop>();
                      },
                      {.gives = [] { return CanAD() ? GetReward_AD() : std::vector<RewardItem>(); }});
}
std::vector<Pack> ShopFilm::OnTheShelf() {
    if (!HasAD()) return {};
    Pack film{.name = Say("window.shop.energy.item.ad"), .picture = "Icon_TV", .rewards = GetReward_AD()};
    if (CanAD()) {
        film.button = "<sprite name=icon_AD>" + Say("common.button.ad");
        film.buttonLook = Look::Sky;
        film.takeFrom = Watch;
        film.dot = "!";
    } else {
        film.until = Text::Trim(Say("window.event.workshop.button.refresh", ""));
        // Once the day's films are used up the countdown runs to tomorrow, otherwise to the end of
        // the rest.
        const bool isOver = LastWatchADTimes() >= Rules().GetInt("num"); // for today
        film.time = {.end = isOver ? TimerService::Tomorrow() : RestsUntil(),
                     .atEnd = OfferPanel::ShowWhatIsTrue<UIPanel_NewShop>};
    }
    return {film};
}
void ShopFilm::Install() {
    UIPanel_NewShop::AddShelf("film", {.rank = 10, .packs = OnTheShelf});
}
