/*
 * Keeps named collections of values in the shared LocalStore, with a map in front that holds what
 * this run has read or set. Getters fill the map on the first reading; setters change the map and
 * the store together. A text that can't be read goes through Repair. Cloud copies are built from
 * the store alone, so defaults that were merely read don't get into them.
 */
#include "persistence/Prefs.h"
#include "bridge/GameUtil.h"
#include "engine/Files.h"
#include "engine/JsonLines.h"
#include "engine/RunSettings.h"
#include "engine/Text.h"
#include "foundation/Convert.h"
#include "persistence/Player.h"

// "player_data" and "coin" give "player_data.coin"; when either is empty, the other stands alone
// without a dot.
std::string MMKVPrefs::Combine(const std::string& key) const {
    return key.empty() || collectionName.empty() ? collectionName + key : collectionName + "." + key;
}

// The default is kept like a stored value, so a later call with another default still gets the
// first one. The reference stays good until the key is erased, because a map doesn't move its
// elements.
template <class Read> const Json& MMKVPrefs::Get(const std::string& key, Read read) {
    const auto known = data.find(key);
    if (known != data.end()) return known->second;
    return data.emplace(key, read(LocalStore::Instance(), Combine(key))).first->second;
}
std::string MMKVPrefs::GetString(const std::string& key, std::string_view missing) {
    return Get(key, [&](auto& store, const auto& name) { return store.GetString(name, missing); }).ToText();
}
int MMKVPrefs::GetInt(const std::string& key, int missing) {
    const Json& value = Get(key, [&](auto& store, const auto& name) { return store.GetLong(name, missing); });
    return ConvertExtensions::Int(value.ToText());
}
std::int64_t MMKVPrefs::GetLong(const std::string& key) {
    return ConvertExtensions::Long(
        Get(key, [](auto& store, const auto& name) { return store.GetLong(name); }).ToText());
}
// Floats are stored as text, as SetFloat writes them, hence the default "0".
float MMKVPrefs::GetFloat(const std::string& key) {
    return ConvertExtensions::Float(
        Get(key, [](auto& store, const auto& name) { return store.GetString(name, "0"); }).ToText());
}
bool MMKVPrefs::GetBool(const std::string& key) {
    const Json& value = Get(key, [](auto& store, const auto& name) { return store.GetLong(name) != 0; });
    return ConvertExtensions::Bool(value.ToText());
}
// The map first holds the text, then the parsed document in its place, so parsing happens once.
// Empty text gives null and leaves the map as it is.
Json MMKVPrefs::GetCustomObject(const std::string& key) {
    const auto known = data.find(key);
    if (known != data.end() && !known->second.IsText()) return known->second;
    const std::string text = GetString(key);
    Json document;
    if (ConvertExtensions::TryDeserializeObject(text, document)) return data[key] = document;
    const auto read = [&](const std::string& older) {
        return ConvertExtensions::TryDeserializeObject(older, document);
    };
    if (text.empty()) return {};
    // The right side runs first: Repair may erase the key, and only then does data[key] make it
    // anew. After a failed repair null is kept.
    return data[key] = Repair(key, read) ? document : Json();
}

void MMKVPrefs::SetString(const std::string& key, const std::string& text) {
    if (!isSetActive || text.empty()) return;
    data[key] = text;
    LocalStore::Instance().SetString(Combine(key), text);
}
void MMKVPrefs::SetLong(const std::string& key, std::int64_t value) {
    if (!isSetActive) return;
    data[key] = value;
    LocalStore::Instance().SetLong(Combine(key), value);
}
void MMKVPrefs::SetFloat(const std::string& key, float value) {
    SetString(key, Text::Of(value));
}
// The map gets a bool but the store a number, 1 or 0, which GetBool turns back by comparing with
// 0.
void MMKVPrefs::SetBool(const std::string& key, bool value) {
    if (!isSetActive) return;
    data[key] = value;
    LocalStore::Instance().SetLong(Combine(key), value);
}
void MMKVPrefs::SetCustomObject(const std::string& key, const Json& document) {
    if (!isSetActive) return;
    data[key] = document;
    LocalStore::Instance().SetString(Combine(key), document.Write());
}
// Bool and whole values are tested before text, which takes the rest. A value whose text is empty
// changes nothing, as SetString skips it.
void MMKVPrefs::SetValue(const std::string& key, const Json& value) {
    if (value.IsBool())
        SetBool(key, value.ToText() == "True");
    else if (value.IsWhole())
        SetLong(key, ConvertExtensions::Long(value.ToText()));
    else
        SetString(key, value.ToText());
}

// Asks the store, so a default that was only read doesn't count as a key.
bool MMKVPrefs::HasKey(const std::string& key) const {
    return LocalStore::Instance().HasKey(Combine(key));
}
void MMKVPrefs::ClearKey(const std::string& key) {
    data.erase(key);
    LocalStore::Instance().DeleteKey(Combine(key));
}
bool MMKVPrefs::Repair(const std::string& key, const std::function<bool(const std::string& text)>& use) {
    Log::Error("What was saved as " + key + " can't be read. It is kept aside.");
    const bool repaired = LocalStore::Instance().Repair(Combine(key), use);
    // The map may still hold the unreadable text; without this the next reading would give it
    // again.
    if (repaired) data.erase(key);
    return repaired;
}
Json MMKVPrefs::GetServerData() const {
    // The dot belongs to the prefix: "record.x" is taken as "x", but "records.x" is left out.
    const std::string prefix = collectionName + ".";
    Json::Object all;
    for (const auto& [name, value] : LocalStore::Instance().All())
        if (name.starts_with(prefix))
            all.emplace_back(name.substr(prefix.size()), std::visit([](auto& plain) { return Json(plain); }, value));
    // Sorted, so that the result doesn't hang on the order in which the store lists its values.
    std::ranges::sort(all, {}, &Json::Object::value_type::first);
    return all;
}
void MMKVPrefs::Restore(const Json& saved) {
    for (const auto& [key, old] : GetServerData().Members()) ClearKey(key);
    // Drops defaults too, which the store never had and the loop over its keys can't reach.
    Clear();
    for (const auto& [key, value] : saved.Members()) SetValue(key, value);
}
std::string MMKVPrefs::ConvertJsonString(const std::string& text) {
    try {
        return WriteLines(Json::Parse(text));
    } catch (const JsonError&) {
        return text;
    }
}
void MMKVPrefs::PrintSaveDataToFile(const std::string& name, const std::string& text) {
    if (GameUtil::IsDebugVersion() && Files::IsPlainName(name))
        Files::Write(RunSettings::Instance().profile / (name + ".json"), ConvertJsonString(text));
}

// All holders share one object that is only watched from here. With two holders, saving stays held
// until both have let go.
std::shared_ptr<void> PlayerDataPrefs::HoldSaving() {
    auto held = hold.lock();
    if (!held) hold = held = std::make_shared<int>();
    return held;
}
// For level "3" both "3" and "3_Xml" go, so no map is left behind without its record.
void PlayerDataPrefs::ClearLevelData(const std::string& level) {
    Log::Warning("ClearLevelData LevelName:" + level);
    ClearKey(level);
    ClearKey(LandOf(level));
}

// Needs the player loaded, as it asks for his level.
bool PlayerDataPrefs::CheckNewPlayer() {
    return newPlayer = PlayerLevel() == 1 && !HasKey("m_first_session");
}

// Gives all three keys even when nothing is saved; a document that is no object becomes an empty
// one.
Json PlayerRecordPrefs::GetServerData() {
    const auto document = [&](const char* key) {
        const Json found = GetCustomObject(key);
        return found.IsObject() ? found : Json(Json::Object());
    };
    return Json::Object{{Key_UserDayActions, document(Key_UserDayActions)},
                        {Key_UserADNums, GetInt(Key_UserADNums)},
                        {Key_UerPurchase, document(Key_UerPurchase)}};
}
// Other keys in what was received are dropped, and a known key that is missing there is cleared by
// Restore.
void PlayerRecordPrefs::RestoreData(const Json& received) {
    Json::Object known;
    for (const char* key : {Key_UserDayActions, Key_UserADNums, Key_UerPurchase})
        if (const Json* value = received.Find(key)) known.emplace_back(key, *value);
    Restore(known);
}
