/*
 * Keeps a queue of names in a thing and turns them into things on the board, front first. A tap,
 * LeapOut() and OpenForMerge() all end in DropChestCustomLoot_NotInOrbs(), which drops what fits,
 * tells OnEmptied and the thing's LootBearer, and then lets the thing stay, go or become the last
 * name. Whatever finds no room stays in the queue for another try. Changes to the queue wake the
 * thing, so that UpdateObject() can renew the bubble.
 */
#include "objects/LootBundle.h"
#include "board/Board.h"
#include "board/Drops.h"
#include "board/SavedThings.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ZooChestDefinition.h"
#include "engine/Sequence.h"
#include "engine/Studio.h"
#include "foundation/Game.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "objects/LootBearer.h"
#include "objects/OnTapBehavior.h"
#include "objects/ThingMark.h"
#include "persistence/ObjectRecord.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"
#include "ui/VibrateSystem.h"

void LootBundle::AddPrefabLoot(std::string name) {
    // originCount may still be that of the last harvest. After 3 were let out, adding 2 gives
    // originCount 2 and Count() 2, so Ready() holds again.
    if (!HasLoot()) originCount = 0; // a new harvest
    AddLoot(std::move(name));
    ++originCount;
}
void LootBundle::AddLoot(std::string name) {
    // originCount stays as it was. A bundle that was filled only this way has 0 there and isn't
    // Ready().
    PrefabLoot.push_back(std::move(name));
    Thing().WakeUp();
}
void LootBundle::Clear() {
    PrefabLoot.clear();
    originCount = 0;
    Thing().WakeUp();
}

bool LootBundle::HasShowLoot() const {
    return HasLoot() && !isOpening && Thing().GetMetaCell() && Thing().OnLivingLand();
}
void LootBundle::UpdateObject() {
    // KeepsAwake() returns this flag, so the thing keeps updating and the bubble comes by itself
    // once the guide lets go.
    isHeldBack = HasLoot() && Thing().GetPrefabName() == "PR_C4" && GuideGate::IsLegal_Local(SoftGuideType::lockOrder);
    const bool isSeen = HasShowLoot() && Thing().IsRightMetaCell() && AreBubblesSeen() && !isHeldBack;
    // front() is read only when isSeen holds, which includes HasLoot(); an empty list has no
    // front.
    LootMark::Show(mark, Thing(), isSeen ? PrefabLoot.front() : "", Ready());
}

// ---- Letting it out

bool LootBundle::Tapped() {
    // While things leap out the tap is taken but does nothing, so it can't empty the bundle under
    // the running routine.
    if (!HasShowLoot()) return isOpening;
    DropChestCustomLoot_NotInOrbs();
    return true;
}
namespace {
// High over the others, so that the eye can follow.
void Toss(DrawnObject& thing) {
    constexpr float height = 1.5f, seconds = 0.45f;
    // A parabola: 0 at both ends and the full height of 1.5 at t = 0.5, since 4 * 0.5 * 0.5 is 1.
    const auto fly = [](Object& picture, float t) { picture.SetPosition({0, 4 * height * t * (1 - t)}); };
    Tweens::New(thing).Append(thing.LocalPositionAnimTarget(), seconds, fly, Linear);
}
// A basket has none.
void ShowLid(DrawnObject& box, bool isOpen) {
    const std::string name = box.GetPrefabName() + (isOpen ? "_Open" : "");
    const Ref<Picture> picture = box.GetPicture();
    if (picture && Studio::Current()->Pictures().All().contains(name)) picture->name = name;
}
} // namespace
Routine LootBundle::LeapOut(float wait) {
    constexpr float one = 0.12f, all = 0.9f;
    isOpening = true;
    co_await Seconds{wait};
    ShowLid(Thing(), true);
    // Many things come faster, so that they take about 0.9 seconds together: 5 of them leave 0.12
    // apart, 15 of them 0.06. The max() keeps an empty bundle from dividing by zero.
    const float between = std::min(one, all / float(std::max(1, Count())));
    // Ends with one thing left, or when a turn took nothing out because there is no room.
    for (int before = 0; Count() > 1 && Count() != before;) {
        before = Count();
        if (const Ref<DrawnObject> thing = TryDrop_CheckFreeCells()) Toss(*thing);
        Tween::PunchScale(Thing(), "leaps out", 0.25f, {0.12f, -0.12f});
        co_await Seconds{between};
    }
    isOpening = false;
    // The last one is left to this call, since it may have to take the place of the box. The box
    // may be gone afterwards, so nothing of it is touched any more.
    if (Count() < 2 && DropChestCustomLoot_NotInOrbs()) co_return;
    ShowLid(Thing(), false); // the rest waits for room
    Thing().WakeUp();
}

void LootBundle::OpenForMerge() {
    if (!opensForMerge || !HasLoot()) return;
    // The routine must not wake up again after the bundle was emptied here. Stopped halfway it
    // never resets isOpening itself, so that is done next.
    Routines::Instance().StopOf(*this);
    isOpening = false;
    DropChestCustomLoot_NotInOrbs();
}

bool LootBundle::MayMerge() const {
    // A bearer fills its bundle again, so its loot doesn't stand in the way.
    return !HasLoot() || opensForMerge || Thing().Part<LootBearer>();
}

std::string LootBundle::Take() {
    // The bundle must not be empty here; callers check HasLoot() first.
    std::string name = std::move(PrefabLoot.front());
    PrefabLoot.erase(PrefabLoot.begin());
    return name;
}
Ref<DrawnObject> LootBundle::TryDrop_CheckFreeCells() {
    Thing().WakeUp();
    // What no sheet describes now lies there at a later start.
    while (HasLoot() && !MatchObjectDefinition::ContainsKey(PrefabLoot.front()))
        SavedThings::Keep({.prefabName = Take(), .position = Vec3(Thing().Position2D())});
    if (!HasLoot()) return {};
    // Room is checked before Take(), so a thing without a place is still the first in the bundle.
    if (Board::Current()->BoardTooFullFor(PrefabLoot.front())) {
        Toast::TellNoRoom();
        return {};
    }
    Ref<DrawnObject> dropped = DrawnObject::Create(Take());
    Drops::PositionTapSpawn(*dropped, Thing());
    return dropped;
}

int LootBundle::GetSellValueOfLoot() const {
    // Coins count with their Strength, other things with their selling price; a name without a
    // definition adds nothing.
    int coins = 0;
    for (const std::string& name : PrefabLoot)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(name))
            coins +=
                kind->HasCategory(CategoryID::Coins) ? int(kind->Strength) : kind->GetSellValue(Game::InAnEventArea());
    return coins;
}

bool LootBundle::DropChestCustomLoot_NotInOrbs() {
    DrawnObject& thing = Thing();
    const Ref<LootBearer> bearer = thing.Part<LootBearer>();
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    const bool isBox =
        kind.IsChest() || ZooChestDefinition::IsZooChest(kind.PrefabName) || ZooChestDefinition::IsAnimalBox(kind);
    const Ref<Component_OnTapBehavior> taps = thing.Part<Component_OnTapBehavior>();
    // A bearer decides alone whether the thing goes. Without one, boxes go, and so does a thing
    // whose tap behavior is used up.
    const bool goes = bearer ? bearer->IsUsedUp() : isBox || (taps && taps->IsUsedUp());
    while (HasLoot()) {
        // The last one is held back to take the thing's place. A chest with two things drops the
        // first on the board and becomes the second, if that can replace it.
        if (goes && Count() == 1 && MatchObjectDefinition::ContainsKey(PrefabLoot.front()) &&
            thing.IsCanReplaceWith(PrefabLoot.front()))
            break;
        // No thing came out, yet something is left: there is no room. If nothing is left, the rest
        // were names without a definition, and the emptying goes on.
        if (!TryDrop_CheckFreeCells() && HasLoot()) return false;
    }
    const std::string last = HasLoot() ? Take() : "";
    VibrateSystem::Haptic(HapticType::Selection);
    // Listeners and the bearer come before the thing is replaced or destroyed, as they still read
    // its kind and its place.
    OnEmptied->Raise(thing);
    if (bearer) bearer->LootTaken();
    if (!last.empty())
        thing.DestroyAndReplaceWith(last);
    else if (goes)
        thing.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    return true;
}

Ref<DrawnObject> LootBundle::CreateAndSwoopAndSetCustomLootBundle(const std::string& prefabName,
                                                                  WorldPoint creationPoint, const std::string& loot,
                                                                  bool isCloseOffset) {
    Ref<DrawnObject> made = DrawnObject::Create(prefabName);
    made->Add<LootBundle>().AddLoot(loot);
    // From afar it starts 4.5 above the point and swoops down to 1.25 above it; close to it, it
    // stands right on the point.
    made->SetRootPosition(isCloseOffset ? creationPoint : creationPoint + Vec2{0, 4.5f});
    ObjectAnim::PlayProgressionAppear(*made, 3);
    Effects::Play(ParticleSystemConfig::DupeWaitTo, made->Position2D());
    if (!isCloseOffset) made->SwoopOffGridTo(creationPoint + Vec2{0, 1.25f}, false, 0.2f);
    return made;
}

bool LootBundle::IsIn(const SaveData_DrawnObject& record) {
    return record.customLoot.has_value();
}
void LootBundle::FillRecord(SaveData_DrawnObject& record) const {
    // An empty bundle writes nothing, so IsIn() is false for that record.
    if (HasLoot()) record.customLoot = {PrefabLoot, originCount};
}
void LootBundle::ApplyRecord(SaveData_DrawnObject& record) {
    if (auto loot = std::exchange(record.customLoot, {})) {
        PrefabLoot = std::move(loot->lootPrefabNames);
        originCount = loot->originCount;
    }
}
