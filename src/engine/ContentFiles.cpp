/*
 * Reads a content file through the run's shared store if there is one, else from the disk each
 * time.
 */
#include "engine/ContentFiles.h"
#include "engine/RunSettings.h"

Json ContentFiles::Read(const Files::Path& file) {
    const Files::Path path = RunSettings::Instance().content / file;
    if (!*Known) return Files::ReadJson(path);
    auto& all = (*Known)->all;
    const auto known = all.find(path);
    return known != all.end() ? known->second : all.emplace(path, Files::ReadJson(path)).first->second;
}
