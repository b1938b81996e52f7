#include "purchases/offers/HolidayPackManager.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "persistence/Player.h"

static const Json& Document() {
    return RemoteConfig::Document("Holiday_Pack");
}
int HolidayPackManager::Limit() const {
    const bool isServed = Document().GetInt("PayID") > 0 && Document().GetString("Pack_id").starts_with(row.pack);
    return isServed && QZUserModel::Player::Instance().curentLevel >= Document().GetInt("level")
               ? Document().GetInt("limit")
               : 0;
}
TimeWindow HolidayPackManager::Window() const {
    const auto time = [](const char* name) { return DateTime::Parse(Document().GetString(name)).value_or(DateTime()); };
    return {.start = time("startTime"), .end = time("endTime"), .cycleDays = Document().GetInt("cycle")};
}
std::string HolidayPackManager::Picture() const {
    return Document().GetString("show_icon", row.picture);
}
HolidayPackManager::Panel::Data HolidayPackManager::Now() const {
    return {.offer = {.title = ScriptLocalization::Get(Document().GetString("title")),
                      .text = ScriptLocalization::Get(Document().GetString("describe")),
                      .hero = Picture(),
                      .scenery = row.scenery,
                      .value = Document().GetString("discount") + "x",
                      .valueWords = ScriptLocalization::Get("window.specialoffer.value"),
                      .time = Time()},
            .pack = {.SaveID = Document().GetString("Pack_id"),
                     .OrvelID = Document().GetString("PayID"),
                     .Cost = Document().GetFloat("price"),
                     .BundleItems = ReadGoods(Document()["items"])},
            .isLimited = Limit() == 1};
}
