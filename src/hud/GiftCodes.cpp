#include "hud/GiftCodes.h"
#include "bridge/CloudFunctions.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkBase.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/EconTypes.h"
#include "definitions/ReadGoods.h"
#include "definitions/Rewards.h"
#include "foundation/PartOf.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

namespace {
constexpr const char* Claim = "admin-claim_cdk";
const PerRun<std::string> waiting; // a code, until the cloud knows the player
const PerRun<bool> isAsked;        // some answers come twice

void Send(const std::string& code) {
    *isAsked = true;
    TarvoSdk::Instance().CloudFunction(Claim, Json(Json::Object{{"cdk", code}}).Write());
}
void SayFailed() {
    Toast::ShowScreenTipFlyTip(ScriptLocalization::Get("window.account.unboundfailed"), InfoTextColorID::Red);
}
} // namespace

void GiftCodes::Install() {
    CloudFunctions::answers.Enter(Claim, OnHandleCdkResult);
    TarvoSdkListener::OnFirestoreConnected->Connect([](const std::string&) {
        if (const std::string code = std::exchange(*waiting, {}); !code.empty()) Send(code);
    });
    TarvoSdkListener::OnFirestoreConnectError->Connect([](const std::string&) {
        if (std::exchange(*waiting, {}).empty()) return;
        TarvoSdk::Instance().HideProgressBar();
        SayFailed();
    });
}
void GiftCodes::Open() {
    UIPanel_InputCDKey::Open(
        {.title = ScriptLocalization::Get(ServerlessConnect::IsCN() ? "window.cdkey.title2" : "window.cdkey.title"),
         .content = ScriptLocalization::Get("window.cdkey.message"),
         .funcAction = [](const std::string& code) {
             if (Text::Trim(code).empty()) return;
             TarvoSdk& sdk = TarvoSdk::Instance();
             sdk.ShowProgressBar();
             if (!sdk.GetFirebaseUserId().empty()) return Send(code);
             *waiting = code;
             sdk.SignIn();
         }});
}

void GiftCodes::OnHandleCdkResult(const Json& answer) {
    if (!*isAsked) return;
    if (answer.IsNull()) return SayFailed(); // it may still come
    *isAsked = false;
    const std::string result = answer.GetString("result");
    if (result == "ok") {
        Rewards::Grant(ReadGoods(PartOf(answer, "data")["gift"]), EnumEconEarnType::REWARDED, {},
                       RewardTargetType::Garden);
        Commit();
    } else if (result == "error") {
        constexpr std::pair<std::string_view, const char*> reasons[] = {
            {"claimed", "window.market.item.claimed"}, {"max_limit", "window.cdkey.tips.over"},
            {"expired", "window.cdkey.tips.expired"},  {"not_started", "window.cdkey.tips.nostart"},
            {"not_exists", "window.toast.code.unuse"}, {"", "window.toast.code.unuse"},
        };
        const std::string code = answer.GetString("code");
        for (const auto& [reason, term] : reasons)
            if (reason == code) Toast::ShowScreenTipFlyTip(ScriptLocalization::Get(term), InfoTextColorID::Red);
    }
}
