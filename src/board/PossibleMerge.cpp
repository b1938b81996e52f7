#include "board/PossibleMerge.h"
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include <cfloat>

namespace {
using Things = std::vector<Ref<DrawnObject>>;

// Equal things that hang together with this one, itself among them; without the one that the hand has taken away. None
// if one of them may not merge now.
Things GroupOf(DrawnObject& one, const DrawnObject* taken = nullptr) {
    Things group;
    std::set<int> visited;
    if (taken)
        for (const Ref<Cell>& cell : taken->GetMetaCell().Cells()) visited.insert(cell->XYID());
    one.GetMetaCell().FindAvailableMatchesFor_Recursive_NoReservation(*one.Definition(), group, one, visited);
    const auto mayMerge = [](const Ref<DrawnObject>& member) { return PossibleMerge::MayMerge(*member); };
    if (!std::ranges::all_of(group, mayMerge)) return {};
    return group;
}
// The nearest that adds to the group; else one of three or more that lie together already.
PossibleMerge BestFor(const Things& group, const Things& near) {
    PossibleMerge best;
    float least = FLT_MAX;
    for (const Ref<DrawnObject>& thing : near)
        for (const Ref<DrawnObject>& onto : group) {
            if (thing == onto || !thing->CanDrag() || !Contains(near, onto)) continue;
            const bool isInside = Contains(group, thing);
            const float way = (thing->Position2D() - onto->Position2D()).Length() + (isInside ? 1000.f : 0.f);
            if (way >= least) continue;
            Things partners = isInside ? GroupOf(*onto, thing.Get()) : group;
            if (partners.size() < 2) continue;
            least = way;
            best = {thing, onto, std::move(partners)};
        }
    return best;
}
} // namespace

bool PossibleMerge::MayMerge(const DrawnObject& thing) {
    if (!thing.IsRightMetaCell() || !thing.OnLivingLand() || thing.spawnReplaceEffect) return false;
    std::vector<Ref<ObjectPart>> parts;
    thing.GetObject().AllInChildren(parts);
    return std::ranges::all_of(parts, [](const Ref<ObjectPart>& part) { return part->MayMerge(); });
}
std::vector<PossibleMerge> PossibleMerge::FindAll(const std::function<bool(const DrawnObject&)>& inReach) {
    std::vector<PossibleMerge> found;
    for (const MatchObjectDefinition* kind : MatchObjectDefinition::GetMap()) {
        const Things& all = DrawnObject::GetDefObject(kind);
        if (all.size() < 3 || !kind->Matchable()) continue;
        Things near, seen;
        std::ranges::copy_if(all, std::back_inserter(near),
                             [&](const Ref<DrawnObject>& one) { return MayMerge(*one) && inReach(*one); });
        for (const Ref<DrawnObject>& one : near) {
            if (Contains(seen, one)) continue;
            const Things group = GroupOf(*one);
            seen.insert(seen.end(), group.begin(), group.end());
            if (group.size() < 2) continue;
            if (PossibleMerge best = BestFor(group, near); best.thing) found.push_back(std::move(best));
        }
    }
    return found;
}
