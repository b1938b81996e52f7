#pragma once
#include "engine/Json.h"
#include "engine/Pch.h"

// The store in China that the game came from: one without a name here is CN.
struct CnPlatform {
    enum class Provider : std::int32_t { None, CN, HuaWei, Oppo, Vivo, Xiaomi, Taptap, Official };
    static Provider Of(std::string_view name);
};

// Whether the game is played in China, where other servers and rules hold. Their functions do what the cloud does
// elsewhere: CloudDocument knows the way.
class ServerlessConnect {
public:
    static bool IsCN();
    // Some stores there sign the player in themselves, and name him.
    static CnPlatform::Provider Store();
    static bool HasOwnStore() { return Store() != CnPlatform::Provider::None; }
    // A server knows better than the device; the last one counts.
    static void SetCountry(std::string_view country);

    // Calls "vq_read_firestore" and its kin. Rejected with the server's reason, and when nothing comes back.
    static Promise<Json> Call(const std::string& function, const Json& fields);
    // The same with what only this device knows: an account's name alone opens nothing. From then on it is the player
    // who calls.
    static Promise<Json> SignIn(const std::string& function, Json fields);
    // How it names a player's device for whom nobody vouches.
    static std::string GetDevicePlatform();

private:
    inline static PerRun<std::string> forcedCountry, token;
};
