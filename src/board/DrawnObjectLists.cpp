// Where the things of the board are found: by number, by kind, by category.
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/Rewards.h"
#include "engine/Random.h"
#include "persistence/ObjectRecord.h"

namespace {
using List = std::vector<Ref<DrawnObject>>;

// Indexes the things of a level by number, kind and category, and their parts by place. Register
// enters a thing and its parts, Deregister takes them out, and the registered flag keeps either
// from running twice in a row. The lookups read these same lists: some give a copy, others a
// reference to the live list, which changes as things come and go. Whoever destroys things while
// walking a live list must copy it first.
struct Lists {
    struct Kind {
        const MatchObjectDefinition* definition;
        List objects;
    };
    // A deque, because byDefinition points at its elements: adding at the end leaves them where
    // they are, while a growing vector would move them.
    std::deque<Kind> kinds; // in the order in which they first appeared
    std::unordered_map<const MatchObjectDefinition*, Kind*> byDefinition;
    std::unordered_map<std::string, List> byCategory;
    std::unordered_map<std::uint64_t, Ref<DrawnObject>> byGuid;
    std::unordered_map<int, std::vector<Ref<ObjectPart>>> parts;

    // For writing only, as it creates the entry of a kind not met before. Lookups use find and so
    // leave no empty kinds behind.
    List& Of(const MatchObjectDefinition* definition) {
        Kind*& kind = byDefinition[definition];
        if (!kind) kind = &kinds.emplace_back(Kind{definition, {}});
        return kind->objects;
    }
};
// From the back: what came last tends to go first.
template <class T> void Forget(std::vector<Ref<T>>& list, const T& gone) {
    // The index is tested before it is lowered: with three entries it runs 2, 1, 0 and stops
    // without wrapping below zero. A thing that isn't listed is passed over silently.
    for (std::size_t i = list.size(); i-- > 0;)
        if (list[i] == &gone) return void(list.erase(list.begin() + std::ptrdiff_t(i)));
}

PerLevel<Lists> lists;
// Returned by reference when a lookup finds nothing, so it has to outlive the call.
const List none;
} // namespace

void DrawnObject::TakeNewGuid() {
    guid = (*s_guidCounter)++;
}
// A number from a record stays, unless another thing has it.
void DrawnObject::EnterGuid() {
    // The counter is first moved past the thing's own number. With guid 12 and the counter at 5 it
    // becomes 13; if 12 is taken, the thing gets 13 and the counter goes to 14. Zero means no
    // number yet and is never given out.
    auto& byGuid = lists->byGuid;
    *s_guidCounter = std::max(*s_guidCounter, guid + 1);
    while (guid == 0 || byGuid.contains(guid)) TakeNewGuid();
    byGuid.emplace(guid, *this);
}

void DrawnObject::Register() {
    if (!std::exchange(registered, true)) {
        EnterGuid();
        // Must run while the definition is still the original one, since Deregister searches under
        // originalDefinition.
        lists->Of(definition).push_back(*this);
        for (const std::string& category : definition->Categories) lists->byCategory[category].push_back(*this);
        for (const auto& [place, part] : parts) PartsAt(place).push_back(part);
    }
}
void DrawnObject::Deregister() {
    if (!std::exchange(registered, false)) return;
    // The wildcard is listed as what it was made.
    lists->byGuid.erase(guid);
    Forget(lists->Of(originalDefinition), *this);
    for (const std::string& category : originalDefinition->Categories) Forget(lists->byCategory[category], *this);
    // A slot may be empty, as AddPart makes it before the part exists.
    for (const auto& [place, part] : parts)
        if (part) Forget(PartsAt(place), *part);
}
// A place not used before gets an empty list, so callers can add to the result directly.
std::vector<Ref<ObjectPart>>& DrawnObject::PartsAt(int place) {
    return lists->parts[place];
}

Ref<DrawnObject> DrawnObject::TryGetFromGuidMap(std::uint64_t guid) {
    const auto found = lists->byGuid.find(guid);
    return found != lists->byGuid.end() ? found->second : Ref<DrawnObject>();
}
std::vector<Ref<DrawnObject>> DrawnObject::GetAllDrawnObjects() {
    // A copy, ordered by when each kind first appeared and then by registration, so the caller may
    // destroy things while walking it.
    List all;
    for (const auto& kind : lists->kinds) all.insert(all.end(), kind.objects.begin(), kind.objects.end());
    return all;
}
std::vector<Ref<DrawnObject>> DrawnObject::GetCellObjectList() {
    List all = GetAllDrawnObjects();
    std::erase_if(all, [](const auto& o) { return !o->RequiresCellPlacement() || !o->metaCell; });
    return all;
}
const List& DrawnObject::GetDefObject(const MatchObjectDefinition* definition) {
    const auto found = lists->byDefinition.find(definition);
    return found != lists->byDefinition.end() ? found->second->objects : none;
}
const List& DrawnObject::GetDefObject(const std::string& prefabName) {
    // An unknown name gives a null definition, which has no entry and so ends in the empty list.
    return GetDefObject(MatchObjectDefinition::GetDefinition(prefabName));
}
const List& DrawnObject::GetCategoryObjects(const std::string& category) {
    const auto found = lists->byCategory.find(category);
    return found != lists->byCategory.end() ? found->second : none;
}
// Wider than being on the board: it also counts what waits to be restored, what stands in under
// another name, what a running merge will produce, and what is owed to the current area.
bool DrawnObject::IsExistsOrComes(const std::string& prefabName) {
    const auto& waiting = Board::NotRestored();
    if (IsExists(prefabName) || Contains(waiting, prefabName, &SaveData_DrawnObject::prefabName)) return true;
    const auto isMerging = [](const auto& object) { return object->State() == MatchStateID::Matching; };
    const auto standsForIt = [&](const auto& object) { return object->unknownName == prefabName; };
    for (const auto& [kind, objects] : lists->kinds) {
        if (std::ranges::any_of(objects, standsForIt)) return true;
        if (const MatchRecipe* recipe = kind->MatchRecipe(); recipe && recipe->GetOutputName() == prefabName)
            if (std::ranges::any_of(objects, isMerging)) return true;
    }
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(Rewards::CurrentArea());
    return Contains(owed, prefabName, &BundleItem::PrefabName);
}
bool DrawnObject::IsUnique(const std::string& prefabName) {
    const MatchObjectDefinition* definition = MatchObjectDefinition::GetDefinition(prefabName);
    return definition && definition->IsUnique;
}
void DrawnObject::DestroyDrawnObjectListsElement(const std::string& prefabName, DeathReasonID reason) {
    // Walks a copy, because destroying a thing can remove it from the list being read.
    for (const auto& object : List(GetDefObject(prefabName))) object->DestroyDrawnObject(reason);
}

Ref<DrawnObject> DrawnObject::GetSceneObjTopLevelByBranchID(const std::string& chain) {
    const auto& steps = DiscoveryChain::GetChainListByKeyChain(chain);
    // From the last step of the chain down. If the last has only fogged things and the one before
    // it has two usable ones, one of those two is picked at random.
    for (std::size_t i = steps.size(); i-- > 0;) {
        List usable = GetDefObject(steps[i]);
        std::erase_if(usable, [](const auto& o) { return o->InFog() || o->Isolated() || o->Dead(); });
        if (!usable.empty()) return Random::Play().Pick(usable);
    }
    return {};
}
