#pragma once
#include "board/ObjectPart.h"
#include "definitions/Catalogue.h"
#include "foundation/FogGroupID.h"
#include "persistence/Stream.h"

class Component_FogArea;

// Balloons that the wind brings when the player runs out of something, each with a pack to buy. There is one at a time.
// Of those that he lets go no more of the kind come that day.
class FloatingBalloonManager : public Singleton<FloatingBalloonManager> {
public:
    static void Install();

    // Whoever knows that something is short asks for one. False: there can't be one now.
    static bool TryCreateGems();                               // comes with the wind
    static bool TryCreateEnergy(WorldPoint at);                // of the area
    static bool TryCreateSeeds(WorldPoint at);                 // at home: nothing is there for any order
    static bool TryCreateLight(const Component_FogArea& area); // for each part of the fog once

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(std::int32_t(2));
        archive(lastDateStr);
        archive.Array(limitList);
        archive.Array(limitFogIDList);
        if (version > 1) archive(gemsTimes[Garden], gemsTimes[Zoo], gemsTimes[Event], gemsTimes[Npc]);
    }
    static constexpr const char* ReadError = "FloatingBalloonManager ReadStream error";

private:
    friend class FloatingBalloon;
    enum Area : std::uint8_t { Garden, Event, Zoo, Npc, Areas };
    static Area Here();
    struct Data {
        int payid = 0;
        std::string icon, titleStr, bodyStr;
        std::vector<RewardItem> rewards;
    };
    void ReadConfig();
    static std::string Named(const char* kind) { return std::string(kind) + AreaNames[Here()]; }
    static constexpr const char* AreaNames[] = {"_Garden", "_Event", "_Zoo", "_Npc"};

    bool IsSatisfied(const std::string& type);
    bool IsMissed() const; // some minutes after the last one; buying may bring the next at once
    bool TryCreate(const std::string& type, std::size_t row, std::optional<WorldPoint> at);
    bool SendLight(const Component_FogArea& area, int bought = 0); // the next after that product
    void Limit(const std::string& type);
    void BeginDay();
    static bool Give(class PaidPack& pack);

    std::map<std::string, std::vector<Data>> gifts; // by type: "ManaBalloon", "GemsBalloon_Zoo"
    std::string lastDateStr;                        // the day of what follows
    std::vector<std::string> limitList, limitFogIDList;
    std::array<std::int32_t, Areas> gemsTimes{};
    FogGroupID darkLand = FogGroupID::NONE; // for which light came last
    double cameAt = -1e9;
};

// The balloon itself. It isn't saved.
class FloatingBalloon : public ObjectPart {
public:
    static Ref<FloatingBalloon> Current();
    // What it offers, and what it looks like.
    void Carry(std::string type, const FloatingBalloonManager::Data& data);
    const std::string& Type() const { return type; }
    const PremiumCurrencyPackDefinition& Pack() const { return pack; }

    bool Tapped() override;
    void Removed() override;

private:
    std::string type, title, text, icon;
    PremiumCurrencyPackDefinition pack;
};
