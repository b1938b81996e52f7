/*
 * Stores each document as a JSON file of its name, in the folder that the settings give or else in
 * the profile's "cloud"; with neither, a map in memory takes its place. Reading and writing take
 * no lock of their own, so a caller that writes back what follows from something read must hold a
 * Lock around both.
 */
#include "bridge/local/CloudFolder.h"
#include "bridge/local/ServiceSettings.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

std::filesystem::path CloudFolder::Folder() {
    const std::string set = ServiceSettings::Get("folder");
    if (!set.empty()) return set;
    const std::filesystem::path& profile = RunSettings::Instance().profile;
    return profile.empty() ? profile : profile / "cloud";
}

Json CloudFolder::Read(const std::string& name) {
    const std::filesystem::path folder = Folder();
    if (folder.empty()) {
        const auto found = Instance().documents.find(name);
        return found == Instance().documents.end() ? Json() : found->second;
    }
    const std::filesystem::path file = folder / (name + ".json");
    return std::filesystem::exists(file) ? Files::ReadJson(file) : Json();
}
void CloudFolder::Write(const std::string& name, const Json& document) {
    const std::filesystem::path folder = Folder();
    if (folder.empty())
        Instance().documents[name] = document;
    else
        Files::Write(folder / (name + ".json"), document.Write());
}

// A leading dot is refused and a slash isn't among the characters, so ".." can't lead out of the
// folder.
bool CloudFolder::IsName(std::string_view text) {
    return !text.empty() && text.size() <= 64 && text.front() != '.' && std::ranges::all_of(text, [](unsigned char c) {
        return std::isalnum(c) || c == '-' || c == '_' || c == '.';
    });
}

CloudFolder::Lock::Lock() : handle(-1) {
    const std::filesystem::path folder = Folder();
    if (folder.empty()) return;
    std::filesystem::create_directories(folder);
    // Each Lock opens the file anew, and flock counts by opening: who takes a second Lock while
    // holding one waits for himself for ever.
    handle = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (handle < 0 || flock(handle, LOCK_EX) != 0) throw std::runtime_error(folder.string() + " can't be written");
}
CloudFolder::Lock::~Lock() {
    if (handle >= 0) close(handle);
}
