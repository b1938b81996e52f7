#include "definitions/ConfigService.h"
#include "engine/ContentFiles.h"
#include "engine/Gzip.h"
#include "engine/Text.h"
#include "engine/Web.h"
#include "foundation/DelayInvoke.h"
#include "foundation/SceneAttachment.h"
#include "foundation/TimerSystem.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char *LastVersion = "net_config_lastversion", *FirstEnter = "net_config_firstenter";
std::string DocumentKey(std::int64_t version) {
    return "net_config_" + std::to_string(version);
}
std::string TagKey(std::int64_t version) {
    return "net_config_t" + std::to_string(version);
}

// All sheets together are some hundred kilobytes.
constexpr std::size_t Longest = 8 << 20;

// Null when it is none.
Json Read(std::string_view text) {
    try {
        return Json::Parse(text);
    } catch (const JsonError&) {
        return {};
    }
}
std::optional<std::int64_t> VersionOf(const Json& document) {
    return Text::ToWhole<std::int64_t>(document.GetString("version"));
}
} // namespace

Promise<> ConfigService::Initialize(bool firstUnRequest) {
    ConfigService& self = Instance();
    self.firstUnRequest = firstUnRequest;
    Json document;
    try {
        document = ContentFiles::Read("net_config.json");
    } catch (const std::runtime_error& error) {
        return Promise<>::Failed(std::string("[ConfigService] load net_config.json error!") + error.what());
    }
    const auto version = VersionOf(document);
    if (!version || !document.Find("remoteUrl"))
        return Promise<>::Failed("[ConfigService] net_config.json unuse,it's bad!");
    self.shipped = *version;
    self.address = document.GetString("remoteUrl");
    return LoadNetConfig();
}

Promise<> ConfigService::LoadNetConfig() {
    ConfigService& self = Instance();
    self.LoadSaveData();
    if (self.address.empty()) return Promise<>::Resolved();
    if (self.firstUnRequest && !SaveUtils::HasKey(FirstEnter)) {
        SaveUtils::SetBool(FirstEnter, false);
        return Promise<>::Resolved();
    }
    auto [promise, resolver] = Promise<>::Make();
    SceneAttachment::AttachRoutine(RequestNetConfigJson(promise, resolver));
    DelayInvoke::DelayDo([resolver] { resolver.Resolve(); }, Patience, true);
    return promise;
}

// What was kept of an earlier answer counts as a whole or not at all: a tag without its document would keep a damaged
// one in its place for ever.
void ConfigService::LoadSaveData() {
    UseShipped();
    if (!SaveUtils::HasKey(LastVersion)) return;
    const std::int64_t last = SaveUtils::GetLong(LastVersion);
    if (last < shipped) { // this build is newer
        Forget();
        SaveUtils::DeleteKey(FirstEnter);
    } else if (last == shipped || (Use(SaveUtils::GetString(DocumentKey(last))) && version == last)) {
        tag = SaveUtils::GetString(TagKey(last));
    } else {
        UseShipped();
        Forget();
    }
}

void ConfigService::UseShipped() {
    version = shipped;
    newer = {};
    tag.clear();
}

void ConfigService::Forget() {
    const std::int64_t last = SaveUtils::GetLong(LastVersion);
    for (const std::string& key : {DocumentKey(last), TagKey(last), std::string(LastVersion)})
        SaveUtils::DeleteKey(key);
}

// False: the text is no document.
bool ConfigService::Use(std::string_view text) {
    const Json document = Read(text);
    const auto its = VersionOf(document);
    if (its) Use(document, *its);
    return its.has_value();
}
// One that is no newer than the build leaves the build's own sheets in use.
void ConfigService::Use(Json document, std::int64_t itsVersion) {
    UseShipped();
    if (itsVersion <= shipped) return;
    version = itsVersion;
    newer = std::move(document);
}

Routine ConfigService::RequestNetConfigJson(Promise<> waited, Promise<>::Resolver done) {
    ConfigService& self = Instance();
    const std::int64_t now = TimerService::UtcNow().UnixSeconds();
    const std::string url = self.address + "?t=" + std::to_string(now);
    bool changed = true;
    if (!self.tag.empty()) {
        const WebAnswer answer =
            co_await Web::Send({.url = url, .method = WebRequest::Method::Head, .timeout = 20, .patience = Patience});
        changed = answer.Good() && answer.Header("etag") != self.tag;
    }
    if (changed) {
        const WebAnswer answer = co_await Web::Send({.url = url, .patience = Patience, .limit = Longest});
        Guarded("ConfigService", [&] { self.Take(answer, waited.Settled()); });
    }
    done.Resolve();
}

// What comes late is only kept: the tables of this run are made of the other version.
void ConfigService::Take(const WebAnswer& answer, bool late) {
    if (!answer.Good()) return;
    // Some servers say that it is packed; then it was unpacked on the way.
    const bool unpacked = !answer.Header("content-encoding").empty();
    const std::optional<std::string> text = unpacked ? answer.body : Gunzip(answer.body, Longest);
    const Json document = text ? Read(*text) : Json();
    const auto its = VersionOf(document);
    if (!its) return;
    tag = answer.Header("etag");
    Forget();
    SaveUtils::SetLong(LastVersion, std::max(*its, shipped));
    SaveUtils::SetString(TagKey(std::max(*its, shipped)), tag);
    if (*its > shipped) SaveUtils::SetString(DocumentKey(*its), *text);
    if (!late) Use(document, *its);
}

Json ConfigService::TryGetValue(std::string_view key) {
    for (const std::string& name : {Text::Lower(key), std::string(key)})
        if (const Json* value = Instance().newer.Find(name); value && !value->IsNull()) return *value;
    return {};
}
