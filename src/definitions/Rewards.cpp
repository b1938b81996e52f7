#include "definitions/Rewards.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Registry.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"

namespace {
const Registry<Rewards::Receiver> receivers{"receivers of rewards"};

const Rewards::Receiver* ReceiverOf(const std::string& name, const MatchObjectDefinition* kind) {
    if (const auto* found = receivers.Find(Text::Lower(name))) return found;
    if (kind)
        for (const std::string& category : kind->Categories)
            if (const auto* found = receivers.Find(Text::Lower(category))) return found;
    return nullptr;
}
} // namespace

RewardTargetType Rewards::CurrentArea() {
    return Game::InAnEventArea()      ? RewardTargetType::Level
           : Game::InAnZooArea()      ? RewardTargetType::Zoo
           : Game::InAnNpcEventArea() ? RewardTargetType::NpcEvent
                                      : RewardTargetType::Garden;
}

void Rewards::SetReceiver(const std::string& nameOrCategory, Receiver receiver) {
    receivers.Enter(Text::Lower(nameOrCategory), std::move(receiver));
}

Rewards::Granted Rewards::Grant(const std::vector<RewardItem>& list, EnumEconEarnType earned, const From& from,
                                std::optional<RewardTargetType> area) {
    Granted granted;
    const auto arrive = [&](const RewardItem& reward) {
        granted.arrived.push_back(reward);
        OnArrived->Raise(reward, from);
    };
    for (const RewardItem& reward : list) {
        if (!reward || reward.Num < 1) continue;
        if (const CurrencyID currency = UIHelper::GetCurrencyIDByString(reward.PrefabName);
            currency != CurrencyID::NONE) {
            Currencies::Credit(currency, reward.Num, true, earned);
            arrive(reward);
            continue;
        }
        const auto* kind = MatchObjectDefinition::GetDefinition(reward.PrefabName);
        if (const Receiver* receiver = ReceiverOf(reward.PrefabName, kind)) {
            bool taken = false;
            Guarded("Rewards " + reward.PrefabName, [&] { taken = (*receiver)(reward, from); });
            if (taken)
                arrive(reward);
            else
                Log::Warning(reward.PrefabName + " can't be given here");
            continue;
        }
        if (!kind) {
            Log::Error("not find definition info" + reward.PrefabName);
            continue;
        }
        const RewardTargetType target = reward.Target.value_or(area.value_or(CurrentArea()));
        RewardItem placed(reward.PrefabName, 0, target), owed(reward.PrefabName, reward.Num, target);
        Guarded("Rewards " + reward.PrefabName, [&] {
            for (; owed.Num > 0 && target == CurrentArea() && PlaceThing(*kind, from); --owed.Num) ++placed.Num;
        });
        if (placed.Num > 0) arrive(placed);
        if (owed.Num > 0 && BringSceneRewards::Instance().AddItemToSavedBringRewards(owed))
            granted.owed.push_back(owed);
    }
    return granted;
}
