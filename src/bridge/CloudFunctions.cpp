#include "bridge/CloudFunctions.h"
#include "bridge/TarvoSdkListener.h"

namespace {
// "admin-claim_cdk|{...}"
void Take(const std::string& text, bool failed) {
    const std::size_t end = text.find('|');
    const std::string name = text.substr(0, end);
    if (name != CloudFunctions::Time) TarvoSdk::Instance().HideProgressBar();
    Json answer;
    if (!failed && end != text.npos) try {
            answer = Json::Parse(std::string_view(text).substr(end + 1));
        } catch (const JsonError& error) {
            Log::Error("[OnCloudFunctionResult] parse error! " + name, error.what());
        }
    if (!answer.IsObject() || answer.Members().empty()) answer = {};
    if (const auto* call = CloudFunctions::answers.Find(name))
        (*call)(answer);
    else if (!failed)
        Log::Error("OnCloudFunctionResult functionName no switch handle! " + name);
}
} // namespace

void CloudFunctions::Install() {
    TarvoSdkListener::OnCloudFunctionResult->Connect([](const std::string& text) { Take(text, false); });
    TarvoSdkListener::OnCloudFunctionFailed->Connect([](const std::string& text) { Take(text, true); });
}
