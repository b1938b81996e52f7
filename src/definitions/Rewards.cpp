/*
 * Hands out rewards and keeps account of what arrived and what is owed. Grant and Send both run
 * through Give, which credits money, offers other rewards to a receiver by name or category, and
 * puts the rest on the board. What isn't taken or finds no room goes through Owe to
 * BringSceneRewards. OfferOwed later tries the receivers again with what was kept for them.
 */
#include "definitions/Rewards.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Registry.h"
#include "foundation/Game.h"

namespace {
const Registry<Rewards::Receiver> receivers{"receivers of rewards"};

// Names and categories that are never for the board, also while nobody takes them.
constexpr std::string_view neverThings[] = {"experience", "zooexperience", "eventtoken", "eventtokennpc", "skin"};
// What flies needs no room: of that, no more come at once.
constexpr int mostInTheAir = 100;

// The name by which somebody takes it, or will; empty for money and things.
std::string ReceiverOf(const std::string& reward) {
    // The name stands before the categories, so a receiver for one thing wins over one for its
    // whole category.
    std::vector<std::string> names{reward};
    if (const auto* kind = MatchObjectDefinition::GetDefinition(reward))
        names.insert(names.end(), kind->Categories.begin(), kind->Categories.end());
    for (std::string& name : names) {
        // SetReceiver enters names in lower case, and neverThings is written so; both searches
        // need the same.
        name = Text::Lower(name);
        // A name from neverThings is returned even when nobody has registered for it. Receive then
        // fails and the reward is owed, instead of being put on the board.
        if (receivers.Find(name) || Contains(neverThings, name)) return name;
    }
    return {};
}
bool Receive(const RewardItem& reward, const Rewards::From& from) {
    // Stays false when there is no receiver, or when it fails before it answers, so the caller
    // still owes the reward.
    bool taken = false;
    if (const Rewards::Receiver* receiver = receivers.Find(ReceiverOf(reward.PrefabName)))
        Guarded("Rewards " + reward.PrefabName, [&] { taken = (*receiver)(reward, from); });
    if (taken) Rewards::OnArrived->Raise(reward, from);
    return taken;
}
// How many found room.
int PutDown(const RewardItem& thing, int most, const Rewards::From& from) {
    const auto* kind = MatchObjectDefinition::GetDefinition(thing.PrefabName);
    if (!kind) {
        Log::Error("not find definition info" + thing.PrefabName);
        return 0;
    }
    // Such things never run out of room, so the count needs a limit: of 250, at most 100 are
    // placed now and Give owes the other 150.
    if (!kind->RequiresCellPlacement) most = std::min(most, mostInTheAir);
    // Counted outside the guarded part: if placing fails after three things, those three still
    // count as arrived and aren't owed again.
    int placed = 0;
    Guarded("Rewards " + thing.PrefabName, [&] {
        while (placed < most && Rewards::PlaceThing(*kind, from)) ++placed;
    });
    return placed;
}

Rewards::Granted Give(const std::vector<RewardItem>& list, EnumEconEarnType earned, const Rewards::From& from,
                      RewardTargetType area, bool isByBalloon) {
    Rewards::Granted granted;
    for (const RewardItem& reward : list) {
        if (!reward || reward.Num < 1) continue;
        // The reward's own area goes before the one for the whole list.
        const RewardTargetType target = reward.Target.value_or(area);
        RewardItem arrived = reward;
        if (const CurrencyID currency = UIHelper::GetCurrencyIDByString(reward.PrefabName);
            currency != CurrencyID::NONE) {
            Currencies::Credit(currency, reward.Num, true, earned);
            Rewards::OnArrived->Raise(reward, from);
        } else if (Rewards::IsForReceiver(reward.PrefabName)) {
            // A receiver takes all or nothing; a refusal makes the whole count owed.
            if (!Receive(reward, from)) arrived.Num = 0;
        } else {
            // Things are only put down in the area where the player is. For another area, or by
            // balloon, the limit is 0 and the full count goes on to be owed.
            const int most = target == Rewards::CurrentArea() && !isByBalloon ? reward.Num : 0;
            arrived = {reward.PrefabName, PutDown(reward, most, from), target};
            if (arrived.Num > 0) Rewards::OnArrived->Raise(arrived, from);
        }
        if (arrived.Num > 0) granted.arrived.push_back(arrived);
        // Of 5 things with room for 3, the other 2 are owed. They carry the area worked out above,
        // so they still belong there if the player has moved on. Money leaves a rest of 0.
        const RewardItem rest(reward.PrefabName, reward.Num - arrived.Num, target);
        // Listed as owed only if it was really kept.
        if (rest.Num > 0 && Rewards::Owe(rest, from)) granted.owed.push_back(rest);
    }
    return granted;
}
} // namespace

RewardTargetType Rewards::CurrentArea() {
    if (Game::InAnEventArea()) return RewardTargetType::Level;
    if (Game::InAnZooArea()) return RewardTargetType::Zoo;
    return Game::InAnNpcEventArea() ? RewardTargetType::NpcEvent : RewardTargetType::Garden;
}

void Rewards::SetReceiver(const std::string& nameOrCategory, Receiver receiver) {
    receivers.Enter(Text::Lower(nameOrCategory), std::move(receiver));
}

bool Rewards::IsForReceiver(const std::string& name) {
    return !ReceiverOf(name).empty();
}
bool Rewards::IsKnown(const std::string& name) {
    return UIHelper::GetCurrencyIDByString(name) != CurrencyID::NONE || IsForReceiver(name) ||
           MatchObjectDefinition::ContainsKey(name);
}
bool Rewards::IsForZoo(const std::string& name) {
    const MatchObjectDefinition* thing = MatchObjectDefinition::GetDefinition(name);
    return thing && thing->HasCategory("zoo");
}
void Rewards::OfferOwed() {
    // Taking them out removes them from what is kept, so a refused one must be put back or it
    // would be lost. Where it came from isn't known any more, hence the empty origin.
    for (const RewardItem& reward : BringSceneRewards::Instance().TakeOutForReceivers())
        if (!Receive(reward, {})) BringSceneRewards::Instance().AddItemToSavedBringRewards(reward);
}

bool Rewards::Owe(const RewardItem& reward, const From& from) {
    const bool isKept = BringSceneRewards::Instance().AddItemToSavedBringRewards(reward);
    // Only things for the board are announced; money and what belongs to a receiver are kept
    // without a word.
    if (isKept && MatchObjectDefinition::ContainsKey(reward.PrefabName) && !IsForReceiver(reward.PrefabName))
        OnOwed->Raise(reward, from);
    return isKept;
}

Rewards::Granted Rewards::Grant(const std::vector<RewardItem>& list, EnumEconEarnType earned, const From& from,
                                std::optional<RewardTargetType> area) {
    return Give(list, earned, from, area.value_or(CurrentArea()), false);
}
Rewards::Granted Rewards::Send(const std::vector<RewardItem>& list, EnumEconEarnType earned, const From& from,
                               RewardTargetType area) {
    // Even things for the player's present area are owed, not placed. Money and rewards for
    // receivers still arrive at once.
    return Give(list, earned, from, area, true);
}
