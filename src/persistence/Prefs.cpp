#include "persistence/Prefs.h"
#include "engine/Text.h"
#include "foundation/Convert.h"

std::string MMKVPrefs::Combine(const std::string& key) const {
    return key.empty() || collectionName.empty() ? collectionName + key : collectionName + "." + key;
}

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
float MMKVPrefs::GetFloat(const std::string& key) {
    return ConvertExtensions::Float(
        Get(key, [](auto& store, const auto& name) { return store.GetString(name, "0"); }).ToText());
}
bool MMKVPrefs::GetBool(const std::string& key) {
    const Json& value = Get(key, [](auto& store, const auto& name) { return store.GetLong(name) != 0; });
    return ConvertExtensions::Bool(value.ToText());
}
Json MMKVPrefs::GetCustomObject(const std::string& key) {
    const auto known = data.find(key);
    if (known != data.end() && !known->second.IsText()) return known->second;
    const std::string text = GetString(key);
    Json document;
    if (ConvertExtensions::TryDeserializeObject(text, document)) return data[key] = document;
    if (!text.empty()) LocalStore::Instance().SetAside(Combine(key));
    return {};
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

bool MMKVPrefs::HasKey(const std::string& key) const {
    return LocalStore::Instance().HasKey(Combine(key));
}
void MMKVPrefs::ClearKey(const std::string& key) {
    data.erase(key);
    LocalStore::Instance().DeleteKey(Combine(key));
}

std::shared_ptr<void> PlayerDataPrefs::HoldSaving() {
    auto held = hold.lock();
    if (!held) hold = held = std::make_shared<int>();
    return held;
}
void PlayerDataPrefs::ClearLevelData(const std::string& level) {
    Log::Warning("ClearLevelData LevelName:" + level);
    ClearKey(level);
}
