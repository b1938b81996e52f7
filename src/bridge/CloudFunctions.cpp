/*
 * Brings the answers of cloud functions to those who want them. Call notes a promise under the
 * function's name and a new number, and sends the number along; Take finds the promise again by
 * both when the listener reports an answer. A handler entered under the name is called as well,
 * whether or not a promise waited.
 */
#include "bridge/CloudFunctions.h"
#include "bridge/LogUtils.h"
#include "bridge/TarvoSdkListener.h"
#include "foundation/Guid.h"

namespace {
constexpr const char* Number = "func_unique_id";

struct Waiting {
    std::string name, number;
    Promise<Json>::Resolver answer;
};
const PerRun<std::vector<Waiting>> calls;

// False when nobody waits for it.
bool Settle(const std::string& name, const std::string& number, const std::function<void(const Waiting&)>& settle) {
    // The calls are taken out of the list before they are settled, so what a settled promise sets
    // off may make new calls without disturbing the loop. An empty number fits all calls of that
    // name.
    std::vector<Waiting> his;
    std::erase_if(*calls, [&](const Waiting& call) {
        const bool isHis = call.name == name && (number.empty() || call.number == number);
        if (isHis) his.push_back(call);
        return isHis;
    });
    for (const Waiting& call : his) settle(call);
    return !his.empty();
}
// If the answer came in time, the call has left the list and this finds nothing. The number keeps
// it from ending a later call of the same function.
Routine GiveUp(std::string name, std::string number) {
    constexpr float patience = 30;
    co_await RealSeconds{patience};
    Settle(name, number, [](const Waiting& call) { call.answer.Reject("the cloud says nothing"); });
}

// "admin-claim_cdk|{...}"
void Take(const std::string& text, bool failed) {
    // Without a bar the whole text is the name, and nothing was said.
    const std::size_t end = text.find('|');
    const std::string name = text.substr(0, end);
    if (name != CloudFunctions::Time) TarvoSdk::Instance().HideProgressBar();
    const std::string said = end == text.npos ? "" : text.substr(end + 1);
    Json answer;
    if (!said.empty()) try {
            answer = Json::Parse(said);
        } catch (const JsonError& error) { // errors may be any words
            if (!failed) LogUtils::LogErrorToSDK("[OnCloudFunctionResult] parse error! " + name, error);
        }
    const bool isAwaited = Settle(name, answer[Number].ToText(), [&](const Waiting& call) {
        failed ? call.answer.Reject(said) : call.answer.Resolve(answer);
    });
    // Handlers get null for a failure, for what is no object and for an empty one, so they have
    // one case to test. The promises above were settled with the answer as it came.
    if (failed || !answer.IsObject() || answer.Members().empty()) answer = {};
    if (const auto* call = CloudFunctions::answers.Find(name))
        (*call)(answer);
    else if (!failed && !isAwaited)
        LogUtils::LogErrorToSDK("OnCloudFunctionResult functionName no switch handle! " + name);
}
} // namespace

Promise<Json> CloudFunctions::Call(const std::string& name, Json fields) {
    auto [promise, resolver] = Promise<Json>::Make();
    const std::string number = NewGuid();
    fields.Set(Number, number);
    // Noted before it is sent, so that even an immediate answer finds it.
    calls->push_back({name, number, resolver});
    Routines::Instance().Start(TarvoSdk::Instance(), GiveUp(name, number));
    TarvoSdk::Instance().CloudFunction(name, fields.Write());
    return promise;
}
void CloudFunctions::Install() {
    TarvoSdkListener::OnCloudFunctionResult->Connect([](const std::string& text) { Take(text, false); });
    TarvoSdkListener::OnCloudFunctionFailed->Connect([](const std::string& text) { Take(text, true); });
}
