/*
 * Reports the time played and polls a support address for answers to the player's letters.
 * HelpEngagement starts one routine, Check, which waits, asks and passes each answer to Hear,
 * which reads it for the callback. A Poll is shared by the routine and its open requests, so it
 * lives until the last of them is done.
 */
#include "bridge/SDKHelper.h"
#include "bridge/TarvoSdkBase.h"
#include "bridge/WendrilHttpHelper.h"
#include "engine/Random.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "foundation/SceneAttachment.h"

void SDKHelper::TrackEngagementTime() {
    SDKHelper& self = Instance();
    const double now = Time::Now(), played = now - self.reported;
    // Returns without moving the mark, so short spans add up: calls 3 seconds apart send nothing
    // at first, then 6.
    if (played < 5) return;
    self.reported = now;
    TarvoSdk::Instance().TrackEngagement(std::int64_t(played));
    OnEngagementTime->Raise(int(played));
}

void SDKHelper::HelpEngagement(const std::string& projectId, const std::string& uid, const std::string& userInfoJson,
                               Callback callback) {
    const std::string address = TarvoSdk::Instance().GetRemoteConfigString("support_url");
    if (projectId.empty() || uid.empty() || userInfoJson.empty() || address.empty()) return;
    // Only one poll runs at a time. The check above comes first, so a call with an empty argument
    // leaves the running one as it is.
    StopCheckHelpEngagementCoroutine();
    Instance().running = SceneAttachment::AttachRoutine(
        Check(std::make_shared<Poll>(Poll{address, projectId, uid, std::move(callback)})));
}
void SDKHelper::StopCheckHelpEngagementCoroutine() {
    SceneAttachment::KillRoutine(Instance().running);
}

// Each wait is used three times; the first is the longest, and from the third on they all are.
int SDKHelper::Poll::NextWait() {
    constexpr int longest = 60, waits[] = {10, 30, longest};
    // Starts the sequence anew: 60 is given now and, through the two repeats set below, twice more
    // before a wait is drawn.
    if (wait < 0) {
        changes = 0;
        wait = longest;
    } else if (repeats > 0) {
        --repeats;
        return wait;
    } else
        wait = ++changes < 3 ? waits[Random::Looks().Range(0, 2)] : longest;
    repeats = 2;
    return wait;
}
Routine SDKHelper::Check(std::shared_ptr<Poll> poll) {
    co_await Seconds{3};
    for (;;) {
        co_await Seconds{float(poll->NextWait())};
        WendrilHttpHelper::MakeRequest(
            poll->address, {{"projectId", poll->projectId}, {"customerId", poll->uid}},
            [poll](const std::optional<std::string>& answer) {
                Hear(answer.value_or(""), poll->callback);
                // An answer, even a failed one, resets the sequence, so the next NextWait gives 60
                // again.
                poll->wait = -1;
            },
            10);
    }
}
// {"result": "ok", "response": {"success": true, "hasnew": true, "content": "..."}}
void SDKHelper::Hear(const std::string& answer, const Callback& callback) {
    Json parsed;
    try {
        parsed = Json::Parse(answer);
    } catch (const JsonError&) {
        return callback(false, false, "");
    }
    const Json& response = parsed["response"];
    // Compared as text, so a "true" in quotes counts as well.
    const auto says = [&](const char* name) { return Text::SameLetters(response[name].ToText(), "true"); };
    const bool success = parsed["result"].ToText() == "ok" && says("success");
    const bool isNew = success && says("hasnew");
    callback(success, isNew, isNew ? response["content"].ToText() : "");
}
