#pragma once
#include "engine/Run.h"
#include "purchases/ChestInfo.h"
#include <map>

class DrawnObject;

// Humming chests: now and then one comes to light where something is cleared away at home. They open for gems, and are
// full of energy.
class StrengthChestManager : public Singleton<StrengthChestManager> {
public:
    StrengthChestManager();
    static void Install();

    // What a chest holds. None for other things, away from home, and while no such chests are offered.
    const ChestInfo* ClickStrengthChest(const DrawnObject& chest);
    // False: the player lacks the gems, and was told.
    bool Open(DrawnObject& chest);

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        archive(isCreatedFirstStrengthChest, collectdNum);
        archive.Array(dataDic);
    }

private:
    // Something was cleared away. The chance is from 0 to 1.
    void MainAction(float chance, const DrawnObject& cleared);
    void TryCreateFirstStrengthChest(const DrawnObject& cleared);
    void CreateStrengthChest(const DrawnObject& cleared, bool isFirst);

    std::map<int, ChestInfo> infoDic; // by the level of the chest
    bool isCreatedFirstStrengthChest = false;
    int collectdNum = 0; // since the last one
    std::map<std::uint64_t, ChestInfo> dataDic;
};
