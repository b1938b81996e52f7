/*
 * Takes a code that the player types, asks the cloud about it and gives out what it holds. Open
 * hands the code to Send, or keeps it in waiting until signing in has connected him. Send enters
 * it in Codes and Ask sends it; the answer comes to OnHandleCdkResult, which gives the goods or
 * forgets the code. Until then it stays open, and AskAgain sends it once more on a new connection
 * or when an area is entered. So answers may come late, and typed tells whether the player still
 * waits for one.
 */
#include "hud/GiftCodes.h"
#include "bridge/CloudFunctions.h"
#include "bridge/Region.h"
#include "bridge/TarvoSdkBase.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/EconTypes.h"
#include "definitions/ReadGoods.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "engine/Text.h"
#include "foundation/Game.h"
#include "foundation/PartOf.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "persistence/Claims.h"
#include "persistence/Player.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

namespace {
constexpr const char* Claim = "admin-claim_cdk";
constexpr Claims Codes{"code_claims"};
const PerRun<std::string> waiting; // a code, until the cloud knows the player
const PerRun<std::string> typed;   // the one whose answer he waits for
const PerRun<std::string> asked;   // the last one that was sent

// " AbC " and "abc" become the same code, both for the claims and when an answer is compared with
// what was typed.
std::string NameOf(std::string_view code) {
    return Text::Lower(Text::Trim(code));
}
// Besides choosing the words, the table lets Ask tell a refusal from a failure. The empty entry is
// for an error that names no reason.
constexpr std::pair<std::string_view, const char*> Reasons[] = {
    {"claimed", "window.cdkey.tips.used"},     {"max_limit", "window.cdkey.tips.over"},
    {"expired", "window.cdkey.tips.expired"},  {"not_started", "window.cdkey.tips.nostart"},
    {"not_exists", "window.toast.code.unuse"}, {"", "window.toast.code.unuse"},
};

// The garden says who asks, the same on each device: so it hears the same again when an answer was lost.
void Ask(const std::string& code) {
    *asked = code;
    const Json fields = Json::Object{{"cdk", code}, {"claim", QZUserModel::Player::Instance().Id}};
    if (!ServerlessConnect::IsCN()) return TarvoSdk::Instance().CloudFunction(Claim, fields.Write());
    // There another server knows them.
    const auto hear = [](const Json& answer) {
        // Packed like a message to the listener, the name, a bar and the JSON, so that both ways
        // lead to the same handler.
        TarvoSdkListener::Receive("onCloudFunctionResult", std::string(Claim) + "|" + answer.Write());
    };
    Living& owner = SceneAttachment::Instance();
    const Promise<Json> gift = ServerlessConnect::Call("vq_claim_cdk", fields);
    gift.Then(owner, [hear](const Json& data) { hear(Json::Object{{"result", "ok"}, {"data", data}}); });
    gift.Catch(owner, [hear](const std::string& reason) {
        // A reason from the table becomes an error, which ends the code. Anything else, such as a
        // lost connection, becomes null, which leaves it open to be asked again.
        const bool isRefused = Contains(Reasons, reason, &std::pair<std::string_view, const char*>::first);
        hear(isRefused ? Json(Json::Object{{"result", "error"}, {"code", reason}}) : Json());
    });
}
void Tell(const char* term) {
    Toast::ShowScreenTipFlyTip(Say(term), InfoTextColorID::Red);
}
// It must be certain which garden he goes on with: no other one gets anything for this code.
Routine Send(std::string code) {
    if (!Claims::MayReceive()) TarvoSdk::Instance().HideProgressBar(); // he may have to choose first
    co_await Until{[] { return Claims::MayReceive(); }};
    *typed = code;
    // The code is entered in the claims before it is sent, so a lost answer leaves a trace. If
    // Codes turns it down, nothing is sent and the player is told why.
    if (Codes.Ask(code, QZUserModel::Player::Instance().Id)) co_return Ask(code);
    TarvoSdk::Instance().HideProgressBar();
    Tell(Codes.IsGiven(code) ? "window.cdkey.tips.used" : "window.account.unboundfailed");
}
// The game ended before the answer came, or there was no network.
Routine AskOpen() {
    co_await Until{[] { return Claims::MayReceive(); }};
    if (TarvoSdk::Instance().GetFirebaseUserId().empty()) co_return;
    // Only the first open code is sent. The handler asks for the next when this one is settled, so
    // that asked still names the code whose answer is due.
    if (const std::vector<std::string> open = Codes.Open(); !open.empty()) Ask(open.front());
}
void AskAgain() {
    if (!Codes.Open().empty()) SceneAttachment::AttachRoutine(AskOpen());
}
void SayFailed() {
    Tell("window.account.unboundfailed");
}
} // namespace

void GiftCodes::Install() {
    CloudFunctions::answers.Enter(Claim, OnHandleCdkResult);
    TarvoSdkListener::OnFirestoreConnected->Connect([](const std::string&) {
        // The exchange empties waiting, so a later connection doesn't send the code a second time.
        // A code just typed goes before those left open.
        if (const std::string code = std::exchange(*waiting, {}); !code.empty())
            SceneAttachment::AttachRoutine(Send(code));
        else if (Game::State() == GameStateID::InLevel)
            AskAgain();
    });
    Moments::Enter("area entry", "rewards owed", AskAgain);
    TarvoSdkListener::OnFirestoreConnectError->Connect([](const std::string&) {
        // If no code was waiting, the failed connection is no matter of this panel and nothing is
        // said.
        if (std::exchange(*waiting, {}).empty()) return;
        TarvoSdk::Instance().HideProgressBar();
        SayFailed();
    });
}
void GiftCodes::Open() {
    UIPanel_InputCDKey::Open({.title = Say(ServerlessConnect::IsCN() ? "window.cdkey.title2" : "window.cdkey.title"),
                              .content = Say("window.cdkey.message"),
                              .funcAction = [](const std::string& code) {
                                  if (NameOf(code).empty()) return;
                                  TarvoSdk& sdk = TarvoSdk::Instance();
                                  sdk.ShowProgressBar();
                                  // With a user id the code can go out now; otherwise it has to be
                                  // in waiting before SignIn, where the connection will look for
                                  // it.
                                  if (!sdk.GetFirebaseUserId().empty()) {
                                      SceneAttachment::AttachRoutine(Send(NameOf(code)));
                                      return;
                                  }
                                  *waiting = NameOf(code);
                                  SignIn();
                              }});
}

void GiftCodes::OnHandleCdkResult(const Json& answer) {
    if (answer.IsNull()) { // it is asked again
        // The player hears of a failure only if he waits for a code, not when an old one was asked
        // again unnoticed. The code stays open in both cases.
        if (!std::exchange(*typed, {}).empty()) SayFailed();
        return;
    }
    const Json data = PartOf(answer, "data");
    // An answer that names no code is taken to be about the last one sent.
    const std::string result = answer.GetString("result"), named = NameOf(data.GetString("cdk")),
                      code = named.empty() ? *asked : named;
    const bool isAwaited = *typed == code;
    if (isAwaited) typed->clear();
    if (Codes.Asked(code).empty()) return; // some answers come twice
    if (result == "ok") {
        if (Game::State() != GameStateID::InLevel) return; // where he goes on it is asked again
        // Nothing may be received now, so the goods in this answer are left; AskAgain waits until
        // it is allowed and asks for them anew.
        if (!Claims::MayReceive()) return AskAgain();
        Codes.Give(code, [&] { Rewards::Send(ReadGoods(data["gift"]), EnumEconEarnType::REWARDED); });
        AskAgain();
    } else if (result == "error") {
        // Forgotten before AskAgain, or the refused code would still be among the open ones and
        // could be sent over and over.
        Codes.Forget(code);
        if (!isAwaited) return AskAgain();
        for (const auto& [reason, term] : Reasons)
            if (reason == answer.GetString("code")) Tell(term);
    }
}
