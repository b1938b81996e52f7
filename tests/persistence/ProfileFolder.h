#pragma once
#include <filesystem>
#include <stdexcept>
#include <string>
#include <sys/stat.h>
#include <unistd.h>

// A fresh folder for what a test saves; it goes with the test.
struct ProfileFolder {
    std::filesystem::path path;
    ProfileFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "hollowby-XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error("no folder can be made for a profile");
        path = name;
    }
    ProfileFolder(const ProfileFolder&) = delete;
    ~ProfileFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }

    // While it lives nothing can be written there. The rights of a folder don't hold for root: a test that runs as
    // root is somebody else meanwhile.
    struct ReadOnly {
        const ProfileFolder& folder;
        const bool isRoot = geteuid() == 0;
        explicit ReadOnly(const ProfileFolder& folder) : folder(folder) {
            chmod(folder.path.c_str(), 0555);
            if (isRoot && seteuid(65534) != 0) throw std::runtime_error("root stays root");
        }
        ~ReadOnly() {
            if (isRoot && seteuid(0) != 0) std::abort();
            chmod(folder.path.c_str(), 0755);
        }
    };
};
