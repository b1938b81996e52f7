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
            chmod(folder.path.c_str(), 0555);
            if (isRoot && seteuid(65534) != 0) throw std::runtime_error("root stays root");
        }
        ~ReadOnly() {
            if (isRoot && seteuid(0) != 0) std::abort();
            chmod(folder.path.c_str(), 0755);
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
