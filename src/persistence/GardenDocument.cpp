#include "persistence/GardenDocument.h"
#include "bridge/SaveLine.h"
#include "bridge/StoredKeys.h"
#include "foundation/Convert.h"
#include "persistence/Prefs.h"
#include <zlib.h>

namespace {
// The store knows numbers and texts alone; the cloud calls these true and false.
constexpr const char* Marks[] = {"f_audio", "f_music", "f_push", "f_pay",     "f_tap",     "f_haptics", "land1",
                                 "land2",   "land3",   "land4",  "zoo_land1", "zoo_land2", "zoo_land3", "zoo_land4"};
} // namespace

Json GardenDocument::Write() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    Json others = prefs.GetCustomObject(OtherKeys); // that only a newer version knows
    if (!others.IsObject()) others = Json::Object();
    const std::string own = prefs.Combine("") + ".";
    for (const auto& [key, value] : LocalStore::Instance().All())
        if (!key.starts_with(own) && StoredKeys::GoesWithGarden(key))
            others.Set(key, std::visit([](auto& plain) { return Json(plain); }, value));
    Json document = prefs.GetServerData();
    for (const char* mark : Marks)
        if (const Json* kept = document.Find(mark); kept && kept->IsWhole()) document.Set(mark, *kept != Json(0));
    document.Set(OtherKeys, std::move(others));
    Seal(document);
    return document;
}

namespace {
// Of all texts, and of the save: an older version carries the sums along, and saves other records beside them.
Json SumsOf(const Json& document, const char* except) {
    const auto sum = [](const std::string& text) {
        return std::int64_t(crc32_z(0, reinterpret_cast<const Bytef*>(text.data()), text.size()));
    };
    Json sums = Json::Object{{SaveLine::Key, SaveLine(document).Id()}};
    for (const auto& [key, value] : document.Members())
        if (value.IsText() && key != except && key != SaveLine::Key) sums.Set(key, sum(value.ToText()));
    return sums;
}
} // namespace
void GardenDocument::Seal(Json& document) {
    document.Set(Sums, SumsOf(document, Sums));
}
bool GardenDocument::IsIntact(const Json& document) {
    const Json& sums = document[Sums];
    return !sums.IsObject() || sums[SaveLine::Key] != Json(SaveLine(document).Id()) || sums == SumsOf(document, Sums);
}
void GardenDocument::Restore(const Json& document) {
    PlayerDataPrefs::Instance().Restore(document);
    PlayerDataPrefs::Instance().ClearKey(Sums);
    TakeOtherKeys();
}
// Each goes to where the list says; what isn't the garden's by it is not believed, and only carried along.
void GardenDocument::TakeOtherKeys() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    if (!prefs.HasKey(OtherKeys)) return;
    Json left{Json::Object()};
    for (const auto& [key, value] : prefs.GetCustomObject(OtherKeys).Members())
        if (StoredKeys::Find(key) != StoredKeys::Home::Garden)
            left.Set(key, value);
        else if (SaveUtils::HasKey(key))
            continue; // it was played on by a version that left them here
        else if (value.IsWhole())
            SaveUtils::SetLong(key, ConvertExtensions::Long(value.ToText()));
        else
            SaveUtils::SetString(key, value.ToText());
    if (left.Members().empty())
        prefs.ClearKey(OtherKeys);
    else
        prefs.SetCustomObject(OtherKeys, left);
}

void GardenDocument::Tidy() {
    // The lands of islands, and what else was the device's once.
    constexpr std::string_view moved[] = {"Level_", "oldReward_event_v2", "key_seasonChange", "userPack_"};
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    LocalCachePrefs& device = LocalCachePrefs::Instance();
    for (const auto& [key, value] : device.GetServerData().Members()) {
        if (std::ranges::none_of(moved, [&](std::string_view begin) { return key.starts_with(begin); })) continue;
        if (!prefs.HasKey(key)) prefs.SetString(key, value.ToText());
        device.ClearKey(key);
    }
    prefs.ClearKey(Sums);
    TakeOtherKeys();
}
