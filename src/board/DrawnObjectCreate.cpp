// How things come into being, and where they are put.
#include "board/Board.h"
#include "board/CollectVFX.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "board/LootOrb.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Parcel.h"
#include "engine/Screen.h"
#include "motion/BaseAnimTween.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "motion/SkeletonAnimator.h"

namespace {
// Turns a prefab name into a thing with its definition, hit points, picture and parts, and gives
// it a first place. CreateWithoutParts does the ground work, Create adds the parts on top, and the
// placing functions go through Create once they have settled whether there is room. Where there is
// none, they leave a loot orb or nothing and return an empty Ref, so a caller has to test the
// result. Icons leave out the parts.
bool IsNeighbour(const MatchObjectDefinition& kind) {
    return kind.IsUnique && kind.HasCategory(CategoryID::character);
}
constexpr std::string_view Butterflies[] = {"Fly_Butterfly", "lv_product_zoo"};
} // namespace

Ref<DrawnObject> DrawnObject::Create(const std::string& prefabName) {
    const Ref<DrawnObject> made = CreateWithoutParts(prefabName);
    // The parts come after the definition, the HP and the picture are set, so a part that wakes
    // finds these in place.
    for (const ObjectParts::Entry* entry : ObjectParts::Of(*made->originalDefinition)) made->AddPart(*entry);
    return made;
}
Ref<DrawnObject> DrawnObject::CreateWithoutParts(const std::string& prefabName) {
    if (prefabName.empty()) Log::Error("Tried to create drawnObject with null prefab!");
    const MatchObjectDefinition& kind = Parcel::KindOf(prefabName);
    const Ref<Board> board = Board::Current();
    Ref<DrawnObject> made;
    // The component is added inside the callback and handed out through made. With no current
    // board, MakeNest gets a null parent.
    Scene::Instance().Instantiate([&]() -> Object& {
        Object& object = MakeNest(kind.PrefabName, board ? &board->GetObject() : nullptr);
        made = object.Add<DrawnObject>();
        return object;
    });
    made->SetDefinition(&kind);
    made->HP = kind.StartingHP;
    // KindOf may answer with a kind of another name. The name asked for is kept, and
    // IsExistsOrComes counts this thing as standing for it.
    if (kind.PrefabName != prefabName) made->unknownName = prefabName;
    made->AddLook();
    return made;
}

ObjectPart& DrawnObject::AddPart(const ObjectParts::Entry& entry) {
    // One part for each place: a living part is returned untouched and the new entry is ignored,
    // while a destroyed one is replaced. The reference is to the slot in the map, so the callback
    // below fills it directly.
    Ref<ObjectPart>& part = parts[entry.place];
    if (part && !part->Destroyed()) return *part;
    // It wakes when it knows its thing.
    Scene::Instance().Instantiate([&]() -> Object& {
        part = entry.make(GetObject());
        part->thing = *this;
        part->name = entry.name;
        return GetObject();
    });
    // Register lists the parts that are there when it runs. One that comes later must enter
    // itself, and one that comes earlier must not, or it would be listed twice.
    if (registered) PartsAt(entry.place).push_back(part);
    WakeUp();
    return *part;
}

void DrawnObject::AddLook() {
    if (!definition) return;
    Picture& picture = GetObject().Add<Picture>();
    // It fills nearly the whole width of its cells, and stands on their middle.
    picture.name = definition->PrefabName;
    // The longer side decides: a thing of 2 by 1 tiles gets 0.97 * 2 = 1.94 tile widths, and the
    // offset below is then about 0.42 of a tile width.
    picture.size = 0.97f * Board::TileW * float(std::max(definition->WidthInTiles, definition->HeightInTiles));
    picture.offset = {0, 0.215f * picture.size};
    picture.shadow = true;
    SetPicture(picture);
    // What lives moves.
    if (IsNeighbour(*definition) || definition->HasCategory(CategoryID::creature))
        GetObject().Add<Component_SkeletonAnimator>(Skeleton::Find(IsNeighbour(*definition) ? "neighbour" : "animal"));
    if (Contains(Butterflies, definition->PrefabName))
        GetObject().Add<Component_SkeletonAnimator>(Skeleton::Find("butterfly"));
    if (!definition->RequiresCellPlacement) // it hangs in the air
        GetObject().Add<Component_BaseAnimTween>(
            IdleMotion{.lift = 0.1f, .bob = {0, 0.08f}, .bobSeconds = 1.6f, .sway = 2, .swaySeconds = 2.3f});
    if (definition->CollectVFX) GetObject().Add<Component_CollectVFX>();
}

// An empty result means an unknown name, no room, or a forced orb. The orb itself is made only if
// the wish allows it, so forcing without allowing gives nothing at all.
Ref<DrawnObject> DrawnObject::CreateInFreeCell(const std::string& prefabName, const FreeCell& wish) {
    const MatchObjectDefinition* definition = MatchObjectDefinition::GetDefinition(prefabName);
    if (!definition) {
        Log::Error("CreateInFreeCell matchObjectDefinition == null " + prefabName);
        return {};
    }
    const Board& board = *Board::Current();
    const WorldPoint from = wish.near.value_or(View::Instance().centre);
    MetaCell place;
    // What needs no cell skips the search and keeps an empty place, which leads it to the random
    // position further down.
    if (definition->RequiresCellPlacement) place = board.GetHollowbyEmptyMetaCellByMatchDefinition(*definition, from);
    if (wish.forceLootOrb || (definition->RequiresCellPlacement && !place)) {
        if (wish.allowLootOrb) LootOrb::Create(prefabName);
        return {};
    }
    Ref<DrawnObject> made = Create(prefabName);
    if (place) {
        // It starts at the wished point and owns its cells before it glides, so a later search
        // doesn't give them to something else.
        made->SetRootPosition(from);
        made->OccupyMetaCell(place);
        made->TrySwitchToSwooping();
    } else {
        const Ref<Cell> cell = board.GetRandomLivingCell(true);
        made->SetRootPosition(cell ? cell->Center() : Board::Level_Home_Spring_Position);
    }
    ObjectAnim::PlayNewObjectAppear(*made);
    if (!wish.particles.empty()) Effects::Play(wish.particles, made->Position2D(), 1, &made->Root());
    if (wish.shakeCameraVerticalImpact) Tween::ShakeCamera_VerticalImpact();
    return made;
}

Ref<DrawnObject> DrawnObject::CreateAtPointAndSwoopToFreeCell(const std::string& prefabName, WorldPoint at) {
    const MatchObjectDefinition* definition = MatchObjectDefinition::GetDefinition(prefabName);
    if (!definition) {
        Log::Error("Trying to create a null prefab, MatchObjectDefinition.TryGetValue error.");
        return {};
    }
    // Asked before anything is made, so a full board costs only an orb and no half-placed thing
    // has to be removed.
    if (Board::Current()->BoardTooFullFor(definition)) {
        LootOrb::Create(prefabName);
        return {};
    }
    Ref<DrawnObject> made = Create(prefabName);
    made->SetRootPosition(at);
    if (IsNeighbour(*definition))
        made->GrowIn(0.2f, 0.8f, OutBack);
    else
        ObjectAnim::PlayNewObjectAppear(*made);
    Effects::Play(ParticleSystemConfig::MatchMagicBuffBlue2, at,
                  std::max(definition->WidthInTiles, definition->HeightInTiles), &made->LocalPositionAnimTarget());
    Drops::SwoopDropToFreeMetaCell(*made);
    // The swoop can end the thing. The merge takes an empty result as "not on the board" and then
    // grants the creation rewards itself.
    return made->IsGone() ? Ref<DrawnObject>() : made;
}

Ref<DrawnObject> DrawnObject::TryDrop_CheckFreeCells(const std::string& prefabName, const DrawnObject& npc) {
    const MatchObjectDefinition* definition = MatchObjectDefinition::GetDefinition(prefabName);
    // No orb and no message here: the caller learns from the empty result that nothing was
    // dropped.
    if (!definition || Board::Current()->BoardTooFullFor(definition)) return {};
    Ref<DrawnObject> made = Create(prefabName);
    made->SetRootPosition(npc.Position2D());
    if (!Drops::OrderFoodDropToFreeMetaCell(npc, *made, 3, 7)) Drops::FlyDropToFreeMetaCell(*made);
    return made;
}

Ref<DrawnObject> DrawnObject::CreateIcon_ForInWorld(const std::string& prefabName, std::optional<WorldPoint> at) {
    // Without parts nothing of the thing's behaviour runs, and the Icon state set next keeps it
    // from being selected.
    Ref<DrawnObject> icon = CreateWithoutParts(prefabName);
    icon->state = MatchStateID::Icon;
    if (icon->GetPicture()) icon->GetPicture()->shadow = false;
    if (at) icon->SetRootPosition(*at);
    return icon;
}
