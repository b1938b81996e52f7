/*
 * Keeps the server's texts after their first reading, until the server announces new ones.
 */
#include "liveops/RemoteConfigSystem.h"
#include "bridge/TarvoSdkListener.h"

std::string RemoteConfigSystem::GetRemoteConfig_String(const std::string& key) {
    auto& texts = Instance().texts;
    if (const auto known = texts.find(key); known != texts.end()) return known->second;
    const std::string text = TarvoSdk::Instance().GetRemoteConfigString(key);
    // An empty answer isn't kept, so the next call asks again.
    if (!text.empty()) texts.emplace(key, text);
    return text;
}
void RemoteConfigSystem::Initialize() {
    TarvoSdkListener::OnRemoteConfigPrepared->Connect([] {
        // Cleared before the signal, or listeners would read the old texts.
        Instance().texts.clear();
        OnRefresh->Raise();
    });
}
