#include "events/BuffEventActivity.h"
#include "bridge/CloudDocument.h"
#include "definitions/Sheet.h"
#include "events/QZEventManager.h"
#include "events/UIPanel_BuffEvent.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "objects/BuildSite.h"
#include "objects/Plant.h"
#include "persistence/Player.h"
#include "purchases/LiveIcon.h"
#include "ui/UIManager.h"

namespace {
constexpr int OpenLevel = 7;
using enum BuffEventActivity::BuffEventType;

// Those that have an effect, and who asks for it.
struct Effect {
    BuffEventActivity::BuffEventType type;
    const char *button, *picture;
    const Hook<bool()>& asked;
};
const Effect effects[] = {{Harvest, "btn_BuffHarvest", "buff_harvest", Plant::IsHarvestBuff},
                          {Build, "btn_BuffBuild", "buff_build", BuildSite::IsBuildBuff},
                          {Price, "btn_BuffPrice", "buff_price", TimedJob::IsTimerPriceBuff}};
} // namespace

const BuffEventActivity::Buff* BuffEventActivity::Running(BuffEventType type) const {
    if (!Game::InAHomeArea() || QZUserModel::Player::Instance().curentLevel < OpenLevel) return nullptr;
    for (const auto& [id, buff] : buffs)
        if (buff && buff->type == type && TimerService::UtcNow() < buff->end) return &*buff;
    return nullptr;
}

// One that can't be read is told once, and leaves the others alone.
void BuffEventActivity::Look() {
    std::map<std::string, std::optional<Buff>> now;
    if (!QZEventManager::IsFirstTime())
        for (const EventSchedule::Turn& turn : schedule.AllAt(TimerService::UtcNow())) {
            const auto known = buffs.find(turn.id);
            now[turn.id] = known == buffs.end() ? Read(turn) : known->second;
        }
    buffs = std::move(now);
}
std::optional<BuffEventActivity::Buff> BuffEventActivity::Read(const EventSchedule::Turn& turn) {
    std::optional<Buff> buff;
    Guarded("BuffEventActivity " + turn.id, [&] {
        constexpr std::string_view prefix = "Event_Buff_";
        const Json text = Json::Parse(Sheets::Config(turn.id));
        const std::string id = text.GetString("id");
        const auto type = EnumNames<BuffEventType>::Find(id.starts_with(prefix) ? id.substr(prefix.size()) : id);
        if (!type) throw std::invalid_argument("there is no buff " + id);
        if (text.GetString("active") != "true") return;
        buff = {*type,
                text.GetString("title"),
                text.GetString("message"),
                text.GetString("description"),
                text.GetString("icon_name"),
                text.GetFloat("default"),
                turn.when.end};
    });
    return buff;
}

void BuffEventActivity::Open(BuffEventType type) const {
    const Buff* buff = Running(type);
    if (!buff) return;
    UIManager::OpenUIPanel<UIPanel_BuffEvent>(
        {.title = ScriptLocalization::Get(buff->title),
         .message = ScriptLocalization::Get(buff->message, int(std::lround(buff->coefficient * 100))),
         .description = ScriptLocalization::Get(buff->description),
         .icon = buff->icon,
         .end = buff->end},
        UILayer::PopupNear);
}

void BuffEventActivity::Install() {
    BuffEventActivity& all = Instance();
    CloudDocument::Add("configs_buff", "event_buff", [&all](const Json& document) {
        all.buffs.clear();
        all.schedule.Read(document, "buffevent");
    });
    TimerSystem::Instance().OnUpdatePerSecond.Connect([&all] { all.Look(); });
    Templates::Add<UIPanel_BuffEvent>();
    int rank = 70;
    for (const Effect& effect : effects) {
        const BuffEventType type = effect.type;
        effect.asked.Answer([type] { return IsOpen(type); });
        MainScreen::AddIcon({.name = effect.button,
                             .place = MainScreen::Place::LowerLeft,
                             .rank = rank++,
                             .open = [type] { return IsOpen(type); },
                             .ends =
                                 [&all, type] {
                                     const Buff* buff = all.Running(type);
                                     return buff ? std::optional(buff->end) : std::nullopt;
                                 },
                             .tap = [&all, type] { all.Open(type); },
                             .make = LiveIcon::Maker(effect.picture, Scenery::Meadow)});
    }
}
