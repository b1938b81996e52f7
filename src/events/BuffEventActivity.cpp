/*
 * Decides which timed buff runs at a given moment and hands that answer to the parts of the game
 * that it eases. The server's document fills one schedule; At picks from its turns the one whose
 * text, read by Find and kept in known, has the asked type. Effects, icons and the panel all ask
 * At, so they agree on beginning and end. Install has to run first, since it hooks up both the
 * document and the answers. Energy in the wind has a time window of its own beside the schedule.
 */
#include "events/BuffEventActivity.h"
#include "bridge/CloudDocument.h"
#include "definitions/EnergyPace.h"
#include "definitions/EUtils.h"
#include "definitions/Remote.h"
#include "definitions/Sheet.h"
#include "events/QZEventManager.h"
#include "events/UIPanel_BuffEvent.h"
#include "foundation/DevTools.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "objects/BuildSite.h"
#include "objects/Plant.h"
#include "persistence/Player.h"
#include "purchases/LiveIcon.h"
#include "ui/UIManager.h"

namespace {
// The first level with buffs: at 6 At gives nothing, at 7 it looks into the schedule. The energy
// in the wind is not bound to it.
constexpr int OpenLevel = 7;
using Activity = BuffEventActivity;
using enum Activity::BuffEventType;

// Those that the player is told of.
struct Row {
    Activity::BuffEventType type;
    const char *button, *picture;
};
// FlyEnergy has no row and so gets no icon. The order here becomes the order of ranks in Install.
constexpr Row rows[] = {{Harvest, "btn_BuffHarvest", "buff_harvest"},
                        {Build, "btn_BuffBuild", "buff_build"},
                        {Price, "btn_BuffPrice", "buff_price"},
                        {Energy, "btn_BuffEnergy", "buff_energy"},
                        {Product, "btn_BuffProduct", "buff_product"}};
// Whoever is new has enough to find out: not before he knows two neighbours, and not during his first event.
bool MayCome() {
    return EUtils::CountMetNeighbours() > 1 && !QZEventManager::IsFirstTime();
}
} // namespace

bool Activity::IsEnergyInTheWind() {
    return MayCome() && Instance().energyInTheWind.At(TimerService::UtcNow()).has_value();
}
// Level and neighbours are checked first, so no text is read for a player who can't have a buff.
// If several turns have the type, the first one in the schedule's order wins. The Running refers
// to the Buff inside known; that holds because a map leaves its entries in place when others are
// added.
std::optional<Activity::Running> Activity::At(BuffEventType type, DateTime now) {
    if (PlayerLevel() < OpenLevel || !MayCome()) return {};
    for (const EventSchedule::Turn& turn : schedule.AllAt(now))
        if (const Buff* buff = Find(turn.id); buff && buff->type == type) return Running{*buff, turn.when.end};
    return {};
}

// One that can't be read is told once, and leaves the others alone.
const Activity::Buff* Activity::Find(const std::string& id) {
    // An empty entry goes in before the reading, so an id is read once only: a text that failed or
    // is switched off stays empty, and later calls get null without another try.
    const auto [place, isNew] = known.try_emplace(id);
    if (isNew) place->second = Read(id);
    return place->second ? &*place->second : nullptr;
}
std::optional<Activity::Buff> Activity::Read(const std::string& id) {
    std::optional<Buff> buff;
    Guarded("BuffEventActivity " + id, [&] {
        constexpr std::string_view prefix = "Event_Buff_";
        const Json text = Json::Parse(Sheets::Config(id));
        const std::string name = text.GetString("id");
        // "Event_Buff_Harvest" is looked up as "Harvest"; a name without the prefix is looked up
        // whole.
        const auto type = EnumNames<BuffEventType>::Find(name.starts_with(prefix) ? name.substr(prefix.size()) : name);
        if (!type) throw std::invalid_argument("there is no buff " + name);
        // Leaves buff empty without an error, so a text that is switched off counts as no buff.
        if (text.GetString("active") != "true") return;
        buff = {*type,
                text.GetString("title"),
                text.GetString("message"),
                text.GetString("description"),
                text.GetString("icon_name"),
                text.GetFloat("default")};
    });
    return buff;
}

bool Activity::IsBuffName(std::string_view id) {
    constexpr std::string_view prefix = "event_buff_",
                               names[] = {"build", "harvest", "energy", "price", "flyEnergy", "product"};
    // Capitals matter: "event_buff_price" passes, "Event_Buff_Price" does not. The prefix is
    // tested first because substr throws on an id shorter than it.
    return id.starts_with(prefix) && Contains(names, id.substr(prefix.size()));
}

void Activity::Open(BuffEventType type) {
    // Asked anew, as the buff may have ended since its icon was shown.
    const auto running = At(type, TimerService::UtcNow());
    if (!running) return;
    const Buff& buff = running->buff;
    UIManager::OpenUIPanel<UIPanel_BuffEvent>({.title = Say(buff.title),
                                               .message = Say(buff.message, int(std::lround(buff.coefficient * 100))),
                                               .description = Say(buff.description),
                                               .icon = buff.icon,
                                               .end = running->end},
                                              UILayer::PopupNear);
}

void Activity::Install() {
    Activity& all = Instance();
    CloudDocument::Add("configs_buff", "event_buff", [&all](const Json& document) {
        all.schedule.Read(document, "buffevent");
        const Json& wind = document["energyBuffSetting"];
        // A section meant for another version leaves the earlier window standing; a document
        // without the section still replaces it.
        if (wind.IsNull() || EventSchedule::IsForThisVersion(wind.GetString("open_version")))
            all.energyInTheWind = TimeWindow::Read(wind);
    });
    Plant::IsHarvestBuff.Answer([] { return IsOpen(Harvest); });
    BuildSite::IsBuildBuff.Answer([] { return IsOpen(Build); });
    TimedJob::IsTimerPriceBuff.Answer([] { return IsOpen(Price); });
    // Judged by the moment passed in, not by now, and through At, so it holds away from home too.
    // With the default of 0.25 the share is 0.75; a factor of 0 or less, or of 1 or more, gives
    // the whole, 1.
    EnergyPace::Share.Answer([&all](DateTime begun) {
        const float saved = RemoteConfig::Float("EnergyIncreaseRefillRateFactor", 0.25f);
        return saved > 0 && saved < 1 && all.At(Energy, begun) ? 1 - saved : 1;
    });
    DevTools::AddCommand("buff", "for an hour only this one, or none: energy", [&all](const std::string& name) {
        // Emptied first, so that "none" is done at once and a new buff stands alone. Its window
        // reaches an hour to either side of now, so it is already running.
        all.schedule = {};
        if (name == "none") return;
        if (PlayerLevel() < OpenLevel || !MayCome())
            throw std::runtime_error("none comes before level " + std::to_string(OpenLevel) +
                                     ", the second neighbour and the end of the first event");
        const DateTime now = TimerService::UtcNow();
        const Json dates = Json::Object{{"start", (now - 3600).ToString()}, {"end", (now + 3600).ToString()}};
        const Json event =
            Json::Object{{"event_id", "event_buff_" + name}, {"active", true}, {"dates", Json::List{dates}}};
        all.schedule.Read(Json::Object{{"buffevent", Json::List{event}}}, "buffevent");
    });
    Templates::Add<UIPanel_BuffEvent>();
    // Ranks run from 70 for the harvest to 74 for the product.
    int rank = 70;
    for (const Row& row : rows) {
        const BuffEventType type = row.type;
        MainScreen::AddIcon({.name = row.button,
                             .word = "screen.main.bonus",
                             .place = MainScreen::Place::LowerLeft,
                             .rank = rank++,
                             .open = [type] { return IsOpen(type); },
                             .ends =
                                 [&all, type] {
                                     // IsOpen only says whether it runs; the end has to come from
                                     // At.
                                     const auto running = all.At(type, TimerService::UtcNow());
                                     return running ? std::optional(running->end) : std::nullopt;
                                 },
                             .tap = [&all, type] { all.Open(type); },
                             .make = LiveIcon::Maker(row.picture, Scenery::Meadow)});
    }
}
