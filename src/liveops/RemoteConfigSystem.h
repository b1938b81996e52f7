#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"
#include <map>
#include <string>

// The server's texts for what begins and ends while the game is played. They follow the server at once, where those of
// RemoteConfig hold until the game ends.
class RemoteConfigSystem : public Singleton<RemoteConfigSystem> {
public:
    // Empty when the server has none.
    static std::string GetRemoteConfig_String(const std::string& key);
    // The server has new ones: whoever goes by his text reads it again.
    inline static PerRun<Signal<>> OnRefresh;
    static void Initialize();

private:
    std::map<std::string, std::string> texts;
};
