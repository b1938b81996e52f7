#pragma once
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "FreshFolder.h"

// The game's content with another text in one of its files: what a server may bring from one start to the next.
struct ChangedContent {
    FreshFolder folder;

    ChangedContent(const std::filesystem::path& file, const std::function<std::string(const std::string&)>& change) {
        const std::filesystem::path whole = RunSettings::FindContent();
        std::filesystem::path above;
        for (const std::filesystem::path& name : file) {
            Link(whole / above, folder.path / above, name);
            above /= name;
        }
        Files::Write(folder.path / file, change(Files::Read(whole / file)));
    }

private:
    static void Link(const std::filesystem::path& from, const std::filesystem::path& to,
                     const std::filesystem::path& without) {
        std::filesystem::create_directories(to);
        for (const auto& entry : std::filesystem::directory_iterator(from))
            if (entry.path().filename() != without)
                std::filesystem::create_symlink(entry.path(), to / entry.path().filename());
    }
};
