#pragma once
#include "bridge/local/LocalServices.h"

// Who is signed in on this device, and whose account it is. Accounts lie in the cloud: a name there, and who vouches
// for it. One without anybody is anonymous.
class LocalAccounts {
public:
    explicit LocalAccounts(LocalServices& services);
    // The account's name; empty: nobody is signed in.
    static std::string Current();
    static bool Exists(const std::string& account);
    // The account of somebody, made when there is none. It is signed in.
    static std::string Enter(const std::string& provider, const std::string& person);

private:
    struct Proof {
        std::string provider, person, password; // only an e-mail has a password
    };
    void Try(const std::function<void()>& call);
    void SignIn();
    void SignInWith(const std::string& provider);
    void SignInOnChannel(const std::string& channel);
    // Somebody vouches for the current account from now on. Without one he signs in to his own.
    void Link(const Proof& proof, const std::string& current);
    void Unlink(const std::string& provider);
    void Connected(const std::string& account);
    void Refuse(const std::string& code, const std::string& text);
    bool Answers();      // or says why not
    static Json Links(); // of the current account
    static bool CanUnlink(const std::string& provider);
    LocalServices& services;
    Proof preset; // for the next sign-in
};
