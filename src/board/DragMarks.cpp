/*
 * Shows what a dragged thing could do: footprints on the land for its partners and its target, and
 * a bubble that tells what a merge would give. Show hangs both under the dragged thing's root, and
 * from then on they read its partners and target afresh whenever they are drawn. The mover's
 * verdict on the target comes in through ShowWhetherTargetIsRight. Footprints are baked pictures,
 * so pulsing changes just the alpha they are drawn with.
 */
#include "board/DragMarks.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Canvas.h"
#include "engine/drawing/Raster.h"
#include "engine/Screen.h"
#include "engine/widgets/Brush.h"
#include "ui/Skin.h"
#include "ui/VibrateSystem.h"
#include <numbers>

namespace {
// Their pictures are told apart by the share of blue.
constexpr Colour partnerColour = Rgb(0xFFF3A0), lastColour = Rgb(0xFFC53C), wrongColour = Rgb(0xE8402E);

// The outline of so many cells with round corners, from its centre; a cell's diamond is as wide and high as given.
std::vector<Vec2> FootprintOutline(int width, int height, Vec2 cell) {
    // Both are in cells. For a 1x1 footprint the corner arcs are centred 0.25 from the middle, and
    // the shape reaches 0.45, just inside the cell's edge.
    constexpr float inset = 0.05f, radius = 0.2f;
    std::vector<Vec2> points;
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= 4; ++step) {
            // Four quarter circles of five points each follow one another round the shape, so
            // neighbouring points can be joined by straight lines.
            const float angle = (float(corner) + float(step) / 4) * std::numbers::pi_v<float> / 2;
            const float side = corner == 0 || corner == 3 ? 1.f : -1.f, up = corner < 2 ? 1.f : -1.f;
            const float x = side * (float(width) / 2 - inset - radius) + radius * std::cos(angle);
            const float y = up * (float(height) / 2 - inset - radius) + radius * std::sin(angle);
            // Turns the square grid into the board's diamonds: x runs right and up, y left and up.
            // The minus is there because picture rows count downwards.
            points.push_back({(x - y) * cell.x / 2, -(x + y) * cell.y / 2});
        }
    return points;
}
} // namespace

void DragMarks::DrawFootprint(Canvas& canvas, const MatchObjectDefinition& kind, WorldPoint at, Colour colour,
                              float alpha) {
    DrawFootprint(canvas, kind.WidthInTiles, kind.HeightInTiles, at, colour, alpha);
}
void DragMarks::DrawFootprint(Canvas& canvas, int width, int height, WorldPoint at, Colour colour, float alpha) {
    const Vec2 cell = Vec2{Board::TileW, Board::TileH} * View::PixelsPerUnit();
    // Half the size of the diamond's bounding box: a 2x1 footprint reaches three quarters of a
    // tile's width to each side.
    const Vec2 extents = cell * (float(width + height) / 4);
    const PixelPoint centre = View::ToPixels(at);
    // Skips footprints wholly outside the canvas before a picture is asked for.
    if (centre.x + extents.x < 0 || centre.y + extents.y < 0 || centre.x - extents.x > float(canvas.Width()) ||
        centre.y - extents.y > float(canvas.Height()))
        return;
    // Size and blue are all that tell the pictures apart, so a new colour needs a blue of its own.
    // Alpha isn't part of the key because it is applied when drawing.
    const std::string key =
        "mark " + std::to_string(width) + "x" + std::to_string(height) + " " + std::to_string(int(colour.b * 255));
    const auto paint = [=](Raster& raster) {
        auto points = FootprintOutline(width, height, cell);
        for (Vec2& p : points) p += {float(raster.Width()) / 2, float(raster.Height()) / 2};
        raster.Draw(Figure::Polygon(points), colour.Faded(0.38f));
        // The outline is made of thin strokes from point to point; the modulo joins the last one
        // to the first.
        for (std::size_t i = 0; i < points.size(); ++i)
            raster.Draw(Figure::Polygon({points[i], points[(i + 1) % points.size()]}).Grown(cell.y * 0.025f), colour);
    };
    canvas.DrawBaked(key, {centre, extents}, paint, alpha);
}
float DragMarks::Pulse(double begun) {
    constexpr double Down = 0.3; // seconds, and as many up again
    // Starts at full strength, is down to 0.5 after 0.3 seconds and back at 1 after 0.6.
    return float(0.75 + 0.25 * std::cos((Time::Softly() - begun) / Down * std::numbers::pi));
}

DragMarks& DragMarks::Show(DrawnObject& dragged) {
    Object& object = dragged.Root().AddChild("Highlight");
    object.Add<MergeBubble>(dragged);
    VibrateSystem::Haptic(HapticType::Selection);
    return object.Add<DragMarks>(dragged);
}

void DragMarks::ShowWhetherTargetIsRight(bool to) {
    // The verdict is kept for Draw, which colours the footprint, while the thing itself is tinted
    // here at once.
    isRight = to;
    if (isRight)
        dragged->FillClear();
    else
        dragged->FillColor(wrongColour, 0.7f);
}
void DragMarks::Draw(Canvas& canvas) {
    if (!dragged->Definition() || !dragged->RequiresCellPlacement()) return;
    const auto& partners = dragged->MatchPartners();
    const bool canMerge = dragged->Definition()->Matchable() || dragged->OriginalDefinition()->IsBoostCR();
    // Others of its kind elsewhere on usable land are marked faintly. Present partners are left
    // out, since they get the pulsing mark below.
    if (dragged->Definition()->Matchable())
        for (const auto& other : DrawnObject::GetDefObject(dragged->Definition()))
            if (other != dragged && !other->InFog() && !other->Isolated() && !other->Dead() &&
                !Contains(partners, other))
                DrawFootprint(canvas, *other->Definition(), other->Position2D(), partnerColour, 0.35f);
    for (const auto& partner : partners)
        DrawFootprint(canvas, *partner->Definition(), partner->Position2D(), partnerColour, Pulse(begun));
    if (MasterObjectMover::IsDraggingOverBasket()) return; // it has no place on the land there
    const MetaCell& target = dragged->TargetMetaCell();
    // Without a target the mark follows the thing itself. A wrong place is shown steadily in
    // wrongColour; a right one pulses if the thing can merge and is steady in lastColour if it
    // can't.
    DrawFootprint(canvas, *dragged->Definition(), target ? target.Center() : dragged->Position2D(),
                  !isRight   ? wrongColour
                  : canMerge ? Colour()
                             : lastColour,
                  isRight && canMerge ? Pulse(begun) : 1);
}
Bounds DragMarks::WorldBounds() const {
    // Marks can lie anywhere on the board, so bounds around the dragged thing alone would be too
    // small.
    return Board::Current()->GetBounds();
}

void MergeBubble::Draw(Canvas& canvas) {
    const MatchObjectDefinition* kind = dragged->Definition();
    // The dragged thing counts as well, so two partners make the three that the bubble needs.
    const int inputs = int(dragged->MatchPartners().size()) + 1;
    if (inputs < 3 || !kind) return;
    const std::string comes = dragged->ComingOutput();
    if (comes.empty()) return;
    const int outputs = DrawnObject::TallyMergeOutputs(inputs).outputs;

    // The layout below is in interface units, with x counted from the left edge; unit turns them
    // into pixels of this canvas. The bubble is wider when a number has to follow the result.
    const float unit = float(canvas.Height()) / Screen::UIHeight;
    const float width = outputs > 1 ? 282 : 232, height = 98, left = -width / 2;
    const Brush brush(canvas, Middle(Vec2{width, height} * unit), {unit, unit}, 1, 0);
    brush.Box(Skin::Style(Look::Bubble), {width, height});
    const auto text = [&](const std::string& words, float x, float size, Colour colour) {
        brush.Text(words, {left + x, 4}, Skin::Dark(size, TextStyle::Align::Centre, colour));
    };
    brush.Icon(kind->PrefabName, {left + 52, 4}, 80);
    text("×" + std::to_string(inputs), 104, Skin::Body, Skin::Ink);
    text("›", 134, 44, Rgb(0xD9954F));
    brush.Icon(comes, {left + 182, 6}, 90);
    if (outputs > 1) text("×" + std::to_string(outputs), 246, Skin::Body, Skin::Ink);
}
// Above the thing; where the screen ends there, beside it, on the side with more room.
PixelPoint MergeBubble::Middle(Vec2 size) const {
    constexpr float above = 1.75f, beside = 1.1f, edge = 12;
    const Screen& screen = Screen::Instance();
    const PixelPoint thing = View::ToPixels(dragged->DrawnObjectPosition2D());
    const float unit = View::PixelsPerUnit(), room = float(screen.width) - size.x / 2 - edge;
    // Pixels count upwards here. On a screen 1080 high, with 100 pixels to the unit and a bubble
    // 98 high, highest is 1019, so a thing above 795 gets its bubble beside it.
    const float highest = float(screen.height) - size.y / 2 - edge, wished = thing.y + above * unit + size.y / 2;
    if (wished <= highest) return {std::clamp(thing.x, size.x / 2 + edge, room), wished};
    // A thing in the left half gets the bubble on its right, and the other way round. The height
    // is still held below the upper edge.
    const float side = thing.x < float(screen.width) / 2 ? 1.f : -1.f;
    return {thing.x + side * (size.x / 2 + beside * unit), std::min(thing.y + beside * unit, highest)};
}
Bounds MergeBubble::WorldBounds() const {
    // Reaches well beyond the thing, because the bubble is drawn above or beside it.
    return {dragged->DrawnObjectPosition2D(), {6, 4}};
}
