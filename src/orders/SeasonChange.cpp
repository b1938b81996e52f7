#include "orders/SeasonChange.h"
#include "board/DrawnObject.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "definitions/SeasonProductManager.h"
#include "engine/Moments.h"
#include "engine/Sequence.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "levels/Level.h"
#include "objects/SeasonCrop.h"
#include "orders/OrderPage.h"
#include "orders/UIPanel_SeasonOrder.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
// Told and given are one, so that the sack comes once, whenever the game ends.
void GiveSeeds() {
    SeasonChange::Instance().lastOrderTipTime = TimerService::UtcNow();
    const Rewards::Granted sent = Rewards::Send({{SeasonSeeds, 1}}, EnumEconEarnType::UI_COLLECT);
    Commit();
    // Together with other things it comes without a word: he has just seen it, and they have words of their own.
    if (!UIPanel_Tip_AirBalloon::IsAwaited()) UIPanel_Tip_AirBalloon::Tell(sent, true);
}
void OfferSeeds() {
    UIPanel_SeasonOrder_Recipe::Open();
    UIManager::AddActionAfterUI(GiveSeeds);
}
// From now on the seasons rule here.
void ReachLevel() {
    constexpr int first = 13;
    constexpr float untilTold = 5;
    if (PlayerLevel() != first) return;
    OrderPage::CheckOrderPagesFromData();
    for (const Ref<SeasonCrop>& crop : DrawnObject::GetAllParts<SeasonCrop>()) crop->SeasonCropChange();
    if (const Ref<Level> level = Level::Current()) Tweens::After(*level, untilTold, SeasonChange::ShowSeasonChange);
}
} // namespace

bool SeasonChange::CanShowSeasonOrderTips() {
    constexpr double longest = 93 * 86400.;
    const DateTime last = Instance().lastOrderTipTime;
    const double since = TimerService::UtcNow() - last; // below 0 where a clock that was ahead told the next one
    return SeasonProductManager::RulesHere() &&
           ((since > 0 && GetSeason(last) != GetSeason()) || std::abs(since) > longest);
}
void SeasonChange::ShowSeasonChange() {
    if (!CanShowSeasonOrderTips()) return;
    for (void (*const show)() : {UIPanel_SeasonOrder::Open, OfferSeeds})
        Popups::Ask("season", [show] {
            if (!CanShowSeasonOrderTips()) return false;
            show();
            return true;
        });
}

std::string SeasonChange::NameOf(Season season) {
    constexpr const char* names[] = {"spring", "summer", "autumn", "winter"};
    return Say(std::string("window.name.") + names[int(season)]);
}
std::string SeasonChange::TitleOf(Season season) {
    return Say("SeasonsEvent/Tips" + std::to_string(int(season) + 1));
}

void SeasonChange::Install() {
    Moments::Enter("area entry", "season", ShowSeasonChange);
    Moments::Enter("level-up", "orders", ReachLevel);
    TimerSystem::Instance().RefreshOnNextDay.Connect([] {
        OrderPage::CheckOrderPagesFromData();
        ShowSeasonChange();
    });
}
