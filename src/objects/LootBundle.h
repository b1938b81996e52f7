#pragma once
#include "board/ObjectPart.h"

class LootMark;

// What a thing carries, by name and in order: the contents of a chest, a harvest, the cargo of a balloon.
class LootBundle : public ObjectPart {
public:
    std::vector<std::string> PrefabLoot;
    int originCount = 0; // how many it was filled with

    int Count() const { return int(PrefabLoot.size()); }
    bool HasLoot() const { return !PrefabLoot.empty(); }
    // It still holds everything that it was filled with.
    bool Ready() const { return originCount > 0 && originCount == Count(); }

    void AddPrefabLoot(std::string name);
    // Something more, beside its contents.
    void AddLoot(std::string name);
    void Clear();

    // A bubble over the thing shows the first of it, and a tap lets all of it out. What has no place on the land shows
    // nothing.
    bool HasShowLoot() const;
    // Not while a drawer is open over the land.
    inline static const Hook<bool()> AreBubblesSeen{[] { return true; }};
    // Closed for a moment; then one thing after the other leaps out by itself. If the thing may merge meanwhile, all of
    // it comes out before that.
    void OpenIn(float seconds, bool mayMerge = false) {
        opensForMerge = mayMerge;
        StartRoutine(LeapOut(seconds));
    }
    void OpenForMerge();

    // The first of it jumps onto the board. None without room: it stays where it is, and the player is told.
    Ref<DrawnObject> TryDrop_CheckFreeCells();
    // All of it, as far as there is room. A chest, or an obstacle after its last step, turns into the last thing if
    // that is as large, else it goes. False when something stays.
    bool DropChestCustomLoot_NotInOrbs();
    // Everything is out; the thing that held it is still readable.
    inline static PerRun<Signal<DrawnObject&>> OnEmptied;

    // A thing drops in from above the point, carrying one other; close to it, it just is there.
    static Ref<DrawnObject> CreateAndSwoopAndSetCustomLootBundle(const std::string& prefabName,
                                                                 WorldPoint creationPoint, const std::string& loot,
                                                                 bool isCloseOffset = false);

    void UpdateObject() override;
    bool KeepsAwake() const override { return isHeldBack; }
    bool Tapped() override;
    // What is in it would be lost with the merge. Only what fills up again by itself may merge.
    bool MayMerge() const override;
    static bool IsIn(const SaveData_DrawnObject& record);
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

    // ---- Nothing uses it yet
    int GetSellValueOfLoot() const; // in coins, in this area

private:
    std::string Take();
    Routine LeapOut(float wait);
    Ref<LootMark> mark;
    bool isOpening = false, opensForMerge = false;
    bool isHeldBack = false; // nobody may touch it yet, so it shows nothing
};
