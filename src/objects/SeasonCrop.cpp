/*
 * Greys young season crops that are out of season and exchanges them at a tap. SeasonCropChange
 * looks up the name that the season asks for; as long as that name is kept, the crop is tinted,
 * may bear a mark and answers taps. The first tap also sets off those that become the same crop,
 * each after a short wait, through the same Tapped.
 */
#include "objects/SeasonCrop.h"
#include "definitions/Extensions.h"
#include "definitions/SeasonProductManager.h"
#include "engine/Sequence.h"
#include "motion/Effects.h"
#include "objects/ThingMark.h"
#include "ui/VibrateSystem.h"

bool SeasonCrop::IsOf(const MatchObjectDefinition& kind) {
    return Extensions::IsSeasonProduct(&kind) && kind.ChainPosition <= 3;
}

void SeasonCrop::SeasonCropChange() {
    const std::string& name = Thing().OriginalDefinition()->PrefabName;
    inSeason = SeasonProductManager::FindCurSeasonChangePrefabName(name);
    if (inSeason == name) inSeason.clear();
    Thing().RefreshLook();
    Thing().WakeUp();
}
std::string SeasonCrop::Crop() const {
    const auto* kind = MatchObjectDefinition::GetDefinition(inSeason);
    return kind ? kind->ChainLocID() : "";
}
void SeasonCrop::Tinge(Tint& tint) const {
    if (!IsGrey()) return;
    tint.grey = 1;
    tint.light = 0.15f;
}
void SeasonCrop::UpdateObject() {
    LootMark::Show(mark, Thing(), Thing().IsRightMetaCell() && Thing().OnLivingLand() ? inSeason : "");
}

namespace {
PerRun<bool> isWokenByAnother;
} // namespace
// What becomes the same crop wakes with it, seeds and plants, the nearest first.
bool SeasonCrop::Tapped() {
    if (!IsGrey()) return false;
    constexpr float apart = 0.06f, longest = 1.2f;
    std::vector<Ref<SeasonCrop>> others;
    // Only the crop that the player touched gathers others. Those it wakes run Tapped with the
    // flag set; otherwise each of them would schedule the rest again.
    if (!*isWokenByAnother)
        for (const Ref<SeasonCrop>& crop : DrawnObject::GetAllParts<SeasonCrop>())
            if (!(crop == this) && crop->Thing().OnLivingLand() && crop->Crop() == Crop()) others.push_back(crop);
    std::ranges::sort(others, {}, [at = Thing().Position2D()](const Ref<SeasonCrop>& crop) {
        return (crop->Thing().Position2D() - at).Length();
    });
    // The waits grow as 0.06, 0.12, 0.18 seconds; from the twentieth crop on all go at 1.2.
    float wait = 0;
    for (const Ref<SeasonCrop>& crop : others)
        Tweens::After(*crop, wait = std::min(wait + apart, longest), [crop] {
            *isWokenByAnother = true;
            Guarded("SeasonCrop.Tapped", [&] { crop->Tapped(); });
            *isWokenByAnother = false;
        });
    // Read before the exchange, which destroys this thing: the effect plays where it stood.
    const WorldPoint at = Thing().Position2D();
    if (Thing().IsCanReplaceWith(inSeason) &&
        Thing().DestroyAndReplaceWith(*MatchObjectDefinition::GetDefinition(inSeason), false)) {
        Effects::Play(ParticleSystemConfig::CurrencyTounched, at);
        VibrateSystem::Haptic(HapticType::Selection);
    }
    return true;
}
