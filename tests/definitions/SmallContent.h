/*
 * Gives a test its own content folder with the areas home and zoo, points the run settings at it,
 * and deletes it at the end.
 */
#pragma once
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "QuietRun.h"

// A run that plays with sheets of its own: Write("home/Orders", rows).
struct SmallContent : QuietRun {
    // The process ID keeps test processes that run side by side out of each other's folders.
    Files::Path folder = testing::TempDir() + "content" + std::to_string(getpid());
    SmallContent() {
        std::filesystem::remove_all(folder);
        Write("areas", R"(["home", "zoo"])");
        RunSettings::Instance().content = folder;
    }
    ~SmallContent() { std::filesystem::remove_all(folder); }
    void Write(const std::string& name, std::string_view rows) { Files::Write(folder / (name + ".json"), rows); }
    std::vector<std::string> Errors() const {
        std::vector<std::string> texts;
        for (const auto& entry : errors.Entries()) texts.push_back(entry.text);
        return texts;
    }
};
