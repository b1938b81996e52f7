#pragma once
#include "bridge/StoreFile.h"
#include "engine/Run.h"
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string_view>

// What this device keeps for the player, by keys. All of it is in memory; what is set stays there until Commit puts
// everything down at once, so a game that is ended at any moment finds the last commit, whole.
// A file that was damaged is never written over: it is set aside, and the copy beside it taken.
class LocalStore : public Singleton<LocalStore> {
public:
    // Whoever starts a run gives the folder, before anything is read or set; without one nothing is kept. Throws
    // StoreError when there is something that can't be read, or that another running game uses: nothing may be played
    // over that.
    void Open(const std::filesystem::path& folder);
    bool IsKept() const { return !folder.empty(); }
    // What was kept: all of it, an older state of what was damaged, or nothing that can be read.
    enum class Found { Whole, Copy, Nothing };
    Found WhatWasFound() const { return found; }
    // What happened, for the log; empty when all is well.
    const std::string& Notice() const { return notice; }

    bool HasKey(std::string_view key) const { return values.contains(key); }
    const StoredValues& All() const { return values; }
    // A value of the other kind is read as what it says.
    std::int64_t GetLong(std::string_view key, std::int64_t missing = 0) const;
    std::string GetString(std::string_view key, std::string_view missing = "") const;
    void SetLong(const std::string& key, std::int64_t value) { Set(key, value); }
    void SetString(const std::string& key, std::string value) { Set(key, std::move(value)); }
    void DeleteKey(const std::string& key);
    // Keeps a text that can't be read, as it is now, from the next commit on.
    void SetAside(const std::string& key);

    // False when it could not be written: it all stays staged, and the next commit tries again.
    bool Commit();
    // All that is the garden's goes (StoredKeys), and what is set by the call comes in its place: in one commit, or not
    // at all.
    bool Replace(const std::function<void()>& fill);
    // What the call sets counts only when it comes to its end: thrown errors pass, and all is as before.
    void Whole(const std::function<void()>& call);
    // Why the last commit failed; empty when it didn't.
    const std::string& Error() const { return error; }
    bool IsDiskFull() const { return isDiskFull; }
    // A whole second file, for the day when the first can't be read. Only for what was read and is whole.
    void KeepCopy();
    // For a text that can't be read: it is set aside, and the one of the copy takes its place if that can be used.
    bool Repair(const std::string& key, const std::function<bool(const std::string& text)>& use);

    // ---- Nothing uses it yet
    void DeleteAll();

private:
    void Set(const std::string& key, StoredValue value);
    void Remember(const std::string& key);
    bool Exists(const char* name) const;
    void SetFileAside(const char* name);
    void Load();
    void TakeCopy();
    void WriteWhole(const char* name) const;
    void Begin();
    void WriteAgain();
    void ReplaceLostLog();

    std::filesystem::path folder;
    std::unique_ptr<StoreFile> file;
    StoredValues values;
    std::optional<StoredValues> asRead; // while the disk doesn't allow writing
    std::set<std::string> changed;
    std::vector<std::pair<std::string, std::optional<StoredValue>>> undo; // the latest change comes last
    int undoable = 0;
    std::vector<StoreFile::Aside> aside;
    Found found = Found::Whole;
    std::string notice, error;
    bool copied = false, isDiskFull = false;
};
