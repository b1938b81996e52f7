#pragma once
#include "bridge/LocalStore.h"
#include "engine/Json.h"
#include "persistence/Stream.h"
#include <map>

// A named collection of saved values. They are staged: Commit() puts them down, together with everything else.
class MMKVPrefs {
public:
    explicit MMKVPrefs(std::string name) : collectionName(std::move(name)) {}

    // The first reading of a key counts for the run, its default too.
    std::string GetString(const std::string& key, std::string_view missing = "");
    int GetInt(const std::string& key, int missing = 0);
    std::int64_t GetLong(const std::string& key);
    float GetFloat(const std::string& key);
    bool GetBool(const std::string& key);
    Json GetCustomObject(const std::string& key); // a document; null when there is none that can be read

    // An empty text is not written: the one before it stays.
    void SetString(const std::string& key, const std::string& text);
    void SetInt(const std::string& key, int value) { SetLong(key, value); }
    void SetLong(const std::string& key, std::int64_t value);
    void SetBool(const std::string& key, bool value);
    void SetCustomObject(const std::string& key, const Json& document);
    void SetValue(const std::string& key, const Json& value); // as what it is

    bool HasKey(const std::string& key) const; // in the store
    bool HasDataKey(const std::string& key) const { return data.contains(key); }
    bool IsExistKey(const std::string& key) const { return HasDataKey(key) || HasKey(key); }
    void ClearKey(const std::string& key);
    // For a text that can't be read. True when the call could use the one that the last copy has.
    bool Repair(const std::string& key, const std::function<bool(const std::string& text)>& use);
    // Forgets what was read in this run; the store keeps it.
    void Clear() { data.clear(); }
    // Everything that is kept, by key: that is what the cloud gets. Restored, it takes the place of what is there.
    Json GetServerData() const;
    void Restore(const Json& saved);

    // For testers, as a file in the profile's folder that can be read. Other builds don't lay the save open.
    static std::string ConvertJsonString(const std::string& text); // what is no JSON stays as it is
    static void PrintSaveDataToFile(const std::string& name, const std::string& text);

    // How the collection's keys stand in the store: "player_data.coin".
    std::string Combine(const std::string& key) const;

    // ---- Nothing uses these yet
    void SetFloat(const std::string& key, float value);
    // Whether the values above are written at all.
    void SetDataActive(bool active) { isSetActive = active; }

private:
    template <class Read> const Json& Get(const std::string& key, Read read);
    std::string collectionName;
    std::map<std::string, Json> data;
    bool isSetActive = true;
};

// The player's own collection: his values, each feature's stream, and the record of each area under its id.
// It also is the one place that says whether anything may be saved.
class PlayerDataPrefs : public MMKVPrefs, public Singleton<PlayerDataPrefs> {
public:
    PlayerDataPrefs() : MMKVPrefs("player_data") {}

    // Something that every save contains could not be read, and saving would write over it. So nothing is saved until
    // the next start.
    void MakeErrorNoToSave() { haveErrorNotSave = true; }
    bool HaveErrorNotSave() const { return haveErrorNotSave; }
    // Nothing is saved as long as somebody keeps what this gives: a restore that is being received, a visit to an area
    // whose record can't be read whole.
    [[nodiscard]] std::shared_ptr<void> HoldSaving();
    bool SavingHeld() const { return !hold.expired(); }

    bool HasLevelData(const std::string& level) const { return HasKey(level); }
    void ClearLevelData(const std::string& level);
    // Where the map stands on which the record was begun: another version of the game may bring another one.
    static std::string LandOf(const std::string& level) { return level + "_Xml"; }

    // Whether the player is new. He is so through his whole first run, or until his first progress is in the cloud.
    bool CheckNewPlayer();
    bool NewPlayer() const { return newPlayer; }
    void UnNewPlayer() { newPlayer = false; }

private:
    bool haveErrorNotSave = false, newPlayer = false;
    std::weak_ptr<void> hold;
};

// What the player has bought and how many ads he saw. It goes to the cloud by itself.
class PlayerRecordPrefs : public MMKVPrefs, public Singleton<PlayerRecordPrefs> {
public:
    static constexpr const char *Key_UserDayActions = "day_actions", *Key_UserADNums = "ad_open_num",
                                *Key_UerPurchase = "consume_puchase";
    PlayerRecordPrefs() : MMKVPrefs("record") {}
    Json GetServerData();
    void RestoreData(const Json& received);
};

// Values that stay on this device: they never go to the cloud.
class LocalCachePrefs : public MMKVPrefs, public Singleton<LocalCachePrefs> {
public:
    LocalCachePrefs() : MMKVPrefs("local_cache") {}
};

// Flags and counters under keys of their own, in no collection.
class SaveUtils {
public:
    // What the player speaks. It stays with the device, also when another progress comes.
    static constexpr const char* Language = "language";

    static bool HasKey(std::string_view key) { return Store().HasKey(key); }
    static void DeleteKey(const std::string& key) { Store().DeleteKey(key); }
    static int GetInt(std::string_view key, int missing = 0) { return int(Store().GetLong(key, missing)); }
    static std::int64_t GetLong(std::string_view key, std::int64_t missing = 0) {
        return Store().GetLong(key, missing);
    }
    static bool GetBool(std::string_view key, bool missing = false) { return Store().GetLong(key, missing) != 0; }
    static std::string GetString(std::string_view key, std::string_view missing = "") {
        return Store().GetString(key, missing);
    }
    static void SetInt(const std::string& key, int value) { Store().SetLong(key, value); }
    static void SetLong(const std::string& key, std::int64_t value) { Store().SetLong(key, value); }
    static void SetBool(const std::string& key, bool value) { Store().SetLong(key, value); }
    static void SetString(const std::string& key, std::string text) { Store().SetString(key, std::move(text)); }

private:
    static LocalStore& Store() { return LocalStore::Instance(); }
};

// A record of the player's collection. False after an error: then the text from before stays.
template <class Record> bool SaveCustomStream(const Record& record, const std::string& key) {
    const auto text = GetSaveStream(record);
    if (text) PlayerDataPrefs::Instance().SetString(key, *text);
    return text.has_value();
}
// False when there is none, or none that can be read, in the last copy neither; what can't be read is set aside before
// anything writes over it.
template <class Record> bool LoadCustomStream(Record&& record, const std::string& key) {
    const auto read = [&](const std::string& text) { return InitFromStream(record, text); };
    const std::string text = PlayerDataPrefs::Instance().GetString(key);
    if (text.empty()) return false;
    return read(text) || PlayerDataPrefs::Instance().Repair(key, read);
}
