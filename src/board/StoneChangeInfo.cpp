/*
 * Moves stones to new places on the board as the config "stones" lists them, row by row. A row is
 * carried out only when exactly one such stone exists, stands at the stated old place and has a
 * usable new one. Whatever it displaces goes into the cells it left, or becomes a loot orb.
 */
#include "board/StoneChangeInfo.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/LootOrb.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Sheet.h"

void StoneChangeInfo::ChangeStoneAndItemPos() {
    const std::string list = Sheets::Config("stones");
    if (list.empty()) return;
    Guarded("ChangeStoneAndItemPos", [&] {
        for (const Json& row : Json::Parse(list).Items())
            StoneChangeInfo{
                row.GetString("stone"), {row.GetInt("x"), row.GetInt("y")}, {row.GetInt("toX"), row.GetInt("toY")}}
                .Change();
    });
}
void StoneChangeInfo::Change() const {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(stoneName);
    const auto places = kind ? Board::Current()->GetMetaCellsWithOccupantOfType(*kind) : std::vector<MetaCell>();
    if (places.size() > 1) Log::Error("同名的石头不止一个" + stoneName);
    if (places.size() != 1) return;
    const MetaCell before = places.front(), after(afterPos.x, afterPos.y, before.Width(), before.Height());
    // Already moved: running the list again changes nothing.
    if (before == after) return;
    if (IntVector2{before.X(), before.Y()} != beforePos) return Log::Error(stoneName + ":改石头位置与所给信息不符");
    if (!after || after.HasAnyDeadOrFog()) return;

    const auto put = [](DrawnObject& thing, const MetaCell& place) {
        thing.OccupyMetaCell(place);
        thing.SetRootPosition(place.Center());
    };
    const Ref<DrawnObject> stone = before.Anchor()->Occupant();
    std::vector<Ref<DrawnObject>> others = after.GetOccupants();
    // The places may overlap, and then the stone is among the occupants itself.
    std::erase(others, stone);
    for (const Ref<DrawnObject>& other : others) other->VacateMetaCell();
    put(*stone, after);
    for (const Ref<DrawnObject>& other : others) {
        // Looked up again for each thing, as the stone or an earlier one may have taken cells. A
        // 2x2 stone going from x 30 to 31 leaves only the two cells at x 30.
        std::vector<Ref<Cell>> left = before.Cells();
        std::erase_if(left, [](const Ref<Cell>& cell) { return cell->Occupied(); });
        if (other->Definition()->AreaInTiles() == 1 && !left.empty()) {
            put(*other, MetaCell(*left.front()));
            continue;
        }
        LootOrb::CreateFromInstance(*other);
        other->DestroyDrawnObject_Immediate();
    }
}
