/*
 * Keeps the saved game in memory and brings it to disk on request. Open fills the values from the
 * progress file, or from its copy when that is missing or damaged; Set and DeleteKey change the
 * values and note the keys, and Commit writes the noted keys. Whole can take back a group of
 * changes, and Replace builds on it to exchange a whole garden. KeepCopy writes the second file
 * that Open and Repair fall back on. A file that can't be read is renamed, not overwritten.
 */
#include "bridge/LocalStore.h"
#include "bridge/StoredKeys.h"
#include "engine/Guard.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include <fcntl.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
constexpr const char *progress = "progress.db", *copy = "progress.copy.db", *unfinished = "progress.new.db";

// The latest commits, until SQLite brings them into the file itself. A killed game leaves it, and SQLite would take it
// for part of any file that gets the name.
fs::path LogOf(const fs::path& path) {
    return path.string() + "-wal";
}
// Without it a power cut could bring the old names back.
void SyncNames(const fs::path& folder) {
    // A rename is lasting only when the folder itself is synced, not just the file. Where the
    // folder can't be opened this is skipped, and the save still counts.
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}
} // namespace

void LocalStore::Open(const fs::path& where) {
    folder = where;
    changed.clear(); // whoever set something before this didn't know what is there
    values.clear();
    try {
        if (Exists(progress))
            Load();
        else if (Exists(copy)) {
            notice = "The saved game was missing.";
            TakeCopy();
        }
    } catch (const StoreError& problem) {
        // With no folder Begin refuses, so later commits fail instead of starting a new game over
        // the one that couldn't be opened.
        folder.clear();
        const bool inUse = problem.kind == StoreError::Kind::InUse;
        throw StoreError(problem.kind, inUse ? "Your game is open already, in another window."
                                             : "Your saved game can't be read. It lies in " + where.string() + " (" +
                                                   problem.what() + ")");
    }
    try {
        // No file is open here when there was no game yet, or when the values came from the copy;
        // both are written out as a new progress file. A failure only adds to the notice, and the
        // game can be played without saving.
        if (!file) Begin();
    } catch (const StoreError& problem) {
        notice += " Nothing can be saved in " + folder.string() + ": " + problem.what() + ".";
    }
    if (!notice.empty()) Log::Error(notice);
}

bool LocalStore::Exists(const char* name) const {
    std::error_code error;
    const fs::file_type type = fs::status(folder / name, error).type();
    // A status that can't be told must not pass for a missing file: Open would then begin a new
    // game where one may lie.
    if (type == fs::file_type::none) throw StoreError(StoreError::Kind::Refused, error.message());
    return type != fs::file_type::not_found;
}
void LocalStore::SetFileAside(const char* name) {
    const fs::path from = folder / name;
    fs::path to;
    std::error_code ignored;
    // The stamp goes up by one until the name is free, so two files set aside in the same
    // millisecond both stay.
    std::int64_t stamp = Clock::UtcNow().UnixMilliseconds();
    do // never over another one
        to = folder / ("damaged-" + std::to_string(stamp++) + "-" + name);
    while (fs::exists(to, ignored));
    // Where this fails the file stays in its place, and Begin refuses to write there.
    fs::rename(from, to, ignored);
    // The log follows only when the file itself has moved, so that the two stay together.
    if (!ignored) fs::rename(LogOf(from), LogOf(to), ignored);
}
void LocalStore::Load() {
    try {
        file = std::make_unique<StoreFile>(folder / progress);
        values = file->ReadAll();
        // The file can be read but not written. What it held is remembered, so that WriteAgain can
        // later tell whether somebody else has changed it.
        if (!file->CanWrite()) asRead = values;
        if (file->LostCommits()) {
            found = Found::Copy;
            notice = "The latest minute of the saved game was damaged, and is lost.";
        }
    } catch (const StoreError& problem) {
        // Closed first, since a damaged file is renamed next. Other problems go on to Open: a file
        // that is merely in use must not be set aside.
        file.reset();
        if (problem.kind != StoreError::Kind::Damaged) throw;
        notice = "The saved game was damaged: " + std::string(problem.what()) + ".";
        SetFileAside(progress);
        TakeCopy();
    }
}
// No copy, or a damaged one, leaves the values as they are, empty when Open comes here, and the
// game starts from nothing. Other problems are thrown, as the copy may still be good.
void LocalStore::TakeCopy() {
    found = Found::Nothing;
    if (!Exists(copy)) return;
    try {
        values = StoreFile(folder / copy).ReadAll();
        found = Found::Copy;
        notice += " Its last copy was taken.";
    } catch (const StoreError& problem) {
        if (problem.kind != StoreError::Kind::Damaged) throw;
        notice += " Its last copy was damaged too.";
        SetFileAside(copy);
    }
}

// The file gets its name when it is whole.
void LocalStore::WriteWhole(const char* name) const {
    std::error_code failed;
    fs::create_directories(folder, failed);
    // What an interrupted write left behind goes first, so that the new file starts empty.
    fs::remove(folder / unfinished, failed);
    try {
        StoreFile::Make(folder / unfinished, values);
    } catch (const StoreError&) {
        fs::remove(folder / unfinished, failed); // half of it would take the room that is left
        throw;
    }
    // The old log goes before the rename. In the other order a stop between the two would leave
    // the new file beside a log that isn't its own.
    fs::remove(LogOf(folder / name), failed);
    fs::rename(folder / unfinished, folder / name, failed);
    if (failed) throw StoreError(StoreError::Kind::Refused, failed.message());
    SyncNames(folder);
}
void LocalStore::Begin() {
    if (folder.empty()) throw StoreError(StoreError::Kind::Refused, "this run has no folder for it");
    // A disk that came later, or a damaged file that could not be set aside.
    if (Exists(progress)) throw StoreError(StoreError::Kind::Refused, "there is a saved game that was not read");
    WriteWhole(progress);
    file = std::make_unique<StoreFile>(folder / progress);
}
// The player may have made room, or allowed it. Nobody held the file for this game, so it must still be the same.
void LocalStore::WriteAgain() {
    // Closed and opened anew, since the right to write may have come after the first opening.
    // While it is still missing asRead stays, and the next commit tries again.
    file.reset();
    file = std::make_unique<StoreFile>(folder / progress);
    if (!file->CanWrite()) return;
    // Compared with what was read, not with the values, which the player has changed since then.
    if (file->ReadAll() != *asRead) {
        file.reset();
        throw StoreError(StoreError::Kind::Refused, "another game has saved there meanwhile");
    }
    asRead.reset();
}
// Somebody took it away, and the latest commits with it: all is put down anew.
void LocalStore::ReplaceLostLog() {
    // The keys of both sides are noted. If the game has b and c and the file a and b, then a, b
    // and c are written, and a, which has no value any more, is written as deleted.
    for (const auto& [key, value] : values) changed.insert(key);
    file.reset();
    try {
        file = std::make_unique<StoreFile>(folder / progress);
        for (const auto& [key, value] : file->ReadAll()) changed.insert(key);
    } catch (const StoreError& problem) {
        if (problem.kind != StoreError::Kind::Damaged) throw;
        // With the damaged file out of the way and none open, Commit goes on to Begin, which
        // writes all values into a new one.
        file.reset();
        SetFileAside(progress);
    }
}
void LocalStore::KeepCopy() {
    // Changes that wait for a commit put the copy off, so it holds only what was committed. One
    // copy is enough until a commit writes changes again.
    if (copied || !file || !changed.empty()) return;
    try {
        WriteWhole(copy);
        copied = true;
    } catch (const StoreError& problem) {
        Log::Warning("No copy of the saved game could be made: " + std::string(problem.what()));
    }
}

bool LocalStore::Repair(const std::string& key, const std::function<bool(const std::string& text)>& use) {
    // The present text is set aside before anything is tried, so it is kept whether or not the
    // copy helps.
    SetAside(key);
    try {
        if (folder.empty() || !Exists(copy)) return false;
        const StoredValues older = StoreFile(folder / copy).ReadAll();
        const auto value = older.find(key);
        const std::string* text = value == older.end() ? nullptr : std::get_if<std::string>(&value->second);
        // The same text would fail in the same way, so it isn't tried. The older one enters the
        // values only when use has accepted it.
        if (!text || *text == GetString(key) || !use(*text)) return false;
        SetString(key, *text);
        found = Found::Copy;
        return true;
    } catch (const StoreError& problem) {
        Log::Warning("The copy of the saved game can't be read: " + std::string(problem.what()));
        return false;
    }
}

std::int64_t LocalStore::GetLong(std::string_view key, std::int64_t missing) const {
    const auto found = values.find(key);
    if (found == values.end()) return missing;
    if (auto* number = std::get_if<std::int64_t>(&found->second)) return *number;
    const auto& text = std::get<std::string>(found->second);
    // A text with a whole number gives that number, "42" gives 42; any other gives 1 when it reads
    // as true and else 0. The missing value is only for a key that isn't there.
    return Text::ToWhole<std::int64_t>(text).value_or(Text::IsTrue(text));
}
std::string LocalStore::GetString(std::string_view key, std::string_view missing) const {
    const auto found = values.find(key);
    if (found == values.end()) return std::string(missing);
    if (auto* text = std::get_if<std::string>(&found->second)) return *text;
    return std::to_string(std::get<std::int64_t>(found->second));
}

void LocalStore::Set(const std::string& key, StoredValue value) {
    const auto known = values.find(key);
    // A key is checked only when it is new; one that is there already has passed, or came from the
    // file.
    if (known == values.end()) StoredKeys::Check(key);
    // An equal value isn't noted as a change, so setting it again costs no write. The old value
    // must be remembered before it is replaced.
    if (known != values.end() && known->second == value) return;
    Remember(key);
    values.insert_or_assign(key, std::move(value));
    changed.insert(key);
}
void LocalStore::DeleteKey(const std::string& key) {
    if (!values.contains(key)) return;
    Remember(key);
    values.erase(key);
    changed.insert(key);
}
// DeleteKey gets its own text of the key: it still uses it after the erase, when the one in the
// map is gone.
void LocalStore::DeleteAll() {
    while (!values.empty()) DeleteKey(std::string(values.begin()->first));
}
void LocalStore::Remember(const std::string& key) {
    if (undoable == 0) return;
    const auto known = values.find(key);
    // No value means that the key wasn't there, and taking the change back erases it again.
    undo.emplace_back(key, known == values.end() ? std::nullopt : std::optional(known->second));
}
void LocalStore::Whole(const std::function<void()>& call) {
    // Calls may lie within each other. Each takes back only what was added since its own start,
    // and the list is cleared when the outermost ends, since that one may still fail.
    const std::size_t before = undo.size();
    ++undoable;
    try {
        call();
    } catch (...) {
        // From the last change to the first: a key that went from 1 to 2 to 3 comes back to 2 and
        // then to 1. The keys stay noted as changed, so the next commit writes the old values
        // again, which does no harm.
        for (; undo.size() > before; undo.pop_back()) {
            auto& [key, value] = undo.back();
            if (value)
                values.insert_or_assign(key, std::move(*value));
            else
                values.erase(key);
        }
        --undoable;
        throw;
    }
    if (--undoable == 0) undo.clear();
}
void LocalStore::SetAside(const std::string& key) {
    if (HasKey(key)) aside.push_back({key, GetString(key)});
}

// False leaves the noted keys and the texts set aside where they are, so the next commit tries
// them again. They are cleared only after the write has succeeded.
bool LocalStore::Commit() {
    std::vector<StoreFile::Change> changes;
    try {
        if (asRead) WriteAgain();
        // SQLite keeps the log beside a file in this mode as long as it is open, so a file without
        // one has lost it.
        if (file && Exists(progress) && !Exists(LogOf(progress).c_str())) ReplaceLostLog();
        for (const std::string& key : changed) {
            const auto found = values.find(key);
            // A null value stands for a deleted key. The pointers lead into the values, which must
            // not change until the write is done.
            changes.push_back({key, found == values.end() ? nullptr : &found->second});
        }
        // Somebody cleared the folder, or the disk takes now what it refused at the start.
        if (file && !Exists(progress)) file.reset();
        // Begin writes all values at once; the changes that follow repeat some of them, and the
        // texts set aside get in only by that second write.
        if (!file) Begin();
        if (!changes.empty() || !aside.empty()) file->Write(changes, aside);
    } catch (const StoreError& problem) {
        error = problem.what();
        isDiskFull = problem.kind == StoreError::Kind::Full;
        return false;
    }
    copied = copied && changes.empty();
    changed.clear();
    aside.clear();
    error.clear();
    return true;
}
// Tells whether the new garden is in the values and on the disk. When fill or the commit fails,
// the old one is back in the values.
bool LocalStore::Replace(const std::function<void()>& fill) {
    bool replaced = false;
    Guarded("LocalStore.Replace", [&] {
        Whole([&] {
            // A copy is walked, because DeleteKey erases from the values themselves. Keys that
            // don't go with the garden stay.
            const StoredValues before = values;
            for (const auto& [key, value] : before)
                if (StoredKeys::GoesWithGarden(key)) DeleteKey(key);
            fill();
            // Commit only returns false, so it is turned into an exception here: that is what
            // makes Whole take back all that was deleted and filled in.
            if (!Commit()) throw std::runtime_error(error);
        });
        replaced = true;
    });
    return replaced;
}
