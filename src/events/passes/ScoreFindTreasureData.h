#pragma once
#include "definitions/CategoryID.h"
#include "definitions/GameActionTypeID.h"
#include "definitions/RewardItem.h"
#include "engine/Json.h"
#include "foundation/EnumNames.h"

// What one treasure hunt is about: what the player has to do, and what his points bring. It is saved with his progress,
// so it goes on without a network.
struct ScoreFindTreasureData {
    struct FindTreasureReward {
        int needCount = 0;                       // points since the beginning
        RewardItem freeItem, goldItem, stepItem; // the last one is given by itself
    };
    std::string ID, NameKey, EventIconName, TipLocKey;
    GameActionTypeID MissionType{};
    std::string TargetType; // "ANY", or a category
    std::vector<FindTreasureReward> Rewards;
    int GoldPassPrice = 0; // gems
    int readFormat = 0;

    // The ticket of a hunt whose document names none.
    static constexpr const char* UsualPack = "ScoreEvent_PackDef";

    // As its document has it. Throws for one that can't be played.
    static ScoreFindTreasureData Read(const Json& document);
    // Whoever has paid for all of this keeps it.
    bool IsSecurityScoreData() const;

    template <class Archive> void Fields(Archive& archive) {
        readFormat = archive.Version(std::uint8_t(5));
        if (readFormat == 0) return;
        bool isActive = true;
        auto category = CategoryID::NONE; // older ones have a number
        archive(ID, NameKey, EventIconName, isActive, MissionType, category, TipLocKey, GoldPassPrice);
        auto count = std::int32_t(Rewards.size());
        archive(count);
        if constexpr (Archive::Reads) Rewards.clear();
        for (std::int32_t i = 0; i < count; ++i) {
            if constexpr (Archive::Reads) Rewards.emplace_back();
            FindTreasureReward& tier = Rewards[std::size_t(i)];
            archive(tier.needCount);
            if (readFormat == 3) return; // it ended there
            Item(archive, tier.freeItem);
            Item(archive, tier.goldItem);
            if (readFormat > 1) Item(archive, tier.stepItem);
        }
        if (readFormat > 4)
            archive(TargetType);
        else
            TargetType = category == CategoryID::NONE ? "" : EnumNames<CategoryID>::Of(category);
    }

private:
    template <class Archive> void Item(Archive& archive, RewardItem& item) {
        std::int32_t amount = item ? item.Num : 1;
        std::string area(EnumNames<RewardTargetType>::Of(item.Target.value_or(RewardTargetType::Garden)));
        archive(item.PrefabName, amount);
        if (readFormat > 3) archive(area);
        if constexpr (Archive::Reads)
            item = amount < 1 ? RewardItem()
                              : RewardItem(item.PrefabName, amount, DefinitionUtils::ConvertEnumRewardTargetType(area));
    }
};
