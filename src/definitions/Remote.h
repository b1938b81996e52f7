#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include <map>

// Values that the server may tune. A text is asked for when somebody first needs it, and then counts until the run
// ends; without one, or with one that can't be read, the game goes on with what is written in the code. A feature keeps
// its own values with itself:
//     int FlyEnergy::Interval() { return RemoteConfig::Int("fly_energy_time", 600, 600); }
class RemoteConfig : public Singleton<RemoteConfig> {
public:
    // A text that came by another way than from the device's services; the first one of a key counts.
    static void Offer(const std::string& key, const std::string& text);

    static const std::string& GetText(const std::string& key);
    // A JSON text. Without one that can be read it is what ships with the game as "Config/<key>", or nothing.
    static const Json& Document(const std::string& key);
    static std::string TextOr(const std::string& key, const char* absent);
    static int Int(const std::string& key, int absent, int unreadable);
    static float Float(const std::string& key, float otherwise);
    static bool Flag(const std::string& key);
    // A number in a document; what a document leaves out is 0.
    static int Member(const std::string& key, std::string_view member, int absent);
    static float Member(const std::string& key, std::string_view member, float absent);
    static std::vector<std::string> Texts(const Json& list);

    // Groups of rewards, by names that begin with "group_"; and one of them by chance.
    static std::vector<std::string> TryGetGroupRewardList(const std::string& group);
    static std::string TryGetGroupRewardRandom(const std::string& group);

private:
    std::map<std::string, std::string> texts;
    std::map<std::string, Json> documents, shipped;
};

// Switches of a running game, in one document of the cloud. Each answer takes the place of the one before; until the
// first, and for whatever it leaves out, the game knows what to do. Here, too, a feature keeps its own with itself:
//     bool Bottle::IsOpen() { return GameNetConfig::ConfigSetting().GetBool("open_bottle"); }
class GameNetConfig : public Singleton<GameNetConfig> {
public:
    static void Parse(const Json& document) { Instance().settings = document; }
    static const Json& ConfigSetting() { return Instance().settings; }
    // The server can't go below what the game needs.
    static int Least(std::string_view key, int least) { return std::max(least, ConfigSetting().GetInt(key)); }

private:
    Json settings;
};
