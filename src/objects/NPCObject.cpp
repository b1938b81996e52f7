/*
 * Moves a neighbour between Idle, Work and Relax, and passes taps on as OnAsked. Whoever keeps the
 * orders answers OrderOf and calls SetNPCState(); only the way from Relax back to Idle happens
 * here, by a countdown in UpdateObject(). Away from home he takes no taps and gets no welcome.
 */
#include "objects/NPCObject.h"
#include "board/DrawnObject.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/BranchDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/EUtils.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Remote.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "foundation/Terms.h"
#include "motion/SkeletonAnimator.h"
#include "persistence/Player.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/MusicManager.h"
#include "ui/Toast.h"

namespace {
// Seconds.
RangeF RestBetweenOrders() {
    // Below level 5 the rest is 15 to 25 seconds. Later the remote setting counts, but only if
    // both of its ends are there; one alone would leave half a range, so 35 to 55 is used.
    if (PlayerLevel() < 5) return {15, 25};
    const Json& rule = GameNetConfig::ConfigSetting();
    if (!rule.Find("order_interval_min") || !rule.Find("order_interval_max")) return {35, 55};
    return {rule.GetFloat("order_interval_min"), rule.GetFloat("order_interval_max")};
}
} // namespace

bool NPCObject::IsOf(const MatchObjectDefinition& kind) {
    return kind.IsUnique && kind.HasCategory(CategoryID::character);
}
void NPCObject::Start() {
    PutOnSkin();
    // On islands he only breathes, until somebody touches him.
    const auto animator = GetObject().Get<Component_SkeletonAnimator>();
    if (animator && Game::InAnNpcEventArea()) animator->randomToChance = 0;
    if (!Game::InHomeCampArea()) return;
    // He starts as Idle, so one whose order is still open is put back to Work.
    if (OrderOf(*this)) state = NPCStateID::Work;
    // The sound, the music and the tracking below are for one who has just moved in, not for those
    // who come with a loaded or fresh map.
    if (Thing().LoadedFromSave() || Thing().createdDuringFreshMapLoad) return;
    AudioManager::Play("NewNeighbour", Thing().Position2D());
    MusicManager::TryStartOrContinueTrack();
    if (const auto place = BranchDefinition::TryGetSort(Thing().OriginalDefinition()))
        QZAnalyticsHelper::OnHomeNPCJustBorn(Thing().GetPrefabName(), *place);
    AnalyticsUtils::TrackMainLine("home_npc", int(DrawnObject::GetAllParts<NPCObject>().size()));
}
void NPCObject::PutOnSkin() {
    if (const Ref<Picture> picture = Thing().GetPicture()) picture->name = SkinOf(Thing().GetPrefabName());
}

void NPCObject::SetNPCState(NPCStateID to) {
    state = to;
    // Only Relax has a countdown, and each time it draws a new length. Waking the thing lets the
    // countdown start, and KeepsAwake() holds it awake until he is Idle.
    if (to != NPCStateID::Relax) return;
    relax = RestBetweenOrders().Random();
    if (const auto animator = GetObject().Get<Component_SkeletonAnimator>()) animator->PlayOrderAniName();
    Thing().WakeUp();
}
void NPCObject::UpdateObject() {
    // The rest only runs down while the thing itself is idle; in other states it stands still and
    // goes on later.
    if (state != NPCStateID::Relax || !Thing().Idle()) return;
    relax -= Time::Delta();
    if (relax <= 0) SetNPCState(NPCStateID::Idle);
}

bool NPCObject::Tapped() {
    if (!Game::InHomeCampArea()) return false;
    if (const auto animator = GetObject().Get<Component_SkeletonAnimator>()) animator->OnTouchPlay();
    // While the guide locks orders he answers with a message only. One who relaxes plays his touch
    // animation but raises nothing, and the tap is taken all the same.
    if (GuideGate::IsLegal_Local(SoftGuideType::lockOrder))
        Toast::ShowScreenFlyTip(Say("common.message.forbidden"));
    else if (state != NPCStateID::Relax && !GuideGate::isRunFiveTwo())
        OnAsked->Raise(*this);
    return true;
}

// ---- Finding them

Ref<NPCObject> NPCObject::TryGetNPC(const std::string& name) {
    const auto& all = DrawnObject::GetDefObject(name);
    // With several of that name the last in the list is taken.
    return all.empty() ? nullptr : all.back()->Part<NPCObject>();
}
std::string NPCObject::GetNpcRandomList() {
    const Ref<NPCObject> any = RandomUtil::RandomElement(DrawnObject::GetAllParts<NPCObject>());
    return any ? any->Thing().GetPrefabName() : "NPC_A";
}
const MatchObjectDefinition* NPCObject::GetRecentCollectNpcDefinition() {
    return EUtils::GetRecentCollectNpcDefinition();
}
