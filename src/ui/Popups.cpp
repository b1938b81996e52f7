#include "ui/Popups.h"
#include "engine/Guard.h"
#include "engine/Input.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "persistence/DayCounter.h"
#include "persistence/Prefs.h"
#include "persistence/SavedModules.h"
#include "ui/GuideGate.h"
#include "ui/LoadingScreen.h"
#include "ui/UIManager.h"

namespace {
constexpr float Quiet = 2;         // seconds since the player did something
constexpr float Calm = 4;          // before something is sold: what he has just achieved is his to enjoy
constexpr float LeastQuiet = 1.2f; // when he goes on and on, and they have waited for long
constexpr float Patience = 15;     // seconds until then
constexpr float Between = 0.35f;   // and between two of them
constexpr int Greetings = 3, InARow = 3;
constexpr double CalmMinute = 45;
constexpr float FirstPlay = 45;              // seconds before he sees a price
constexpr float Breath = 20;                 // seconds after those, unless he does something before
constexpr double Arrival = 10, Settled = 60; // seconds: he is here by then; he has played for a while

// Whether there was enough for one day.
bool HadOffers() {
    constexpr int most = 5;
    return DayCounter("offers_shown").Count() >= most;
}
// By the clock, also while the game was closed. Who never saw one has just begun. If the clock was ahead, ten minutes
// of play are enough, and put it right.
constexpr const char* PriceShown = "price_shown";
bool SawNoPriceForAnHour() {
    const std::int64_t seen = PlayerDataPrefs::Instance().GetLong(PriceShown);
    return seen > 0 && TimerService::UtcNow().UnixSeconds() >= seen + 3600;
}
} // namespace

class Popups::Caller : public Component {
public:
    void Update() override { Instance().Update(); }
};

void Popups::Install() {
    UIManager::CommonUIRoot().GetObject().Add<Caller>();
    UIManager::OnDispear->Connect(Forget);
    SavedModules::Add<Popups>("popups");
    DevTools::AddCommand("peace", "seconds of play until an offer may come by itself", [](int seconds) {
        Instance().rest = float(seconds);
        Instance().pricedAt = Instance().now + seconds - Rest;
        if (seconds == 0) Instance().playing = FirstPlay;
    });
}
void Popups::SetOrder(std::vector<Turn> turns) {
    Instance().turns = std::move(turns);
}
std::size_t Popups::Find(std::string_view name) const {
    const auto found = std::ranges::find(turns, name, &Turn::name);
    if (found == turns.end()) throw std::logic_error("no popup has a turn called " + std::string(name));
    return std::size_t(found - turns.begin());
}
void Popups::Queue(std::size_t turn, std::function<bool()> show) {
    const auto same = std::ranges::equal_range(waiting, turn, {}, &Waiting::turn);
    const int back = turns[turn].sells ? Random::Looks().Range(0, int(same.size())) : 0;
    waiting.insert(same.end() - back, {turn, std::move(show), isGreeting});
}
bool Popups::Has(std::size_t turn) const {
    return Contains(waiting, turn, &Waiting::turn);
}
void Popups::Greet() {
    Popups& all = Instance();
    all.isGreeting = true;
    all.greeted = 0;
    all.playing = all.onBoard = 0;
    all.rest = std::max(all.rest, RestAtFirst);
    all.arrivedAt = all.disturbedAt = all.now;
    for (Waiting& one : all.waiting) one.greets = true;
}
bool Popups::HasPlayed() {
    return Instance().playing >= FirstPlay;
}
bool Popups::IsQuestionOpen() {
    return std::ranges::any_of(Questions, [](const auto& entry) { return entry.second(); });
}
bool Popups::IsCalm() {
    const Popups& all = Instance();
    const double calm = all.now - all.disturbedAt;
    return calm >= CalmMinute && all.now >= all.seenUntil &&
           all.untouched >= (calm < 2 * CalmMinute ? Quiet : LeastQuiet);
}
void Popups::Update() {
    now += Time::Step;
    rest = std::max(0.f, rest - Time::Step);
    const bool isFree = MayCome();
    free = isFree ? free + Time::Step : 0;
    isShowing = isShowing && !isFree;
    if (isShowing || GuideGate::IsTutoring()) disturbedAt = now;
    // A touch on a panel is no work on the board.
    const bool isTouched = Input::Instance().IsTouched();
    onPanel = isTouched && (onPanel || UIManager::HasUI());
    untouched = isTouched && !onPanel ? 0 : untouched + Time::Step;
    const bool isCovered = UIManager::HasUI() || GuideGate::IsTutoring() || LoadingScreen::IsSeen();
    onBoard = isCovered ? 0 : onBoard + Time::Step;
    if (untouched == 0 || playing > 0) playing += Time::Step;
    if (untouched == 0 || free > Breath) row = 0;
    if (untouched == 0 || now > arrivedAt + Arrival) isGreeting = false;
    // Who isn't due, like offers that rest, makes none of the others impatient.
    const bool isAwaited = std::ranges::any_of(waiting, [this](const Waiting& one) { return IsDue(one); });
    waited = isAwaited ? waited + (isFree ? Time::Step : 0) : 0;
    const float quiet = std::max(LeastQuiet, Quiet - (Quiet - LeastQuiet) * waited / Patience);
    if (free < Between || untouched < quiet) return;
    while (ShowNext() && MayCome()) {}
}
bool Popups::MayCome() {
    return Game::State() == GameStateID::InLevel && !LoadingScreen::IsSeen() && now >= seenUntil &&
           !UIManager::HasUI() && !GuideGate::IsTutoring() &&
           std::ranges::none_of(InTheWay, [](const auto& entry) { return entry.second(); });
}
bool Popups::IsDue(const Waiting& one) const {
    const Turn& turn = turns[one.turn];
    const bool hadPeace = turn.ofTheDay ? rest <= 0 || SawNoPriceForAnHour() : now >= pricedAt + Rest;
    if (turn.HasPrice() && (!HasPlayed() || !hadPeace || IsQuestionOpen())) return false;
    if (turn.sells && (rest > 0 || HadOffers())) return false;
    if (!one.greets && row >= InARow && !turn.goesOn) return false;
    if (turn.atHome && !Game::InAHomeArea()) return false;
    if (now < turn.cameAt + turn.apart) return false;
    // Who went to an island is told there at once what it is about, however many greeted him at home.
    return !one.greets || now >= peaceUntil || (turn.goesOn && !Game::InAHomeArea());
}
// As he closes a panel, his finger is on its way to something else: nothing is sold to him, and the view stays.
bool Popups::IsCalmFor(const Waiting& one) const {
    const Turn& turn = turns[one.turn];
    if ((turn.leadsAway || turn.HasPrice()) && onBoard < Calm) return false;
    if (turn.leadsAway && untouched < Quiet) return false;
    return !turn.IsSold() || (free >= Calm && (one.greets || untouched >= Calm || waited >= Patience));
}
// Whether one was pointless, and another may come in its place.
bool Popups::ShowNext() {
    const auto next =
        std::ranges::find_if(waiting, [this](const Waiting& one) { return IsDue(one) && IsCalmFor(one); });
    if (next == waiting.end()) return false;
    const Waiting one = std::move(*next);
    waiting.erase(next);
    Turn& turn = turns[one.turn];
    bool came = false;
    Guarded("Popup, " + turn.name, [&] { came = one.show(); });
    if (!came) return true;
    turn.cameAt = now;
    if (turn.HasPrice()) {
        rest = Rest;
        pricedAt = now;
        PlayerDataPrefs::Instance().SetLong(PriceShown, TimerService::UtcNow().UnixSeconds());
    }
    if (turn.IsSold()) DayCounter("offers_shown").Add();
    free = waited = 0;
    const bool hasToBeSeen = isShowing = !MayCome();
    row += hasToBeSeen && !one.greets;
    if (one.greets && hasToBeSeen && ++greeted == Greetings) {
        --greeted; // from now on one at a time
        peaceUntil = now + Settled;
    }
    return false;
}
