/*
 * Finds places on the current board for newly made objects and sets them moving there. The calls
 * that start from an object look for room near its present position and hand the place to
 * MoveDropToMetaCell, which takes the cells first and starts the motion after. Objects that need
 * no cells go to a plain world point. An empty place turns the object into a loot orb, except for
 * food orders, which report failure instead.
 */
#include "board/Drops.h"
#include "board/Board.h"
#include "board/InputManager.h"
#include "board/LootOrb.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "motion/Effects.h"
#include "ui/AudioManager.h"
#include "ui/GuiManager.h"
#include "ui/Toast.h"

Ref<DrawnObject> Drops::TryDrop_CheckFreeCells(const LootTable& table) {
    // The name is kept because room has to be checked for the very prefab that gets created; a
    // second roll could give another one.
    const std::string name = table.DropPrefab();
    if (name.empty()) return {};
    if (!Board::Current()->BoardTooFullFor(name)) return DrawnObject::Create(name);
    Toast::TellNoRoom();
    return {};
}

void Drops::PositionTapSpawn(DrawnObject& spawned, const DrawnObject& owner) {
    // This comes first: the search for a free place starts at the object's own position, and so
    // does its jump.
    spawned.SetRootPosition(owner.DrawnObjectPosition2D());
    FlyDropToFreeMetaCell(spawned);
    const bool event = Game::InAnEventArea() || Game::InAnNpcEventArea();
    Effects::Play(event ? ParticleSystemConfig::DropStarBurst2D_Event : ParticleSystemConfig::DropStarBurst2D,
                  spawned.Position2D(), 1, &spawned.Root());
    // The position is copied now, since the owner may be gone when the sound plays 0.2 seconds
    // later.
    Tweens::After(spawned, 0.2f, [at = owner.Position2D()] { AudioManager::Play(AudioPlayID::SpawnResource, at); });
}

void Drops::MoveDropToFreeMetaCell(DrawnObject& object, Move move, bool allowStickyCells) {
    const Board& board = *Board::Current();
    if (object.RequiresCellPlacement()) {
        const MatchObjectDefinition& size = *object.Definition();
        return MoveDropToMetaCell(object,
                                  board.GetEmptyMetaCellNear(object.Position2D(), size.WidthInTiles, size.HeightInTiles,
                                                             {.allowStickyCells = allowStickyCells}),
                                  move);
    }
    const WorldPoint place = board.GetEmptyWorldPointNear(object.Position2D());
    // Things off the grid know two ways here: Swoop glides, while Jump and Fly both put them there
    // at once.
    if (move == Move::Swoop)
        object.SwoopOffGridTo(place);
    else
        object.SetRootPosition(place);
}

void Drops::MoveDropToMetaCell(DrawnObject& object, const MetaCell& place, Move move) {
    if (!object.RequiresCellPlacement()) return;
    if (!place) {
        // The orb is made from the object, so the object can be destroyed only afterwards.
        LootOrb::CreateFromInstance(object);
        return object.DestroyDrawnObject_Immediate();
    }
    object.OccupyMetaCell(place);
    if (move == Move::Swoop) object.TrySwitchToSwooping();
    if (move == Move::Jump) object.SetRootPosition(place.Center());
    if (move == Move::Fly) object.TrySwitchToJumping();
}

void Drops::SwoopDropToMetaCell(DrawnObject& object, const MetaCell& place, WorldPoint from) {
    object.SetRootPosition(from);
    if (object.RequiresCellPlacement())
        MoveDropToMetaCell(object, place, Move::Swoop);
    else
        object.SwoopOffGridTo(place.Center());
}

bool Drops::OrderFoodDropToFreeMetaCell(const DrawnObject& npc, DrawnObject& food, int minIndex, int maxIndex) {
    const MetaCell& house = npc.GetMetaCell();
    const auto getPlaces = [&](int from, int to) {
        std::vector<MetaCell> places;
        for (const Ref<Cell>& cell :
             Board::Current()->GetCellWithinMinIndexAndMaxIndex(house.X(), house.Y(), from, to)) {
            const MetaCell place(cell->XIndex(), cell->YIndex(), food.Definition()->WidthInTiles,
                                 food.Definition()->HeightInTiles);
            if (place && place.CanBeOccupiedBy(food)) places.push_back(place);
        }
        return places;
    };
    const auto isHidden = [](const MetaCell& place) {
        return !GuiManager::IsSeen(place.Center()) ||
               InputManager::GetObjectUnderScreenPoint(View::ToPixels(place.Center())); // a house stands before it
    };
    std::vector<MetaCell> places = getPlaces(minIndex, maxIndex);
    // Who taps his house looks there: where none of them is in sight, the dish goes right beside it.
    if (GuiManager::IsWorldPositionInScreen(npc.Position2D()) || !std::ranges::all_of(places, isHidden)) {
        std::erase_if(places, isHidden);
        if (places.empty()) {
            // Cells from the house out to minIndex are the second choice, and hidden ones are
            // dropped there too. If that leaves nothing, the order fails.
            places = getPlaces(0, minIndex);
            std::erase_if(places, isHidden);
        }
    }
    // One of those next to him: further away nobody would look for what he asked for.
    const auto away = [&](const MetaCell& place) {
        // The larger of the two offsets, so a diagonal step counts as one: 3 across and 2 up is 3
        // away.
        return std::max(std::abs(place.X() - house.X()), std::abs(place.Y() - house.Y()));
    };
    // The least distance is worked out once in the capture, because erase_if moves elements about
    // under the iterator. With distances 2, 3 and 2, both twos stay for the random pick.
    if (const auto nearest = std::ranges::min_element(places, {}, away); nearest != places.end())
        std::erase_if(places, [&, least = away(*nearest)](const MetaCell& place) { return away(place) > least; });
    const MetaCell place = RandomUtil::RandomElement(places);
    if (place) MoveDropToMetaCell(food, place, Move::Fly);
    return bool(place);
}
