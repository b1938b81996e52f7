#pragma once
#include "FreshFolder.h"
#include <csignal>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

// A fresh folder for what a test saves; it goes with the test.
struct ProfileFolder : FreshFolder {
    // While it lives nothing can be written there. The rights of a folder don't hold for root: a test that runs as
    // root is somebody else meanwhile.
    struct ReadOnly {
        const ProfileFolder& folder;
        const bool isRoot = geteuid() == 0;
        explicit ReadOnly(const ProfileFolder& folder) : folder(folder) {
            Allow(0555);
            if (isRoot && seteuid(65534) != 0) throw std::runtime_error("root stays root");
        }
        ~ReadOnly() {
            if (isRoot && seteuid(0) != 0) std::abort();
            Allow(0755);
        }
        void Allow(mode_t rights) const {
            for (const auto& one : std::filesystem::directory_iterator(folder.path)) chmod(one.path().c_str(), rights);
            chmod(folder.path.c_str(), rights);
        }
    };
    // While it lives the disk takes no more than so many bytes of any file.
    struct FullDisk {
        rlimit before;
        explicit FullDisk(rlim_t size) {
            std::signal(SIGXFSZ, SIG_IGN);
            getrlimit(RLIMIT_FSIZE, &before);
            const rlimit full{size, before.rlim_max};
            setrlimit(RLIMIT_FSIZE, &full);
        }
        ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    };
};
