// One thing in place of another: a site becomes its house, a chest its last treasure, a crop that of another season.
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "ui/AudioManager.h"

// Swaps a thing for a new one of another kind at the same place. WhyNotReplaceWith gives the
// reason against it, or an empty string if there is none; the two methods that take a name ask it
// before they use the definition. The work is done by the overload that takes a definition: it
// settles the place while the old thing still stands, creates the new one, destroys the old,
// places the new and then shows and rewards it.
std::string DrawnObject::WhyNotReplaceWith(const std::string& name) const {
    const std::string source = " source name :" + GetPrefabName();
    if (name.empty()) return "SwapWithDrop ObjectDefinitionMissing: We have no idea what this object is," + source;
    if (IsGone() || Dead() || InFog()) return "InvalidSwap: We are trying to swap a dead object: " + name + source;
    if (IsIcon()) return "InvalidSwap: We don't support swapping TapVisualiser objects: " + name + source;
    if (!MatchObjectDefinition::ContainsKey(name))
        return "ObjectDefinitionMissing: We are trying to swap temp without having the original definition: " + name +
               source;
    return {};
}
bool DrawnObject::IsCanReplaceWith(const std::string& name) const {
    const std::string problem = WhyNotReplaceWith(name);
    if (!problem.empty()) Log::Error(problem);
    // The definition is read only when there is no problem, because an unknown name has none. A
    // different size gives false without a log entry.
    return problem.empty() && definition->IsSameSize(*MatchObjectDefinition::GetDefinition(name));
}

Ref<DrawnObject> DrawnObject::DestroyAndReplaceWith(const std::string& name) {
    std::string problem = WhyNotReplaceWith(name);
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
    // Here the size must be the same, while the overload below also accepts a smaller kind.
    if (problem.empty() && !definition->IsSameSize(*kind))
        problem = "DestroyAndReplaceWith  source name :" + GetPrefabName();
    if (problem.empty()) return DestroyAndReplaceWith(*kind);
    Log::Error(problem);
    return {};
}

Ref<DrawnObject> DrawnObject::DestroyAndReplaceWith(const MatchObjectDefinition& kind, bool isEarned) {
    if (IsGone()) return {};
    // Each side is compared by itself: 2 by 1 can't replace 1 by 2, though both cover two cells.
    if (kind.WidthInTiles > definition->WidthInTiles || kind.HeightInTiles > definition->HeightInTiles) {
        Log::Error("A drawn object (" + definition->EnglishName() +
                   ") is trying to replace is trying to replace itself with one that has a larger grid footprint in at "
                   "least one dimension (" +
                   kind.EnglishName() + ")");
        return {};
    }
    // One on its way to a cell is replaced at its target, not at the cell it left.
    const bool isMoving = state == MatchStateID::SwoopingToCell || state == MatchStateID::JumpToCell;
    const WorldPoint at = Position2D();
    // In the hand it may hang beyond the land.
    MetaCell place = isMoving && targetMetaCell.IsLand() ? targetMetaCell : metaCell;
    // A smaller kind gets a place of its own size around the old centre, or around the position if
    // there was no place.
    if (place.Width() != kind.WidthInTiles || place.Height() != kind.HeightInTiles)
        place = Board::Current()->GetMetaCell_CenteredOn(place ? place.Center() : at, kind.WidthInTiles,
                                                         kind.HeightInTiles);

    const Ref<DrawnObject> made = Create(kind.PrefabName);
    // What it shrinks away from grows in; a chest just is its treasure now.
    const bool slowly = !definition->IsChest() && !definition->IsBoostWR();
    const bool silently = IsTemporary();
    spawnReplaceEffect = slowly;
    // The old one goes before the place is tested below, or it could itself be what occupies it.
    DestroyDrawnObject(DeathReasonID::Replaced);

    // A kind that needs no cell appears exactly where the old one was.
    if (!kind.RequiresCellPlacement) place = {};
    made->SetRootPosition(place ? place.Center() : at);
    if (place && !place.Occupied())
        made->OccupyMetaCell(place);
    else if (kind.RequiresCellPlacement)
        Drops::SwoopDropToFreeMetaCell(*made);
    // Placing it may already have ended it, and then there is nothing to show or reward.
    if (made->IsGone()) return {};
    if (slowly)
        made->GrowIn();
    else
        ObjectAnim::PlayNewObjectAppear(*made);
    // A temporary thing gets neither sound nor rewards, even if earned.
    if (silently) return made;
    // It may run after this method has returned, so it holds the thing itself rather than the
    // local reference, and reads the position only then.
    const auto celebrate = [&thing = *made, slowly, isEarned] {
        const WorldPoint there = thing.Position2D();
        if (!AudioManager::PlaySound(thing.definition->SfxUniqueAppearByMatching))
            AudioManager::Play(AudioPlayID::GetAdvance, there);
        if (!isEarned) return;
        if (slowly) Effects::Play("MergeRays", there + Vec2{0, 0.5f});
        Effects::Play(ParticleSystemConfig::MatchEffect, there, float(thing.definition->WidthInTiles));
        Effects::Play(ParticleSystemConfig::DrawnObjectCreatePos, there, 1, &thing.Root());
    };
    if (slowly)
        Tweens::After(*made, GrowthWait, celebrate);
    else
        celebrate();
    if (isEarned) made->GiveCreateRewards(); // at once, so that they are saved with it
    return made;
}

// While spawnReplaceEffect is set, TryClaimForMatch refuses the thing, so no merge takes it half
// grown. The flag falls only when the tween ends, after both wait and growth.
void DrawnObject::GrowIn(float wait, float seconds, Ease ease) {
    spawnReplaceEffect = true;
    GetObject().SetScale(0);
    Tweens::New(*this).Wait(wait).Append(GetObject(), seconds, ScaleTo(RestingScale()), ease).OnEnd([this] {
        spawnReplaceEffect = false;
    });
}
