/*
 * Looks at the thing's own state first, then asks the parts that AllInChildren finds, where one
 * refusal is enough.
 */
#include "board/PossibleMerge.h"
#include "board/DrawnObject.h"

bool PossibleMerge::MayMerge(const DrawnObject& thing) {
    if (!thing.IsRightMetaCell() || !thing.OnLivingLand() || thing.spawnReplaceEffect) return false;
    std::vector<Ref<ObjectPart>> parts;
    thing.GetObject().AllInChildren(parts);
    return std::ranges::all_of(parts, [](const Ref<ObjectPart>& part) { return part->MayMerge(); });
}
