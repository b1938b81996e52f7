#pragma once
#include "definitions/RewardItem.h"
#include "engine/Hook.h"

class MatchObjectDefinition;
enum class EnumEconEarnType : std::int32_t; // see EconTypes.h

// The one way in which the player gets something. Money goes to its counter, things onto the board, and what features
// take themselves (experience, points of an event, clothes) to them.
class Rewards {
public:
    // Where it comes from: its pictures fly from there. None: from the middle of the screen.
    using From = std::variant<std::monostate, WorldPoint, UIPoint>;
    // What is for another area, or finds no room, is owed: a balloon brings it. So is what its feature can't take now,
    // or isn't there to take: it is offered again in each area that the player enters. What stands in neither list is
    // no reward, and was told.
    struct Granted {
        std::vector<RewardItem> arrived, owed;
    };
    // Rewards that name no area are for the one given, or for the one that is played.
    static Granted Grant(const std::vector<RewardItem>& list, EnumEconEarnType earned, const From& from = {},
                         std::optional<RewardTargetType> area = {});
    // The same, but things don't lie there at once: the balloon of their area brings them, and waits until he taps it.
    // So comes what is bought, sent, or earned by a film. What names no area is for the garden.
    static Granted Send(const std::vector<RewardItem>& list, EnumEconEarnType earned, const From& from = {},
                        RewardTargetType area = RewardTargetType::Garden);
    static RewardTargetType CurrentArea();

    // Whoever takes a reward by its name, or things of a category, however written. False: not now.
    using Receiver = std::function<bool(const RewardItem&, const From&)>;
    static void SetReceiver(const std::string& nameOrCategory, Receiver receiver);
    static bool IsForReceiver(const std::string& name);
    // Whether anybody can be given a thing or money of that name.
    static bool IsKnown(const std::string& name);
    // Wherever the player gets it, it belongs to the zoo.
    static bool IsForZoo(const std::string& name);
    static void OfferOwed();
    // Later, by balloon: a thing that has no place on the board. False when there is no such thing.
    static bool Owe(const RewardItem& reward, const From& from = {});
    // One thing onto the board. False: there is no room.
    inline static const Hook<bool(const MatchObjectDefinition&, const From&)> PlaceThing{
        [](const MatchObjectDefinition&, const From&) { return false; }};
    // For those who show it.
    inline static PerRun<Signal<const RewardItem&, const From&>> OnArrived, OnOwed;
};
