/*
 * Plays the device's services on a desktop. Call finds the operation's method by its name;
 * settings come from a file of the content, and what must last goes into services.json through
 * Keep. Errors and events become lines in two logs. Without a profile's folder nothing is written,
 * and what is kept ends with the run.
 */
#include "bridge/LocalServices.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "foundation/Clock.h"
#include "foundation/Guid.h"
#include <fstream>

LocalServices::LocalServices() : folder(RunSettings::Instance().profile) {
    std::error_code error;
    // A file that isn't there gives a null document, as does one that can't be read, so the
    // services start in either case.
    const auto read = [&](const std::filesystem::path& file) {
        Json document;
        if (std::filesystem::exists(file, error)) Guarded("LocalServices", [&] { document = Files::ReadJson(file); });
        return document;
    };
    if (!folder.empty()) kept = read(folder / "services.json");
    remote = read(RunSettings::Instance().content / "shop" / "remote.json");
}

Json LocalServices::Call(const std::string& operation, Arguments arguments) {
    struct Row {
        const char* operation;
        Json (LocalServices::*call)(Arguments);
    };
    // An operation without a row here throws, so a new service needs a row as well as its method.
    static const Row rows[] = {
        {"getConfig", &LocalServices::GetConfig},
        {"getRemoteConfigString", &LocalServices::GetRemoteConfig},
        {"logError", &LocalServices::LogError},
        {"trackEvent", &LocalServices::TrackEvent},
    };
    const auto row = std::ranges::find(rows, operation, &Row::operation);
    if (row == std::end(rows)) throw std::invalid_argument("no service is called " + operation);
    return (this->*row->call)(arguments);
}

Json LocalServices::GetConfig(Arguments arguments) {
    const std::string id = arguments.at(0).ToText();
    return id == "9" ? "1.0.0" : id == "10" ? "hollowby" : id == "11" ? UserID() : "";
}
// The id is made at the first question and kept from then on; without a profile each run gets
// another.
std::string LocalServices::UserID() {
    if (kept["id"].IsNullOrEmpty()) Keep("id", NewGuid());
    return kept["id"].ToText();
}
Json LocalServices::GetRemoteConfig(Arguments arguments) {
    const Json* value = remote.Find(arguments.at(0).ToText());
    // Text goes out as it is and other values as written JSON: a 5 arrives as the text "5". A
    // missing value and a null one both give null.
    return !value || value->IsNull() ? Json() : value->IsText() ? *value : value->Write();
}
Json LocalServices::LogError(Arguments arguments) {
    AddLine("errors.log", arguments.at(0).ToText());
    return {};
}
Json LocalServices::TrackEvent(Arguments arguments) {
    AddLine("analytics.log", arguments.at(0).ToText() + " " + arguments.at(1).ToText());
    return {};
}

void LocalServices::Keep(const char* name, Json value) {
    kept.Set(name, std::move(value));
    if (!folder.empty()) Files::Write(folder / "services.json", kept.Write());
}
void LocalServices::AddLine(const char* name, const std::string& line) {
    if (folder.empty()) return;
    const std::filesystem::path file = folder / name;
    std::error_code error;
    // For a log that doesn't exist yet, file_size gives the largest number there is and sets the
    // error, so the size alone would ask for a rename. Above 1,048,576 bytes the log becomes the
    // .old one, replacing an earlier one, and a new log begins.
    if (std::filesystem::file_size(file, error) > (1 << 20) && !error)
        std::filesystem::rename(file, file.string() + ".old", error);
    std::ofstream(file, std::ios::app) << Clock::UtcNow().ToString() << " " << line << "\n";
}
