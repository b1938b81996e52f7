#include "bridge/Region.h"
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Text.h"
#include "engine/Web.h"
#include "foundation/Base64.h"
#include "foundation/Guid.h"

namespace {
constexpr const char* Secret = "device_secret";

// Where a function is. Others than those of this machine must be asked in secret.
std::string AddressOf(const std::string& function) {
    return "local:" + function;
}
} // namespace

bool ServerlessConnect::IsCN() {
    return (forcedCountry->empty() ? Text::Lower(TarvoSdk::Instance().GetLocation()) : *forcedCountry) == "cn";
}
bool ServerlessConnect::HasOwnStore() {
    return IsCN() && !TarvoSdk::Instance().IsCNProviderPlatform().empty();
}
void ServerlessConnect::SetCountry(std::string_view country) {
    *forcedCountry = Text::Lower(country);
}

// Fields go as a form: JSON in Base64. Data comes as a text that holds JSON.
Promise<Json> ServerlessConnect::Call(const std::string& function, const Json& fields) {
    WebRequest request{.url = AddressOf(function),
                       .method = WebRequest::Method::Post,
                       .headers = {{"Content-Type", "application/json"}},
                       .body = fields.IsNullOrEmpty() ? "" : Web::Escape(Base64::Encode(fields.Write())),
                       .timeout = 30};
    if (!token->empty()) request.headers.emplace_back("token", *token);
    auto [promise, resolver] = Promise<Json>::Make();
    Web::Send(TarvoSdk::Instance(), std::move(request), [resolver](const WebAnswer& answer) {
        try {
            if (!answer.Good()) throw std::runtime_error("no answer");
            const Json said = Json::Parse(answer.body);
            if (said["result"] != Json("ok")) throw std::runtime_error(said["code"].ToText());
            const Json& data = said["data"];
            resolver.Resolve(data.IsText() ? Json::Parse(data.ToText()) : data);
        } catch (const std::exception& error) {
            resolver.Reject(error.what());
        }
    });
    return promise;
}
Promise<Json> ServerlessConnect::SignIn(const std::string& function, Json fields) {
    LocalStore& store = LocalStore::Instance();
    if (!store.HasKey(Secret)) store.SetString(Secret, NewGuid() + NewGuid());
    fields.Set("secret", store.GetString(Secret));
    const Promise<Json> answer = Call(function, fields);
    answer.Then([](const Json& data) {
        *token = data["token"].ToText();
        if (const std::string country = data["country"].ToText(); !country.empty()) SetCountry(country);
    });
    return answer;
}
