#pragma once
#include "definitions/Price.h"
#include "engine/Run.h"

class DrawnObject;
class MatchObjectDefinition;

// The goods that orders are made of. The player taps them on the board, and they lie here until somebody wants them.
class OrderWarehourse : public Singleton<OrderWarehourse> {
public:
    static bool IsWarehourseItem(const MatchObjectDefinition& kind);
    static int GetMaterialCount(const std::string& name);
    // How many of these the player lacks.
    static int Missing(const PrefabItem& price) { return std::max(0, price.num - GetMaterialCount(price.name)); }
    // How many of these stand ripe on his land; how many a thing is, or bears.
    static int Ripe(const std::string& name);
    static int CountIn(const DrawnObject& thing, const std::string& name);
    // False: it is nothing that belongs here.
    static bool Push(const std::string& name, int count);
    // All, or nothing and false.
    static bool Pop(const std::string& name, int count);
    // What there is, that of the season first.
    struct WarehourseGrid {
        const MatchObjectDefinition* materialDef;
        int count;
    };
    static std::vector<WarehourseGrid> GetWarehouseList();

    static void Install();
    template <class Archive> void Fields(Archive& archive);

private:
    std::map<std::string, int> materials;
    std::map<int, int> unknown; // by their codes: they wait for a sheet that knows them
};
