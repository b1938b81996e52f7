#include "persistence/LevelRecord.h"

std::string SaveData_FogMap::GetByteListOfFogMapIDs() const {
    std::string ids;
    for (const FogGroupID group : groups) ids += char(group);
    return ids;
}
void SaveData_FogMap::CreateFogMapFromIDList(std::string_view ids) {
    if (width < 0 || height < 0 || std::int64_t(width) * height > std::int64_t(ids.size()))
        throw StreamError("the fog is larger than what was saved of it");
    groups.clear();
    for (const char id : ids.substr(0, std::size_t(width) * std::size_t(height)))
        groups.push_back(FogGroupID(std::uint8_t(id)));
}
