/*
 * Plays the server's part in two ways: Call answers the game's cloud functions with events, and
 * Serve answers web requests with JSON. Both share Claim, which gives out codes. On the web a
 * device first proves itself with a secret, gets a token for an account, and sends it as a header
 * with later requests. Tokens, secrets and claims are cloud documents, each changed under a lock
 * of its own.
 */
#include "bridge/local/LocalFunctions.h"
#include "bridge/CloudFunctions.h"
#include "bridge/local/CloudFolder.h"
#include "bridge/local/LocalAccounts.h"
#include "bridge/local/LocalDocuments.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"
#include "engine/ContentFiles.h"
#include "engine/Web.h"
#include "foundation/Base64.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "foundation/Guid.h"

namespace {
Json Good(Json data) {
    return Json::Object{{"result", "ok"}, {"data", std::move(data)}};
}
Json Bad(const char* code) {
    return Json::Object{{"result", "error"}, {"code", code}};
}
// Who calls next; nobody can tell from it whose it is. Each start of the game takes one; the latest of an account hold.
std::string MakeToken(const std::string& account) {
    constexpr std::ptrdiff_t most = 50;
    const CloudFolder::Lock lock;
    Json::Object tokens = CloudFolder::Read("tokens").Members();
    const auto isHis = [&](const auto& token) { return token.second == Json(account); };
    // How many must go to leave room for one more: with 50 tokens it is 1, with 10 it is -39 and
    // none goes.
    std::ptrdiff_t old = std::ranges::count_if(tokens, isHis) - most + 1;
    // New tokens are added at the end, so the oldest go first. The count falls only for tokens of
    // this account, as the test before it stops at the others.
    std::erase_if(tokens, [&](const auto& token) { return isHis(token) && old-- > 0; });
    tokens.emplace_back(NewGuid(), account);
    CloudFolder::Write("tokens", tokens);
    return tokens.back().first;
}
// Names can be read off a screen. So a device proves who it is by what it said the first time.
bool IsHis(const std::string& name, const std::string& secret, bool mayAdd) {
    if (secret.size() < 32) return false;
    const CloudFolder::Lock lock;
    Json all = CloudFolder::Read("secrets");
    Json secrets = all[name];
    if (Contains(secrets.Items(), Json(secret))) return true;
    // A name without secrets takes the first that comes. After that another one is added only if
    // the caller allows it; otherwise a second device is turned away.
    if (!secrets.IsNull() && !mayAdd) return false;
    secrets.Add(secret);
    all.Set(name, std::move(secrets));
    CloudFolder::Write("secrets", all);
    return true;
}
Json RemoteValues() {
    Json values{Json::Object()};
    // The file only says which keys there are; the values are those that GetRemoteValue finds.
    for (const auto& [key, value] : ContentFiles::Read("shop/remote.json").Members())
        values.Set(key, GetRemoteValue(key));
    return values;
}
} // namespace

LocalFunctions::LocalFunctions(LocalServices& services) : services(services) {
    services.Offer("cloudfunction", [this](const std::string& name, const std::string& json) { Call(name, json); });
    Web::Local.Answer([](const WebRequest& request) { return Serve(request); });
}

void LocalFunctions::Call(const std::string& name, const std::string& json) {
    if (ServiceSettings::Get("cloud") == "hold") return;
    Json asked;
    ConvertExtensions::TryDeserializeObject(json, asked);
    // Whoever gives his call a number finds it in the answer.
    constexpr const char* number = "func_unique_id";
    const auto answer = [&](Json result) {
        // Several calls of one function may be under way, and the number tells their answers
        // apart.
        if (const Json* his = asked.Find(number)) result.Set(number, *his);
        services.Say("onCloudFunctionResult", name, LocalServices::Field(result));
    };
    const auto fail = [&](const char* why) {
        const Json* his = asked.Find(number);
        // A failure is bare text unless the call had a number; then it becomes an object that
        // holds both.
        services.Say("onCloudFunctionFailed", name,
                     his ? LocalServices::Field(Json::Object{{"message", why}, {number, *his}}) : why);
    };
    if (ServiceSettings::IsOffline() || ServiceSettings::Get("cloud") == "fail") return fail("offline");
    // Comes after the offline test, so the time fails like the rest. If the clock has no server
    // time, the call falls through to "no such function".
    if (const auto now = Clock::Source().ServerNow(); now && name == CloudFunctions::Time)
        return answer(Json::Object{{"value", now->UnixMilliseconds()}});
    if (name == "admin-send_rate_feedback") {
        AddLine("feedback.log", json);
        return answer(Good({}));
    }
    if (name != "admin-claim_cdk") return fail("there is no such function");
    Json claimed;
    // A code that is refused is still an answer, with its reason inside. Only a throw, as when
    // nobody is signed in, becomes a failure.
    if (LocalServices::Succeeds("look at a code", [&] {
            claimed = Claim(LocalAccounts::Current(), asked["cdk"].ToText(), asked["claim"].ToText());
        }))
        answer(claimed);
    else
        fail("the code can't be looked at");
}

// Each player has a code once; some end with a day, or with so many players. The garden that got it may ask again, as
// it may never have heard the answer.
Json LocalFunctions::Claim(const std::string& account, const std::string& code, const std::string& claim) {
    if (account.empty()) throw std::invalid_argument("nobody is signed in");
    const CloudFolder::Lock lock;
    const Json codes = ContentFiles::Read("cloud/codes.json");
    const auto& all = codes.Members();
    const auto found =
        std::ranges::find_if(all, [&](const auto& row) { return Text::SameLetters(row.first, Text::Trim(code)); });
    if (found == all.end()) return Bad("not_exists");
    const auto& [name, row] = *found;
    const Json gift = Good(Json::Object{{"gift", row["gift"]}, {"cdk", name}});
    Json proofs = CloudFolder::Read("claimed_by");
    const std::string owner = name + "." + account;
    // Has to come before the other tests: the same claim gets its gift again even when the code
    // has expired or is full. An empty claim proves nothing.
    if (!claim.empty() && proofs[owner] == Json(claim)) return gift;
    const DateTime now = Clock::UtcNow();
    // The start belongs to the time and the end doesn't. A date that is missing or can't be parsed
    // sets no limit.
    if (const auto start = DateTime::Parse(row["start"].ToText()); start && now < *start) return Bad("not_started");
    if (const auto end = DateTime::Parse(row["end"].ToText()); end && now >= *end) return Bad("expired");

    Json claims = CloudFolder::Read("claims");
    Json players = claims[name];
    // Asked before the limit, so a player who has had the code hears that, and not that it is
    // full.
    if (Contains(players.Items(), Json(account))) return Bad("claimed");
    // With a max of 100, the hundredth player still gets in and the next finds 100 there. Without
    // the member there is no limit.
    if (row.Find("max") && int(players.Items().size()) >= row.GetInt("max")) return Bad("max_limit");
    players.Add(account);
    claims.Set(name, std::move(players));
    // Written before the proof, so if the second writing fails the code still counts as used by
    // this player.
    CloudFolder::Write("claims", claims);
    proofs.Set(owner, claim);
    CloudFolder::Write("claimed_by", proofs);
    return gift;
}

WebAnswer LocalFunctions::Serve(const WebRequest& request) {
    // Drops everything up to the first colon: "x:support" becomes "support". Without a colon, npos
    // + 1 is 0 and the whole address stays.
    const std::string name = request.url.substr(request.url.find(':') + 1);
    const auto answer = [](const Json& json) { return WebAnswer{.status = 200, .body = json.Write()}; };
    if (const std::string pictures = "pictures/"; name.starts_with(pictures)) // one of the game's own
        return answer(Json::Object{{"use", name.substr(pictures.size())}});
    if (name == "support") {
        const std::string letter = ServiceSettings::Get("letter");
        const Json response = Json::Object{{"success", true}, {"hasnew", !letter.empty()}, {"content", letter}};
        return answer(Json::Object{{"result", "ok"}, {"response", response}});
    }
    // Who doesn't exist has no birthday.
    if (name.starts_with("auth/idCardCheck"))
        return {.status = 200, .body = name.find("00000000") == name.npos ? "1" : "0"};
    // The fields come as a form: JSON in Base64. The token says who asks.
    const auto fields = Base64::Decode(Web::Unescape(request.body));
    // Stays empty without a known token. Shared documents can still be read then, but Claim throws
    // and PathOf refuses a player's own.
    std::string account;
    for (const auto& [header, value] : request.headers)
        if (header == "token") account = CloudFolder::Read("tokens")[value].ToText();
    const Json served = Serve(name, account, fields && !fields->empty() ? Json::Parse(*fields) : Json());
    // Null comes back only for a name that isn't known; refusals are objects and go out with
    // status 200.
    return served.IsNull() ? WebAnswer{.status = 404} : answer(served);
}
Json LocalFunctions::Serve(const std::string& name, const std::string& account, const Json& fields) {
    const auto text = [&](const char* field) { return fields[field].ToText(); };
    // Data is a text that holds JSON.
    const auto good = [](const Json& data) { return Good(data.Write()); };
    const auto token = [&](const std::string& of) {
        return good(Json::Object{{"token", MakeToken(of)}, {"country", ServiceSettings::Get("country")}});
    };
    if (name == "vq_init_firestore") {
        const std::string person = text("platform") + "-" + text("openid");
        // A messenger or a store has vouched for him; else nobody has, and only his device may come again.
        const bool isVouchedFor = !Contains(std::array{"android", "ios", "windows", "unknow"}, text("platform"));
        // The empty id is tested first, so that no secret gets stored for a platform without a
        // person.
        if (text("openid").empty() || !IsHis(person, text("secret"), isVouchedFor)) return Bad("no_player");
        // IsHis has let go of its lock by now, and Enter does so before the token is made; each of
        // the three takes its own.
        return token(LocalAccounts::Enter("cn-" + text("platform"), text("openid")));
    }
    if (name == "vq_get_token") {
        const bool isSignedIn = LocalAccounts::Current() == text("uid"); // perhaps on another device than his first
        // These secrets lie under the account, those above under platform and id, so an account
        // starts with an empty list here.
        return IsHis(text("uid"), text("secret"), isSignedIn) ? token(text("uid")) : Bad("no_player");
    }
    if (name == "vq_require_verify")
        return good(Json::Object{{"pass", ServiceSettings::Get("identity") == "known" ? 1 : 0}});
    if (name == "vq_get_remote_config") return good(RemoteValues());
    if (name == "vq_claim_cdk") {
        Json answer = Claim(account, text("cdk"), text("claim"));
        // The gift is text inside of data that is text itself, so it has to be parsed twice. A
        // refusal goes out unchanged.
        if (answer["result"] == Json("ok")) answer = good(Json::Object{{"gift", answer["data"]["gift"].Write()}});
        return answer;
    }
    if (name == "vq_read_firestore") {
        const Json document = LocalDocuments::Read(account, text("collection"), text("id"));
        // The same rule as in LocalDocuments::Answer: a missing shared document is an error, a
        // player's own is an empty object.
        if (document.IsNull() && !text("id").empty()) return Bad("not_exists");
        return good(document.IsNull() ? Json(Json::Object()) : document);
    }
    if (name == "vq_set_firestore") {
        LocalDocuments::Set(account, text("collection"), text("data"));
        return good(Json::Object());
    }
    if (name == "vq_update_firestore") {
        // Passes the text on unparsed; LocalDocuments parses it and throws if it is no object.
        LocalDocuments::Update(account, text("collection"), text("data"));
        return good(Json::Object());
    }
    return {};
}
