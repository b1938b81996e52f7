#pragma once
#include "engine/Text.h"
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

using StoredValue = std::variant<std::int64_t, std::string>;
using StoredValues = std::unordered_map<std::string, StoredValue, Text::Hash, std::equal_to<>>;

struct StoreError : std::runtime_error {
    enum class Kind {
        Damaged, // it is no store, or not what was written
        InUse,   // by another running game
        Full,    // the disk
        Refused  // by the disk: read-only, not allowed
    } kind;
    StoreError(Kind kind, const std::string& what) : std::runtime_error(what), kind(kind) {}
};

// One SQLite file of keys and values. While it is open nobody else can open it: two games on one progress would write
// over each other. Everything here throws StoreError.
class StoreFile {
public:
    // One that exists. Where the disk doesn't allow writing it can be read all the same.
    explicit StoreFile(const std::filesystem::path& path);
    // Makes a new file that has the values; when this returns it is safe on the disk.
    static void Make(const std::filesystem::path& path, const StoredValues& values);
    StoreFile(const StoreFile&) = delete;
    ~StoreFile();

    bool CanWrite() const { return canWrite; }
    // The latest commits of a killed game could not be read any more; what there is, is at most a minute older.
    bool LostCommits() const { return lostCommits; }

    // Every value was looked at when this returns: its own sum tells what the disk has changed.
    StoredValues ReadAll();

    struct Change {
        std::string key;
        const StoredValue* value; // none: the key goes
    };
    struct Aside {
        std::string key, text;
    };
    // All of it, or nothing. What is set aside stays in a table that nothing reads or deletes.
    void Write(const std::vector<Change>& changes, const std::vector<Aside>& aside);

private:
    class Statement;
    StoreFile() = default;
    void Connect(const std::filesystem::path& path, int flags, const char* locks = nullptr);
    void Put(const std::vector<Change>& changes);
    void Run(const char* sql);
    int FillFromLog();
    void Check(int result);
    sqlite3* db = nullptr;
    bool canWrite = true, lostCommits = false;
    double nextFill = 0;
};
