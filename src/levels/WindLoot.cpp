#include "levels/WindLoot.h"
#include "board/DrawnObject.h"
#include "definitions/LevelData.h"
#include "definitions/LootTable.h"
#include "definitions/Remote.h"
#include "engine/Moments.h"
#include "engine/Quiet.h"
#include "engine/RunSettings.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/DevTools.h"
#include "foundation/TimeStamp.h"
#include "levels/Level.h"
#include "motion/ParticleManager.h"
#include "objects/WindCarried.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "ui/GuideGate.h"

namespace {
constexpr int FromLevel = 6; // at home

// How many waves are left on a kind of area, and when there are more: on this device, under these names.
struct Allowance {
    const char *left, *refill;
    bool Has() const;
    void Take() const { SaveUtils::SetInt(left, SaveUtils::GetInt(left) - 1); }
};
constexpr Allowance Home{"buffery_times", "buffery_next_time"}, Event{"bufferyevent_times", "bufferyevent_next_time"},
    Neighbours{"buffery_npcevent_times", "buffery_npcevent_nexttime"};

bool Allowance::Has() const {
    constexpr const char* rule = "butterfly_timespan";
    const std::int64_t now = TimerService::UtcNow().UnixSeconds(), span = RemoteConfig::Member(rule, "timespan", 3600),
                       next = Text::ToWhole<std::int64_t>(SaveUtils::GetString(refill)).value_or(0);
    if (next <= now || next > now + span) { // the clock may have been wrong
        SaveUtils::SetString(refill, std::to_string(now + span));
        SaveUtils::SetInt(left, RemoteConfig::Member(rule, "limit", 10));
    }
    return SaveUtils::GetInt(left) > 0;
}
// None: as many as come.
const Allowance* Here() {
    if (Game::InAHomeArea()) return &Home;
    if (Game::InAnNpcEventArea()) return &Neighbours;
    return Game::InAnEventArea() ? &Event : nullptr;
}

// Waves, as long as the area is played. Whoever leaves and comes back, or begins the game anew, finds the wave and the
// rest after it as they were.
class Wind : public Component {
public:
    explicit Wind(const LevelData& area);
    void Update() override;

private:
    void SendNext();
    void EndWave();
    void BeginWave() { SetLeft(wind.perWave.Random()); }
    void SetLeft(int count);
    void Rest();
    const LevelData::Wind wind;
    const std::string leftKey, restKey;
    int left = 0; // in this wave
    bool rests = false;
    Timer untilNext, untilWave;
};

Wind::Wind(const LevelData& area)
    : wind(area.wind),
      leftKey("wind_left_" + area.LevelID),
      restKey("wind_rest_" + area.LevelID),
      untilNext(wind.betweenThings),
      untilWave(wind.betweenWaves) {
    const std::int64_t end = PlayerDataPrefs::Instance().GetLong(restKey),
                       rest = end - TimerService::UtcNow().UnixSeconds();
    left = PlayerDataPrefs::Instance().GetInt(leftKey);
    if (rest > 0 && float(rest) <= wind.betweenWaves.Max) { // the clock may have been wrong
        rests = true;
        untilWave.TimeTravelTo(float(rest));
    } else if (left < 1)
        BeginWave();
}
void Wind::SetLeft(int count) {
    left = count;
    PlayerDataPrefs::Instance().SetInt(leftKey, left);
}
void Wind::Rest() {
    rests = true;
    untilWave.Reset();
    PlayerDataPrefs::Instance().SetLong(restKey,
                                        TimerService::UtcNow().UnixSeconds() + std::int64_t(untilWave.TimeLeft()));
}

void Wind::Update() {
    // It rests with the land, or all that it brings would gather there.
    if (Game::IsSimulationPaused() || GuideGate::IsTutoring() || Level::Current()->State() != LevelStateID::Playing ||
        Quiet::Liveliness() == 0)
        return;
    const Allowance* allowance = Here();
    if (Game::InAHomeArea() && PlayerLevel() < FromLevel) {
        rests = true; // the level itself brings enough to look at
        return;
    }
    if (allowance && !allowance->Has()) return;
    if (!rests) {
        if (untilNext.IsUpdateDone(Time::Delta())) SendNext();
    } else if (untilWave.IsUpdateDone(Time::Delta())) {
        rests = false;
        BeginWave();
        Component_WindCarried::StartProductWindCarried();
    }
}
void Wind::SendNext() {
    untilNext.Reset();
    // With films they come at the end of a wave by themselves, if there may be one: so each is a wave of its own.
    if (wind.loot == "FlyAD_Root") return EndWave();
    const std::string name = LootTable::GetLoot_CreateIfNecessary(wind.loot)->DropPrefab();
    if (name.empty()) return; // nothing has begun to grow here
    using enum WindLoot::Mark;
    WindLoot::Send(name, GuideGate::IsLegal_Local(SoftGuideType::firstWindLoot) ? GlowAndArrow : Glow);
    WindLoot::OnThing->Raise();
    SetLeft(left - 1);
    if (left < 1) EndWave();
}
void Wind::EndWave() {
    SetLeft(0);
    Rest();
    if (const Allowance* allowance = Here()) allowance->Take();
    WindLoot::OnWaveEnds->Raise();
}
} // namespace

Ref<DrawnObject> WindLoot::Send(const std::string& name, Mark mark) {
    const LevelData* area = LevelData::Current();
    const Ref<DrawnObject> thing = area ? DrawnObject::Create(name) : nullptr;
    if (!thing) return {};
    auto& carried = thing->Add<Component_WindCarried>();
    carried.Init(area->wind.speed.Random());
    if (mark == Mark::Glow || mark == Mark::GlowAndArrow)
        ParticleManager::AddLoopedParticlesTo(ParticleSystemConfig::WindLootCarries, *thing);
    if (mark == Mark::Arrow || mark == Mark::GlowAndArrow) carried.Point();
    carried.EnterFromAbove();
    return thing;
}

void WindLoot::Install() {
    Moments::Enter("area entry", "area tasks", [] {
        const LevelData* area = LevelData::Current();
        if (area && !area->wind.loot.empty() && RunSettings::Instance().stories)
            Level::Current()->GetObject().Add<Wind>(*area);
    });
    DevTools::AddCommand("wind", "carries such a thing over the land: Fly_Butterfly",
                         [](const std::string& name) { Send(name, Mark::Glow); });
}
