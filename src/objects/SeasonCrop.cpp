#include "objects/SeasonCrop.h"
#include "definitions/Extensions.h"
#include "definitions/SeasonProductManager.h"
#include "motion/Effects.h"
#include "objects/ThingMark.h"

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
void SeasonCrop::Tinge(Tint& tint) const {
    if (!IsGrey()) return;
    tint.grey = 1;
    tint.light = 0.15f;
}
void SeasonCrop::UpdateObject() {
    LootMark::Show(mark, Thing(), Thing().IsRightMetaCell() && Thing().OnLivingLand() ? inSeason : "");
}

bool SeasonCrop::Tapped() {
    if (!IsGrey()) return false;
    const WorldPoint at = Thing().Position2D();
    if (Thing().IsCanReplaceWith(inSeason) &&
        Thing().DestroyAndReplaceWith(*MatchObjectDefinition::GetDefinition(inSeason), false))
        Effects::Play("MagicCenterGlowYellow", at);
    return true;
}
