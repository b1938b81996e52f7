#include "bridge/StoreFile.h"
#include "foundation/Clock.h"
#include <array>
#include <fstream>
#include <sqlite3.h>
#include <zlib.h>

namespace {
constexpr int Unknown = -1; // SQLite's word for pages that it could not count

std::int64_t SumOf(const std::string& key, const StoredValue& value) {
    auto add = [](uLong sum, const void* bytes, std::size_t count) {
        return crc32_z(sum, static_cast<const Bytef*>(bytes), count);
    };
    const uLong sum = add(0, key.data(), key.size() + 1);
    if (auto* text = std::get_if<std::string>(&value)) return std::int64_t(add(sum, text->data(), text->size()));
    const std::int64_t number = std::get<std::int64_t>(value);
    return std::int64_t(add(sum, &number, sizeof number));
}

// How SQLite is told that nobody changes a file.
std::string Unchanging(const std::filesystem::path& path) {
    std::string address = "file:";
    for (const char c : path.string())
        address += c == '%' ? "%25" : c == '?' ? "%3f" : c == '#' ? "%23" : std::string(1, c);
    return address + "?immutable=1";
}

// How many pages were committed to SQLite's log, by the marks alone. It reads them up to the first that is damaged, and
// passes over the rest in silence. The last commit doesn't count: the game may have ended while it was written.
int CommittedPages(const std::filesystem::path& path) {
    std::ifstream file(path.string() + "-wal", std::ios::binary);
    std::array<unsigned char, 32> header{};
    std::array<unsigned char, 24> frame{};
    const auto number = [](const unsigned char* at) { return at[0] << 24 | at[1] << 16 | at[2] << 8 | at[3]; };
    const auto read = [&](auto& into) { return bool(file.read(reinterpret_cast<char*>(into.data()), into.size())); };
    if (!read(header)) return 0;
    const int pageSize = number(&header[8]);
    if (pageSize < 512 || pageSize > 65536) return 0;
    int committed = 0, last = 0;
    for (int page = 1; read(frame); ++page) {
        const bool isOfThisLog = std::equal(&frame[8], &frame[16], &header[16]);
        if (isOfThisLog && number(&frame[4]) != 0) committed = std::exchange(last, page);
        file.seekg(pageSize, std::ios::cur);
    }
    return committed;
}
} // namespace

class StoreFile::Statement {
public:
    Statement(StoreFile& file, const char* sql) : file(file) {
        file.Check(sqlite3_prepare_v2(file.db, sql, -1, &statement, nullptr));
    }
    Statement(const Statement&) = delete;
    ~Statement() { sqlite3_finalize(statement); }
    // The text must stay until the next Step is through.
    Statement& Bind(int at, const std::string& text) {
        file.Check(sqlite3_bind_text64(statement, at, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
        return *this;
    }
    Statement& Bind(int at, std::int64_t number) {
        file.Check(sqlite3_bind_int64(statement, at, number));
        return *this;
    }
    // True as long as there are rows. After the last one it can be filled anew.
    bool Step() {
        const int result = sqlite3_step(statement);
        if (result == SQLITE_ROW) return true;
        file.Check(sqlite3_reset(statement));
        return false;
    }
    bool IsText(int column) { return sqlite3_column_type(statement, column) == SQLITE_TEXT; }
    std::int64_t Number(int column) { return sqlite3_column_int64(statement, column); }
    std::string Text(int column) {
        auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        return text ? std::string(text, std::size_t(sqlite3_column_bytes(statement, column))) : std::string();
    }

private:
    StoreFile& file;
    sqlite3_stmt* statement = nullptr;
};

void StoreFile::Connect(const std::filesystem::path& path, int flags, const char* locks) {
    sqlite3_close(std::exchange(db, nullptr));
    Check(sqlite3_open_v2(path.c_str(), &db, flags, locks));
    sqlite3_busy_timeout(db, 300); // a game that is just ending
    Run("PRAGMA locking_mode = EXCLUSIVE");
}
StoreFile::StoreFile(const std::filesystem::path& path) {
    try {
        const int committed = CommittedPages(path);
        try {
            Connect(path, SQLITE_OPEN_READWRITE);
            if (!sqlite3_db_readonly(db, "main")) {
                // One sync makes a commit safe, from a power cut too. The lock is kept from here on.
                Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; BEGIN EXCLUSIVE; COMMIT");
                const int found = FillFromLog();
                lostCommits = found != Unknown && found < committed;
                return;
            }
        } catch (const StoreError& problem) {
            if (problem.kind != StoreError::Kind::Refused) throw;
        }
        // Nothing can be written beside it, no lock either. The commits of a killed game may lie there and are read
        // too; without them SQLite must be told that it needs no such file.
        canWrite = false;
        const bool isAlone = !std::filesystem::exists(path.string() + "-wal");
        Connect(isAlone ? Unchanging(path) : path.string(), SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, "unix-none");
    } catch (...) {
        sqlite3_close(db);
        throw;
    }
}
void StoreFile::Make(const std::filesystem::path& path, const StoredValues& values) {
    std::vector<Change> all;
    for (const auto& [key, value] : values) all.push_back({key, &value});
    StoreFile file;
    file.Connect(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    // Whatever fails here, nobody will read this file.
    file.Run("PRAGMA journal_mode = OFF; PRAGMA synchronous = FULL; BEGIN;"
             "CREATE TABLE store (key TEXT PRIMARY KEY, value, sum INTEGER) WITHOUT ROWID;"
             "CREATE TABLE aside (key TEXT, text TEXT)");
    file.Put(all);
    file.Run("COMMIT");
}
StoreFile::~StoreFile() {
    sqlite3_close(db);
}

void StoreFile::Check(int result) {
    if (result == SQLITE_OK) return;
    const std::string what = db ? sqlite3_errmsg(db) : sqlite3_errstr(result);
    switch (result & 0xFF) {
    case SQLITE_FULL:
        throw StoreError(StoreError::Kind::Full, what);
    case SQLITE_BUSY:
        throw StoreError(StoreError::Kind::InUse, what);
    case SQLITE_ERROR: // its tables are missing
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
        throw StoreError(StoreError::Kind::Damaged, what);
    default:
        throw StoreError(StoreError::Kind::Refused, what);
    }
}
void StoreFile::Run(const char* sql) {
    Check(sqlite3_exec(db, sql, nullptr, nullptr, nullptr));
}

// Brings the log's pages into the file, and tells how many there were. One that is damaged takes all commits after it
// along, so they don't stay there for long. Should it fail, as on a full disk, they are safe in the log, and nobody
// counts them.
int StoreFile::FillFromLog() {
    constexpr double every = 60;
    nextFill = Clock::Elapsed() + every;
    int pages = 0, filled = 0;
    sqlite3_wal_checkpoint_v2(db, nullptr, SQLITE_CHECKPOINT_PASSIVE, &pages, &filled);
    return pages;
}

StoredValues StoreFile::ReadAll() {
    Statement check(*this, "PRAGMA quick_check(1)");
    if (!check.Step() || check.Text(0) != "ok") {
        // A page for which there is no memory looks damaged to it. Then this throws, and the file stays as it is.
        ::operator delete(::operator new(std::size_t(16) << 20));
        throw StoreError(StoreError::Kind::Damaged, check.Text(0));
    }

    StoredValues values;
    Statement rows(*this, "SELECT key, value, sum FROM store");
    while (rows.Step()) {
        std::string key = rows.Text(0);
        StoredValue value = rows.IsText(1) ? StoredValue(rows.Text(1)) : StoredValue(rows.Number(1));
        if (SumOf(key, value) != rows.Number(2)) throw StoreError(StoreError::Kind::Damaged, "changed value: " + key);
        values.emplace(std::move(key), std::move(value));
    }
    return values;
}

void StoreFile::Put(const std::vector<Change>& changes) {
    Statement put(*this, "INSERT OR REPLACE INTO store VALUES (?, ?, ?)");
    std::optional<Statement> remove;
    for (const auto& [key, value] : changes)
        if (value) {
            std::visit([&](auto& plain) { put.Bind(2, plain); }, *value);
            put.Bind(1, key).Bind(3, SumOf(key, *value)).Step();
        } else {
            if (!remove) remove.emplace(*this, "DELETE FROM store WHERE key = ?");
            remove->Bind(1, key).Step();
        }
}
void StoreFile::Write(const std::vector<Change>& changes, const std::vector<Aside>& aside) {
    try {
        Run("BEGIN IMMEDIATE");
        if (!aside.empty()) {
            Statement keep(*this, "INSERT INTO aside SELECT ?1, ?2 WHERE NOT EXISTS "
                                  "(SELECT 1 FROM aside WHERE key = ?1 AND text = ?2)");
            for (const Aside& old : aside) keep.Bind(1, old.key).Bind(2, old.text).Step();
        }
        Put(changes);
        Run("COMMIT");
        if (Clock::Elapsed() >= nextFill) FillFromLog();
    } catch (...) {
        sqlite3_exec(db, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}
