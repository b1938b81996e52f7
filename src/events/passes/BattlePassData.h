#pragma once
#include "definitions/GameActionTypeID.h"
#include "definitions/RewardTrack.h"
#include "definitions/Table.h"

// A level of the garden pass: what there is to do, and what it brings.
struct BattlePassData {
    static constexpr int LEVEL_MAX = 30;
    int level = 0;
    RewardItem normalRewardMonthly, payRewardMonthly;
    GameActionTypeID levelTaskType{};
    std::string levelTargetCategory;
    int levelTimesToComplete = 0; // 0: there is nothing to do
    std::string levelTasklocKeyText, IconPrefab;

    static constexpr SheetInfo Sheet{.name = "BattlePass", .required = false};
    int Key() const { return level; }
    void Read(const SheetRow& cell);
    // The server changes what its row names: {"lv": 10, "free": "gems,5"}.
    void Override(const Json& row);
    // Whoever has a ticket keeps the season as he bought it, but for what has become easier since; and when no trees or
    // rocks are left to clear, this row says what to do instead.
    void TakeSold(const BattlePassData& sold);

    template <class Archive> void Fields(Archive& archive, int version) {
        std::string task(EnumNames<GameActionTypeID>::Of(levelTaskType));
        archive(level, task, levelTargetCategory, levelTimesToComplete, levelTasklocKeyText);
        if constexpr (Archive::Reads)
            levelTaskType = EnumNames<GameActionTypeID>::Find(task).value_or(GameActionTypeID::None);
        for (RewardItem* reward : {&normalRewardMonthly, &payRewardMonthly}) {
            std::string area(EnumNames<RewardTargetType>::Of(reward->Target.value_or(RewardTargetType::Garden)));
            archive(reward->PrefabName, reward->Num);
            if (version > 2) archive(area);
            if constexpr (Archive::Reads) reward->Target = DefinitionUtils::ConvertEnumRewardTargetType(area);
        }
        archive(IconPrefab);
    }
};

// What the server changes of the garden pass. The last one counts until there is a newer one, also offline.
class BattlePassOverride {
public:
    static Json TryGetLocalOverrideData();
    static void Request(); // the server may have others by now
    static void Install(std::function<void()> onChanged);
};
