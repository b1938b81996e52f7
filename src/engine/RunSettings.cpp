/*
 * Looks for the content folder by climbing from the running program's path.
 */
#include "engine/RunSettings.h"

std::filesystem::path RunSettings::FindContent() {
    std::error_code ignored;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", ignored);
    for (auto folder = program.parent_path(); !folder.empty(); folder = folder.parent_path()) {
        if (std::filesystem::exists(folder / "content" / "areas.json", ignored)) return folder / "content";
        // The root is its own parent, so the loop would not end without this.
        if (folder == folder.root_path()) break;
    }
    return "content";
}
