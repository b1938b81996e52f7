/*
 * Packs the fog into a text of one byte for each cell and back, and reads boards from the old
 * binary layout. There SaveData_Board::ReadOldStream leads: it takes the fog first, then the cells
 * one after another from the same reader. Nothing in that layout can be skipped by name, so a
 * value without use is still read, to bring the reader to the next one. Places from before version
 * 2 are moved to where they lie on the grown board.
 */
#include "persistence/LevelRecord.h"
#include "engine/Guard.h"

namespace {
// Since the oldest boards were saved, ten columns came in at the left, and two rows went at the bottom.
constexpr int grownBy = 10, rowsLost = 2, grownWidth = 50, grownHeight = 38;
} // namespace

std::string SaveData_FogMap::GetByteListOfFogMapIDs() const {
    std::string ids;
    for (const FogGroupID group : groups) ids += char(group);
    return ids;
}
void SaveData_FogMap::CreateFogMapFromIDList(std::string_view ids) {
    // Two negative sides would give a positive product, so the signs are tested first; 64 bits
    // keep the product from overflowing. The old groups are cleared after this, so they survive a
    // wrong size.
    if (width < 0 || height < 0 || std::int64_t(width) * height != std::int64_t(ids.size()))
        throw StreamError("the fog has another size than what was saved of it");
    groups.clear();
    for (const char id : ids) groups.push_back(FogGroupID(std::uint8_t(id)));
}

SaveData_Cell SaveData_Cell::ReadOldStream(QZBinaryReader& reader, int x, int y) {
    SaveData_Cell cell{x, y};
    reader.Read<std::uint8_t>(); // versions never differed
    if (reader.Read<bool>()) {
        SaveData_DeathComponent& land = cell.death.emplace();
        reader.Read<std::uint8_t>();
        land.deadLevel = reader.Read<std::uint8_t>();
        reader(land.HP_Target, land.maxHP, land.revivalPoints);
        reader.Read<float>();
    }
    if (reader.Read<bool>()) {
        SaveData_Keyhole& hole = cell.keyhole.emplace();
        reader(hole.isUnlocked);
        hole.keyedFogGroupId = FogGroupID(reader.Read<std::uint8_t>());
        reader(hole.keyObjectPrefabName);
    }
    return cell;
}

SaveData_FogMap SaveData_FogMap::ReadOldStream(QZBinaryReader& reader) {
    // The fog goes by its own version, the cells by that of the board.
    const bool before = reader.Read<std::uint8_t>() < 2;
    const int w = reader.Read<std::uint8_t>(), h = reader.Read<std::uint8_t>();
    reader.Read<std::int32_t>();
    SaveData_FogMap fog{before ? grownWidth : w, before ? grownHeight : h};
    fog.groups.resize(std::size_t(fog.width * fog.height));
    for (int x = 0; x < w; ++x)
        for (int y = 0; y < h; ++y) {
            // Read before the place is tested: a cell that falls off the board has its byte in the
            // stream, too.
            const auto group = FogGroupID(reader.Read<std::uint8_t>());
            // The old cell 0, 2 goes to 10, 0, which is index 10 * 38 + 0 = 380. Rows 0 and 1 come
            // out negative and are dropped.
            const int toX = before ? x + grownBy : x, toY = before ? y - rowsLost : y;
            if (toX < fog.width && toY >= 0 && toY < fog.height)
                fog.groups[std::size_t(toX * fog.height + toY)] = group;
        }
    return fog;
}

std::optional<SaveData_Board> SaveData_Board::ReadOldStream(QZBinaryReader& reader) {
    try {
        SaveData_Board board;
        const bool before = reader.Read<std::uint8_t>() < 2;
        reader.Read<std::uint16_t>();
        reader.Read<std::uint16_t>();
        board.fogMap = SaveData_FogMap::ReadOldStream(reader);
        for (auto left = reader.Read<std::int32_t>(); left > 0; --left) {
            const int x = reader.Read<std::uint8_t>(), y = reader.Read<std::uint8_t>();
            board.cells.push_back(
                SaveData_Cell::ReadOldStream(reader, before ? x + grownBy : x, before ? y - rowsLost : y));
        }
        return board;
    } catch (...) {
        // Whatever is thrown on the way ends here, so the caller gets a whole board or none, never
        // the half that was read.
        ReportError("[Board] ReadStream");
        return {};
    }
}
