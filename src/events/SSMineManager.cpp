/*
 * Places a rare find on an open cell of the home garden and clears it away when its time is over.
 * A change of energy leads through the popup queue to its making; from then on a part attached to
 * it watches the clock. The manager shares the find's number and two moments with that part. All
 * three are saved, and after loading the number decides which object gets the part back.
 */
#include "events/SSMineManager.h"
#include "board/CameraManager.h"
#include "bubbles/WorldBubble.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Remote.h"
#include "events/UIPanel_SSSMine.h"
#include "foundation/DebugSwitches.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/PaidTime.h"
#include "foundation/RandomUtil.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "objects/BuildObject.h"
#include "objects/CastleObject.h"
#include "objects/ObstacleObject.h"
#include "persistence/ObjectRecord.h"
#include "persistence/SavedModules.h"
#include "ui/Parts.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr int PlentyOfEnergy = 500, StaysSeconds = 1800, PauseSeconds = 86400;

// How much longer, at its foot.
class WorldUI_SSSMineTime : public WorldBubble {
public:
    void Awake() override {
        size = {120, Plate::Height};
        Countdown::On(Add<Plate>("lbl_Time", Area()), {.end = SSMineManager::Instance().LifeTime().ConvertUtcTime(),
                                                       .form = TimeText::GetFormatCountDownTime_Two});
    }

private:
    WorldPoint Settle(WorldPoint, Vec2) override { return Thing()->Position2D() + Vec2{0, -0.3f}; }
};

// It goes when its time is over. What was begun there, or lies there still, is the player's before that.
class SSMineComponent : public ObjectPart {
public:
    void Start() override {
        SSMineManager::Instance().mine = Thing().Guid();
        WorldBubble::Over<WorldUI_SSSMineTime>(Board::InWorldUIRoot(), Thing(), "WorldUI_SSSMineTime");
    }
    // With 0 no saved record matches in Install any more. The tester's switch is cleared too, or
    // it would end the next find as well.
    void Removed() override {
        SSMineManager::Instance().mine = 0;
        DebugSwitches::Instance().DebugDeleteSSMine = false;
    }
    bool KeepsAwake() const override { return true; }
    void UpdateObject() override {
        const Ref<ObstacleObject> obstacle = Thing().Part<ObstacleObject>();
        const bool isOver = SSMineManager::Instance().LifeTime().Done() || DebugSwitches::Instance().DebugDeleteSSMine;
        // While a job runs or loot is left, the test fails and is made again at a later update, so
        // the find may outstay its 1800 seconds.
        if (isOver && !obstacle->job.Running() && !obstacle->HasLoot())
            Thing().TrySetToSetToDying(DeathReasonID::Clear);
    }
};

// Of the castle that is least far, else of the greatest one; of equal ones the last.
std::string GetPrefabName() {
    std::string castle;
    // The extreme start values let the first candidate win, and <= lets a later equal one replace
    // it: counts 5, 3, 3 give the third site.
    int least = INT_MAX, most = 0;
    for (const Ref<BuildObject>& site : DrawnObject::GetAllParts<BuildObject>())
        if (site->SourceDefinition() && !site->Thing().InFog() && site->GetCurrentSourceCout() <= least) {
            least = site->GetCurrentSourceCout();
            castle = site->Thing().GetPrefabName();
        }
    if (castle.empty())
        for (const Ref<CastleObject>& one : DrawnObject::GetAllParts<CastleObject>())
            if (!one->Thing().InFog() && one->CurentLevel() >= most) {
                most = one->CurentLevel();
                castle = one->Thing().GetPrefabName();
            }
    // The castle's first letter chooses the family: a name beginning with C leads to SSS_C. If
    // that isn't defined the result is empty, and no find is made.
    const std::string name = "SSS_" + castle.substr(0, 1);
    return MatchObjectDefinition::ContainsKey(name) ? name : "";
}
// All around it is open, so that it closes off no land.
Ref<Cell> FindEmptyCell() {
    const Board& board = *Board::Current();
    std::vector<Ref<Cell>> cells = board.EmptyLivingCells();
    std::erase_if(cells, [&](const Ref<Cell>& cell) {
        // Fewer than 8 neighbours means the edge of the board.
        const std::vector<Ref<Cell>> around = board.GetCellRing(*cell, 1);
        return cell->IsLocked() || around.size() < 8 ||
               std::ranges::any_of(around, [](const Ref<Cell>& one) { return !one || !one->Alive() || one->IsNail(); });
    });
    return RandomUtil::RandomElement(cells);
}
} // namespace

// The clock may have been wrong when it came, or is now: it stays for as long as it was meant to.
TimeStamp SSMineManager::LifeTime() {
    // This getter also writes: End() has to run before stay.end is read back, so that a correction
    // made there reaches liftTime and is saved.
    PaidTime stay{liftTime.ConvertUtcTime(), StaysSeconds};
    const TimeStamp end(stay.End());
    liftTime = TimeStamp(stay.end);
    return end;
}
bool SSMineManager::CheckoutSuperRareMine() {
    if (!Game::InAHomeArea() || Game::State() != GameStateID::InLevel ||
        !DrawnObject::GetAllParts<SSMineComponent>().empty())
        return false;
    // The tester's switch skips energy, pause and configuration, but not the place, the game state
    // or a find that is already there.
    if (DebugSwitches::Instance().DebugSSSMine) return true;
    // A wait longer than a new find would set comes from a changed clock: three days shrink to
    // 1800 + 86400 = 88200 seconds, while a shorter wait stays.
    deathTime = std::min(deathTime, TimeStamp(StaysSeconds + PauseSeconds));
    return GameNetConfig::ConfigSetting().GetBool("open_ssmine", true) && deathTime.Done() &&
           Currencies::GetCurrencyAmount(CurrencyID::Energy) >= PlentyOfEnergy && !GetPrefabName().empty();
}
void SSMineManager::Look() {
    // Checked now to keep needless requests out of the queue, and again when its turn comes, since
    // energy may be spent by then.
    if (!Popups::Waits("events") && CheckoutSuperRareMine())
        Popups::Ask("events", [this] { return CheckoutSuperRareMine() && TryCreateSuperRareMine(); });
}
bool SSMineManager::TryCreateSuperRareMine() {
    const std::string name = GetPrefabName();
    // Name and cell are settled before anything is created, so a failure here starts no pause.
    const Ref<Cell> cell = name.empty() ? nullptr : FindEmptyCell();
    if (!cell) return false;
    const Ref<DrawnObject> made = DrawnObject::Create(name);
    made->SetRootPosition(cell->Center());
    made->OccupyMetaCell(MetaCell(*cell));
    // Both moments are set before the part is added; with the old one UpdateObject could clear the
    // new find at once.
    liftTime = TimeStamp(StaysSeconds);
    deathTime = TimeStamp(StaysSeconds + PauseSeconds);
    made->Add<SSMineComponent>();
    DebugSwitches::Instance().DebugSSSMine = false;
    // It appears when he has read of it.
    const bool isTold(UIManager::OpenUIPanel<UIPanel_SSSMine>(
        {.mine = name,
         .liftTime = liftTime.ConvertUtcTime(),
         .find = [at = cell->Center()] { CameraManager::Instance().SwoopTo(at); },
         .closed =
             [made] {
                 if (!made) return;
                 made->FillClear();
                 ObjectAnim::PlayNewObjectAppear(*made);
                 Effects::Play(ParticleSystemConfig::DrawnObjectCreatePos, made->Position2D(), 1, &made->Root());
             }},
        UILayer::PopupNear));
    // Hidden only if the panel opened, because closing the panel is what makes the find visible
    // again.
    if (isTold) made->FillAlpha(0);
    return isTold;
}

void SSMineManager::Install() {
    SSMineManager& my = Instance();
    // The binary data holds the two moments and whether there is a find; its number goes through
    // the preferences, as a signed value of the same 64 bits.
    SavedModules::Add(
        {.key = "mk_sssMine",
         .save = [&my](QZBinaryWriter& writer) { writer(my); },
         .load = [&my](QZBinaryReader& reader) { reader(my); },
         .saveValues = [&my] { PlayerDataPrefs::Instance().SetLong("sssMine_guid", std::int64_t(my.mine)); },
         .loadValues = [&my] { my.mine = std::uint64_t(PlayerDataPrefs::Instance().GetLong("sssMine_guid")); }});
    ObjectParts::Enter<SSMineComponent>("SSMineComponent", {}, [&my](const SaveData_DrawnObject& record) {
        return my.mine != 0 && record.guid == my.mine;
    });
    Currencies::OnChanged->Connect([&my](CurrencyID currency, int) {
        if (currency == CurrencyID::Energy) my.Look();
    });
    Templates::Add<UIPanel_SSSMine>();
    DevTools::AddCommand("goldenfind", "one comes, if there is a castle", [&my] {
        DebugSwitches::Instance().DebugSSSMine = true;
        my.Look();
    });
    // Set only while there is a find, else the switch would stay on and clear the next one.
    DevTools::AddCommand("nogoldenfind", "it goes before its time",
                         [&my] { DebugSwitches::Instance().DebugDeleteSSMine = my.mine != 0; });
}
