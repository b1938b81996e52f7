#include "purchases/offers/HolidayPackManager.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "persistence/Player.h"
#include "purchases/offers/RemotePacks.h"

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
    return TimeWindow::Read(Document(), "startTime", "endTime");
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
            .pack = RemotePacks::Read(Document().GetString("Pack_id"), Document()),
            .isLimited = Limit() == 1};
}
