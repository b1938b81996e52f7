// The board tidies itself: things of a chain that lie about are gathered around one of them, to be merged by hand.
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Terms.h"
#include "ui/Toast.h"
#include <set>

namespace {
using Group = std::vector<Ref<DrawnObject>>;

// Where they belong to each other: the chain, else the first category, else their kind if there are many.
std::string GroupOf(const MatchObjectDefinition& kind, std::size_t count) {
    const bool movable = kind.AreaInTiles() == 1 && kind.Draggable && kind.Selectable && kind.RequiresCellPlacement;
    if (!movable || kind.HasCategory(CategoryID::Dragons)) return {};
    if (!kind.locKey_Chain.empty()) return kind.locKey_Chain;
    if (!kind.Categories.empty()) return kind.Categories.front();
    return count >= 5 ? kind.PrefabName : "";
}
// What is in the hand or on its way somewhere is left alone.
bool MayBeSorted(const DrawnObject& thing) {
    const Ref<Cell> anchor = thing.GetMetaCell().Anchor();
    return anchor && !anchor->isSticky && !anchor->Isolated() && thing.Idle() && !thing.Selected() &&
           thing.IsInASelectableState();
}
// They lie side by side already: who tidies twice finds everything where it was.
bool LieTogether(const Group& kind) {
    std::set<const DrawnObject*> apart;
    for (const Ref<DrawnObject>& thing : kind) apart.insert(&*thing);
    Group reached{kind.front()};
    apart.erase(&*kind.front());
    for (std::size_t i = 0; i < reached.size(); ++i)
        for (const Ref<Cell>& beside : reached[i]->GetMetaCell().Anchor()->Neighbours())
            if (beside && beside->Occupant() && apart.erase(&*beside->Occupant()))
                reached.push_back(beside->Occupant());
    return apart.empty();
}
std::vector<Group> Groups() {
    std::map<const MatchObjectDefinition*, Group> kinds;
    std::vector<const MatchObjectDefinition*> order;
    // The first of a group stays: what the player sees leads, or all of it would vanish from his screen.
    Group things = DrawnObject::GetCellObjectList();
    std::ranges::stable_sort(things, {}, [middle = View::Instance().centre](const Ref<DrawnObject>& thing) {
        return (thing->Position2D() - middle).Length();
    });
    for (const Ref<DrawnObject>& thing : things) {
        Group& kind = kinds[thing->Definition()];
        if (kind.empty()) order.push_back(thing->Definition());
        kind.push_back(thing);
    }
    std::vector<Group> groups;
    std::map<std::string, std::size_t> places;
    for (const MatchObjectDefinition* kind : order) {
        const std::string name = GroupOf(*kind, kinds[kind].size());
        if (kinds[kind].size() < 2 || name.empty()) continue;
        std::erase_if(kinds[kind], [](const Ref<DrawnObject>& thing) { return !MayBeSorted(*thing); });
        if (!kinds[kind].empty() && LieTogether(kinds[kind])) continue;
        for (const Ref<DrawnObject>& thing : kinds[kind]) {
            const auto place = places.emplace(name, groups.size()).first->second;
            if (place == groups.size()) groups.emplace_back();
            groups[place].push_back(thing);
        }
    }
    std::erase_if(groups, [](const Group& group) { return group.size() < 2; });
    return groups;
}

bool HasRoomAround(const Cell& cell) {
    return Board::Current()
               ->GetMetaCellRing(MetaCell(cell), 1, 1, 1, {.allowOverlapOfCenter = false, .allowStickyCells = false})
               .size() > 3;
}
// Somewhere the others find room beside it.
void GiveRoom(DrawnObject& leader) {
    if (HasRoomAround(*leader.GetMetaCell().Anchor())) return;
    std::vector<Ref<Cell>> roomy = Board::Current()->EmptyLivingCells();
    std::erase_if(roomy, [](const Ref<Cell>& cell) { return cell->isSticky || !HasRoomAround(*cell); });
    if (roomy.empty()) return;
    const Ref<Cell> cell = *std::ranges::min_element(roomy, {}, [at = leader.Position2D()](const Ref<Cell>& one) {
        return (MetaCell(*one).Center() - at).Length();
    });
    leader.OccupyMetaCell(MetaCell(*cell));
    leader.SetToAutoSortState(leader.GetMetaCell());
}
// Each beside those that are there already, the last first.
void Gather(const Group& group) {
    GiveRoom(*group.front());
    const MetaCell target = group.front()->GetMetaCell();
    std::vector<MetaCell> gathered{target};
    for (const Ref<DrawnObject>& thing : std::span(group).subspan(1)) {
        MetaCell place;
        for (std::size_t i = gathered.size(); i > 0 && !place; --i)
            for (const Ref<Cell>& beside : gathered[i - 1].Anchor()->Neighbours())
                if (!place && beside && beside->EmptyAndAlive() && !beside->isSticky) place = MetaCell(*beside);
        if (!place) continue;
        thing->OccupyMetaCell(place);
        thing->SetToAutoSortState(target);
        gathered.push_back(place);
    }
}

PerLevel<double> sortingUntil;
Routine SortThings() {
    const std::vector<Group> groups = Groups();
    *DrawnObject::autoSorting = true;
    const auto guarded = [](auto&& call) { Guarded("DrawnObjectAutoSort", call); };
    const auto forEach = [&](std::size_t first, auto call) {
        for (const Group& group : groups)
            for (const Ref<DrawnObject>& thing : std::span(group).subspan(first)) guarded([&] { call(*thing); });
    };
    forEach(1, [](DrawnObject& thing) { thing.VacateMetaCell(); });
    for (const Group& group : groups) guarded([&] { Gather(group); });
    // Whatever found no place in its group, or was forgotten as something went wrong.
    forEach(0, [](DrawnObject& thing) {
        if (!thing.GetMetaCell()) Drops::JumpDropToFreeMetaCell(thing);
    });
    co_await Until{[] { return Time::Now() >= *sortingUntil; }};
    *DrawnObject::autoSorting = false;
}
} // namespace

void Board::DrawnObjectAutoSort() {
    Toast::ShowUIFloatingText(Say("UI/MergeAssist/Tips2"), UILayer::PopupFront);
    *sortingUntil = Time::Now() + 0.5;
    if (!*DrawnObject::autoSorting) StartRoutine(SortThings());
}
