/*
 * Enters the reporting operations among the local services. Each handler makes one line of text
 * and hands it to AddLine, which puts the time before it and appends it to a log in the profile.
 * Without a profile the reports are dropped.
 */
#include "bridge/local/LocalServices.h"
#include "bridge/local/Offers.h"
#include "engine/RunSettings.h"
#include "foundation/Clock.h"
#include <fstream>

void AddLine(const char* name, std::string line) {
    const std::filesystem::path& profile = RunSettings::Instance().profile;
    if (profile.empty()) return;
    const std::filesystem::path file = profile / name;
    std::error_code error;
    // For a missing file file_size sets error and returns the largest number, so the size test
    // alone would pass. Past 1 MiB the log becomes NAME.old, replacing an earlier one.
    if (std::filesystem::file_size(file, error) > (1 << 20) && !error)
        std::filesystem::rename(file, file.string() + ".old", error);
    std::ranges::replace(line, '\n', ' ');
    std::ofstream(file, std::ios::app) << Clock::UtcNow().ToString() << " " << line << "\n";
}

void OfferReports(LocalServices& services) {
    services.Offer("logError", [](const std::string& text) { AddLine("errors.log", text); });
    // The handlers keep only the pointer, so these names must be literals, which live as long as
    // the program.
    for (const char* operation : {"trackEvent", "trackMainLine", "recordCoreAction", "commitCoreAction",
                                  "trackActivityStart", "trackActivityStep", "trackActivityEnd", "trackActivityEvent",
                                  "earnVirtualCurrency", "setUserProperty", "saveUserAttribute", "trackEngagement"})
        services.Offer(operation, [operation](const std::string& a, const std::string& b, const std::string& c,
                                              const std::string& d) {
            std::string line = operation;
            // Empty words leave no gap: "a", "", "c", "" after trackEvent gives "trackEvent a c".
            for (const std::string& word : {a, b, c, d})
                if (!word.empty()) line += " " + word;
            AddLine("analytics.log", line);
        });
}
