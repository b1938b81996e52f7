/*
 * Carries an activity from the server's text to its state, and keeps its progress on the device
 * and in the cloud. InitActivity loads the progress, reads the text and begins the turn;
 * DatedActivity adds time windows and settles the turn before. One Fields method serves both
 * loading and saving, so the two can't drift apart. The ActivityText helpers throw on malformed
 * values.
 */
#include "liveops/activities/ActivityBase.h"
#include "definitions/ReadGoods.h"
#include "engine/Guard.h"
#include "engine/Text.h"
#include "foundation/TimerSystem.h"
#include "persistence/Commit.h"

void ActivityBase::InitActivity(const std::string& config) {
    using enum ActivityModuleState;
    // Stays Error if a step below throws. A text that is read but has no turn now gives Closed.
    ActivityModuleState now = Error;
    Guarded(typeid(*this), "InitActivity", [&] {
        LoadFromLocal();
        const bool isOn = ReadText(config) && Begin(TimerService::UtcNow());
        now = isOn ? Success : Closed;
    });
    state = now;
    OnActivityStateChanged.Raise();
}

Json ActivityBase::ParseText(const std::string& text) {
    Json document = Json::Parse(text);
    if (!document.IsObject()) throw std::invalid_argument("this is no document: " + text);
    return document;
}

void ActivityBase::LoadFromLocal() {
    // Marked before reading, so the device is read once and later calls don't overwrite progress
    // made since.
    if (std::exchange(isLoaded, true)) return;
    SavedKeys keys(SavedKeys::Way::Load);
    Fields(keys);
}
void ActivityBase::SaveToLocal() {
    SavedKeys keys(SavedKeys::Way::Save);
    Fields(keys);
    AutoCommit::Soon();
}
Json ActivityBase::GetCloudData() {
    // Without this, an activity not yet begun would hand out its defaults as progress.
    LoadFromLocal();
    Json copy{Json::Object()};
    SavedKeys keys(SavedKeys::Way::Save, &copy);
    Fields(keys);
    return copy;
}
void ActivityBase::SetCloudData(Json copy) {
    // Loading first uses up the one local load, which could otherwise come later and replace the
    // cloud's values.
    LoadFromLocal();
    SavedKeys keys(SavedKeys::Way::Load, &copy);
    Fields(keys);
    SaveToLocal();
    SetNeedRefresh();
}
std::vector<RewardItem> ActivityBase::TakeLeftOver() {
    // Emptied and saved before the rewards are handed out, so a second call returns nothing.
    const std::vector<RewardItem> all = std::exchange(leftOver, {});
    if (!all.empty()) SaveToLocal();
    return all;
}

bool DatedActivity::ReadText(const std::string& text) {
    window = {}; // of the text before
    return ActivityBase::ReadText(text);
}
bool DatedActivity::ReadConfig(const Json& document) {
    window = TimeWindow::Read(document);
    // A window without a start counts as no dates, and the activity isn't begun.
    return window.start != DateTime();
}
bool DatedActivity::Begin(DateTime now) {
    const auto current = window.At(now);
    // Kept to see further down whether the end has moved, which must be saved even if no turn is
    // over.
    const DateTime before = EndDate;
    const bool isOver = current ? current->IsNewFor(EndDate) : EndDate < now;
    if (isOver && before != DateTime()) {
        // Unclaimed rewards must be gathered before ResetProgress. A default EndDate means that
        // there was no earlier turn to settle.
        std::ranges::copy(Unclaimed(), std::back_inserter(leftOver));
        ResetProgress();
    }
    if (isOver || EndDate != before) SaveToLocal();
    if (current) turn = *current;
    return current.has_value();
}
// At its very end a turn still goes on: the next one may begin at that moment, and isn't there yet.
bool DatedActivity::IsOutdated(DateTime now) const {
    // While on, a clock at or before the turn's notice also counts as outdated. While off, it is
    // outdated as soon as the window has a turn.
    return IsOn() ? now <= turn.notice || now > turn.end : window.At(now).has_value();
}

// The fallback is only for an absent name; a value that is there but isn't whole throws.
int ActivityText::Whole(const Json& document, std::string_view name, int missing) {
    const Json* found = document.Find(name);
    if (!found) return missing;
    const std::string text = found->ToText();
    if (const auto number = Text::ToWhole<int>(text)) return *number;
    throw std::invalid_argument(std::string(name) + " is no whole number: " + text);
}
std::vector<RewardItem> ActivityText::Rewards(const Json& goods) {
    const auto check = [](const Json& one, bool isWhole) {
        if (!one.IsObject() || (isWhole && !(one.Find("name") && one.Find("num"))))
            throw std::invalid_argument("this is no reward: " + one.Write());
        Whole(one, "num");
    };
    if (goods.IsNull()) return {};
    // A single reward must have both name and num. Entries of a list are held to less: each must
    // be an object, and its num, if given, whole.
    if (!goods.IsList()) check(goods, true);
    for (const Json& one : goods.Items())
        if (!one.IsNull()) check(one, false);
    return ReadGoods(goods);
}
std::map<int, std::vector<RewardItem>> ActivityText::NumberedRewards(const Json& document, std::optional<int> last) {
    std::map<int, std::vector<RewardItem>> rewards;
    for (const auto& [key, goods] : document.Members()) {
        const auto number = Text::ToWhole<int>(key);
        // With last = 3, keys such as 0, 4 or a word are skipped, so other fields may stand beside
        // the rewards. Without last, a word throws. Two keys that read as the same number throw in
        // both cases.
        if (last && (!number || *number < 1 || *number > *last)) continue;
        if (!number || !rewards.emplace(*number, Rewards(goods)).second)
            throw std::invalid_argument("this is no number of its own: " + key);
    }
    return rewards;
}
