/*
 * Keeps the queue of message packs and their saved state. A received text is parsed and put at the
 * back; the refresh, run each second, moves the front one to current, has it offered until it is
 * shown, and lets it go when its time is over or nobody wants it. The derived class decides how a
 * pack is shown and whether it is wanted. Changes to the queue are saved at once.
 */
#include "liveops/messages/InAppMessageSystemBase.h"
#include "bridge/TarvoSdkListener.h"
#include "foundation/Convert.h"
#include "foundation/TimerSystem.h"
#include "liveops/messages/InAppMessageEvent.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char *Current = "Wendril_InAppMessage_CurrentPack", *WaitList = "Wendril_InAppMessage_WaitList",
                     *Collected = "Wendril_InAppMessage_Collected";
// A sixth waiting pack pushes out the oldest of the five. The 201st collected id pushes out the
// first, whose message would then be accepted again.
constexpr std::size_t MostWaiting = 5, MostCollected = 200;

Json Stored(const char* key) {
    Json kept;
    ConvertExtensions::TryDeserializeObject(SaveUtils::GetString(key), kept);
    return kept;
}
// Things may have gone from the sheets since.
std::optional<InAppMessagePackData> Usable(const Json& kept) {
    std::optional<InAppMessagePackData> pack = InAppMessagePackData::Read(kept);
    bool isGood = false;
    if (pack)
        Guarded("InAppMessageSystem.Load", [&] {
            // Throws for what can't be had any more, so isGood is set only when it returns.
            pack->Check();
            isGood = true;
        });
    return isGood ? pack : std::nullopt;
}
void Store(const char* key, const Json& kept) {
    if (kept.IsNullOrEmpty())
        SaveUtils::DeleteKey(key);
    else
        SaveUtils::SetString(key, kept.Write());
}
} // namespace

void InAppMessageSystemBase::InitSystem() {
    TimerSystem::TryExcuteWithServerUtc([self = Ref(*this)] {
        // A second call changes nothing, else the signals would be connected twice.
        if (!self || std::exchange(self->isInitSuccess, true)) return;
        self->Load();
        TarvoSdkListener::OnInAppMessageDisplayed->Connect(*self, [self](const std::string& text) {
            Guarded("InAppMessageSystem.ParsePackData", [&] { self->ParsePackData(text); });
        });
        TimerSystem::Instance().OnLateUpdatePerSecond.Connect(*self, [self] { self->TryRefreshCurrentPackData(); });
        // Comes last: the handler must be connected to hear the replay, and the kept packs loaded
        // to recognise repeats.
        TarvoSdkListener::ReplayInAppMessages();
    });
}
// The collected ids are read first, since the current and the waiting packs are checked against
// them.
void InAppMessageSystemBase::Load() {
    // The garden knows what it has received; it may have been on another device.
    for (const Json& id : Stored(Collected).Items()) collected.push_back(id.ToText());
    // One that the player has never seen is not kept: its message was for that moment.
    current = Usable(Stored(Current));
    if (current && (current->End() <= TimerService::UtcNow() || IsCollected(current->id))) current.reset();
    for (const Json& kept : Stored(WaitList).Items())
        if (auto pack = Usable(kept); pack && !IsCollected(pack->id)) waiting.push_back(std::move(*pack));
}
void InAppMessageSystemBase::Save() const {
    Store(Current, current ? current->Write() : Json());
    Json list;
    for (const Pack& pack : waiting) list.Add(pack.Write());
    Store(WaitList, list);
    Store(Collected, Json(collected));
    AutoCommit::Soon();
}

bool InAppMessageSystemBase::Has(const std::string& packID) const {
    return (current && current->id == packID) || Contains(waiting, packID, &Pack::id);
}
bool InAppMessageSystemBase::IsCollected(const std::string& packID) const {
    return Contains(collected, packID);
}
void InAppMessageSystemBase::ParsePackData(const std::string& message) {
    Pack pack = Pack::Parse(message);
    // An event is raised at once; it is neither queued nor checked for repeats.
    if (pack.packType == Pack::Type::Event) return InAppMessageEvent::Raise(ActionLink(pack.actionStr));
    if (Has(pack.id) || IsCollected(pack.id)) return Log::Warning("The message " + pack.id + " came before");
    if (waiting.size() == MostWaiting) waiting.pop_front();
    waiting.push_back(std::move(pack));
    Save();
}

void InAppMessageSystemBase::TryRefreshCurrentPackData() {
    if (!isInitSuccess) return;
    // Only a pack that was shown can run out; an unseen one keeps its whole time.
    if (current && current->hasShow && current->End() <= TimerService::UtcNow()) {
        current.reset();
        Save();
    }
    if (!current && !waiting.empty()) {
        current = std::move(waiting.front());
        waiting.pop_front();
        Save();
    }
    if (!current || current->hasShow) return;
    if (IsWanted(*current))
        TryShowPackUIAuto();
    else {
        Log::Information("Nobody wants the message " + current->id + " any more");
        // The next in line moves up with the next refresh, not in this one.
        current.reset();
        Save();
    }
}

void InAppMessageSystemBase::SetPackShow(const std::string& packID) {
    // Opening the panel again ends here, so the end date is set once.
    if (!current || current->id != packID || std::exchange(current->hasShow, true)) return;
    if (current->lifeTime > 0) current->ShowEndDate = TimerService::UtcNow() + current->lifeTime;
    Save();
    // A copy, because OnFirstShown may collect the pack and so empty current.
    OnFirstShown(Pack(*current));
    TryRefreshCurrentPackData();
}
void InAppMessageSystemBase::SetPackCollect(const std::string& packID) {
    if (IsCollected(packID)) return;
    collected.push_back(packID);
    if (collected.size() > MostCollected) collected.erase(collected.begin());
    // From here on packID must not refer to a string inside current or waiting, as it is still
    // compared below.
    if (current && current->id == packID) current.reset();
    std::erase_if(waiting, [&](const Pack& pack) { return pack.id == packID; });
    Save();
}
