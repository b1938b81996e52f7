/*
 * A tap on one piece of goods sweeps up all things on the board that IsReady accepts, not just
 * those of its own kind. OnClickPushPack groups them by prefab name and offers each group to the
 * Keepers; a group that none of them takes stays where it is. The taken ones are announced, sorted
 * by distance from the tapped thing, and given to FlyOff with growing waits. FlyOff leaves a
 * picture of its own in the scene, so the thing can be destroyed in the same call.
 */
#include "objects/Component_Makings.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "motion/FlyTargets.h"
#include "ui/AudioManager.h"
#include "ui/Toast.h"

namespace {
bool IsReady(const DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    // InstallTaps enters OnClickPushPack under this same spelling; changed in one place alone, the
    // two no longer match.
    return kind.TapBehavior && kind.TapBehavior->Event_CustomTapFunction == "CustomCall_PushPackgae" &&
           (!Game::InAnZooArea() || kind.HasCategory(CategoryID::zooproduct)) && thing.IsInLandToPlay() &&
           !thing.Dead() && thing.IsInASelectableState();
}

// It is counted already, and off the board. Its picture waits for its turn, and flies to where it is kept: from now on
// that one counts no further until the first arrives.
void FlyOff(const DrawnObject& thing, float wait, bool isHeard) {
    Object& shown = Scene::Instance().Create("Goods");
    shown.SetPosition(thing.GetObject().World().position);
    Picture& picture = shown.Add<Picture>();
    if (const Ref<Picture> look = thing.GetPicture()) {
        picture.name = look->name;
        picture.size = look->size;
        picture.offset = look->offset;
    }
    picture.tint.look = Tint::Look::Glow;
    const std::string button = Game::InAnZooArea() ? "btn_Zoo_Food" : "btn_Order";
    // The captures are made now, while the thing still exists: its place and name are copies, and
    // the hold on the button begins before the wait.
    Tweens::After(
        picture, wait,
        [=, &shown, hold = FlyTargets::Hold(button), at = thing.Position2D(), name = thing.GetPrefabName()] {
            const auto arrive = [isHeard] {
                if (isHeard) AudioManager::Play(AudioPlayID::GetResource);
            };
            Effects::Play(ParticleSystemConfig::DrawnObjectCreatePos, at);
            Scene::Instance().Destroy(shown);
            if (EffectManager::Fly(
                    {.icon = name, .to = button, .from = at, .way = EffectManager::Way::Leap, .onHit = arrive}) == 0)
                arrive();
        });
}
} // namespace

// The nearest ones go first.
void Component_Makings::OnClickPushPack(DrawnObject& tapped) {
    constexpr float wholeTime = 1.125f, longestStep = 0.075f;
    std::map<std::string, std::vector<Ref<DrawnObject>>> kinds;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (thing->OriginalDefinition() && IsReady(*thing)) kinds[thing->GetPrefabName()].push_back(thing);
    std::vector<std::pair<float, Ref<DrawnObject>>> gone;
    for (auto& [name, things] : kinds) {
        const int count = int(things.size());
        // The search stops at the first Keeper that says yes, so those entered later aren't asked
        // about this group.
        if (std::ranges::none_of(*Keepers, [&](const Keeper& takes) { return takes(name, count); })) continue;
        for (const Ref<DrawnObject>& thing : things)
            gone.push_back({(thing->Position2D() - tapped.Position2D()).Length(), thing});
        OnCollected->Raise(*things.front(), count);
        Toast::ShowFlyIconTip(things.front()->DrawnObjectPosition2D(), count, name, 0.2f);
    }
    std::ranges::sort(gone, {}, &std::pair<float, Ref<DrawnObject>>::first);
    // Ten things would get 0.1125 s each and are held to 0.075; thirty get 0.0375, so the last
    // leaves after about 1.09 s. The max keeps an empty list from dividing by zero.
    const float step = std::min(wholeTime / float(std::max<std::size_t>(1, gone.size())), longestStep);
    // A step of 0.075 gives 2, so every second one is heard; 0.0375 gives 4.
    const auto heard = std::size_t(std::ceil(0.14f / step)); // all of them would rattle
    for (std::size_t i = 0; i < gone.size(); ++i) {
        DrawnObject& thing = *gone[i].second;
        FlyOff(thing, step * float(i), i % heard == 0);
        thing.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    }
}
