/*
 * Saves the prizes of running events with the player's data and gives what was won but not taken.
 * Keep writes an event's steps and both rows of prizes under its ID; TryDealHeritage later goes
 * through all entries, gives those whose event is over and keeps those that go on. Before giving,
 * the track in the event's record is rebuilt from the saved entry, so the event's definition is no
 * longer needed. Currency is credited directly, the rest is owed and comes by balloon, which gets
 * a mark of its sender.
 */
#include "events/OldEventReward.h"
#include "books/EventProfileManager.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/ReadGoods.h"
#include "events/EventNpcHelper.h"
#include "events/QZEventManager.h"
#include "events/SenderMark.h"
#include "fog/balloons/AirBalloon.h"
#include "foundation/Base64.h"
#include "foundation/Convert.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "persistence/CommitTogether.h"
#include "persistence/Prefs.h"
#include "ui/Popups.h"
#include "ui/Toast.h"

namespace {
// Of each event that went on, until it is over. Older versions kept only the last one of the week.
constexpr const char *Key = "event_prizes", *OldKey = "oldReward_event_v2";
// Each reader goes through here, so the single entry under the old key looks like any other. It is
// added only where its event has none under the new key, and if it can't be decoded, the others
// are still returned.
Json Kept() {
    Json all = PlayerDataPrefs::Instance().GetCustomObject(Key);
    if (!all.IsObject()) all = Json::Object();
    Guarded("OldEventReward", [&] {
        const std::string text = PlayerDataPrefs::Instance().GetString(OldKey);
        const auto plain = Base64::Decode(text);
        if (!plain || plain->empty()) return;
        const Json info = Json::Parse(*plain);
        if (const std::string event = info.GetString("event_id"); !all.Find(event)) all.Set(event, info);
    });
    return all;
}

Json Write(const RewardItem& gift) {
    return Json::Object{{"BundleItemID", gift.PrefabName},
                        {"Type", 0},
                        {"Amount", gift.Num},
                        {"RewardTarget", int(gift.Target.value_or(RewardTargetType::Garden))}};
}
// As the document has it: what follows the seasons is chosen when it is given.
Json WritePrize(const std::string& gift) {
    // A bare name counts as one piece: "x" is read as "x,1". Only the first of the goods is kept,
    // and an empty prize becomes null, which holds its place in the list.
    const auto goods = ReadGoods(gift.find(',') == gift.npos ? gift + ",1" : gift);
    return goods.empty() ? Json() : Write(goods.front());
}
RewardItem Read(const Json& gift) {
    if (!gift.IsObject()) return {};
    // The target is forced into the known range, since a number from saved data need not be one of
    // them. The name is resolved only here, at the time of giving.
    return {ComplexDefinition::TryGetParsePrefabNameSafe(gift.GetString("BundleItemID")), gift.GetInt("Amount"),
            RewardTargetType(std::clamp(gift.GetInt("RewardTarget"), 0, int(RewardTargetType::NpcEvent)))};
}

// The balloon that brings them says whose they are.
PerRun<std::string> sender;
// Looked at each second, because the balloon may come long after the prize was owed. The name is
// cleared once it hangs, so only one balloon gets it.
void MarkBalloon() {
    const Ref<AirBalloon> balloon = AirBalloon::Current();
    if (sender->empty() || !balloon || !Game::InAHomeArea()) return;
    ThingMark::Hang<SenderMark>(balloon->Thing(), *sender);
    sender->clear();
}

bool Give(SaveData_Event& record, const Json& info) {
    const std::string name = info.GetString("name"), hero = info.GetString("hero"); // older versions kept neither
    std::vector<RewardItem> gifts;
    bool isOwed = false;
    const bool isAny = CommitTogether([&] {
        // The marking and the giving share one commit: a prize can't end up marked without being
        // given, or given without being marked. With no gifts the commit reports false and Give
        // ends there.
        gifts = record.track.MarkAll(record.progress);
        for (const RewardItem& gift : gifts)
            if (UIHelper::GetCurrencyIDByString(gift.PrefabName) != CurrencyID::NONE)
                Rewards::Grant({gift}, EnumEconEarnType::REWARDED);
            else if (Rewards::Owe(gift)) {
                isOwed = true;
                if (!hero.empty()) *sender = hero;
            }
        return !gifts.empty();
    });
    if (!isAny) return false;
    // Without anything owed no balloon will come to say whose prizes these were, so a short
    // message names the event instead.
    if (!isOwed && !name.empty())
        Popups::Ask("greeting", [name] {
            constexpr float read = 1.8f; // seconds: the next window would take it away
            Toast::ShowScreenTipFlyTip(Say(name));
            Popups::LeaveSeen(read);
        });
    Json::List list;
    for (const RewardItem& gift : gifts) list.push_back(Write(gift));
    QZAnalyticsHelper::TrackEvent_QZEventOldReward(record.id, Json(list));
    return true;
}
} // namespace

void OldEventReward::Install() {
    TimerSystem::Instance().OnUpdatePerSecond.Connect(MarkBalloon);
}
void OldEventReward::Keep(const QZEventDefinition& event) {
    if (event.tiers.empty()) return;
    // Three lists of equal length, where the same index means the same step. GiveWhatIsLeft relies
    // on that when it puts them together again.
    Json::List free, pass, needs;
    for (const QZEventDefinition::Tier& tier : event.tiers) {
        free.push_back(WritePrize(tier.reward));
        pass.push_back(WritePrize(tier.superReward));
        needs.emplace_back(tier.scoreThreshold);
    }
    Json all = Kept();
    all.Set(event.id, Json::Object{{"prefabItems_free", free},
                                   {"prefabItems", pass},
                                   {"levelInfos", needs},
                                   {"name", event.name},
                                   {"hero", event.npcEvent ? event.bannerIcon : event.mainIcon}});
    PlayerDataPrefs::Instance().SetCustomObject(Key, all);
}

bool OldEventReward::TryDealHeritage() {
    Json::Object left;
    bool isAny = false;
    const Json all = Kept();
    for (const auto& [event, info] : all.Members()) {
        // Three cases: a running event stays in the list, one that is over is given and leaves it,
        // and one without a record leaves it with nothing given. The giving stands before "||
        // isAny", so an earlier success doesn't skip the next event.
        SaveData_Event* record = EventRecords::Find(event);
        if (record && !record->IsEventOver())
            left.emplace_back(event, info);
        else if (record)
            isAny = GiveWhatIsLeft(*record, info) || isAny;
    }
    // Written only when an entry has gone. The old key is cleared with it, or Kept would bring its
    // entry back at the next call; if that event still runs, it has just been saved under the new
    // key.
    if (left.size() < all.Members().size()) {
        PlayerDataPrefs::Instance().SetCustomObject(Key, left);
        PlayerDataPrefs::Instance().ClearKey(OldKey);
    }
    return isAny;
}
std::vector<int> OldEventReward::NeedsOf(const std::string& event) {
    std::vector<int> needs;
    const Json all = Kept();
    for (const Json& need : all[event]["levelInfos"].Items()) needs.push_back(ConvertExtensions::Int(need.ToText()));
    return needs;
}
void OldEventReward::GiveNow(SaveData_Event& record) {
    GiveWhatIsLeft(record, Kept()[record.id]);
}
bool OldEventReward::GiveWhatIsLeft(SaveData_Event& record, const Json& info) {
    // Emptied first, as the steps are appended and would otherwise stand there twice. They must be
    // complete before Give, which lets the track mark prizes by the progress reached.
    record.track.steps.clear();
    for (std::size_t i = 0; i < info["levelInfos"].Items().size(); ++i)
        record.track.steps.push_back({ConvertExtensions::Int(info["levelInfos"][i].ToText()),
                                      {Read(info["prefabItems_free"][i]), Read(info["prefabItems"][i])}});
    // Only for events of the week, and only when the progress has reached the last step: with 5
    // steps, Reached must give at least 5.
    if (!EventNpcHelper::IsEventNpcID(record.id) &&
        record.track.Reached(record.progress) >= float(record.track.steps.size()))
        EventProfileManager::TakeWhatIsLeft(record.end);
    return Give(record, info);
}
