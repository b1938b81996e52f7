#include "objects/Component_Makings.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "motion/Effects.h"
#include "ui/AudioManager.h"
#include "ui/Toast.h"

namespace {
bool IsReady(const DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    return kind.TapBehavior && kind.TapBehavior->Event_CustomTapFunction == "CustomCall_PushPackgae" &&
           (!Game::InAnZooArea() || kind.HasCategory(CategoryID::zooproduct)) && thing.IsInLandToPlay() &&
           !thing.Dead() && thing.IsInASelectableState();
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
        if (std::ranges::none_of(*Keepers, [&](const Keeper& takes) { return takes(name, count); })) continue;
        for (const Ref<DrawnObject>& thing : things)
            gone.push_back({(thing->Position2D() - tapped.Position2D()).Length(), thing});
        OnCollected->Raise(*things.front(), count);
        Toast::ShowFlyIconTip(things.front()->DrawnObjectPosition2D(), count, name, 0.2f);
    }
    std::ranges::sort(gone, {}, &std::pair<float, Ref<DrawnObject>>::first);
    const float step = std::min(wholeTime / float(std::max<std::size_t>(1, gone.size())), longestStep);
    for (std::size_t i = 0; i < gone.size(); ++i) {
        DrawnObject& thing = *gone[i].second;
        const WorldPoint at = thing.Position2D();
        Tweens::New().Wait(step * float(i)).Call([at] {
            Effects::Play("SwordSpinYellow", at);
            AudioManager::Play(AudioPlayID::GetResource, at);
        });
        thing.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    }
}
