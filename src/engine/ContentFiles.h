#pragma once
#include "engine/Files.h"
#include "engine/Run.h"
#include <map>

// What stands in the content, which nobody changes while the game runs. Each run reads it anew, unless whoever begins
// many of them gives it what the last ones have read:
//     *ContentFiles::Known = files;
class ContentFiles {
public:
    inline static PerRun<std::shared_ptr<ContentFiles>> Known;

    static Json Read(const Files::Path& file); // "shop/remote.json", as it lies in the content

private:
    std::map<Files::Path, Json> all;
};
