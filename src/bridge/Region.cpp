/*
 * Decides whether the rules for China apply and calls the functions of the server there. Call
 * finds the address in the build settings, posts the fields and settles a promise with the data or
 * a reason. SignIn goes through Call too, and keeps the token and country from the answer for the
 * rest of the run: later calls carry that token, and IsCN prefers that country to the device's
 * location. SignIn therefore has to be answered before calls that need the player.
 */
#include "bridge/Region.h"
#include "bridge/BuildSettings.h"
#include "bridge/LocalStore.h"
#include "bridge/LogUtils.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Text.h"
#include "engine/Web.h"
#include "foundation/Base64.h"
#include "foundation/Guid.h"

namespace {
constexpr const char* Secret = "device_secret";

// Where a function is. Others than those of this machine must be asked in secret.
std::string AddressOf(const std::string& function) {
    const std::string address = BuildSettings::Get(function);
    // A function without an address in the settings is named with the prefix "local:", which needs
    // no https.
    if (address.empty()) return "local:" + function;
    if (address.starts_with("https://")) return address;
    LogUtils::LogErrorToSDK("The address of " + function + " isn't one with https.");
    return "";
}
} // namespace

bool ServerlessConnect::IsCN() {
    // A forced country wins over the location. Both are put in lower case, so "CN" and "cn" are
    // the same; forcing an empty one brings the location back.
    return (forcedCountry->empty() ? Text::Lower(TarvoSdk::Instance().GetLocation()) : *forcedCountry) == "cn";
}
CnPlatform::Provider CnPlatform::Of(std::string_view name) {
    using enum Provider;
    const std::string store = Text::Lower(Text::Trim(name));
    for (const auto& [known, provider] : {std::pair("huawei", HuaWei),
                                          {"oppo", Oppo},
                                          {"vivo", Vivo},
                                          {"xiaomi", Xiaomi},
                                          {"taptap", Taptap},
                                          {"official", Official}})
        if (store == known) return provider;
    // A name that isn't in the table still means a store, hence CN; only an empty or blank one
    // gives None. " Huawei " is trimmed, put in lower case and gives HuaWei.
    return store.empty() ? None : CN;
}
CnPlatform::Provider ServerlessConnect::Store() {
    return IsCN() ? CnPlatform::Of(TarvoSdk::Instance().IsCNProviderPlatform()) : CnPlatform::Provider::None;
}
std::string ServerlessConnect::GetDevicePlatform() {
    const std::string platform = TarvoSdk::Instance().GetPlatform();
    return Contains(std::array{"android", "ios", "windows"}, platform) ? platform : "unknow";
}
void ServerlessConnect::SetCountry(std::string_view country) {
    *forcedCountry = Text::Lower(country);
}

// Fields go as a form: JSON in Base64. Data comes as a text that holds JSON.
Promise<Json> ServerlessConnect::Call(const std::string& function, const Json& fields) {
    // Base64 can hold "+", "/" and "=", which mean something else in a form, so it is escaped
    // after encoding. No fields give an empty body.
    WebRequest request{.url = AddressOf(function),
                       .method = WebRequest::Method::Post,
                       .headers = {{"Content-Type", "application/json"}},
                       .body = fields.IsNullOrEmpty() ? "" : Web::Escape(Base64::Encode(fields.Write())),
                       .timeout = 30};
    if (!token->empty()) request.headers.emplace_back("token", *token);
    auto [promise, resolver] = Promise<Json>::Make();
    // The fields are gone when the answer comes, so whether this was a sign-in is noted now, by
    // the field "secret".
    Web::Send(TarvoSdk::Instance(), std::move(request),
              [resolver, isSignIn = fields.Find("secret") != nullptr](const WebAnswer& answer) {
                  try {
                      if (!answer.Good()) {
                          Log::Warning("Error While Sending: " +
                                       (answer.status ? "status " + std::to_string(answer.status) : answer.error));
                          return resolver.Reject("no answer");
                      }
                      const Json said = Json::Parse(answer.body);
                      // An answer can arrive well and still be a refusal; the server's code then
                      // becomes the reason of the rejection.
                      if (said["result"] != Json("ok")) {
                          const std::string code = said["code"].ToText();
                          if (isSignIn) Log::Warning("---InitHttpFirestore handle fail data:" + code);
                          return resolver.Reject(code);
                      }
                      const Json& data = said["data"];
                      // Data that is a text is parsed a second time; if that fails, the catch
                      // below rejects the promise just as for a broken answer.
                      resolver.Resolve(data.IsText() ? Json::Parse(data.ToText()) : data);
                  } catch (const JsonError&) {
                      resolver.Reject("the answer can't be read"); // nor is it told: it may hold a token
                  }
              });
    return promise;
}
Promise<Json> ServerlessConnect::SignIn(const std::string& function, Json fields) {
    LocalStore& store = LocalStore::Instance();
    // Made once and then used again, since the server must get the same secret at each sign-in. It
    // is only staged here and lasts beyond the run with the store's next Commit.
    if (!store.HasKey(Secret)) store.SetString(Secret, NewGuid() + NewGuid());
    fields.Set("secret", store.GetString(Secret));
    const Promise<Json> answer = Call(function, fields);
    answer.Then([](const Json& data) {
        *token = data["token"].ToText();
        if (const std::string country = data["country"].ToText(); !country.empty()) SetCountry(country);
    });
    return answer;
}
