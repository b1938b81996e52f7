/*
 * Decides for each zoo fog what it waits for, and plays its opening. Look is the centre: it makes
 * fog thin, clears land, or starts OpenLand or OpenNest, which run as timed sequences. One flag,
 * set at the start of a show and cleared by GoOn, keeps two from running at once, so each way
 * through a show must end in GoOn or hand that duty to the habitat window. GoOn then has the goals
 * checked again, so the next fog gets its turn.
 */
#include "fog/ZooFog.h"
#include "board/CameraManager.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"

namespace {
// While it is set, Look still tells what a fog waits for but starts no show.
PerLevel<bool> isShowing;

Component_MainFogLock::Wishes WaitsFor(const ZooFogDefinition& row) {
    // The level comes first: below it there is one lock with the level needed. From that level on,
    // the lock is joined by the missing animal, or by a tick when none is missing.
    if (ZooFogDefinition::ZooLevel() < row.Level)
        return {.all = {{"icon_Lock", Say("Script/ObjectLevelLabel_WithNumber_Short", std::to_string(row.Level))}}};
    const MatchObjectDefinition* animal = row.GetMissingAnimal();
    return {.all = {{"icon_Lock", ""}, {animal ? animal->PrefabName : "icon_Tick", ""}}};
}
// The view glides there within a second.
void GoTo(const Component_FogArea& area) {
    CameraManager::Instance().SwoopTo(area.Position2D());
}
} // namespace

void ZooFog::Wait() {
    *isShowing = true;
}
bool ZooFog::IsShowing() {
    return *isShowing;
}
void ZooFog::GoOn() {
    *isShowing = false;
    // The second's delay leaves a pause between two shows. It hangs on the board, and without one
    // there is nothing to check.
    if (const Ref<Board> board = Board::Current()) Tweens::After(*board, 1, GoalManager::CheckMainFogUnLock);
}

bool ZooFog::MayBeSeen(FogGroupID group) {
    const ZooFogDefinition* row = ZooFogDefinition::GetDefinition(group);
    // Both ends count. With a limit of 5, levels 1 to 5 may be seen, and 0 and 6 may not.
    return row && row->Level >= 1 && row->Level <= ZooFogDefinition::ZooFogUnLockLimit();
}
std::string ZooFog::Tip(FogGroupID group) {
    const ZooFogDefinition* row = ZooFogDefinition::GetDefinition(group);
    return row ? row->GetZooFogTouchTipContent() : "";
}
void ZooFog::Touched(FogGroupID group) {
    const ZooFogDefinition* row = ZooFogDefinition::GetDefinition(group);
    // Both the level reached and the limit must allow it, so the smaller one decides: level 7 with
    // a limit of 5 stops at 5.
    if (!row || row->Level > std::min(ZooFogDefinition::ZooLevel(), ZooFogDefinition::ZooFogUnLockLimit())) return;
    if (const MatchObjectDefinition* animal = row->GetMissingAnimal()) OnAskedForAnimal->Raise(*animal);
}

Component_MainFogLock::Wishes ZooFog::Look(Component_FogArea& area) {
    // The group must have a row, as this isn't tested here.
    const ZooFogDefinition& row = *ZooFogDefinition::GetDefinition(area.Group());
    if (row.IsZooNest() && row.Level > ZooFogDefinition::ZooLevel()) return WaitsFor(row);
    if (area.PremiumLand()) {
        area.ShowThin();
        // Sold land has nothing to count, so its goal is set to its full number; what remains is
        // the purchase.
        area.goal->TimesDoneSoFar = area.goal->TimesToComplete;
        return {};
    }
    const ZooFogDefinition* partner = row.GetPartner();
    Ref<Component_FogArea> beside = partner ? Component_FogArea::Of(partner->FogGroup) : nullptr;
    // A partner whose clouds are already leaving counts as gone, so what depends on it needn't
    // wait for the end of that.
    if (beside && beside->IsGoing()) beside = nullptr;
    if (!row.IsZooNest()) {
        area.ShowThin();
        // Land whose nest is gone clears at once, as no light can come from there. While the nest
        // is there, the land waits for OpenLand; without a partner it just stays thin.
        if (partner && !beside) area.ToClearFog();
        return {};
    }
    if (!beside)
        area.ShowThin();
    else if (!*isShowing)
        OpenLand(area, *beside);
    // The flag is asked again because OpenLand may have set it a moment ago. Then the nest waits
    // for a later look.
    if (!*isShowing && row.HasFoundAllUnlock()) OpenNest(area, row);
    return WaitsFor(row);
}

void ZooFog::OpenNest(Component_FogArea& nest, const ZooFogDefinition& row) {
    *isShowing = true;
    GoTo(nest);
    const std::string first = row.Unlocks.empty() ? "" : row.Unlocks.front();
    if (!first.empty()) QZAnalyticsHelper::AdjustEventTrack("zoo_unlock", {{"label", first}});
    const MatchObjectDefinition* animal = MatchObjectDefinition::GetDefinition(first);
    const bool isShown = animal && row.HasReward();
    const RewardItem gift = isShown ? row.Rewards.front() : RewardItem();
    // The gift is copied and the nest held by a reference that can turn empty, since this runs a
    // second later, when the caller's objects may be gone.
    Sequence& show = Tweens::New(*Board::Current()).Wait(1).Call([=, nest = Ref<Component_FogArea>(nest)] {
        // The window gives it. Should the game end before that, the player is owed it.
        if (isShown)
            BringSceneRewards::Instance().AddItemToSavedBringRewards(
                {gift.PrefabName, gift.Num, RewardTargetType::Zoo});
        if (nest) nest->ToClearFog();
    });
    show.Wait(0.5f).Call([=] {
        if (!isShown) return GoOn();
        // Added as one entry with its number, but taken back piece by piece: a gift of 3 needs
        // three calls.
        for (int i = 0; i < gift.Num; ++i)
            BringSceneRewards::Instance().RemoveItem(gift.PrefabName, RewardTargetType::Zoo);
        // True means that the window is open and will call GoOn when it closes. Otherwise it must
        // be called here, or the zoo's fog would stand still.
        if (!ShowHabitat(*animal, gift)) GoOn();
    });
}

// Its clouds turn thin, and that is celebrated.
void ZooFog::Unveil(Component_FogArea& nest) {
    // Look may have made it thin before; then there is nothing to celebrate.
    if (nest.IsShownThin()) return;
    nest.ShowThin();
    for (const auto& [x, y] : nest.Covered())
        if ((x + y) % 2 == 0)
            Effects::Play(ParticleSystemConfig::FogClearParticlePrefabName,
                          Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f}));
}
// A light goes from the nest to the land beside it.
void ZooFog::OpenLand(Component_FogArea& nest, Component_FogArea& land) {
    *isShowing = true;
    GoTo(nest);
    struct Show {
        Ref<Component_FogArea> nest, land;
        Ref<DrawnObject> light;
    };
    // Shared by the four steps, because the light is made in the second and needed in the later
    // ones. Its references are tested in each, as things may vanish in between.
    const auto show = std::make_shared<Show>(nest, land);
    Tweens::New(*Board::Current())
        .CallAt(1,
                [show] {
                    if (show->nest) Unveil(*show->nest);
                    // The areas look again while the show runs. The flag is still set, so this
                    // starts no second one.
                    Component_FogArea::UpdateAll();
                })
        .CallAt(1.4f,
                [show] {
                    if (!show->nest) return;
                    show->light = DrawnObject::CreateIcon_ForInWorld("ZooMana", show->nest->Position2D());
                    Object& light = show->light->GetObject();
                    light.SetScale(0);
                    // Full size is reached at 1.8 seconds, before the flight begins at 2. The
                    // flight takes one second and so ends just as the last step clears the land.
                    Tweens::New(light).Append(light, 0.4f, ScaleTo({1, 1}), OutBack);
                })
        .CallAt(2,
                [show] {
                    if (!show->light || !show->land) return;
                    GoTo(*show->land);
                    Object& light = show->light->Root();
                    Tweens::New(light).Append(light, 1, MoveWorldTo(Vec3(show->land->Position2D())), InOutSine);
                })
        .CallAt(3, [show] {
            if (show->light) show->light->DestroyDrawnObject_Immediate(DeathReasonID::Tapped);
            if (show->land) show->land->ToClearFog();
            // Outside the tests, so the flag is cleared even if the light or the land is gone.
            GoOn();
        });
}
