#pragma once
#include "engine/Files.h"
#include "engine/Run.h"
#include <map>

// What stands in files that nobody changes while the game runs. Each run reads them anew, unless whoever begins many of
// them gives it what the last ones have read:
//     *ContentFiles::Known = files;
class ContentFiles {
public:
    inline static PerRun<std::shared_ptr<ContentFiles>> Known;

    static std::shared_ptr<const Json> Read(const Files::Path& file) {
        const auto read = [&] { return std::make_shared<const Json>(Files::ReadJson(file)); };
        if (!*Known) return read();
        std::shared_ptr<const Json>& known = (*Known)->all[file];
        if (!known) known = read();
        return known;
    }

private:
    std::map<Files::Path, std::shared_ptr<const Json>> all;
};
