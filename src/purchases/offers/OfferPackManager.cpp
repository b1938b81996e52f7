/*
 * Runs the offers through their life. Install hooks CheckOffer to level-ups, merges, buildings,
 * purchases and a tick each second; it ends what is over, then begins what may begin. Begin
 * records the run in collections and curentOffer and queues the panel through Ask, which checks
 * again when its turn comes. Open shows the panel and marks it as seen, and Give counts a
 * purchase. collections outlives a run, so it also tells which offers were there before, while
 * curentOffer holds the current ones.
 */
#include "purchases/offers/OfferPackManager.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/Currencies.h"
#include "definitions/EUtils.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "objects/BuildObject.h"
#include "persistence/Commit.h"
#include "persistence/DayCounter.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"
#include "purchases/LiveIcon.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "purchases/PackSeller.h"
#include "ui/GuideGate.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

using Offer = OfferPackDefinition;
using Offers = OfferPackManager;

namespace {
// The first must match what PremiumPackDefinition puts before the Uid: Install claims packs by it,
// and Give cuts it off to get the ID back.
constexpr std::string_view Prefix = "offerpack_", Completed = "NPC_All_";
constexpr std::size_t NeighbourLength = 5; // "NPC_A" of "NPC_A3"

// The areas are bits, so that IsHere can test them against the current area with a single "and".
int AreasOf(const Offer& offer) {
    if (offer.Field == "main") return MainScreen::Home;
    if (offer.Field == "main_zoo") return MainScreen::Home | MainScreen::Zoo;
    return offer.Field == "event" ? MainScreen::Event : MainScreen::Everywhere;
}
bool IsHere(const Offer& offer) {
    return Game::State() == GameStateID::InLevel && (AreasOf(offer) & MainScreen::CurrentArea());
}
// The server may have spoiled it: nobody pays for nothing.
bool HoldsSomething(const Offer& offer) {
    const std::vector<BundleItem> goods = offer.PremiumPackDefinition().BundleItems;
    // all_of is true for an empty list, hence the separate test. One unknown item spoils the whole
    // pack.
    return !goods.empty() && std::ranges::all_of(goods, Rewards::IsKnown, &BundleItem::PrefabName);
}
// One for each neighbour that is completed, again and again.
bool ComesAgain(const Offer& offer) {
    return offer.Uid.starts_with("CompleteHero");
}
} // namespace

// ---- When they come, and go

Offers::OfferPackCollection* Offers::Find(const std::string& id) {
    const auto found = std::ranges::find(collections, id, &OfferPackCollection::id);
    // The pointer leads into the vector: it holds only until collections grows or loses an entry.
    return found == collections.end() ? nullptr : &*found;
}
DateTime Offers::LatestEnd(const Offer& offer) {
    // Counted from now, so it is the end of a run that would begin at this moment. Without a
    // duration it is the last date there is.
    return offer.Duration < 1 ? DateTime::FromTicks(DateTime::MaxTicks) : TimerService::UtcNow() + offer.Duration;
}
bool Offers::IsCanBuy(const Offer& offer, const OfferPackCollection& collection) {
    // At endTime itself it is already over. With Limit 2 it can be bought at sinceTimes 0 and 1,
    // and no longer at 2; Limit 0 leaves only the time to decide.
    return TimerService::UtcNow() < collection.endTime && (offer.Limit < 1 || collection.sinceTimes < offer.Limit);
}
bool Offers::IsRunning(const Offer& offer) {
    Offers& my = Instance();
    const OfferPackCollection* known = my.Find(offer.Uid);
    // hasBegun spares a running offer the question what was made just now, which could only be
    // answered at the moment it began.
    return known && IsCanBuy(offer, *known) && Game::CanMakePurchase() &&
           Conditions::Hold(offer.GetConditions(), {.by = offer.Uid, .hasBegun = true}) && HoldsSomething(offer);
}

void Offers::CheckOffer(const std::string& made) {
    // Must come before the loop, so that the old ID of a returning offer has left curentOffer
    // before Begin adds it again. It also runs during the tutorial, when nothing new may begin.
    Instance().EndThoseThatAreOver();
    if (GuideGate::IsTutoring() || !Game::CanMakePurchase()) return;
    for (const Offer* offer : std::vector(Table<Offer>::All())) {
        const OfferPackCollection* known = Instance().Find(offer->Uid);
        // An offer with an entry doesn't begin a second time, even long after its end. Only those
        // that come again may, and only when their last run can't be bought any more.
        if (offer->isDeleted || !IsHere(*offer) || (known && (!ComesAgain(*offer) || IsCanBuy(*offer, *known))))
            continue;
        if (MayBegin(offer->Uid) && Conditions::Hold(offer->GetConditions(), {.by = offer->Uid, .made = made}) &&
            HoldsSomething(*offer))
            Instance().Begin(*offer);
    }
}
void Offers::Begin(const Offer& offer) {
    OfferPackCollection* known = Find(offer.Uid);
    if (!known) known = &collections.emplace_back(OfferPackCollection{.id = offer.Uid});
    // Only the count of this run starts anew. A returning offer with Limit 1 that was bought once
    // has times 1 and sinceTimes 0 now, so it can be bought again while "Buy" still knows of the
    // first time.
    known->sinceTimes = 0;
    known->endTime = LatestEnd(offer);
    curentOffer.push_back(offer.Uid);
    AutoCommit::Soon();
    MainScreen::Refresh();
    Ask(offer.Uid);
}
void Offers::EndThoseThatAreOver() {
    std::erase_if(curentOffer, [&](const std::string& id) {
        const Offer* offer = Table<Offer>::Find(id);
        OfferPackCollection* known = Find(id);
        // An ID whose row is missing stays in the list, as nothing can be said about its end.
        if (!offer || !known) return false;
        // The clock may have been wrong when it began: no more is ever left than it is meant to last.
        known->endTime = offer->Duration < 1 ? LatestEnd(*offer) : std::min(known->endTime, LatestEnd(*offer));
        if (IsCanBuy(*offer, *known)) return false;
        // Only running out of time is reported here. One that was bought up to its limit leaves
        // without this event.
        if (TimerService::UtcNow() >= known->endTime)
            QZAnalyticsHelper::OfferPack_Expire(id, TimeStamp(known->endTime));
        return true;
    });
}

void Offers::DeletePack(const std::vector<std::string>& ids) {
    Offers& my = Instance();
    for (const std::string& id : ids) {
        std::erase(my.curentOffer, id);
        std::erase_if(my.collections, [&](const OfferPackCollection& one) { return one.id == id; });
        if (const Offer* known = Table<Offer>::Find(id)) {
            Offer gone = *known;
            // The row is replaced and not removed, because the icons look it up by ID without a
            // check. isGone makes the conditions of other offers treat it as if there were no such
            // row.
            gone.isDeleted = gone.isGone = true;
            Table<Offer>::Replace(std::move(gone));
        }
    }
    AutoCommit::Soon();
    MainScreen::Refresh();
}

// ---- What must hold

bool Offers::IsWeekly(const std::string& rhythm) const {
    const auto isToday = [](DateTime seen) { return DateTimeExtensions::IsToday(seen); };
    // If 500 was seen on Monday, "Once" fails for the rest of that week, while "Daily" holds from
    // Tuesday, on each day until 330 has been seen. Only the seen marks count here, not the bought
    // ones.
    const bool wasThisWeek = DateTimeExtensions::IsWeek(weekly[Seen500]);
    if (rhythm == "Once") return !wasThisWeek;
    if (rhythm == "Daily") return wasThisWeek && !isToday(weekly[Seen500]) && !isToday(weekly[Seen330]);
    return true;
}
void Offers::MarkWeekly(const Offer& offer, bool isBought) {
    if (offer.HasCondition("Weekly", "Once")) weekly[isBought ? Bought500 : Seen500] = TimerService::UtcNow();
    if (offer.HasCondition("Weekly", "Daily")) weekly[isBought ? Bought330 : Seen330] = TimerService::UtcNow();
}
void Offers::AddConditions() {
    // Of another offer; one that there isn't says nothing.
    const auto add = [](const char* name, bool (*test)(const Offer&, const OfferPackCollection*)) {
        // Turns a test of offer and entry into a condition on an ID. The entry is null for an
        // offer that never began, so each test has to deal with that.
        Conditions::Add(name, [test](const std::string& id) {
            const Offer* offer = Table<Offer>::Find(id);
            return !offer || offer->isGone || test(*offer, Instance().Find(id));
        });
    };
    add("Buy", [](const Offer&, const OfferPackCollection* known) { return known && known->times > 0; });
    add("Didn`t buy", [](const Offer&, const OfferPackCollection* known) { return !known || known->times == 0; });
    // Holds when the time of the other offer has run out. One that never began doesn't count, one
    // sold out early still has to reach its endTime, and one without a duration doesn't get there.
    add("OfferCooldown", [](const Offer&, const OfferPackCollection* known) {
        return known && TimerService::UtcNow() >= known->endTime;
    });
    Conditions::Add("Weekly", [](const std::string& rhythm) { return Instance().IsWeekly(rhythm); });
    // He has made one just now; or any neighbour, from that step on: "NPC_All_3".
    Conditions::Add("Piece", [](const std::string& piece, const Conditions::Asked& asked) {
        const bool isForAll = piece.starts_with(Completed);
        if (isForAll && !EUtils::GetRecentCollectNpcDefinition()) return false; // also when the last one has come since
        if (asked.hasBegun || piece.empty() || piece == asked.made) return true;
        if (isForAll) {
            const std::string_view made = asked.made;
            // The name must have something after its first five characters, or there would be no
            // step to read.
            if (!made.starts_with("NPC_") || made.size() <= NeighbourLength) return false;
            const auto step = Text::ToWhole<int>(made.substr(NeighbourLength));
            // For "NPC_All_3" and a made "NPC_A3", the steps are 3 and 3, so it holds; "NPC_A2"
            // gives 2 and doesn't. A rest that is no whole number fails too.
            return step && *step >= ConvertExtensions::Int(std::string_view(piece).substr(Completed.size()));
        }
        // Not made just now, but a unique piece that already exists will do, so an offer isn't
        // lost if it couldn't begin at the time.
        const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(piece);
        return kind && kind->IsUnique && DrawnObject::IsExists(piece);
    });
}

// ---- How they are shown

bool Offers::Open(const std::string& id, std::function<void()> closed) {
    const Offer* offer = Table<Offer>::Find(id);
    if (!offer || !Game::CanMakePurchase()) return false;
    Offers& my = Instance();
    const bool isLimited = offer->HasCondition("Weekly", "Once") || offer->HasCondition("Weekly", "Daily");
    // Set before the look is built, which takes its hero from here for offers that come again.
    // When no neighbour is left, the last name stays.
    if (const auto* next = EUtils::GetRecentCollectNpcDefinition()) // his things are in the trunks
        my.CompleteHero0DialogIcon = next->PrefabName + "_Dialog";
    OfferLook look{.title = Say(offer->KeyName),
                   .text = Say(offer->KeyMain),
                   .hero = ComesAgain(*offer) ? my.CompleteHero0DialogIcon : offer->Hero};
    if (look.hero.empty()) look.hero = "NPC_H_Dialog";
    // Without a value there is nothing to praise, whatever the type says.
    if (!offer->SaleDef_Value.empty()) look.Praise(offer->SaleDef_Type, offer->SaleDef_Value);
    const OfferPackCollection* known = my.Find(id);
    // Who is looking at it just then may still buy it.
    if (known && offer->Duration > 0) look.time = {.end = known->endTime, .atEnd = [] {}};
    const auto panel = UIManager::OpenUIPanel<UIPanel_GiftBag>({.offer = std::move(look),
                                                                .pack = offer->PremiumPackDefinition(),
                                                                .isLimited = isLimited,
                                                                .closed = std::move(closed)},
                                                               UILayer::Popup);
    if (!panel) return false;
    // Marked only once the panel is there, so a failed opening doesn't use up the day or the week.
    // Ask and ShowAll read this same day counter.
    my.MarkWeekly(*offer, false);
    DayCounter("offer_" + id).Once();
    AutoCommit::Soon();
    return true;
}
namespace {
// Energy for who has more than his bar holds.
bool IsUseless(const OfferPackDefinition& offer) {
    // Only the first reward is looked at: energy in a later place doesn't hold the offer back.
    constexpr CurrencyID energy = CurrencyID::Energy;
    return !offer.Rewards.empty() && UIHelper::GetCurrencyIDByString(offer.Rewards.front().PrefabName) == energy &&
           Currencies::GetCurrencyAmount(energy) > Currencies::GetCurrencyCaps(energy);
}
} // namespace
void Offers::Ask(const std::string& id, std::string_view turn) {
    // The question is answered when its turn comes, perhaps much later. So it captures the ID
    // alone, and looks up the offer and tests all of it anew.
    Popups::Ask(turn, [id] {
        const Offer* offer = Table<Offer>::Find(id);
        if (!offer || !IsHere(*offer) || !IsRunning(*offer) || IsUseless(*offer)) return false;
        // The day's count doesn't stop an offer that comes again, since two neighbours may be
        // completed on one day.
        const bool isKnown = !ComesAgain(*offer) && DayCounter("offer_" + id).Count() > 0;
        return !isKnown && Open(id); // he may have opened it himself meanwhile
    });
}
// On each day once, when he begins to play. Who has just learnt it, or plays over midnight, is left in peace.
void Offers::ShowAll() {
    constexpr int fromLevel = 4;
    const bool begins = PlayerLevel() >= fromLevel && !Popups::HasPlayed();
    // Offers already opened today are not even queued. Level and earlier play only choose the
    // turn; below level 4 they are still asked, under "offers".
    for (const std::string& id : Instance().curentOffer)
        if (DayCounter("offer_" + id).Count() == 0) Ask(id, begins ? "offers of the day" : "offers");
}
void Offers::AddIcons() {
    int rank = MainScreen::Sales + 20;
    // Every row gets its icon once, running or not; its open callback decides later whether it is
    // seen. The callbacks keep the Uid and fetch the row each time, so the row must stay in the
    // table.
    for (const Offer* row : Table<Offer>::All()) {
        // The row may be changed meanwhile.
        const auto offer = [id = row->Uid]() -> const Offer& { return *Table<Offer>::Find(id); };
        MainScreen::AddIcon(
            {.name = "offer_" + row->Uid,
             .called = [offer] { return Say(offer().KeyName); },
             .rank = rank++,
             .area = MainScreen::Everywhere,
             .open = [offer] { return (AreasOf(offer()) & MainScreen::CurrentArea()) && IsRunning(offer()); },
             .ends = [offer]() -> std::optional<DateTime> {
                 const OfferPackCollection* known = Instance().Find(offer().Uid);
                 // No date means no countdown: either it hasn't begun, or it has no duration.
                 if (!known || offer().Duration < 1) return {};
                 return known->endTime;
             },
             .tap = [offer] { Open(offer().Uid); },
             .make = LiveIcon::Maker([offer] { return offer().OfferIcon; }, Scenery::Meadow)});
    }
}

// ---- When one is bought

bool Offers::Give(PaidPack& pack) {
    // The goods come first: if they can't be given, nothing is counted, marked or reported.
    if (!pack.Give()) return false;
    const std::string id = pack.SaveID.substr(Prefix.size());
    // A pack may be paid for without an entry being there; the goods are given all the same, only
    // the counting is left out.
    if (OfferPackCollection* known = Instance().Find(id)) {
        ++known->times;
        ++known->sinceTimes;
    }
    if (const Offer* offer = Table<Offer>::Find(id)) Instance().MarkWeekly(*offer, true);
    UIPanel_GiftBag::CloseAfter(pack);
    QZAnalyticsHelper::OfferPack_Pay(
        id, {{"saveId", pack.SaveID}, {"payId", pack.OrvelID}, {"price", Text::Of(pack.Cost)}});
    // Ends this offer at once if its limit is reached, and lets those begin that waited for it
    // with "Buy".
    CheckOffer();
    MainScreen::Refresh();
    return true;
}

void Offers::Install() {
    // The icons are made from the rows, so the table has to be loaded before AddIcons.
    Moments::Enter("load", "OfferPackDefinition", [] {
        Table<Offer>::LoadData();
        AddIcons();
    });
    AddConditions();
    SavedModules::Add<Offers>("mk_offerpack");
    PackSeller::Add("offer pack", {.owns = PackSeller::Begins(std::string(Prefix)), .paid = Give});
    Moments::Enter("level-up", "offers", [] { CheckOffer(); });
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge& merge) { CheckOffer(merge.outputName); });
    BuildObject::OnBuilt->Connect([](const BuildObject::Built& built) { CheckOffer(built.made.GetPrefabName()); });
    // Passing time gives no other sign, so this tick is what ends offers on time and begins those
    // that wait for a cooldown or a new day.
    TimerSystem::Instance().OnUpdatePerSecond.Connect([] { CheckOffer(); });
    TimerSystem::Instance().RefreshOnNextDay.Connect(ShowAll);
    // Areas are entered many times, but the flag inside the callback lets only the first entry
    // show the offers. Later days come through RefreshOnNextDay.
    Moments::Enter("area entry", "area tasks", [hasBegun = false]() mutable {
        if (!std::exchange(hasBegun, true)) ShowAll();
    });
}
