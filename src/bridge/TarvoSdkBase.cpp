/*
 * Passes questions by name to a bridge, the local services unless Use sets another, and puts plain
 * defaults where an answer is missing. InitAsync starts the services and lets the game go on
 * whether they answer or not.
 */
#include "bridge/TarvoSdkBase.h"
#include "bridge/local/LocalServices.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"

TarvoSdkBase::TarvoSdkBase() : bridge(std::make_unique<LocalServices>()) {}

Json TarvoSdkBase::Ask(const char* operation, const Json::List& arguments) {
    Json answer;
    // If the call fails, answer stays the empty Json it began as.
    Guarded(operation, [&] { answer = bridge->Call(operation, arguments); });
    return answer;
}
int TarvoSdkBase::Number(const char* operation, const std::string& about) {
    return ::Text::ToWhole<int>(Text(operation, about)).value_or(0);
}

Routine TarvoSdkBase::InitAsync() {
    // A second caller ends here at once, perhaps before isReady is set.
    if (std::exchange(hasInit, true)) co_return;
    // Shared, because the signal may come after the ten seconds, when this routine has ended. It
    // is connected before onCreate, so an early answer isn't missed.
    const auto heard = std::make_shared<bool>();
    TarvoSdkListener::OnInitialized->Connect([heard] { *heard = true; });
    Call("onCreate"); // before anything else is asked of them
    OnStart();
    const double patience = 10, began = Clock::Elapsed();
    co_await Until{[=] { return *heard || Clock::Elapsed() - began > patience; }};
    if (!*heard) Log::Error("The device's services don't answer. The game goes on without them.");
    co_await Seconds{0.5f};
    isReady = true;
}

std::string TarvoSdkBase::GetConfig(Config id) {
    const std::string text = Text("getConfig", int(id));
    return text.empty() ? "_" : text;
}
std::string TarvoSdkBase::GetPaymentData(int billingId) {
    const std::string text = Text("getPaymentData", billingId);
    return text.empty() ? "{}" : text;
}
void TarvoSdkBase::ShowProgressBar() {
    progress = true;
    Call("showProgressBar");
}
void TarvoSdkBase::HideProgressBar() {
    // However often it was shown, one call hides it, and a second does nothing.
    if (std::exchange(progress, false)) Call("hideProgressBar");
}
void TarvoSdkBase::AppFeedback() {
    DisplayUrl(Say("screen.settings.contact"), GetRemoteConfigString("feedback_url"));
}
