#pragma once
#include "engine/Json.h"
#include "engine/Promise.h"
#include "engine/Routine.h"

// Which version of the sheets is played. Every build ships one, the files of content; its number and the address of the
// content server stand in net_config.json. The server may have a newer one: a packed JSON object with its "version" and
// any sheets under their names. That one is kept on the device, and counts until a build ships something newer or the
// server takes it back. Whatever goes wrong on the way, the game plays with the best that it has.
class ConfigService : public Singleton<ConfigService> {
public:
    // Settles when it is known which version counts: at once, or after the server's answer. One that takes longer than
    // some seconds counts from the next start on. On the first start after an installation the server may stay unasked.
    // Rejected when net_config.json can't be read.
    static Promise<> Initialize(bool firstUnRequest = false);
    // Asks the server again. What it answers counts for tables that are loaded after that.
    static Promise<> LoadNetConfig();

    // What the newer version says of a sheet. None: it says nothing, or there is no newer one.
    static Json TryGetValue(std::string_view key);
    static std::int64_t Version() { return Instance().version; }

private:
    static constexpr float Patience = 5;
    void LoadSaveData();
    static Routine RequestNetConfigJson(Promise<> waited, Promise<>::Resolver done);
    void Take(const struct WebAnswer& answer, bool late);
    bool Use(std::string_view text);
    void Use(Json document, std::int64_t itsVersion);
    void UseShipped();
    void Forget();

    std::int64_t shipped = 0, version = 0;
    Json newer;
    std::string address, tag; // by which the server knows what we have
    bool firstUnRequest = false;
};
