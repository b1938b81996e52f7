#pragma once
#include "board/ObjectPart.h"
#include "definitions/Catalogue.h"
#include "engine/Run.h"
#include "foundation/Clock.h"
#include "purchases/ChestInfo.h"
#include <map>

// Chests at home that are sold for money, for an hour from the moment they come to light. One holds what it shows; to
// the other the buyer adds three gifts of his choice. What is offered depends on what he is used to spend.
class MapChestManager : public Singleton<MapChestManager> {
public:
    static constexpr int Gifts = 3;
    static void Install();

    // What a chest holds, from its first moment to its last. None for other things, away from home, and while no such
    // chests are offered.
    const ChestInfo* ClickMapChest(const DrawnObject& chest);
    static DateTime EndOf(const ChestInfo& info) { return TimerService::Past(info.createTime) + 3600; }
    // As the store sells it, with the gifts that were chosen.
    static PremiumCurrencyPackDefinition PackOf(const DrawnObject& chest, const ChestInfo& info,
                                                const std::vector<RewardItem>& chosen = {});
    void Buy(const DrawnObject& chest, const std::vector<RewardItem>& chosen = {});
    // Its order has come, by the chest's number. The hour of such a chest never began: it goes as soon as it is seen.
    void NoteSold(const std::string& chest);

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        archive.Array(dataDic);
    }

private:
    friend class MapChest;
    std::map<std::uint64_t, ChestInfo> dataDic;
};

// The hour of such a chest. It begins on open land, and goes on wherever the chest is taken.
class MapChest : public ObjectPart {
public:
    void UpdateObject() override;
    void Removed() override;
    bool KeepsAwake() const override { return !hasClock; }

private:
    bool hasClock = false;
};
