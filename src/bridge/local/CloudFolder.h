#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include <filesystem>
#include <map>

// Where the cloud lies: documents in a folder that several profiles may share, each written whole. Without a profile
// they last for the run.
class CloudFolder : public Singleton<CloudFolder> {
public:
    // By names joined with "/"; null when there is none. Throws when it can't be read.
    static Json Read(const std::string& name);
    static void Write(const std::string& name, const Json& document);
    // Names come from outside: letters, digits, "-", "_" and "." inside of them are all that one may have.
    static bool IsName(std::string_view text);

    // Nobody else changes anything as long as it lives: for reading something, and writing what follows from it.
    class Lock {
    public:
        Lock();
        ~Lock();
        Lock(const Lock&) = delete;

    private:
        int handle;
    };

private:
    static std::filesystem::path Folder();
    std::map<std::string, Json> documents; // of a run without a profile
};
