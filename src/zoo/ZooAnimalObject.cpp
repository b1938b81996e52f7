/*
 * Runs the hunger of an animal in the zoo and what a touch on it does. UpdateObject moves it
 * between the states, and Tapped feeds it or offers to send it to the pack. Changes of state go
 * through ChangeAnimalState, which keeps the shared count of the hungry and the bubble in step
 * with them. Feeding leads to Full, and from there the time in relax leads back to Idle.
 */
#include "zoo/ZooAnimalObject.h"
#include "board/DrawnObject.h"
#include "bubbles/ActionPopup.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/FlyTargets.h"
#include "ui/Toast.h"
#include "zoo/Component_ShowZooAnimalNeed.h"
#include "zoo/UISubPanel_ZooPackContainer.h"
#include "zoo/ZooSystem.h"

namespace {
constexpr float RelaxSeconds = 10;
PerLevel<int> hungry; // all that ask now
} // namespace

bool ZooAnimalObject::IsOf(const MatchObjectDefinition& kind) {
    return kind.HasCategory(CategoryID::zoopack) && kind.HasCategory(CategoryID::creature);
}
bool ZooAnimalObject::KeepsAwake() const {
    return Game::InAnZooArea() && Thing().Definition()->CanFeedInZoo && Thing().OnLivingLand();
}

// The count moves by the difference: Idle to RequireFood adds 1, RequireFood to Full takes 1 away,
// and the same state again adds 0. Removed goes through here too, so an animal that leaves while
// hungry isn't counted any longer. Full keeps the bubble, because Feed still shows the feeding in
// it.
void ZooAnimalObject::ChangeAnimalState(ZooAnimalStateID to) {
    *hungry += int(to == ZooAnimalStateID::RequireFood) - int(animalState == ZooAnimalStateID::RequireFood);
    animalState = to;
    if (to == ZooAnimalStateID::RequireFood)
        need = ThingMark::Hang<Component_ShowZooAnimalNeed>(Thing(), Thing());
    else if (to != ZooAnimalStateID::Full && need)
        std::exchange(need, nullptr)->Leave();
}

// Those that have eaten often wait a little longer.
bool ZooAnimalObject::MayAsk() const {
    // With 3 portions of food no more than 3 animals ask, however many there are.
    if (*hungry >= std::min(MaxShowTipCount, ZooSystem::FoodCount())) return false;
    // A draw must be above 1 for one that was never fed, and above 7 after three meals or more. It
    // is drawn again at each update, so this only stretches the wait.
    return ZooSystem::CanFeedAnimal(*Thing().Definition()) && !Component_WorldPopup::IsOver(Thing()) &&
           Random::Looks().Range(0, 10) > 1 + 2 * std::min(feedCount, 3);
}
void ZooAnimalObject::UpdateObject() {
    if (!KeepsAwake() || Game::IsSimulationPausedWithoutUI()) return;
    using enum ZooAnimalStateID;
    if (!Thing().Idle()) { // it goes somewhere, or merges
        if (animalState != None) ChangeAnimalState(None);
        return;
    }
    switch (animalState) {
    case None:
        return ChangeAnimalState(Idle);
    case Idle:
        if (MayAsk()) ChangeAnimalState(RequireFood);
        return;
    case RequireFood:
        if (!ZooSystem::CanFeedAnimal(*Thing().Definition())) ChangeAnimalState(Idle);
        return;
    case Full:
        if ((relax -= Time::Delta()) <= 0) ChangeAnimalState(Idle);
        return;
    }
}

bool ZooAnimalObject::IsAsking() const {
    return animalState == ZooAnimalStateID::RequireFood && need && need->IsThere();
}
bool ZooAnimalObject::Tapped() {
    if (!Game::InAnZooArea() || !Thing().Idle()) return false;
    const bool canRest =
        UISubPanel_ZooPackContainer::IsUIZooPackShow() || FlyTargets::Find(UISubPanel_ZooPackContainer::ButtonName);
    // A hungry animal whose bubble isn't there yet is fed only if it can't be sent to the pack.
    if (animalState == ZooAnimalStateID::RequireFood && (IsAsking() || !canRest)) {
        Feed();
        return true;
    }
    if (!canRest || (need && need->HasFeed())) return false;
    ActionPopup::Ask(Thing(), "WorldUI_ZooAnimalToPack",
                     {.title = Thing().Definition()->Name(),
                      .answers = {{.name = "btn_Send",
                                   .text = Say("zoo.pack.send"),
                                   .look = Look::Sky,
                                   .act = [self = Ref<ZooAnimalObject>(this)] {
                                       // The animal may be gone by the time the player answers.
                                       if (self) self->SendToPack();
                                   }}}});
    return true;
}
void ZooAnimalObject::Feed() {
    if (UISubPanel_ZooPackContainer::IsUIZooPackShow() || !ZooSystem::FeedAnimal(*Thing().Definition())) return;
    ++feedCount;
    relax = RelaxSeconds;
    ChangeAnimalState(ZooAnimalStateID::Full);
    need->ShowFeeding();
}
bool ZooAnimalObject::SendToPack() {
    DrawnObject& animal = Thing();
    if (!animal.Idle() || !animal.OnLivingLand()) return false;
    if (ZooSystem::IsPackFull()) Toast::ShowScreenFlyTip(Say("zoo.pack.full"));
    const std::string name = animal.GetPrefabName();
    // The pack takes it first; if it refuses, the animal stays on the board.
    if (!ZooSystem::AddAnimalToPack(name)) return false;
    UISubPanel_ZooPackContainer::ShowStored(name, animal.DrawnObjectPosition2D());
    animal.DestroyDrawnObject(DeathReasonID::ZooPack);
    return true;
}
