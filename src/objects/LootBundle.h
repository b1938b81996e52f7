#pragma once
#include "board/ObjectPart.h"

// What a thing carries, by name and in order: the contents of a chest, a harvest, the cargo of a balloon.
class LootBundle : public ObjectPart {
public:
    std::vector<std::string> PrefabLoot;
    int originCount = 0; // how many it was filled with

    int Count() const { return int(PrefabLoot.size()); }
    bool HasLoot() const { return !PrefabLoot.empty(); }
    // It still holds everything that it was filled with.
    bool Ready() const { return originCount > 0 && originCount == Count(); }

    void AddPrefabLoot(std::string name) {
        PrefabLoot.push_back(std::move(name));
        ++originCount;
    }
    // Something more, beside its contents.
    void AddLoot(std::string name) { PrefabLoot.push_back(std::move(name)); }
    void Clear() {
        PrefabLoot.clear();
        originCount = 0;
    }

    // A thing drops in from above the point, carrying one other; close to it, it just is there.
    static Ref<DrawnObject> CreateAndSwoopAndSetCustomLootBundle(const std::string& prefabName,
                                                                 WorldPoint creationPoint, const std::string& loot,
                                                                 bool isCloseOffset = false);

    static bool IsIn(const SaveData_DrawnObject& record);
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;
};
