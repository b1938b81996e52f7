/*
 * Joins the game to the desktop's services: Call runs an operation by its name, and messages go
 * back through one queue. Queue gives each message a due time, and Pump, once a frame, hands those
 * that are due to TarvoSdkListener. Pump also raises OnSecond, on which the parts do their regular
 * work, and it is connected only with the first message. Ask settles a question from the network
 * state and the settings, or passes it on to the player.
 */
#include "bridge/local/LocalServices.h"
#include "bridge/local/LocalAccounts.h"
#include "bridge/local/LocalDocuments.h"
#include "bridge/local/LocalFunctions.h"
#include "bridge/local/LocalNotices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Arrivals.h"
#include "engine/RunSettings.h"
#include "engine/Time.h"
#include "engine/Web.h"

// The members are built in the order of their declaration and enter their operations as they go,
// then the body enters the rest. A name that is offered twice belongs to the last one who offers
// it.
struct LocalServices::Parts {
    explicit Parts(LocalServices& all) : notices(all), accounts(all), documents(all), functions(all) {
        OfferDevice(all);
        OfferReports(all);
        OfferAds(all);
        OfferPayments(all);
        OfferBoards(all);
        OfferMessages(all);
        OfferChats(all);
    }
    LocalNotices notices;
    LocalAccounts accounts;
    LocalDocuments documents;
    LocalFunctions functions;
};

LocalServices::LocalServices() : parts(std::make_unique<Parts>(*this)) {
    Offer("onCreate", [this] {
        Say("onInitialized");
        Say("onRemoteConfigPrepared");
        Say("onNetworkChanged", ServiceSettings::IsOffline() ? 0 : 1);
        // The 2 is the kind that OfferAds calls Film.
        if (!ServiceSettings::IsOffline()) Say("onAdLoaded", 2);
    });
    // OnChanged tells only of later changes, so the state at the start is passed on here.
    Web::SetOffline(ServiceSettings::IsOffline());
    ServiceSettings::OnChanged->Connect(*this, [this](const std::string& key) {
        if (key.starts_with("remote.")) Say("onRemoteConfigPrepared");
        if (key != "offline") return;
        Web::SetOffline(ServiceSettings::IsOffline());
        Say("onNetworkChanged", ServiceSettings::IsOffline() ? 0 : 1);
    });
}
LocalServices::~LocalServices() = default;

Json LocalServices::Call(const std::string& operation, const Json::List& arguments) {
    const auto found = operations.find(operation);
    // An operation has to be entered even if it does nothing, or calling it ends here.
    if (found == operations.end()) throw std::invalid_argument("no service is called " + operation);
    return found->second(arguments);
}
std::string LocalServices::Field(const Json& document) {
    return Text::Replace(document.Write(), "|", "\\u007c");
}
bool LocalServices::Succeeds(const std::string& what, const std::function<void()>& call) {
    try {
        call();
        return true;
    } catch (const std::exception& problem) {
        Log::Error("The services could not " + what + ": " + problem.what());
        return false;
    }
}
void LocalServices::Queue(const std::string& message, std::string text) {
    const double latency = Text::ToDecimal(ServiceSettings::Get("latency")).value_or(0);
    // No message overtakes an earlier one, even when the latency shrinks. With latency 2 at second
    // 10 one is due at 12; if the latency falls to 0, one queued at 11 is due at 12 as well.
    const double due = std::max(Time::UnscaledNow() + latency, outbox.empty() ? 0 : outbox.back().due);
    outbox.push_back({message, std::move(text), due});
    if (!std::exchange(pumping, true)) Arrivals::Instance().OnFrame.Connect(*this, [this] { Pump(); });
}
// Once a frame from the first message on.
void LocalServices::Pump() {
    // The count is taken before the loop, so what a receiver queues meanwhile waits for the next
    // frame. Otherwise two sides that answer each other without latency could keep this loop going
    // for ever.
    for (std::size_t count = outbox.size(); count > 0 && outbox.front().due <= Time::UnscaledNow(); --count) {
        const Message message = std::move(outbox.front());
        outbox.pop_front();
        Guarded(message.name, [&] { TarvoSdkListener::Receive(message.name, message.text); });
    }
    // Frames are counted, not time: at 60 frames a second this is one second, at 30 it is two.
    if (Time::Instance().frame % 60 == 0) OnSecond.Raise();
}

void LocalServices::Ask(const std::string& service, ServiceQuestion question) {
    // The copies of this function share one flag, so only the first answer counts. It may be
    // called before Ask returns, so callers must have everything ready by then.
    const auto answer = [self = Ref(*this), given = std::make_shared<bool>(),
                         call = std::move(question.answer)](int choice) {
        if (self && !std::exchange(*given, true)) call(choice);
    };
    // The last choice stands for cancelling. With a single choice that is 0, the same as success.
    const int last = int(question.choices.size()) - 1;
    const std::string wanted = ServiceSettings::Get(service);
    const bool needsNetwork = !service.empty();
    // Being offline outranks the setting: a service on "hold" then fails instead of staying
    // silent.
    if ((needsNetwork && ServiceSettings::IsOffline()) || wanted == "fail") return answer(Failed);
    if (wanted == "hold") return;
    if (wanted == "cancel") return answer(last);
    // Without a window nobody can choose, so the first choice is taken unless the setting names
    // another outcome.
    if (wanted == "succeed" || (wanted.empty() && RunSettings::Instance().headless)) return answer(0);
    question.answer = answer;
    AskPlayer(question);
}
