#include "cloud/RestoreUtils.h"
#include "bridge/CloudDocument.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Moments.h"
#include "persistence/Prefs.h"

void RestoreUtils::SignIn() {
    Instance().isRunning = true;
    TarvoSdk::Instance().SignIn();
}

// The documents are asked for last: they are those of this account.
void RestoreUtils::OnFirestoreConnectSuccess() {
    RestoreUtils& self = Instance();
    self.isRunning = false;
    self.firestoreID = TarvoSdk::Instance().GetFirebaseUserId();
    if (self.firestoreID.empty()) return;
    SaveUtils::SetString("last_firebase_id", self.firestoreID);
    CloudDocument::RequestAll();
}

void RestoreUtils::Install() {
    using Status = TarvoSdk::NetworkStatus;
    TarvoSdkListener::OnFirestoreConnected->Connect([](const std::string&) { OnFirestoreConnectSuccess(); });
    TarvoSdkListener::OnFirestoreConnectError->Connect([](const std::string&) { Instance().isRunning = false; });
    TarvoSdkListener::OnNetworkChangedEvent->Connect([](Status status) {
        if (status != Status::StatusNotReachable && FirestoreID().empty() && !IsFirestoreLoginning()) SignIn();
    });
    Moments::Enter("load", "player data", SignIn);
}
