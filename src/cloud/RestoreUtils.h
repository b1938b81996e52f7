#pragma once
#include "engine/Run.h"
#include <string>

// The player's account in the cloud. Each start signs him in without a word: with the account that this device had
// last, or a new one without a name. Without a network he plays on, and is signed in when it comes back.
//
// The first account with a name is the one that this device trusts: its garden is saved online, and may be taken from
// there. Another one comes to that only when the player himself signs in with it.
class RestoreUtils : public Singleton<RestoreUtils> {
public:
    static void Install();
    static void SignIn();
    // For what needs it, when the player asks for that: it may have failed a while ago.
    static void SignInIfNeeded() {
        if (FirestoreID().empty() && !IsFirestoreLoginning()) SignIn();
    }
    // Somebody vouches for the account from now on: TarvoSdk::ProviderID_Google and its kin, in China "qq" and
    // "wechat". Only an e-mail has an address and a password, and they are never kept.
    static void SignInWith(const std::string& provider, std::string address = {}, std::string password = {});
    static void UnlinkProvider(const std::string& provider);

    static bool IsFirestoreLoginning();
    // The device's game service has refused him since then: an answer may still come, but not soon.
    static bool HasLoginFailed() { return Instance().hasLoginFailed; }
    static bool IsLinked(const std::string& provider);
    // Only this device can open the account: nobody vouches for him.
    static bool IsAnonymous();
    // Empty until he is signed in.
    static const std::string& FirestoreID() { return Instance().firestoreID; }
    // It is the account that this device trusts.
    static bool IsFirestoreUpdate() { return Instance().isTrusted; }

    // ---- Nothing uses it yet
    // As whom the device's game service knows him.
    static const std::string& GoogleID() { return Instance().googleID; }

private:
    // In China: who vouches for him, and how he is called there.
    struct Person {
        std::string channel, name;
        bool operator==(const Person&) const = default;
    };
    static Person Known();
    static void Know(const Person& person);
    void SignInAs(const Person& person);
    void InitFirestoreServerless(const Person& person);
    static void OnSignInSuccess(const std::string& answer);
    void OnFirestoreConnectSuccess();
    void OnFirestoreConnectFail(const std::string& answer);
    void SwitchAccount();
    static bool IsTrusted(const std::string& account, bool isChosen);
    std::string firestoreID, googleID;
    bool isRunning = false, isTrusted = false, hasLoginFailed = false;
    static constexpr double FirstPause = 40;
    double began = 0, pause = FirstPause; // until he is signed in anew, when it failed
    struct {
        std::string provider, address, password;
    } asked; // by the player, last
    bool isAsked = false;
};
