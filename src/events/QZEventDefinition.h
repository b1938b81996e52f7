#pragma once
#include "definitions/Catalogue.h"
#include "definitions/Price.h"
#include "definitions/RewardTrack.h"
#include "engine/Json.h"
#include "foundation/FogGroupID.h"
#include "foundation/Game.h"
#include "foundation/IntVector2.h"
#include "foundation/TimeWindow.h"

class MatchObjectDefinition;

// A pack that is sold while an event goes on.
struct QZEventPack {
    std::string icon, title, description; // the last two are terms
    std::string saleType, saleValue;      // "Value", "2.5": 2.5 times as much; "More", "50": half as much again
    int duration = 0;                     // seconds that it is offered; 0: until the event ends
    PremiumCurrencyPackDefinition product;
};

// One turn of an event with an island of its own, as its document tells it: the land and what opens it, what things
// cost there, and what the player can win. It stays as it is, and where it is, until the run ends.
class QZEventDefinition {
public:
    // Throws when the document is no event, or when its island isn't there.
    QZEventDefinition(const Json& document, const TimeWindow& when);

    std::string id, sign;                   // "event_npc_cousin", "cousin": its things have that category
    std::string name, description, message; // terms
    TimeWindow when;
    bool npcEvent = false; // a neighbour invites; else it is the event of the week
    EventTypeID Type() const { return npcEvent ? EventTypeID::Type_NpcEvnet : EventTypeID::Type1_ResourceCollection; }

    enum class EventState : std::uint8_t { Countdown, Live, Finished };
    EventState GetEventState() const;
    bool IsLive() const { return GetEventState() == EventState::Live; }

    // ---- The island

    std::string level, type, mainIcon, bannerIcon; // "Level_Event_Tiger", "event_tiger"
    std::string backdrop;                          // a picture behind the island; empty: the usual one
    std::vector<std::string> noticeIcons;          // what the event is known for
    std::map<std::string, std::string> tileSet;    // its ground, in place of what the map says
    // A part of the fog goes when a thing is made. Where its land begins, when that can't be reached from elsewhere.
    struct KeyFog {
        FogGroupID group = FogGroupID::NONE;
        std::string prefab;
        std::optional<IntVector2> start;
    };
    std::vector<KeyFog> fogs;
    std::optional<IntVector2> startPosition;
    // Where the land begins that the player can reach now.
    std::vector<std::pair<int, int>> GetEventFindCellStart() const;
    // What it costs to build something from its site.
    PrefabItem GetBuildPrice(const MatchObjectDefinition& site) const;

    // ---- The neighbour's alone

    struct PaidLand {
        FogGroupID fog = FogGroupID::NONE;
        float price = 0;
        std::string currency;
        std::optional<IntVector2> start;
        std::string title, message, icon;
    };
    std::optional<PaidLand> land;
    std::map<std::string, std::vector<PrefabItem>> obstacles; // what stands in the way, and what it asks for
    // People who meet at a place and talk, when the player has done something: "enter", "fogid,A4".
    struct DialogStep {
        int dialogId = 0;
        std::string to;
        std::vector<IntVector2> places; // one for each role, as the scales
        std::vector<Vec2> scales;
    };
    std::vector<std::string> roles;
    std::vector<DialogStep> steps;

    // ---- What there is to win, and to buy

    struct Tier {
        int scoreThreshold = 0;
        std::string reward, superReward, stepReward; // as written: some mean what is in season when they are given
    };
    std::vector<Tier> tiers;
    int GetMaxLevel() const { return int(tiers.size()); }
    struct Progress {
        int level = 0; // steps that are done; for the last one its points alone are not enough
        int pointsInCurrentTier = 0, progressInCurrentTier = 0;
    };
    // None where there are no steps.
    std::optional<Progress> GetEventProgress(int points) const;
    std::vector<RewardTrack::Step> GetTrackSteps() const;

    int goldPrice = 0;                                 // of the event's pass, in gems
    std::optional<PremiumCurrencyPackDefinition> pass; // or it is sold for money
    std::string showPackNeedItem;                      // the first pack is offered when this was made
    std::array<QZEventPack, 2> packs;
    // What they are called at the store, by their numbers there. The server may change these.
    std::string PassID(const std::string& payID) const;
    std::string PackID(const std::string& payID) const { return "offer_" + id + "_" + payID; }

private:
    void ReadIsland(const Json& document);
    void ReadNeighbour(const Json& document);
    void ReadRewards(const Json& document);
    void ReadPacks(const Json& document);
    void AddGoals() const;
    std::vector<KeyFog> DefaultFogs(const std::string& prefix) const;
    std::map<std::string, PrefabItem> buildPrice; // by the site's name, or by the step of what it becomes
};
