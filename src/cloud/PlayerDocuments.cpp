/*
 * Makes the player's cloud documents out of the state on this device, and puts fetched ones back
 * in its place. The Make methods gather values from the player, the metrics, the order book and
 * the saved prefs. On the way back Restore replaces garden, prefs and record inside one
 * ReplaceProgress; it doesn't ask IsWhole, which is left to its caller. The SaveLine goes both
 * ways: it leaves with the base info, and in Restore it tells whether base info and garden belong
 * to the same save.
 */
#include "cloud/PlayerDocuments.h"
#include "bridge/GameUtil.h"
#include "bridge/Region.h"
#include "bridge/SaveLine.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/Currencies.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "liveops/activities/ActivitySystem.h"
#include "objects/Worker.h"
#include "persistence/Commit.h"
#include "persistence/GardenDocument.h"
#include "persistence/LevelRecord.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/InnerMetrics.h"
#include "purchases/OrderBook.h"
#include "purchases/StoreVisits.h"
#include "purchases/UserLayer.h"
#include "zoo/ZooSystem.h"

Json PlayerDocuments::MakeBaseInfo(Json known) {
    const QZUserModel::Player& player = QZUserModel::Player::Instance();
    const InnerMetrics& metrics = InnerMetrics::Instance();
    const Json::Object now{
        {"uid", player.Id},
        {"lv", player.curentLevel},
        {"exp", player.curentExperience},
        {"maxExp", player.RequireNextExprience()},
        {"user_layer", UserLayer::GetUserLayer()},
        {"profile", player.ProfilePicUrl},
        {"camp_name", player.Name},
        {"last_time", QZDate::UtcNow().ToString()},
        {"app_version", GameUtil::GetVersion()},
        {"open_retreated", false},
        {"googleId", ""},
        {"facebookId", ""},
        {"push_token", ServerlessConnect::IsCN() ? "" : TarvoSdk::Instance().GetPushToken()},
        {"language", ScriptLocalization::Language()},
        {"first_session", metrics.FirstSession.ConvertUtcTime().ToString()},
        {"is_3Days", false},
        {"coin", Currencies::GetCurrencyAmount(CurrencyID::Emblems)},
        {"premium", Currencies::GetCurrencyAmount(CurrencyID::Premium)},
        {"zoolv", ZooSystem::ZooLevel()},
        {"worker_num", Worker::WorkerCount()},
        {"total_price", Text::Of(metrics.TotalPurchasePrice)},
        {"is_SyncData", false},
        {SaveLine::Key, PlayerDataPrefs::Instance().GetString(SaveLine::Key)},
    };
    // Laid over what was known, name by name: with "lv" 4 in the cloud and level 7 here, 7 goes
    // out, while a name that isn't in the list above stays as it came.
    for (const auto& [name, value] : now) known.Set(name, value);
    return known;
}
Json PlayerDocuments::MakeGarden() {
    return GardenDocument::Write();
}
Json PlayerDocuments::MakeFigures() {
    const InnerMetrics& metrics = InnerMetrics::Instance();
    return Json::Object{{"total_pay_money", metrics.TotalPurchasePrice},
                        {"last_pay_time", metrics.MostRecentSpend.ConvertUtcTime().ToString()},
                        {"total_pay_times", metrics.NumPurchasesMade},
                        {"ad_open_num", PlayerRecordPrefs::Instance().GetInt(PlayerRecordPrefs::Key_UserADNums)},
                        {"watch_ad_num", metrics.NumAdsWatched},
                        {"watch_inter_num", metrics.NumInterstitialWatched},
                        {"gems_purchased", metrics.GemsPurchased},
                        {"gems_spent", metrics.GemsSpent}};
}
Json PlayerDocuments::MakeRecord() {
    Json record = MakeFigures();
    const auto add = [&](const std::string& list, const Json& rows) {
        // Each row gets a path of its own: row "A1" of the billings is written as "billings.A1".
        // Setting the whole list under "billings" would replace the rows of other devices.
        for (const auto& [key, row] : rows.Members()) record.Set(list + "." + key, row);
    };
    add("billings", OrderBook::Instance().GetConsumeData());
    add("visits", StoreVisits::Instance().ToRecord());
    // Objects among these are spread out row by row, too; a plain value is replaced as a whole.
    for (const auto& [name, value] : PlayerRecordPrefs::Instance().GetServerData().Members())
        if (value.IsObject())
            add(name, value);
        else
            record.Set(name, value);
    return record;
}

bool PlayerDocuments::IsWhole(const Json& garden) {
    if (!GardenDocument::IsIntact(garden)) return false;
    // Only filled to see whether the record can be read, then thrown away. For the older key it is
    // enough that something lies there.
    SaveData_Level home;
    const std::string record = garden[Game::LevelHomeID].ToText();
    // An early version of the game kept it elsewhere.
    return record.empty() ? !garden["mk_home"].IsNullOrEmpty() : InitFromStream(home, record);
}

namespace {
// Whoever keeps the server may have given the player something by hand: it is added to the save that it was given to.
void TakeGifts(const Json& baseInfo) {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    // Values only go up: with 120 coins in the save, 150 in the base info makes 150, and 90 leaves
    // the 120.
    for (const char* key : {"lv", "exp", "coin", "premium"})
        if (baseInfo.GetInt(key) > prefs.GetInt(key)) prefs.SetInt(key, baseInfo.GetInt(key));
}
} // namespace
bool PlayerDocuments::Restore(const Json& garden, const Json& baseInfo, const Json& record, const std::string& there) {
    return ReplaceProgress([&] {
        PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
        // The garden goes in first, so that TakeGifts compares with its values, and so that the
        // line written below isn't replaced by the one that came with it.
        GardenDocument::Restore(garden);
        SaveLine line(garden);
        // Levels or coins of a different save mustn't be mixed in. This has to be asked before a
        // missing id is filled in, as a fresh id would match nothing; two empty ones count as the
        // same.
        if (line.Id() == SaveLine(baseInfo).Id()) TakeGifts(baseInfo);
        if (line.Id().empty()) line.Save(TimerService::UtcNow()); // no other garden is the same
        line.Replace(there);
        prefs.SetString(SaveLine::Key, line.Write());
        PlayerRecordPrefs::Instance().RestoreData(record);
        OrderBook::Instance().SetConsumeData(record["billings"].ToText());
        StoreVisits::Instance().TakeRecord(record["visits"]);
        if (!GardenDocument::HasOtherKeys(garden)) ActivitySystem::AwaitProgress();
    });
}
