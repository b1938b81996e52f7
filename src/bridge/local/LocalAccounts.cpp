/*
 * Signs people in and out, and links them to accounts that lie together in one cloud document,
 * while ServiceMemory keeps which account and which names this device used last. The constructor
 * offers the calls; most sign-ins become a Proof and end in Link, which finds the owner, links
 * somebody new or refuses. Results go back as events through services.Say, not as return values.
 * Whatever changes the accounts reads, alters and writes the whole document under one
 * CloudFolder::Lock, and since locks don't nest, no method may call another that locks while it
 * holds one.
 */
#include "bridge/local/LocalAccounts.h"
#include "bridge/local/CloudFolder.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/TarvoSdkBase.h"
#include "foundation/Guid.h"
#include "foundation/Terms.h"
#include <crypt.h>

namespace {
// {"0f8f...": {"google": {"name": "Anna"}, "password": {"name": "a@b.de", "hash": "$y$..."}}}
constexpr const char* Accounts = "accounts";

// The salt may be a complete earlier hash: crypt reads the method and salt from its start, so the
// right password gives the same text again. Link checks passwords that way. A failure shows as
// null or as a text that begins with "*", which must never be stored.
std::string Hash(const std::string& password, const std::string& salt) {
    crypt_data data{};
    const char* hash = crypt_r(password.c_str(), salt.c_str(), &data);
    if (!hash || hash[0] == '*') throw std::runtime_error("this password can't be kept");
    return hash;
}
std::string NewHash(const std::string& password) {
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    // The prefix chooses yescrypt, 0 its default cost, and the null pointer lets the library draw
    // the random bytes itself. So the same password gets another hash each time.
    if (!crypt_gensalt_rn("$y$", 0, nullptr, 0, salt, sizeof salt)) throw std::runtime_error("no salt can be made");
    return Hash(password, salt);
}

// An address is the same however it is typed. But two that differ in nothing else may both be known: then it is the one
// that he has typed.
std::string OwnerOf(const Json& accounts, const std::string& provider, const std::string& person) {
    // Only e-mail addresses lose their spaces and capitals; "Anna" and "anna" at Google stay two
    // people.
    const auto plain = [&](std::string name) {
        if (provider != TarvoSdk::ProviderID_Email) return name;
        std::erase(name, ' ');
        return Text::Lower(name);
    };
    std::string alike;
    for (const auto& [id, providers] : accounts.Members()) {
        const Json* link = providers.Find(provider);
        const std::string name = link ? (*link)["name"].ToText() : "";
        // An account without this provider gives an empty name. It has to be passed over, or an
        // empty person would match it.
        if (name.empty()) continue;
        if (name == person) return id;
        if (alike.empty() && plain(name) == plain(person)) alike = id;
    }
    return alike;
}
// Changes only the caller's copy; the account exists for others once the caller has written it,
// under the lock it read with.
std::string NewAccount(Json& accounts) {
    const std::string id = NewGuid();
    accounts.Set(id, Json::Object());
    return id;
}

// What this device remembers: {"account": "0f8f...", "google": "Anna"}.
std::string Remembered(const std::string& what) {
    return ServiceMemory::Get("session")[what].ToText();
}
void Remember(const std::string& what, const std::string& value) {
    // The whole session is read and kept again, so that setting one entry leaves the others. An
    // empty value stands for forgotten.
    Json session = ServiceMemory::Get("session");
    session.Set(what, value);
    ServiceMemory::Keep("session", std::move(session));
}

ServiceQuestion WhoAreYou(const std::string& where) {
    ServiceQuestion question{.kind = ServiceQuestion::Kind::Account,
                             .title = Say("window.account.signin"),
                             .text = Say("service.account.text", where),
                             .picture = "AlbumMan1"};
    const std::string people = ServiceSettings::Get("people");
    for (const std::string_view person : Text::Split(people, ',')) question.choices.emplace_back(person);
    // Cancel has to stay last: the answers below take the last index for it. With Anna and Ben to
    // choose from, 0 and 1 are people and 2 is Cancel.
    question.choices.push_back(Say("common.button.cancel"));
    return question;
}
const std::map<std::string, std::string> Names{{TarvoSdk::ProviderID_Email, "Email"},
                                               {TarvoSdk::ProviderID_Google, "Google"},
                                               {TarvoSdk::ProviderID_FaceBook, "Facebook"},
                                               {TarvoSdk::ProviderID_Apple, "Apple"},
                                               {TarvoSdk::ProviderID_GameCneter, "Game Center"}};
} // namespace

LocalAccounts::LocalAccounts(LocalServices& services) : services(services) {
    services.Offer("signIn", [this] { Try([this] { SignIn(); }); });
    services.Offer("setSignInProvider",
                   [this](const std::string& provider, const std::string& email, const std::string& password) {
                       const bool byMail = provider == TarvoSdk::ProviderID_Email;
                       // Without an e-mail the person is whoever this device last used with the
                       // provider. If it remembers nobody, the person stays empty, and SignIn goes
                       // on as if nothing had been preset.
                       preset = {provider, byMail ? email : Remembered(provider), password};
                   });
    // The names remembered for the providers stay, so a later setSignInProvider still finds them.
    services.Offer("signOutFirestore", [] { Remember("account", ""); });
    services.Offer("signInWithPlayGames", [this] { SignInWith(TarvoSdk::ProviderID_Google); });
    services.Offer("signInWithFacebook", [this] { SignInWith(TarvoSdk::ProviderID_FaceBook); });
    services.Offer("logoutFacebook", [] { Remember(TarvoSdk::ProviderID_FaceBook, ""); });
    services.Offer("signInWithEmailAndPassword", [this](const std::string& email, const std::string& password) {
        if (Answers()) Try([&] { Link({TarvoSdk::ProviderID_Email, email, password}, Current()); });
    });
    services.Offer("signInWith", [this](const std::string& channel) { SignInOnChannel(channel); });
    services.Offer("unlinkProvider", [this](const std::string& provider) { Unlink(provider); });

    services.Offer("canUnlink", CanUnlink);
    services.Offer("isProviderLinked", [](const std::string& provider) { return Links().Find(provider) != nullptr; });
    services.Offer("getProviderLinkedDisplayName",
                   [](const std::string& provider) { return Links()[provider]["name"].ToText(); });
    services.Offer("isAnonymous", [] { return !Current().empty() && Links().Members().empty(); });
    services.Offer("getFirebaseUserId", Current);
}

std::string LocalAccounts::Current() {
    return Remembered("account");
}
bool LocalAccounts::Exists(const std::string& account) {
    // Most names that are asked for are those of documents.
    return account.size() == GuidLength && CloudFolder::Read(Accounts).Find(account);
}
Json LocalAccounts::Links() {
    return CloudFolder::Read(Accounts)[Current()];
}
// The last link can't be taken away, as it would leave an account that nobody vouches for: with
// two links either may go, with one none.
bool LocalAccounts::CanUnlink(const std::string& provider) {
    const Json links = Links();
    return links.Find(provider) && links.Members().size() > 1;
}

void LocalAccounts::Refuse(const std::string& code, const std::string& text) {
    services.Say("onFirestoreConnectError", code, text);
}
// False means that the caller must stop: a refusal has been said already, or, with "hold", nothing
// is said at all and the game is left waiting.
bool LocalAccounts::Answers() {
    const std::string wanted = ServiceSettings::Get("accounts");
    if (ServiceSettings::IsOffline())
        Refuse("ERROR_NETWORK", "offline");
    else if (wanted == "fail")
        Refuse("ERROR_INTERNAL", "the settings want it so");
    else
        return wanted != "hold";
    return false;
}
// Whoever signs in gets an answer, also when the cloud can't be read or written.
void LocalAccounts::Try(const std::function<void()>& call) {
    // Covers only what fails by throwing. A refusal inside the call returns normally, so it isn't
    // followed by a second answer.
    if (!LocalServices::Succeeds("sign in", call)) Refuse("ERROR_INTERNAL", "the cloud can't be reached");
}
void LocalAccounts::Connected(const std::string& account) {
    Remember("account", account);
    services.Say("onFirestoreConnected", account);
}

// The one that was asked for, the last one of this device, or a new one.
void LocalAccounts::SignIn() {
    if (!Answers()) return;
    // Taking the preset empties it, so it serves one sign-in and the next goes back to the
    // remembered account.
    const Proof wanted = std::exchange(preset, {});
    // This must come before the lock, as Link takes its own. The empty account makes it a plain
    // sign-in: the person isn't added to whatever account is current, nor refused for belonging to
    // another.
    if (!wanted.person.empty()) return Link(wanted, "");
    const CloudFolder::Lock lock;
    Json accounts = CloudFolder::Read(Accounts);
    // The remembered account may be absent from the cloud, for instance after the folder was
    // changed; then a new one is made.
    if (accounts.Find(Current())) return Connected(Current());
    const std::string account = NewAccount(accounts);
    // Written before Connected, so the device never remembers an account whose writing has thrown.
    CloudFolder::Write(Accounts, accounts);
    Connected(account);
}

void LocalAccounts::SignInWith(const std::string& provider) {
    if (!Answers()) return;
    ServiceQuestion question = WhoAreYou(Names.at(provider));
    // The names are copied into the answer because the question itself is moved away below.
    // Current() is asked only when the choice is made, as the account may have changed by then.
    question.answer = [this, provider, people = question.choices](int choice) {
        if (choice < 0 || choice + 1 >= int(people.size())) return Refuse("ERROR_CANCELED", "canceled");
        Try([&] {
            Remember(provider, people[std::size_t(choice)]);
            Link({provider, people[std::size_t(choice)], ""}, Current());
        });
    };
    services.Ask("accounts", std::move(question));
}
void LocalAccounts::Link(const Proof& proof, const std::string& current) {
    const CloudFolder::Lock lock;
    Json accounts = CloudFolder::Read(Accounts);
    const bool byMail = proof.provider == TarvoSdk::ProviderID_Email;
    const std::string owner = OwnerOf(accounts, proof.provider, proof.person);
    if (owner.empty()) {
        // An unknown person is added to the current account if that exists, and otherwise gets a
        // new one.
        const std::string account = accounts.Find(current) ? current : NewAccount(accounts);
        Json links = accounts[account];
        // One account holds one person for each provider. A second is refused rather than put in
        // place of the first, and nothing has been written yet.
        if (links.Find(proof.provider)) return Refuse("ERROR_PROVIDER_ALREADY_LINKED", "somebody else is linked");
        Json link = Json::Object{{"name", proof.person}};
        if (byMail) link.Set("hash", NewHash(proof.password));
        links.Set(proof.provider, std::move(link));
        accounts.Set(account, std::move(links));
        CloudFolder::Write(Accounts, accounts);
        Connected(account);
    } else {
        const std::string hash = accounts[owner][proof.provider]["hash"].ToText();
        // The password is checked before the ownership, so with a wrong one the answer is the same
        // whichever account is current.
        if (byMail && Hash(proof.password, hash) != hash) return Refuse("ERROR_WRONG_PASSWORD", "wrong password");
        // With account A current and the person belonging to B, this refuses. If the current
        // account is B, or doesn't exist, he is signed in to B.
        if (owner != current && accounts.Find(current))
            return Refuse(byMail ? "ERROR_EMAIL_ALREADY_IN_USE" : "ERROR_CREDENTIAL_ALREADY_IN_USE",
                          "it belongs to another account");
        Connected(owner);
    }
    // Refusals have returned above, so this follows only a success.
    if (proof.provider == TarvoSdk::ProviderID_Google) services.Say("onLoginGoogleSuccess", "player-" + proof.person);
}
// Unlike Link this asks for no password and says no event: the caller must have made sure who it
// is, as LocalFunctions does with a secret.
std::string LocalAccounts::Enter(const std::string& provider, const std::string& person) {
    const CloudFolder::Lock lock;
    Json accounts = CloudFolder::Read(Accounts);
    std::string account = OwnerOf(accounts, provider, person);
    if (account.empty()) {
        account = NewAccount(accounts);
        // Puts the link in place of the empty object from NewAccount, so the account is never
        // written without it.
        accounts.Set(account, Json::Object{{provider, Json::Object{{"name", person}}}});
        CloudFolder::Write(Accounts, accounts);
    }
    Remember("account", account);
    return account;
}

void LocalAccounts::Unlink(const std::string& provider) {
    bool good = !ServiceSettings::IsOffline() && ServiceSettings::Get("accounts") != "fail" && CanUnlink(provider);
    if (good)
        good = LocalServices::Succeeds("unlinkProvider", [&] {
            const CloudFolder::Lock lock;
            Json accounts = CloudFolder::Read(Accounts);
            Json::Object links = accounts[Current()].Members();
            std::erase_if(links, [&](const auto& link) { return link.first == provider; });
            // The links are a copy, so the shortened list has to be set back before the document
            // is written.
            accounts.Set(Current(), std::move(links));
            CloudFolder::Write(Accounts, accounts);
        });
    services.Say(good ? "onFirestoreUnlinked" : "onFirestoreUnlinkedError", provider);
}

void LocalAccounts::SignInOnChannel(const std::string& channel) {
    const std::string set = ServiceSettings::Get("channel");
    // The caller's channel goes first, then the one from the settings, then "official".
    const std::string name = !channel.empty() ? channel : !set.empty() ? set : "official";
    ServiceQuestion question = WhoAreYou(name);
    question.answer = [this, name, people = question.choices](int choice) {
        if (choice == LocalServices::Failed) return services.Say("onSignInFailed", "ERROR_INTERNAL");
        if (choice + 1 >= int(people.size())) return services.Say("onSignInFailed", "ERROR_CANCELED");
        // Touches neither the accounts nor the session; the game only hears the channel and a name
        // made from both, such as "official" and "Anna-official".
        services.Say("onSignInSuccess", name, people[std::size_t(choice)] + "-" + name);
    };
    services.Ask("accounts", std::move(question));
}
