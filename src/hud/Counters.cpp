/*
 * Enters the icons of the upper corners with MainScreen, each with a name, a place, a rank and a
 * function that makes it, and where needed with a test whether it is open. The currencies differ
 * only in their figures, so they come from one table and share IsOpen. The counter of energy also
 * depends on energyStays: Await sets it when the counter is wanted but not there, and IsOpen
 * pushes it on while icons are held. The workers and the profile have widgets of their own, which
 * look up their state in each Update.
 */
#include "hud/Counters.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/ProfileDefinition.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "hud/Component_CurrencyBar.h"
#include "hud/ExperienceBar.h"
#include "hud/MainScreen.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "motion/FlyTargets.h"
#include "objects/Worker.h"
#include "persistence/Player.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
using Corner = MainScreen::Place;
constexpr const char* WorkerPanel = "UIPanel_Worker";

struct Row {
    const char* name;
    CurrencyID currency;
    int rank, area;
    float width;
    const char* chain = nullptr; // it comes when the player has found something of this, or has reached a level
};
// The areas are flags, joined with |. The three energies can share rank 50, since their rows have
// no area in common.
constexpr Row rows[] = {
    {"btn_Diamond_Add", CurrencyID::Premium, 20, MainScreen::Everywhere, 186},
    {"btn_Coin_Add", CurrencyID::Emblems, 30, MainScreen::Everywhere, 222},
    {"btn_Power", CurrencyID::MagicWand, 40, MainScreen::Home, 150, "window.codex.branch.Mana"},
    {"btn_Energy_Add", CurrencyID::Energy, 50, MainScreen::Home | MainScreen::Zoo, 240, "window.codex.branch.Soft"},
    {"btn_EventEnergy_Add", CurrencyID::EventEnergy, 50, MainScreen::Event, 240},
    {"btn_npcEvent_Add", CurrencyID::NpcEventEnergy, 50, MainScreen::Neighbours, 240},
};

// Nothing in the zoo costs energy, nor anything that a newcomer meets. Its counter comes when some is gained, and goes
// once that has been counted.
constexpr float Counted = 3; // seconds
PerLevel<double> energyStays;
bool IsOpen(const Row& row) {
    const bool isEnergy = row.currency == CurrencyID::Energy;
    // In the zoo this is false for energy, so there only the time below can open its counter.
    const bool hasUse = !isEnergy || MainScreen::CurrentArea() != MainScreen::Zoo;
    // A row without a chain is open at once; one with a chain needs level 2 or a find from that
    // chain.
    if (hasUse && (!row.chain || PlayerLevel() > 1 || DiscoveryChain::IsDiscoveredBreed(row.chain))) return true;
    if (!isEnergy) return false;
    // Pushed on as long as icons are held, so the 3 seconds run from the last time that they were
    // seen here.
    if (FlyTargets::IsHeld("icon_Energy")) *energyStays = Time::Now() + Counted;
    return Time::Now() < *energyStays;
}
void Await(const std::string& name) {
    // Other names are none of its business, and a counter that can be found needs no calling.
    if (name != "icon_Energy" || FlyTargets::Find(name)) return;
    *energyStays = Time::Now() + Counted;
    // The time is set before the refresh, so that IsOpen already says yes when the page asks it.
    if (const auto screen = UIPanel_PellimarMainPanel::Current()) screen->PageRefresh();
}

// How many workers are free, and until when there is one more.
class WorkerCounter : public Counter {
public:
    // The plus depends on whether the panel's template exists; AddCounters uses the same test for
    // the width.
    WorkerCounter() : Counter("icon_Worker", Templates::Has(WorkerPanel)) {}
    void Awake() override {
        Counter::Awake();
        countDown = Add<Plate>("label_Farmer_CountDown", {{20, -size.y / 2 - 20}, {96, Plate::Height}});
    }
    void Update() override {
        SetText(Worker::GetUIWorkerInfo());
        // The countdown starts only when the end has changed, not in each frame. Without an extra
        // worker the end is an empty DateTime, the same as extraUntil at first, so nothing starts.
        // When the extra worker goes, the end becomes empty again, and that is passed on, too.
        if (const DateTime end = Worker::HasExtraWorker() ? Worker::ExWorkerTime() : DateTime(); end != extraUntil)
            Countdown::On(*countDown, {.end = extraUntil = end, .form = MainScreen::TimeLeft});
    }

private:
    Ref<Plate> countDown;
    DateTime extraUntil;
};

// The picture that the player has chosen, with a gear: the settings lie behind it.
class ProfileButton : public RoundButton {
public:
    ProfileButton() : RoundButton("AlbumMan1") {}
    void Draw(const Brush& brush) override {
        constexpr float gear = 46;
        RoundButton::Draw(brush);
        // Sink shifts the gear, so that it moves along with the button.
        brush.Picture("icon_Settings", {size.x / 2 - 8, 10 - size.y / 2 - Sink()}, gear);
    }
    void Update() override {
        const std::string& chosen = QZUserModel::Player::Instance().ProfilePicUrl;
        // A name without a definition is passed over, and the picture shown so far stays.
        if (chosen != picture && ProfileDefinition::GetDefinition(chosen)) picture = chosen;
    }
};
} // namespace

void AddCounters() {
    FlyTargets::Await.Answer(Await);
    MainScreen::AddIcon({
        .name = "Bar_Level",
        .place = Corner::UpperLeft,
        .rank = 10,
        .area = MainScreen::Home, // the zoo has a level of its own, and nobody gains experience on islands
        .open = [] { return !GuideGate::IsLegal_Local(SoftGuideType::lockLevel); },
        .make = [](Widget& parent, const std::string& name) -> Widget& {
            const float width = Screen::UIWidth() < MainScreen::NarrowScreen ? 220 : 340;
            return parent.Add<ExperienceBar>(name, {width, LevelBar::Height});
        },
    });
    MainScreen::AddIcon({
        .name = "btn_Profile",
        .place = Corner::UpperLeft,
        .rank = 20,
        .area = MainScreen::Everywhere,
        .tap = "UIPanel_Settings",
        .make = [](Widget& parent, const std::string& name) -> Widget& {
            return parent.Add<ProfileButton>(name, {84, 84});
        },
    });
    // The functions keep a reference to their row and are called long after this loop. That holds
    // because rows is a constant that lives as long as the program; a local copy of the row would
    // be gone by then.
    for (const Row& row : rows)
        MainScreen::AddIcon({
            .name = row.name,
            .place = Corner::UpperRight,
            .rank = row.rank,
            .area = row.area,
            .open = [&row] { return IsOpen(row); },
            .make = [&row](Widget& parent, const std::string& name) -> Widget& {
                return parent.Add<Component_CurrencyBar>(name, {row.width, Counter::Height}, row.currency);
            },
        });
    MainScreen::AddIcon({
        .name = "btn_Farmer_Add",
        .place = Corner::UpperRight,
        .rank = 60,
        .open = [] { return Worker::WorkerCount() > 0; },
        .make = [](Widget& parent, const std::string& name) -> Widget& {
            // The counter is 50 wider where it has a plus, 176 instead of 126.
            auto& counter =
                parent.Add<WorkerCounter>(name, {Templates::Has(WorkerPanel) ? 176.f : 126.f, Counter::Height});
            // Without a plus there is no panel to open, so the tap gets no action here.
            if (counter.plus) counter.onClick = [] { UIManager::OpenUIPanel(WorkerPanel); };
            return counter;
        },
    });
}
