/*
 * Lets the game read, replace, change and watch cloud documents. Read, Set and Update do the work
 * and throw when something is wrong; LocalFunctions calls them too. Answer and Change wrap them
 * for the game and turn the outcome into events. Watched documents are compared with what was last
 * told, once a second and after each change, and a snapshot goes out when they differ.
 */
#include "bridge/local/LocalDocuments.h"
#include "bridge/local/CloudFolder.h"
#include "bridge/local/LocalAccounts.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/SaveLine.h"
#include "engine/ContentFiles.h"
#include "engine/RunSettings.h"

namespace {
bool Answers() {
    return ServiceSettings::Get("cloud") != "hold";
}
bool Fails() {
    return ServiceSettings::IsOffline() || ServiceSettings::Get("cloud") == "fail";
}
std::string PathOf(const std::string& folder, const std::string& name) {
    // Both parts are checked before they become a path. When nobody is signed in the account is
    // empty, which is no name either, so his own documents can't be reached.
    if (!CloudFolder::IsName(folder) || !CloudFolder::IsName(name))
        throw std::invalid_argument("the cloud has no such place");
    return folder + "/" + name;
}
// A garden may be looked at by everybody, and he who made it has a name. All else is the player's own.
Json AsVisitorsSeeIt(const std::string& account, const std::string& collection) {
    static const std::map<std::string, std::set<std::string>> seen{{"player_data", {"Level_Home", "magic"}},
                                                                   {"play_baseinfo", {"camp_name", "profile", "lv"}}};
    const auto members = seen.find(collection);
    if (members == seen.end()) return {};
    const Json whole = CloudFolder::Read(PathOf(account, collection));
    if (whole.IsNull()) return {};
    Json::Object shown = whole.Members();
    // Works on a copy and keeps only the listed members: a base info of {"lv": 3, "other": 1} is
    // shown as {"lv": 3}.
    std::erase_if(shown, [&](const auto& member) { return !members->second.contains(member.first); });
    return shown;
}
Json ParseObject(const std::string& text) {
    const Json parsed = Json::Parse(text);
    if (!parsed.IsObject()) throw std::invalid_argument("this is no document");
    return parsed;
}
} // namespace

LocalDocuments::LocalDocuments(LocalServices& services) : services(services) {
    services.Offer("readFirestore",
                   [this](const std::string& collection, const std::string& id) { Answer(collection, id); });
    services.Offer("setFirestore", [this](const std::string& collection, const std::string& json) {
        Change([&] { Set(LocalAccounts::Current(), collection, json); }, "onFirestoreSet", collection);
    });
    services.Offer("updateFirestore",
                   [this](const std::string& collection, const std::string& updateId, const std::string& json) {
                       // The event carries both, such as "player_data|7", so that the game can
                       // tell which of several updates was meant.
                       Change([&] { Update(LocalAccounts::Current(), collection, json); }, "onFirestoreUpdate",
                              collection + "|" + updateId);
                   });
    services.Offer("snapshotFirestore", [this](const std::string& collection) {
        const std::string account = LocalAccounts::Current();
        // Watching a collection again replaces the earlier watch. The new one has told nothing
        // yet, so the document is sent afresh.
        std::erase_if(watched, [&](const Watched& one) { return one.collection == collection; });
        if (!account.empty()) watched.push_back({account, collection, {}});
        Look();
    });
    services.OnSecond.Connect([this] { Look(); });
}

Json LocalDocuments::Read(const std::string& account, const std::string& collection, const std::string& id) {
    // An id that is an account means a visit, even to one's own account: only the members for
    // visitors come back.
    if (!id.empty() && LocalAccounts::Exists(id)) return AsVisitorsSeeIt(id, collection);
    // Without this, an account given as the collection would lead to the same file as a visit, but
    // with all its members.
    if (!id.empty() && LocalAccounts::Exists(collection)) throw std::invalid_argument("this is somebody's own");
    // Without an id the file is account/collection, with one it is the shared collection/id.
    // PathOf has checked the names before they are used for the shipped file below, which is the
    // same for all accounts.
    const Json written = CloudFolder::Read(id.empty() ? PathOf(account, collection) : PathOf(collection, id));
    if (!written.IsNull()) return written;
    const std::string shipped = "cloud/" + (id.empty() ? collection : PathOf(collection, id)) + ".json";
    return std::filesystem::exists(RunSettings::Instance().content / shipped) ? ContentFiles::Read(shipped) : Json();
}
void LocalDocuments::Set(const std::string& account, const std::string& collection, const std::string& json) {
    // Held from the comparison to the writing, so that no other device can save in between.
    const CloudFolder::Lock lock;
    const Json document = ParseObject(json);
    // Looks only at what was really written; a shipped document doesn't count as an earlier save.
    if (!SaveLine::MayReplace(CloudFolder::Read(PathOf(account, collection)), document))
        throw std::invalid_argument("another device has saved there");
    CloudFolder::Write(PathOf(account, collection), document);
}
void LocalDocuments::Update(const std::string& account, const std::string& collection, const std::string& json) {
    const CloudFolder::Lock lock;
    // Starts from the shipped document when nothing is written yet, so the first update also keeps
    // the shipped members.
    Json document = Read(account, collection);
    for (const auto& [path, value] : ParseObject(json).Members()) {
        // Only the first dot divides: "a.b.c" is the member "b.c" inside of "a".
        const std::size_t dot = path.find('.');
        if (dot == path.npos) {
            // A present belongs to who took it first.
            const std::string taken = document[path].GetString("claim");
            // If "x" has claimed the present, an object with the claim "x" may replace it and one
            // with "y" or none throws. Nothing of the update is written then, as that happens only
            // at the end.
            if (!taken.empty() && value.IsObject() && value.GetString("claim") != taken)
                throw std::invalid_argument("another device has taken it");
            document.Set(path, value);
            continue;
        }
        Json inner = document[path.substr(0, dot)];
        inner.Set(path.substr(dot + 1), value);
        document.Set(path.substr(0, dot), std::move(inner));
    }
    Json::Object left = document.Members();
    // Setting a member to null is how it gets removed. This holds for the outer ones; a null
    // inside of another member stays.
    std::erase_if(left, [](const auto& member) { return member.second.IsNull(); });
    CloudFolder::Write(PathOf(account, collection), left);
}

// Somebody's document that was never written is an empty one; a shared one that isn't there is a failure.
void LocalDocuments::Answer(const std::string& collection, const std::string& id) {
    if (!Answers()) return;
    Json document;
    const bool good = !Fails() && LocalServices::Succeeds("read " + collection.substr(0, 40), [&] {
        document = Read(LocalAccounts::Current(), collection, id);
    }) && (id.empty() || !document.IsNull());
    if (!good) return services.Say("onFirestoreReadFail", collection);
    if (document.IsNull()) document = Json::Object();
    if (id.empty())
        services.Say("onFirestoreReadData", collection, LocalServices::Field(document));
    else
        services.Say("onFirestoreReadData", collection, id, LocalServices::Field(document));
}
void LocalDocuments::Change(const std::function<void()>& write, const std::string& what, const std::string& about) {
    if (!Answers()) return;
    const bool good = !Fails() && LocalServices::Succeeds("write " + about.substr(0, 40), write);
    services.Say(what + (good ? "Success" : "Fail"), about);
    // Tells the watchers at once instead of at the next second.
    Look();
}

// Also what somebody else has changed: another device, or whoever tests the game.
void LocalDocuments::Look() {
    if (!Answers() || Fails()) return;
    for (Watched& one : watched) {
        // Watches of another account stay in the list and speak again when it is signed in.
        if (one.account != LocalAccounts::Current()) continue;
        Json now;
        Guarded("LocalDocuments.Look", [&] {
            // What ships with the game stays as it is, and is told once.
            now = one.last.IsNull() ? Read(one.account, one.collection)
                                    : CloudFolder::Read(PathOf(one.account, one.collection));
        });
        // Null also stands for a reading that failed. The last state is kept then, so a passing
        // failure neither tells anything nor hides a later change.
        if (now.IsNull() || now == one.last) continue;
        one.last = now;
        services.Say("onFirestoreSnapshot", one.collection, LocalServices::Field(now));
    }
}
