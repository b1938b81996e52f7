#include "energy_ads/ScratchCards.h"
#include "board/Board.h"
#include "bridge/UPushNotification.h"
#include "definitions/EconTypes.h"
#include "definitions/LotteryDefinition.h"
#include "definitions/Rewards.h"
#include "definitions/Weighted.h"
#include "energy_ads/LotteryManager.h"
#include "foundation/FogGroupID.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "ui/VibrateSystem.h"

namespace {
constexpr double Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr struct {
    int from, to;
} FreeHours[] = {{8, 10}, {12, 14}, {17, 19}, {21, 23}};
constexpr int CardsADay = 4;
constexpr const char* FirstPrize = "7"; // of the first card

DateTime LocalNow() {
    return Clock::ToLocal(TimerService::UtcNow());
}
const LotteryDefinition* DrawPrize(int turn) {
    WeightDefinitionList prizes;
    for (const LotteryDefinition* row : LotteryDefinition::Lotterys())
        prizes.Add(row->Uid, std::max(0, int(row->Weights[std::size_t(turn)] * 1000)));
    return LotteryDefinition::GetDefinition(prizes.GetRandomElementWeighted());
}
} // namespace

EnergyValueFlop EnergyValueFlop::GetNextFlop(DateTime local) {
    for (const double day : {0., double(Day)})
        for (const auto& [from, to] : FreeHours) {
            const DateTime date = local.Date() + day;
            if (local < date + to * Hour) return {date + from * Hour, date + to * Hour};
        }
    return {local, local}; // on the calendar's last day, which a clock may show
}

// Four are his on each day by UTC, which may begin in the middle of those hours: then another one is there.
std::optional<DateTime> ScratchCards::OpensIn(const EnergyValueFlop& hours) {
    LotteryManager::TryRefresh();
    const ScratchCards& my = Instance();
    const DateTime begin = Clock::ToUtc(hours.from), from = std::max(begin, TimerService::UtcNow());
    const int had = from.Date() > TimerService::Today() ? 0 : my.today;
    const bool isHis = had == 0 || (had < CardsADay && TimerService::Past(my.last) < begin);
    const DateTime opens = isHis ? from : from.Date() + Day;
    return opens < Clock::ToUtc(hours.to) ? std::optional(opens) : std::nullopt;
}
bool ScratchCards::IsCanFlop() {
    if (LotteryManager::IsSecondEnergyThere()) return true;
    const DateTime now = LocalNow();
    const EnergyValueFlop flop = EnergyValueFlop::GetNextFlop(now);
    if (TimerService::IsRemoteTimeDirty() || !flop.IsOpen(now)) return false;
    const auto opens = OpensIn(flop);
    return opens && *opens <= TimerService::UtcNow();
}
DateTime ScratchCards::GetNextTimePoint() {
    constexpr int soon = 9; // cards
    const DateTime now = LocalNow();
    EnergyValueFlop flop = EnergyValueFlop::GetNextFlop(now);
    if (flop.IsOpen(now) && IsCanFlop()) return Clock::ToUtc(flop.to);
    for (int i = 0; i < soon; ++i, flop = EnergyValueFlop::GetNextFlop(flop.to))
        if (const auto opens = OpensIn(flop)) return *opens;
    return Clock::ToUtc(flop.from);
}
const std::vector<ScratchCards::Scratched>& ScratchCards::ScratchedToday() {
    LotteryManager::TryRefresh();
    return Instance().scratched;
}
void ScratchCards::Scratch(int pos, const Rewards::From& from) {
    ScratchCards& my = Instance();
    if (!IsCanFlop() || Contains(ScratchedToday(), pos, &Scratched::pos)) return;
    const LotteryDefinition* prize =
        LotteryManager::TakeSecondEnergy() ? LotteryDefinition::GetDefinition(FirstPrize) : nullptr;
    if (!prize) prize = DrawPrize(std::clamp(my.today, 0, CardsADay - 1));
    if (!prize) return Log::Error("No prize of the sheet \"Lottery\" can be drawn.");
    my.last = TimerService::UtcNow();
    my.scratched.push_back({pos, prize->Uid});
    ++my.today;
    VibrateSystem::Haptic(HapticType::Selection);
    Rewards::Grant({prize->Reward}, EnumEconEarnType::LOTTERY, from);
    Commit();
    MainScreen::Refresh();
}

// Who is away hears of the four cards of a day: when each comes, and shortly before it goes. That begins when some of
// the garden is open and he knows where they lie, and goes on wherever he leaves from.
void ScratchCards::AddReminders() {
    constexpr const char* begun = "free_energy_told";
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const Ref<Board> board = Board::Current();
    if (Game::InAHomeArea() && board)
        prefs.SetBool(begun, !board->Fog().Has(ToFogGroupID("C4")) && !LotteryManager::Get_DisableAddEnergy());
    if (!prefs.GetBool(begun)) return;
    // The next time of each. Its date comes first, then the moment: the night between may be an hour shorter.
    const DateTime now = TimerService::UtcNow(), today = LocalNow().Date();
    int number = 0;
    for (const auto& [from, to] : FreeHours) {
        std::optional<DateTime> comes, goes;
        for (const double date : {0., Day, 2 * Day}) {
            const EnergyValueFlop flop{today + date + from * Hour, today + date + to * Hour};
            const auto opens = OpensIn(flop);
            if (!opens) continue;
            const DateTime last = Clock::ToUtc(flop.to) - 15 * Minute;
            if (!comes && *opens > now) comes = opens;
            if (!goes && last > now) goes = last;
        }
        const std::string which = std::to_string(++number);
        if (comes) UPushNotification::AddMessage(PushMessageID::FreeEnergyFull, "free_e" + which, TimeStamp(*comes));
        if (goes)
            UPushNotification::AddMessage(PushMessageID::FreeEnergyTimeout, "freetime_e" + which, TimeStamp(*goes));
    }
}

void ScratchCards::Install() {
    UPushNotification::OnLeave->Connect(AddReminders);
}
