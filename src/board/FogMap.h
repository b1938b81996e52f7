#pragma once
#include "board/MapData.h"
#include "foundation/FogGroupID.h"

struct SaveData_FogMap;

// Which part of the fog covers which cell of the board. Clouds, goals and the clearing are the fog's own business.
class FogMap {
public:
    FogMap() = default;
    // As the map draws it.
    explicit FogMap(const MapData& map);
    // The same without what was cleared: cells that were open stay so. A map that changed since then shows its new fog
    // wherever the player has not been.
    FogMap(const MapData& map, const std::set<std::pair<int, int>>& open);
    SaveData_FogMap GetSaveDataObject() const;

    // NONE where it is clear, and outside.
    FogGroupID GetFogGroupId(int x, int y) const {
        return VerifyIndex(x, y) ? groups[std::size_t(x * height + y)] : FogGroupID::NONE;
    }
    bool FoggedAt(int x, int y) const { return GetFogGroupId(x, y) != FogGroupID::NONE; }
    bool IsClearAt(int x, int y) const { return !FoggedAt(x, y); }
    void Set(int x, int y, FogGroupID group) {
        if (!VerifyIndex(x, y)) return;
        FogGroupID& here = groups[std::size_t(x * height + y)];
        --sizes[std::size_t(here)];
        ++sizes[std::size_t(here = group)];
    }
    bool VerifyIndex(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    bool Has(FogGroupID group) const { return sizes[std::size_t(group)] > 0; }
    // Those that cover anything.
    std::set<FogGroupID> Groups() const;
    int Width() const { return width; }
    int Height() const { return height; }

    // The player tapped on this part of the fog; it went for good, and its land is there.
    inline static PerRun<Signal<FogGroupID>> OnTapped, OnCleared;

private:
    int width = 0, height = 0;
    std::vector<FogGroupID> groups; // column by column
    std::array<int, 256> sizes{};   // how many cells each group covers
};
