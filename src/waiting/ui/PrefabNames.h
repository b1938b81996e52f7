#pragma once
#include <array>

// Templates that come in a row, for features that draw one of them; nothing uses it yet. Those of life stand in
// PrefabDB, and so will these.
namespace PrefabNames {
// The loot that healed land gives: one of these tables.
inline constexpr std::array kPrefabNames_DeathToLife{"Loot_DeathToLife_Flowers1_1x1", "Loot_DeathToLife_Trees1_1x1",
                                                     "Loot_DeathToLife_Stones1_1x1", "Loot_DeathToLife_Misc1_1x1"};
// See Goal::OverrideStarRewardIndex.
inline constexpr std::array kPrefabNames_FallenStars{"Fallen_Star_1", "Fallen_Star_2", "Fallen_Star_3",
                                                     "Fallen_Star_4", "Fallen_Star_5", "Fallen_Star_0"};
// By how much lies in them.
inline constexpr std::array kPrefabNames_LootOrbs{"Loot_Orb_1_Root", "Loot_Orb_2_Root", "Loot_Orb_3_Root",
                                                  "Loot_Orb_4_Root", "Loot_Orb_5_Root", "Loot_Orb_6_Root"};
} // namespace PrefabNames
