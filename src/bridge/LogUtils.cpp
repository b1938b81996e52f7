/*
 * Writes an error of the services to the log and, beside it, a longer text with the account and
 * the callers. Tell sets that text before Log::Error and clears it afterwards, so ToldToSDK gives
 * it only to those who ask while Log::Error runs.
 */
#include "bridge/LogUtils.h"
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/StackTrace.h"

namespace {
PerRun<std::string> told;

std::string Account() {
    const std::string now = TarvoSdk::Instance().GetFirebaseUserId();
    const std::string known = now.empty() ? LocalStore::Instance().GetString("last_firebase_id") : now;
    return known.empty() ? "unknow" : known;
}
// The three who were nearest to it.
std::string Callers() {
    // Of a trace with ten lines, those at index 2, 3 and 4 are joined; one with two lines or fewer
    // gives an empty text.
    constexpr std::size_t own = 2, most = 3; // this and its own caller have nothing to tell
    const std::string trace = GetStackTrace();
    const auto lines = Text::Split(trace, '\n');
    std::string callers;
    for (std::size_t i = own; i < std::min(lines.size(), own + most); ++i) callers += std::string(lines[i]) + " ";
    return callers;
}
void Tell(std::string_view message, std::string_view thrown, const std::string& more) {
    *told = "msg:" + std::string(message) + ", uid:" + Account() + more;
    Log::Error(message, thrown);
    told->clear();
}
} // namespace

void LogUtils::LogErrorToSDK(std::string_view message) {
    if (!message.empty()) Tell(message, "", "");
}
void LogUtils::LogErrorToSDK(std::string_view message, const std::exception& error) {
    if (!message.empty()) Tell(message, error.what(), ", e:" + std::string(error.what()) + " ,stack:" + Callers());
}
const std::string& LogUtils::ToldToSDK() {
    return *told;
}
