#pragma once
#include "engine/Run.h"
#include <string>

// The player's account in the cloud. Each start signs him in without a word: with the account that this device had
// last, or a new one without a name. Without a network he plays on, and is signed in when it comes back.
class RestoreUtils : public Singleton<RestoreUtils> {
public:
    static void Install();
    static void SignIn();
    static bool IsFirestoreLoginning() { return Instance().isRunning; }
    // Empty until he is signed in.
    static const std::string& FirestoreID() { return Instance().firestoreID; }

private:
    static void OnFirestoreConnectSuccess();
    std::string firestoreID;
    bool isRunning = false;
};
