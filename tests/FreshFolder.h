#pragma once
#include <filesystem>
#include <stdexcept>
#include <stdlib.h>
#include <string>

// An empty folder that nobody else uses. It goes with this, and all that lies in it.
struct FreshFolder {
    std::filesystem::path path;
    FreshFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "hollowby-XXXXXX").string(); // becomes unique
        if (!mkdtemp(name.data())) throw std::runtime_error("no folder can be made at " + name);
        path = name;
    }
    FreshFolder(const FreshFolder&) = delete;
    ~FreshFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
};
