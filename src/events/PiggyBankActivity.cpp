/*
 * Runs the piggy bank that fills with a share of spent energy and is sold by turns. Its rules come
 * from a remote document, or from a tester's own. Turn decides whether the bank is there and
 * empties it when another turn has begun, so it has to be called before the contents are read.
 * Spending arrives through two signals, the first noting the place and the second the amount. A
 * paid order gives the goods it carries and marks the bank as bought only if it belongs to the
 * current turn.
 */
#include "events/PiggyBankActivity.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/EUtils.h"
#include "definitions/Remote.h"
#include "events/PiggyBankEventActivity.h"
#include "events/QZEventManager.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "motion/EffectManager.h"
#include "objects/TimedJob.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/LiveIcon.h"
#include "purchases/PackSeller.h"
#include "ui/UIManager.h"

namespace {
constexpr int OpenLevel = 8;
constexpr const char *IconName = "btn_PiggyBank", *SaveID = "piggybank_Def";

// One of a tester's own, which nothing keeps away.
const PerRun<Json> testers;
const Json& Rules() {
    return testers->IsNull() ? RemoteConfig::Document("piggy_bank") : *testers;
}
void BeginForTesters() {
    constexpr double day = 86400;
    // Lies a day to each side of now, so a turn is running as soon as the command has been given.
    const DateTime now = TimerService::UtcNow();
    *testers = Json::Object{{"start", (now - day).ToString()},
                            {"end", (now + day).ToString()},
                            {"cycleDays", 3},
                            {"multiple", 3},
                            {"energy", 1500},
                            {"payID", "20"},
                            {"price", 2.99}};
}
int Full() {
    // Never below 0. Without a valid amount the bank counts as full at once, and nothing drops in.
    return std::max(0, Rules().GetInt("energy"));
}
} // namespace

std::optional<TimeWindow> PiggyBankActivity::Turn() {
    // A tester's rules skip all conditions; the others need every one of them, from the player's
    // level to being able to buy.
    const bool isThere =
        !testers->IsNull() ||
        (!QZEventManager::IsFirstTime() && PlayerLevel() >= OpenLevel && EUtils::CountMetNeighbours() > 1 &&
         GameNetConfig::ConfigSetting().GetBool("open_piggybank") && Game::CanMakePurchase());
    const DateTime now = TimerService::UtcNow();
    const auto turn = isThere ? TimeWindow::Read(Rules()).At(now) : std::nullopt;
    const DateTime began = TimerService::Past(DateTime::FromUnixSeconds(std::int64_t(emptied)));
    // The time of the last emptying tells to which turn the contents belong. With a turn from 200
    // to 300, a bank emptied at 100 is reset and stamped with now, say 250; at the next call 250
    // lies inside and the contents stay. The stamp also serves as the name of the turn in orders.
    if (turn && (began < turn->start || began >= turn->end)) {
        bank = {};
        emptied = std::uint64_t(now.UnixSeconds());
    }
    return turn;
}

void PiggyBankActivity::Fill(int spent) {
    if (!IsActive()) return;
    // With 10 spent and a multiple of 3, between 27 and 33 drop in. If only 20 still fit, 20 are
    // counted, and the icons that fly show that number and not the full one.
    PiggyBank::Fly(CurrencyID::Energy, bank.Fill(spent, Rules().GetFloat("multiple"), Full()), spentAt);
}
void PiggyBank::Fly(CurrencyID energy, int gained, const Rewards::From& from) {
    constexpr int forAnIcon = 5, mostIcons = 10;
    // 37 gained sends 7 icons, 80 is held at 10 instead of 16, and fewer than 5 sends none, though
    // the energy is counted all the same.
    EffectManager::Fly({.icon = std::string(UIHelper::GetPrefabNameByCurrencyID(energy)),
                        .to = IconName,
                        .count = std::min(mostIcons, gained / forAnIcon),
                        .from = from});
}

// The order holds what was in it. When it comes in a later turn, it takes nothing from that.
bool PiggyBankActivity::Give(PaidPack& pack) {
    const Rewards::Granted granted =
        Rewards::Grant(pack.GoodsToGive(), EnumEconEarnType::PIGGYBANK, {}, RewardTargetType::Garden);
    // Nothing arrived and nothing is owed: the order is not marked as handed out, and the bank
    // stays as it was.
    if (granted.arrived.empty() && granted.owed.empty()) return false;
    pack.isHandedOut = true;
    Turn(); // perhaps another one by now
    // Compared after Turn, which may just have emptied the bank and changed the stamp. An order
    // that names no turn is judged by whether the bank is full now. The "or" keeps a bank that is
    // already bought from being opened again by a late order.
    bank.isBought |= pack.turn.empty() ? bank.energy >= Full() : pack.turn == std::to_string(emptied);
    MainScreen::Refresh();
    UIManager::CloseUIPanel("UIPanel_PiggyBank");
    return true;
}

UIPanel_PiggyBank::Data PiggyBankActivity::Now() {
    // Called first, because it may reset the bank whose contents are read below. Without a turn
    // the end is an empty date.
    const auto turn = Turn();
    return {.currentEnergy = bank.energy,
            .fillFullEnergy = Full(),
            .isBought = bank.isBought,
            .end = turn ? turn->end : DateTime(),
            .pack = {.SaveID = SaveID,
                     .OrvelID = Rules().GetString("payID"),
                     .Cost = Rules().GetFloat("price"),
                     .BundleItems = {{"energy", Full()}}}};
}

void PiggyBankActivity::Install() {
    PiggyBankActivity& my = Instance();
    SavedModules::Add<PiggyBankActivity>("mk_piggyBankEnergy");
    UIManager::Add<UIPanel_PiggyBank>([&my] { return my.Now(); });
    PackSeller::Add("piggy bank", {.owns = PackSeller::Is(SaveID),
                                   .paid = [&my](PaidPack& pack) { return my.Give(pack); },
                                   .turn = [&my](auto&) { return std::to_string(my.emptied); },
                                   .doubles = false});
    // The icon carries the same name that Fly uses as its target; changing only one of them would
    // leave the flying energy without its goal.
    MainScreen::AddIcon({.name = IconName,
                         .title = "window.Piggybank.title",
                         .rank = MainScreen::Sales + 50,
                         .open = [&my] { return my.IsActive(); },
                         .ends =
                             [&my] {
                                 const auto turn = my.Turn();
                                 return turn ? std::optional(turn->end) : std::nullopt;
                             },
                         .tap = "UIPanel_PiggyBank",
                         .make = LiveIcon::Maker("icon_PiggyBank", Scenery::Blossom, [&my] {
                             return float(my.bank.energy) / float(std::max(1, Full()));
                         })});
    // Remembers where a job is being paid for, as the signal for the spending itself has no place
    // in it. A job without an object leaves an empty origin.
    TimedJob::OnPaying->Connect([&my](const TimedJob& job, const PrefabItem&) {
        const Ref<DrawnObject> thing = job.Thing();
        my.spentAt = thing ? Rewards::From(thing->Position2D()) : Rewards::From();
    });
    Currencies::OnSpent->Connect(
        [&my](CurrencyID currency, int amount, EnumEconSpendType, const MatchObjectDefinition*) {
            // Only energy fills this bank, while the event's bank is told of every currency and
            // decides for itself. The place is cleared after each spending, so that a later one
            // without a job doesn't seem to come from the old spot.
            if (currency == CurrencyID::Energy) my.Fill(amount);
            PiggyBankEventActivity::Instance().Fill(currency, amount, my.spentAt);
            my.spentAt = {};
        });
    DevTools::AddCommand("piggybank", "so much energy is in it, or in one of your own", [&my](int energy) {
        if (!my.Turn()) {
            BeginForTesters();
            my.Turn();
        }
        // Set after the second call of Turn, which may empty the bank for the new window and would
        // wipe the amount. It also makes the bank unbought again.
        my.bank = {energy};
        MainScreen::Refresh();
    });
}
