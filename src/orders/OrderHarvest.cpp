/*
 * Turns a tapped order into its rewards: the checks come first and change nothing, then the order
 * goes and the rewards are granted at its place.
 */
#include "orders/OrderHarvest.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/Rewards.h"
#include "ui/Toast.h"
#include "ui/VibrateSystem.h"

bool OrderHarvest::TryGetOrderHarvest(DrawnObject& order) {
    const OrderDefinition* row = OrderDefinition::GetDefinition(order.GetPrefabName());
    if (!row || row->Rewards.empty() || !order.InTappableState()) return false;
    // Only rewards that need a cell count: three such things and 500 of something without one make
    // 3.
    std::int64_t count = 0;
    for (const RewardItem& reward : row->Rewards)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(reward.PrefabName);
            kind && kind->RequiresCellPlacement)
            count += reward.Num;
    if (Board::Current()->BoardTooFullFor(int(std::min<std::int64_t>(count, INT32_MAX)))) {
        Toast::TellNoRoom();
        return false;
    }
    // Read before the order is destroyed, as the rewards start from there.
    const WorldPoint at = order.Position2D();
    order.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    Rewards::Grant(row->Rewards, EnumEconEarnType::ORDER, at);
    VibrateSystem::Haptic(HapticType::Selection);
    return true;
}
