/*
 * Turns what happens in the game into analytics events and user properties. Most events go through
 * AdjustEventTrack, which adds the player's figures to the pairs of the caller and passes them to
 * AnalyticsUtils; properties go straight to TarvoSdk. The figures come from the hooks Player and
 * Payments, asked anew for each report. Frequent actions are summed per run in coreActions before
 * they are sent, and AdjustEvents lets a milestone through only when NoteFirst says it is new.
 */
#include "bridge/QZAnalyticsHelper.h"

namespace {
struct CoreAction {
    const char* label;
    int threshold;
    int pending = 0;
};
PerRun<std::vector<CoreAction>> coreActions{[] {
    return std::vector<CoreAction>{{"match", 10}, {"build", 5}, {"buildcollect", 1},
                                   {"cut", 10},   {"order", 1}, {"warehourse", 6}};
}};

// Keeps each name once: a value that is there already is replaced in its place. Since AddBaseInfo
// runs after the caller has filled the pairs, its figures win over a caller's field of the same
// name, such as "coin".
void Put(QZAnalyticsHelper::Pairs& pairs, const std::string& name, std::string value) {
    const auto there = std::ranges::find(pairs, name, [](auto& pair) { return pair.first; });
    if (there == pairs.end())
        pairs.emplace_back(name, std::move(value));
    else
        there->second = std::move(value);
}
void SetProperty(const std::string& name, const std::string& value) {
    TarvoSdk::Instance().SetUserProperty(name, value);
}
} // namespace

// The cloud account comes first, then the id of the player's own figures, so the name under which
// events are told can change once an account is there.
std::string QZAnalyticsHelper::GetUserId() {
    if (const std::string account = TarvoSdk::Instance().GetFirebaseUserId(); !account.empty()) return account;
    const auto player = Player();
    return player && !player->id.empty() ? player->id : "UnKnow";
}
void QZAnalyticsHelper::AddBaseInfo(Pairs& pairs) {
    Put(pairs, "character", GetUserId());
    const auto player = Player();
    // Before there is a player an event carries "character" alone, not zeros for the other
    // figures.
    if (!player) return;
    Put(pairs, "lv", Text::Of(player->level));
    Put(pairs, "exp", Text::Of(player->experience));
    Put(pairs, "energy", Text::Of(player->energy));
    Put(pairs, "premium", Text::Of(player->gems));
    Put(pairs, "coin", Text::Of(player->coins));
}
void QZAnalyticsHelper::addInnerPay(Pairs& pairs) {
    const PaymentFigures payments = Payments();
    Put(pairs, "pay", Text::Of(payments.paid));
    Put(pairs, "pay_times", Text::Of(payments.purchases));
    Put(pairs, "gems_spend", Text::Of(payments.gemsSpent));
    Put(pairs, "gems_purchase", Text::Of(payments.gemsBought));
}
void QZAnalyticsHelper::AdjustEventTrack(const std::string& event, Pairs pairs) {
    AddBaseInfo(pairs);
    AnalyticsUtils::TrackEvent(event, pairs);
}
void QZAnalyticsHelper::AdjustTrack(const std::string& event) {
    AnalyticsUtils::TrackEvent(event, {{"character", GetUserId()}});
}
void QZAnalyticsHelper::Label(const std::string& event, const std::string& label) {
    AdjustEventTrack(event, {{"label", label.empty() ? "NULL" : label}});
}

// Sends the whole sum once it reaches the threshold, not the threshold itself: "match" with 4, 4
// and 4 sends nothing twice, then 12, and begins again at 0. A label that isn't in the table is
// ignored.
void QZAnalyticsHelper::recordCoreAction(const std::string& label, int count) {
    for (CoreAction& action : *coreActions) {
        if (action.label != label) continue;
        action.pending += count;
        if (action.pending < action.threshold) return;
        TarvoSdk::Instance().RecordCoreAction(label, std::exchange(action.pending, 0));
    }
}
void QZAnalyticsHelper::commitCoreAction() {
    for (CoreAction& action : *coreActions)
        if (action.threshold > 1 && std::exchange(action.pending, 0) > 0)
            TarvoSdk::Instance().CommitCoreAction(action.label);
}

void QZAnalyticsHelper::TrackEvent_UserInfo() {
    const PaymentFigures payments = Payments();
    AdjustEventTrack("event_userinfo", {{"pay", Text::Of(payments.paid)},
                                        {"paytimes", Text::Of(payments.purchases)},
                                        {"payrecent", payments.lastSpent.ConvertUtcTime().ToString()}});
}
void QZAnalyticsHelper::login_completed() {
    const PaymentFigures payments = Payments();
    Pairs pairs{{"payMade", Text::Of(payments.purchases)},
                {"payUsd", Text::Of(payments.paid)},
                {"lookAd", Text::Of(payments.adsWatched)}};
    pairs.insert(pairs.end(), payments.history.begin(), payments.history.end());
    AdjustEventTrack("login_completed", std::move(pairs));
}
void QZAnalyticsHelper::save_user_attribute(const std::string& language) {
    Pairs pairs;
    AddBaseInfo(pairs);
    Json attributes{Json::Object()};
    // AddBaseInfo is used for its figures only; "character" names the player and is left out of
    // his attributes.
    for (const auto& [name, value] : pairs)
        if (name != "character") attributes.Set(name, value);
    const PaymentFigures payments = Payments();
    attributes.Set("language", language);
    attributes.Set("all_paytimes", Text::Of(payments.purchases));
    attributes.Set("all_payment", Text::Of(payments.paid));
    TarvoSdk::Instance().SaveUserAttribute(attributes.Write());
}
void QZAnalyticsHelper::TrackEvent_MakeOrder(const std::string& product, int gemsPaid) {
    AdjustEventTrack("event_makeorder", {{"label", product.empty() ? "NULL" : product}, {"pay", Text::Of(gemsPaid)}});
}
void QZAnalyticsHelper::TrackEvent_QZEventOldReward(const std::string& eventId, const Json& rewards) {
    AdjustEventTrack("event_qzevent_oldReward",
                     {{"eventid", eventId.empty() ? "NULL" : eventId}, {"reward", rewards.Write()}});
}
void QZAnalyticsHelper::OnLevelUp(int level) {
    // The property takes the level from the player's figures, while the event takes the one that
    // was passed in; both agree only if the figures are raised before this call.
    if (const auto player = Player()) SetProperty("garden_level", Text::Of(player->level));
    AdjustEventTrack("user_level_up", {{"level", Text::Of(level)}});
    AnalyticsUtils::TrackMainLine("user_level", level);
}
void QZAnalyticsHelper::OfferPack_Pay(const std::string& offer, Pairs pack) {
    pack.insert(pack.begin(), {"label", offer});
    AdjustEventTrack("offers_pay", std::move(pack));
}
void QZAnalyticsHelper::OfferPack_Expire(const std::string& offer, const TimeStamp& end) {
    AdjustEventTrack("offers_expire", {{"label", offer}, {"time", end.ConvertUtcTime().ToString()}});
}
void QZAnalyticsHelper::Track_Event_CycleGift(int cardIndex) {
    // The index counts from 0, the report from 1: the first card is told as "1".
    AdjustEventTrack("cyclegift", {{"cardIndex", Text::Of(cardIndex + 1)}});
}
void QZAnalyticsHelper::Unlocked(const std::string& event, const std::string& name, int sort) {
    SetProperty(event, Text::Of(sort));
    AdjustEventTrack(event, {{"label", name}});
}
void QZAnalyticsHelper::OnLandCellCountUpdate(const std::string& area, int unlocked, int shown) {
    // The area becomes part of the property's name, as in "home_unlock_cells"; other areas would
    // make new properties and are left out.
    if (area != "home" && area != "event") return;
    SetProperty(area + "_unlock_cells", Text::Of(unlocked));
    SetProperty(area + "_show_cells", Text::Of(shown));
}
void QZAnalyticsHelper::OnEnterCampSetUserPropertys(int unlockedCells, int shownCells) {
    const PaymentFigures payments = Payments();
    // Without a player the defaults are reported: level 1 and no gems.
    const PlayerFigures player = Player().value_or(PlayerFigures());
    // Keeps the division from a zero count: 30 paid in 4 purchases gives 7.5, no purchases give 0.
    const bool pays = payments.purchases > 0 && payments.paid > 0;
    const std::string average = Text::Of(pays ? payments.paid / float(payments.purchases) : 0);
    SetProperty("gems", Text::Of(player.gems));
    SetProperty("all_pay_num", Text::Of(payments.purchases));
    SetProperty("all_payment", Text::Of(payments.paid));
    SetProperty("avg_order_price", average);
    SetProperty("avg_order_price2", average);
    SetProperty("garden_level", Text::Of(player.level));
    OnLandCellCountUpdate("home", unlockedCells, shownCells);
}

// Days with their fraction, counted from the first session and not from midnight: 648000 seconds
// are 7.5.
double AdjustEvents::Days() {
    return double(TimeStamp::GetElapsedSecondsSince(QZAnalyticsHelper::Payments().firstSession)) / 86400;
}
void AdjustEvents::Once(const std::string& event) {
    // NoteFirst both asks and remembers, so it is called only when the milestone's condition
    // holds. Its default answers false, and then nothing is reported.
    if (NoteFirst(event)) QZAnalyticsHelper::AdjustEventTrack(event);
}
void AdjustEvents::OnLaunch() {
    const double days = Days();
    // The window is one day wide: a launch at 7.5 days counts, while a player who stays away until
    // day 9 never gets this event.
    if (days >= 7 && days < 8) Once("event_day_7");
    if (days >= 30 && days < 31) Once("event_day_30");
}
void AdjustEvents::OnPurchase() {
    // The purchase must be in the figures before this is called, or the first one is still seen as
    // 0.
    if (QZAnalyticsHelper::Payments().purchases == 1) Once("event_first_purchase");
}
void AdjustEvents::OnChestOpenedWithGem() {
    // Counted before the days are checked, so chests opened later are noted too, though they
    // report nothing.
    const int opened = NoteChest();
    if (Days() > 3) return;
    // The fifth chest reports the first event. The seventh passes both conditions, and Once holds
    // back the one already told.
    if (opened > 4) Once("event_chest_open5plus");
    if (opened > 6) Once("event_chest_open7plus");
}
