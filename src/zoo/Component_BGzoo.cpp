/*
 * Puts the fixed pictures around the zoo: Lay hangs one component under the board, and its Awake
 * reads their places from the scene sheet and adds a picture for each.
 */
#include "zoo/Component_BGzoo.h"
#include "board/Board.h"
#include "definitions/Sheet.h"
#include "engine/Drawable.h"
#include "foundation/Game.h"

namespace {
// A finger passes through.
struct Scenery : Picture {
    bool Touched(WorldPoint) const override { return false; }
};
} // namespace

void Component_BGzoo::Lay() {
    if (Game::InAnZooArea()) Board::Current()->GetObject().AddChild("BGzoo").Add<Component_BGzoo>();
}
void Component_BGzoo::Awake() {
    for (const Sheets::File& file : Sheets::Read("scene", false)) {
        const Json& places = file.rows["zoodkVectors"]; // in cells
        // The row's position in the sheet picks the piece, so both lists must keep the same order.
        // The shorter one decides: with three places the fourth piece is left out.
        for (std::size_t i = 0; i < std::min(places.Items().size(), std::size(ZooLevelPreafbNames)); ++i) {
            const auto cell = [&](std::size_t axis) { return ConvertExtensions::Float(places[i][axis].ToText()); };
            const WorldPoint at = Board::MapGridToWorld({cell(0), cell(1)});
            const Piece& piece = ZooLevelPreafbNames[i];
            Scenery& picture = GetObject().AddChild(piece.name).Add<Scenery>();
            picture.name = piece.name;
            picture.size = piece.cells * Board::TileW;
            // The third coordinate repeats y, so it follows how far up the map the piece stands.
            picture.GetObject().SetPosition(Vec3(at, at.y));
        }
    }
}
