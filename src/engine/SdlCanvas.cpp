/*
 * Records what is drawn as strokes and paints just the tiles of the screen that changed. The Draw
 * methods look up a baked picture on the shelf by a key and add a stroke for it through Put; one
 * that isn't painted yet is noted in waiting. Show completes those, compares the tile sums with
 * the last frame's, paints the differences, hands them to the window and empties the list. Scenes
 * are groups of strokes baked into one bitmap, for which the stroke list is borrowed for a while;
 * they last as long as each frame uses them.
 */
#include "engine/SdlCanvas.h"
#include "engine/drawing/Box.h"
#include "engine/drawing/Ink.h"
#include "engine/drawing/Looks.h"
#include "engine/Quiet.h"
#include "engine/Studio.h"
#include <malloc.h>
#include <numbers>
#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

namespace {
constexpr int Tile = 16; // pixels of a part of the screen that is painted anew when something in it changed

std::uint8_t Byte(float share) {
    // Adding a half rounds to the nearest step: 0.5 gives 127.5 and so 128.
    return std::uint8_t(std::clamp(share, 0.f, 1.f) * 255 + 0.5f);
}
template <class T> void Append(std::string& key, const T& value) {
    // The raw bytes go into the key. A type such as a string would put in its address and not its
    // text.
    static_assert(std::is_trivially_copyable_v<T>);
    key.append(reinterpret_cast<const char*>(&value), sizeof value);
}
// A picture that flashes gets a few colours, not one for each frame.
Tint InSteps(Tint tint) {
    // Steps of a twelfth: 0.30 and 0.35 both become 4/12 and share one baked picture.
    for (float* part : {&tint.grey, &tint.light, &tint.hue, &tint.amount}) *part = std::round(*part * 12) / 12;
    // Without an amount the colour is dropped, so that such tints don't get a key for each colour.
    if (tint.amount == 0) tint.colour = {};
    return tint;
}
// The result depends on the order of the values, so two overlapping strokes that change places
// give their tiles another sum.
std::uint64_t Mixed(std::uint64_t sum, std::uint64_t value) {
    sum = (sum ^ value) * 0x9E3779B97F4A7C15;
    return sum ^ sum >> 29;
}
std::uint64_t Sum(const Stroke& s) {
    const auto pair = [](auto a, auto b) {
        return std::uint64_t(std::bit_cast<std::uint32_t>(a)) << 32 | std::bit_cast<std::uint32_t>(b);
    };
    // The picture counts by its number, so whatever changes a picture's pixels has to give it a
    // new one; otherwise its tiles are not painted again.
    std::uint64_t sum =
        Mixed(s.number, std::uint64_t(s.colour) << 16 | std::uint64_t(s.alpha) << 8 | std::uint64_t(s.kind));
    for (const PixelArea& a : {s.area, s.clip}) sum = Mixed(Mixed(sum, pair(a.left, a.top)), pair(a.right, a.bottom));
    if (s.kind == Stroke::Kind::Bent) sum = Mixed(sum, std::bit_cast<std::uint32_t>(s.bend));
    if (s.kind == Stroke::Kind::Mapped) {
        const Mapping& m = s.mapping;
        sum = Mixed(Mixed(sum, pair(m.startX, m.startY)), pair(m.acrossX, m.acrossY));
    }
    return sum;
}

} // namespace

SdlCanvas::SdlCanvas(int width, int height, ToWindow toWindow) : shelf(crew, !toWindow), toWindow(std::move(toWindow)) {
    // Much comes and goes in each frame. To get its memory from the system each time takes longer than to use it.
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    // Blocks under 16 MB now come from the heap, and its free end isn't given back by itself until
    // it passes 64 MB.
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    Resize(width, height);
}

// Strokes, scenes and tile sums are measured in pixels of the old size, so they go with it. A side
// of 0 still gets a bitmap one pixel wide.
void SdlCanvas::Resize(int width, int height) {
    if (screen.width == width && screen.height == height) return;
    screen = Bitmap(std::max(1, width), std::max(1, height));
    clips = {Whole()};
    strokes.clear();
    scenes.clear();
    tiles.clear();
}

// The screen is cut into tiles. Each has a sum of all strokes that touch it, in their order: where it is the same as in
// the last frame, the tile looks the same.
std::vector<PixelArea> SdlCanvas::Changes() {
    // Rounded up, so that a part of a tile at the edge counts too: a width of 1000 gives 63 tiles,
    // the last one 8 pixels wide.
    const int across = (screen.width + Tile - 1) / Tile, down = (screen.height + Tile - 1) / Tile;
    // Sums begin at 1, while tiles without a past are filled with 0 below. So after a clear even a
    // tile that no stroke touches counts as changed.
    std::vector<std::uint64_t> sums(std::size_t(across) * std::size_t(down), 1);
    for (const Stroke& s : strokes) {
        const PixelArea seen = s.area.Inside(s.clip);
        if (seen.Empty()) continue;
        const std::uint64_t sum = Sum(s);
        // Right and bottom lie just outside the area, hence the minus 1: an area from 0 to 16
        // touches tile 0 alone.
        for (int y = seen.top / Tile; y <= (seen.bottom - 1) / Tile; ++y)
            for (int x = seen.left / Tile; x <= (seen.right - 1) / Tile; ++x) {
                std::uint64_t& tile = sums[std::size_t(y * across + x)];
                tile = Mixed(tile, sum);
            }
    }
    tiles.resize(sums.size(), 0);
    // Runs of changed tiles, joined with an equal run above.
    std::vector<PixelArea> changes;
    for (int y = 0; y < down; ++y)
        for (int x = 0; x < across; ++x) {
            const auto changed = [&](int i) {
                return sums[std::size_t(y * across + i)] != tiles[std::size_t(y * across + i)];
            };
            if (!changed(x)) continue;
            const int from = x;
            while (x + 1 < across && changed(x + 1)) ++x;
            const PixelArea run = PixelArea{from * Tile, y * Tile, (x + 1) * Tile, (y + 1) * Tile}.Inside(Whole());
            // If tiles 2 and 3 changed in rows 0 and 1, the first row gives an area from 32, 0 to
            // 64, 16, and the second merely lowers its bottom to 32. Each tile falls into one
            // area, so areas don't overlap.
            const auto above = std::ranges::find_if(changes, [&](const PixelArea& a) {
                return a.left == run.left && a.right == run.right && a.bottom == run.top;
            });
            if (above != changes.end())
                above->bottom = run.bottom;
            else
                changes.push_back(run);
        }
    tiles = std::move(sums);
    return changes;
}

// What was drawn, on a bitmap that lies at this place of the screen. Strips of a large area are painted side by side.
void SdlCanvas::PaintOn(Bitmap& bitmap, const PixelArea& place, const std::vector<PixelArea>& areas) {
    constexpr int Large = 128 * 1024; // pixels; for less the crew isn't worth waking
    int pixels = 0;
    for (const PixelArea& area : areas) pixels += area.Width() * area.Height();
    const bool isShared = pixels >= Large && Quiet::Seconds() < Quiet::Soft; // together it is quicker, and costs more
    std::vector<PixelArea> strips;
    // Shared strips are 32 pixels high: an area from 0 to 80 gives 0 to 32, 32 to 64 and 64 to 80.
    // Otherwise an area stays in one piece.
    for (const PixelArea& area : areas)
        for (int top = area.top, height = isShared ? 2 * Tile : area.Height(); top < area.bottom; top += height)
            strips.push_back({area.left, top, area.right, std::min(top + height, area.bottom)});
    // Strips and strokes are in pixels of the screen; the corner of place tells which of them is
    // the bitmap's first.
    const auto paint = [&](std::size_t i) { Paint(bitmap, place.left, place.top, strips[i], strokes); };
    if (isShared)
        crew.Share(strips.size(), paint);
    else
        for (std::size_t i = 0; i < strips.size(); ++i) paint(i);
}

bool SdlCanvas::Show(bool lost) {
    // Without old sums each tile differs, so the whole screen is painted and handed over again.
    if (lost) tiles.clear();
    // Has to come before Changes: strokes of pictures that were not ready get their true area
    // here, and the sums are taken from it.
    PaintWaiting();
    const std::vector<PixelArea> changes = Changes();
    PaintOn(screen, Whole(), changes);
    if (toWindow && !changes.empty()) toWindow(screen, changes);
    Studio::Current()->ReportMissing();
    shelf.EndFrame();
    // The mark is taken back from each scene in passing. One that isn't drawn again by the next
    // Show is erased there.
    for (auto scene = scenes.begin(); scene != scenes.end();)
        scene = std::exchange(scene->second.used, false) ? std::next(scene) : scenes.erase(scene);
    strokes.clear();
    clips = {Whole()};
    Tidy();
    return !changes.empty();
}

// Between the pictures that stay, the heap has more and more holes. They go back to the system while the player only
// looks on, or sees nothing but that something loads: it takes as long as a frame or two.
void SdlCanvas::Tidy() {
    constexpr double LooksOn = 6;                   // seconds
    constexpr int Seldom = 1800, WhileLoading = 40; // frames
    ++untidied;
    // hasTime holds for a single call, even if too few frames have passed. With it 40 frames since
    // the last tidying are enough; without it there must be 1800, and six quiet seconds.
    const bool isTime =
        std::exchange(hasTime, false) ? untidied >= WhileLoading : untidied >= Seldom && Quiet::Seconds() >= LooksOn;
    if (!isTime) return;
    untidied = 0;
    malloc_trim(0);
}

bool SdlCanvas::Save(const std::string& file) const {
    // The surface borrows the screen's pixels, four bytes each, and SDL doesn't free them with it.
    // That is why the const can be cast away: saving just reads.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(screen.pixels.data()), screen.width,
                                           screen.height, 32, screen.width * 4, SDL_PIXELFORMAT_XRGB8888);
    const bool saved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
    if (!saved) Log::Error(file + " can't be written: " + SDL_GetError());
    // SDL accepts null here, so a surface that couldn't be made needs no branch.
    SDL_FreeSurface(surface);
    return saved;
}

// Bounds count upwards, rows of the bitmap downwards: at a height of 720 a top of 700 becomes row
// 20. Each edge is rounded by itself, not the size, so two areas that share an edge meet without a
// gap.
PixelArea SdlCanvas::Pixels(Bounds area) const {
    const auto height = float(screen.height);
    return {int(std::lround(area.Left())), int(std::lround(height - area.Top())), int(std::lround(area.Right())),
            int(std::lround(height - area.Bottom()))};
}
// Compares a square around the centre with the present clip. It may say yes to something that just
// misses, so callers pass a generous reach.
bool SdlCanvas::Sees(Vec2 centre, float reach) const {
    const PixelArea& clip = clips.back();
    return centre.x + reach > float(clip.left) && centre.x - reach < float(clip.right) &&
           centre.y + reach > float(clip.top) && centre.y - reach < float(clip.bottom);
}

Stroke SdlCanvas::Placed(const Bitmap& picture, std::uint64_t number, Vec2 pivot, const Pose& pose) {
    const auto& [at, scale, angle, alpha, clip, bend, side, margin, box] = pose;
    Stroke s;
    s.picture = &picture;
    s.number = number;
    s.alpha = Byte(alpha);
    s.clip = clip;
    // Neither scaled nor turned, the picture is copied pixel by pixel, so its corner is rounded to
    // a whole pixel.
    if (scale == Vec2{1, 1} && angle == 0) {
        s.kind = Stroke::Kind::Plain;
        const int left = int(std::lround(at.x - pivot.x)), top = int(std::lround(at.y - pivot.y));
        s.area = {left, top, left + picture.width, top + picture.height};
        if (bend == 0) return s;
        s.kind = Stroke::Kind::Bent;
        s.bend = bend;
        // Room for the sideways shift: a bend of 2.5 widens the area by 4 pixels on both sides.
        const int room = int(std::ceil(std::abs(bend))) + 1;
        s.area.left -= room;
        s.area.right += room;
        return s;
    }
    s.kind = Stroke::Kind::Mapped;
    const float turn = angle * std::numbers::pi_v<float> / 180, sine = std::sin(turn), cosine = std::cos(turn);
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (int corner = 0; corner < 4; ++corner) {
        const float x = ((corner & 1 ? float(picture.width) : 0) - pivot.x) * scale.x;
        const float y = ((corner & 2 ? float(picture.height) : 0) - pivot.y) * scale.y;
        // As y runs downwards, an angle of 90 takes a point on the right, (1, 0), to (0, -1)
        // above: positive angles turn anticlockwise on the screen.
        const Vec2 place = at + Vec2{x * cosine + y * sine, y * cosine - x * sine};
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    // Rounded outwards, so that pixels which the picture covers in part are painted too.
    s.area = {int(std::floor(low.x)), int(std::floor(low.y)), int(std::ceil(high.x)), int(std::ceil(high.y))};
    Mapping& m = s.mapping;
    // The way back, from a pixel of the screen to a place in the picture: at scale 2 and no turn,
    // one step to the right moves 0.5 in the picture. It divides by the scale, so Put and
    // DrawTogether turn away a scale of 0 beforehand.
    m = {0, 0, cosine / scale.x, sine / scale.y, -sine / scale.x, cosine / scale.y};
    // The start is the picture's place for the screen's pixel 0, 0, chosen so that the point at
    // falls on the pivot.
    m.startX = pivot.x - at.x * m.acrossX - at.y * m.downX;
    m.startY = pivot.y - at.x * m.acrossY - at.y * m.downY;
    return s;
}
Stroke SdlCanvas::Placed(const Shelf::Kept& kept, const Pose& pose) {
    if (!pose.box.Empty()) return PlacedBox(kept, pose);
    // The pivot is the middle of the picture before its empty borders were cut: 40 wide with 6
    // columns gone on the left, it lies at 14 in the bitmap.
    const Vec2 pivot{float(kept.width) / 2 - float(kept.left), float(kept.height) / 2 - float(kept.top)};
    Pose here = pose;
    // Moves the middle so that the edge inside the margin lies on the point. Aligned left, with a
    // width of 100 and a margin of 4, it goes 46 to the right.
    here.at.x -= pose.side * (float(kept.width) / 2 - pose.margin) * pose.scale.x;
    return Placed(kept.bitmap, kept.number, pivot, here);
}
Stroke SdlCanvas::PlacedBox(const Shelf::Kept& kept, const Pose& pose) {
    Stroke s;
    s.kind = Stroke::Kind::Boxed;
    s.picture = &kept.bitmap;
    s.number = kept.number;
    s.alpha = Byte(pose.alpha);
    s.clip = pose.clip;
    // The picture may have lost empty borders.
    const int margin = int(pose.margin), right = kept.width - kept.left - kept.bitmap.width,
              bottom = kept.height - kept.top - kept.bitmap.height;
    // The box grows by its margin and shrinks by the borders that were cut: a left of 100 with a
    // margin of 8 and 3 lost columns starts at 95.
    s.area = {pose.box.left - margin + kept.left, pose.box.top - margin + kept.top, pose.box.right + margin - right,
              pose.box.bottom + margin - bottom};
    s.edgeX = kept.bitmap.width / 2;
    s.edgeY = kept.bitmap.height / 2;
    return s;
}
void SdlCanvas::Put(const Shelf::Kept& kept, Pose pose) {
    // Besides being invisible, a scale of 0 has no way back for the mapping.
    if (pose.scale.x == 0 || pose.scale.y == 0 || pose.alpha <= 0) return;
    pose.clip = clips.back();
    // A width of 0 means not painted yet. The stroke is added all the same, to keep its place in
    // the order, and is remembered by index because the list may move as it grows.
    if (kept.width == 0) waiting.push_back({strokes.size(), &kept, pose});
    strokes.push_back(Placed(kept, pose));
}
// What is seen for the first time is painted together, on all cores.
void SdlCanvas::PaintWaiting() {
    shelf.Finish();
    // Pivot and area were worked out from a width of 0, so they are worked out again. The indices
    // fit the list they were taken from, which is why strokes and waiting are exchanged together
    // wherever they are borrowed.
    for (const Waiting& w : waiting) strokes[w.stroke] = Placed(*w.kept, w.pose);
    waiting.clear();
}

void SdlCanvas::DrawPicture(const std::string& name, PixelPoint centre, float size, const Tint& wanted, float alpha,
                            float angle, bool flipped, Vec2 stretch, float bend) {
    const Tint tint = InSteps(wanted);
    const Vec2 at = Down(centre);
    const int side = int(std::lround(size));
    // The reach is the whole size, where half the diagonal, about 0.71 of it, would cover any
    // angle.
    if (side < 1 || !Sees(at, size * std::max({1.f, std::abs(stretch.x), std::abs(stretch.y)}))) return;
    key = name;
    if (tint != Tint{}) Append(key, tint);
    // Mirroring is baked in, so the flipped picture needs a key of its own.
    if (flipped) key += "\2";
    const Shelf::Kept& kept = shelf.Get(key, side, side, Shelf::When::Later, [&]() -> Shelf::Paint {
        if (!Studio::Current()->Pictures().All().contains(name)) Log::Error("There is no picture called " + name);
        // This may run after the call has returned, so name and tint are copies.
        return [studio = Studio::Current(), art = &Studio::Current()->Pictures(), name, tint, flipped](int size, int) {
            const Raster made = WithLook(*art->Paint(name, size), tint);
            return flipped ? made.Mirrored() : made;
        };
    });
    // The shelf may lend another size than the one wanted; 60 wanted and 48 lent gives a scale of
    // 1.25.
    const float scale = float(side) / float(kept.askedWidth);
    Put(kept, {at, stretch * scale, angle, alpha, {}, bend});
}

void SdlCanvas::DrawGroundShadow(const std::string& name, PixelPoint centre, float size, float alpha) {
    const Vec2 at = Down(centre);
    const int side = int(std::lround(size));
    // Twice the size, as the shadow's middle is moved half a side to the right and an eighth down.
    if (side < 1 || !Sees(at, size * 2)) return;
    key = name;
    key += "\1";
    const Colour colour = Studio::Current()->groundShadow;
    // With the colour in the key, a new shadow colour gets pictures of its own instead of the old
    // ones.
    Append(key, colour);
    const Shelf::Kept& kept = shelf.Get(key, side, side, Shelf::When::Later, [&]() -> Shelf::Paint {
        return [studio = Studio::Current(), art = &Studio::Current()->Pictures(), name, colour](int size, int) {
            return GroundShadow(*art->Paint(name, size), colour);
        };
    });
    const float scale = float(side) / float(kept.askedWidth);
    Put(kept, {at + Vec2{float(side) / 2, float(side) / 8}, {scale, scale}, 0, alpha});
}

// While something grows or shrinks, its texts are those of a size nearby.
void SdlCanvas::DrawText(std::string_view text, PixelPoint at, const TextStyle& style, float alpha, float angle,
                         Vec2 stretch) {
    constexpr float Near = 1.3f;
    // Takes each byte of the text to be as wide as the letters are high, and two more for rim and
    // drop.
    if (text.empty() || style.size < 1 || !Sees(Down(at), style.size * float(text.size() + 2))) return;
    const auto& studio = Studio::Current();
    const float even = style.font == TextFont::Own ? 1 : studio->fonts.Evened(style.font);
    const Lettering look{style.size * even, style.colour, style.rim, style.rimWidth, style.drop, style.font};
    key = "\"";
    key += text;
    key += studio->language;
    // Rim and drop go in as hundredths of the size, not in pixels: a rim of 2 at size 40 gives 5,
    // as does a rim of 4 at size 80. So sizes of one style share a key.
    for (float part : {style.rimWidth, style.drop}) Append(key, std::uint8_t(std::lround(part / style.size * 100)));
    Append(key, style.colour);
    Append(key, style.rim);
    if (style.font != TextFont::Own) Append(key, style.font);
    const int halves = int(std::lround(look.size * 2)); // of a pixel
    const auto sized = [look](int wanted) {
        // Rim and drop grow along: at size 20, a wanted 44 halves are 22 pixels, the scale is 1.1
        // and a rim of 2 becomes 2.2.
        const float scale = float(wanted) / 2 / look.size;
        return Lettering{look.size * scale, look.colour, look.rim, look.rimWidth * scale, look.drop * scale, look.font};
    };
    const Shelf::Kept& kept = shelf.Get(
        key, halves, 1, Shelf::When::Later,
        [&]() -> Shelf::Paint {
            return [studio, sized, text = std::string(text), language = studio->language](int wanted, int) {
                return studio->fonts.Write(text, sized(wanted), language);
            };
        },
        Near);
    const float scale = float(halves) / float(kept.askedWidth);
    Pose pose{Down(at), stretch * scale, angle, alpha};
    pose.side = style.align == TextStyle::Align::Left ? -1.f : style.align == TextStyle::Align::Right ? 1.f : 0.f;
    // The margin of the size that was lent, not of the one wanted, as Placed multiplies it by the
    // scale.
    pose.margin = float(Fonts::Margin(sized(kept.askedWidth)));
    Put(kept, pose);
}

void SdlCanvas::DrawBox(const BoxStyle& style, Bounds where, float alpha) {
    const PixelArea area = Pixels(where);
    const int width = area.Width(), height = area.Height(), margin = BoxMargin(style);
    if (width < 1 || height < 1 || !Sees(Down(PixelPoint(where.centre)), float(std::max(width, height) + 2 * margin)))
        return;
    // Its middle is stretched: from side to side always, from top to bottom when the face has one colour.
    const int edge = BoxEdge(style), least = 2 * edge + 3;
    // With an edge of 10 the least is 23: boxes 100 and 300 wide are both baked 23 wide and share
    // one picture. Narrower ones are baked as they are.
    const int bakedWidth = std::min(width, least);
    const int bakedHeight = style.face == style.faceBelow && style.gloss == 0 ? std::min(height, least) : height;
    key = "[]";
    Append(key, style);
    Append(key, bakedWidth);
    Append(key, bakedHeight);
    // The baked size is already in the key, so no size is asked for here.
    const Shelf::Kept& kept = shelf.Get(key, 0, 0, Shelf::When::Later, [&]() -> Shelf::Paint {
        return [style, bakedWidth, bakedHeight](int, int) { return PaintBox(style, bakedWidth, bakedHeight); };
    });
    Pose pose{.alpha = alpha};
    pose.margin = float(margin);
    // A box that isn't empty is what leads Placed to PlacedBox.
    pose.box = area;
    Put(kept, pose);
}

void SdlCanvas::Fill(Bounds where, Colour colour) {
    Stroke s;
    s.area = Pixels(where);
    s.clip = clips.back();
    const std::uint32_t cover = Byte(colour.a);
    // The colours are multiplied by the alpha beforehand: full red at half alpha gives 128 for the
    // cover and 128 for red.
    s.colour = cover << 24 | std::uint32_t(Byte(colour.r * colour.a)) << 16 |
               std::uint32_t(Byte(colour.g * colour.a)) << 8 | Byte(colour.b * colour.a);
    strokes.push_back(s);
}

void SdlCanvas::DrawBaked(const std::string& name, Bounds where, const std::function<void(Raster&)>& paint, float alpha,
                          Painting painting) {
    const PixelArea area = Pixels(where);
    const int width = area.Width(), height = area.Height();
    if (width < 1 || height < 1 || area.Inside(clips.back()).Empty()) return;
    key = "*";
    key += name;
    const auto when = painting == Painting::Now ? Shelf::When::Now : Shelf::When::Later;
    const Shelf::Kept& kept = shelf.Get(key, width, height, when, [&]() -> Shelf::Paint {
        return [paint](int across, int down) {
            Raster made(across, down);
            paint(made);
            return made;
        };
    });
    // Placed lays the picture's middle on this point. From 10 to 15 the middle is 12.5, and less
    // half the width of 5 it starts at 10 again, so odd sizes stay sharp.
    const Vec2 middle{float(area.left + area.right) / 2, float(area.top + area.bottom) / 2};
    Put(kept, {middle, {float(width) / float(kept.askedWidth), float(height) / float(kept.askedHeight)}, 0, alpha});
}

SdlCanvas::Scene& SdlCanvas::Keep(const std::string& name, Bitmap bitmap, PixelArea area) {
    // Each keeping takes a new number, so a scene that was taken anew changes the sums of the
    // tiles it lies on.
    return scenes[name] = {std::move(bitmap), area, ~++sceneCount};
}
// Takes the screen as drawn so far once, under this name, and shows that picture as long as each
// frame asks for it. Later changes below, or another veil, don't alter it.
void SdlCanvas::DrawBehind(const std::string& name, Colour veil, float alpha) {
    auto found = scenes.find(name);
    if (found == scenes.end()) {
        PaintWaiting();
        PaintOn(screen, Whole(), {Whole()});
        tiles.clear(); // no longer what was shown
        Keep(name, BehindPanel(screen, veil, [this](std::size_t count, const auto& part) { crew.Share(count, part); }),
             Whole());
        found = scenes.find(name);
    }
    // Nothing below it is seen any more.
    if (alpha >= 1) {
        strokes.clear();
        // These hold indices into the strokes just cleared, so they have to go as well.
        waiting.clear();
    }
    found->second.used = true;
    strokes.push_back(
        Placed(found->second.bitmap, found->second.number, {}, {.at = {}, .alpha = alpha, .clip = Whole()}));
}
void SdlCanvas::DrawTogether(const std::string& name, const std::function<void()>& draw, PixelPoint around, float scale,
                             Vec2 shift, float alpha) {
    auto found = scenes.find(name);
    // The mark is lowered, so that after draw it tells of this scene alone. What it said before is
    // joined in again below, so a scene around this one learns of sketches too.
    const bool isNew = found == scenes.end(), hadSketch = std::exchange(shelf.lentSketch, false);
    if (isNew || found->second.hasSketch) {
        // draw adds to empty lists, so that what it draws can be painted apart from what lies
        // below.
        auto below = std::exchange(strokes, {});
        auto belowWaiting = std::exchange(waiting, {});
        draw();
        PaintWaiting();
        // As soon as there is no sketch left, it is taken anew; unless it has gone by now, and only its picture is
        // left.
        if (isNew || (!shelf.lentSketch && !strokes.empty())) {
            PixelArea area;
            // The bitmap covers just what is seen of the strokes, not the whole screen.
            for (const Stroke& s : strokes) area = area.Around(s.area.Inside(s.clip));
            Bitmap together(std::max(0, area.Width()), std::max(0, area.Height()));
            PaintOn(together, area, {area});
            Keep(name, std::move(together), area).hasSketch = shelf.lentSketch;
            found = scenes.find(name);
        }
        strokes = std::move(below);
        waiting = std::move(belowWaiting);
    }
    shelf.lentSketch = hadSketch || found->second.hasSketch;
    Scene& scene = found->second;
    scene.used = true;
    // Comes after the mark, so a scene shrunk to nothing is kept for when it grows again.
    if (scale == 0 || alpha <= 0) return;
    // The point around, measured from the scene's corner: with the corner at 100 and the point at
    // 150 it is 50. At scale 1 without a shift the scene so lands where it was drawn.
    const Vec2 pivot = Down(around) - Vec2{float(scene.area.left), float(scene.area.top)};
    strokes.push_back(Placed(scene.bitmap, scene.number, pivot,
                             {Down(around) + Vec2{shift.x, -shift.y}, {scale, scale}, 0, alpha, clips.back()}));
}

namespace {
Raster ToRaster(const Bitmap& bitmap) {
    Raster made(bitmap.width, bitmap.height);
    for (int y = 0; y < made.Height(); ++y)
        for (int x = 0; x < made.Width(); ++x) {
            // Alpha is the top byte, then red, green and blue, as Fill packs them. The colours
            // stay multiplied by alpha.
            const std::uint32_t p = bitmap.Row(y)[x];
            made.Row(y)[x] =
                Ink{float(p >> 16 & 255), float(p >> 8 & 255), float(p & 255), float(p >> 24)} * All(1.f / 255);
        }
    return made;
}
} // namespace
// With draw, change gets what draw puts there alone; without it, whatever this frame has drawn so
// far in the area.
void SdlCanvas::DrawThrough(const std::string& name, Bounds where, const std::function<void()>& draw,
                            const std::function<void(Raster&)>& change) {
    const PixelArea area = Pixels(where);
    if (area.Inside(clips.back()).Empty()) return;
    std::vector<Stroke> below;
    std::vector<Waiting> belowWaiting;
    if (draw) {
        below = std::exchange(strokes, {});
        belowWaiting = std::exchange(waiting, {});
        draw();
    }
    PaintWaiting();
    // The cast keeps a negative top in its own half: as 64 bits, -1 would also set the 32 bits
    // that hold left.
    std::uint64_t shows = Mixed(std::uint64_t(area.left) << 32 | std::uint32_t(area.top),
                                std::uint64_t(area.right) << 32 | std::uint32_t(area.bottom));
    for (const Stroke& s : strokes)
        if (!s.area.Inside(s.clip).Inside(area).Empty()) shows = Mixed(shows, Sum(s));
    auto found = scenes.find(name);
    // Painted anew when the place or a stroke in it differs. What change itself depends on isn't
    // in the sum, so a new effect on the same strokes needs another name.
    if (found == scenes.end() || found->second.shows != shows) {
        Bitmap seen(area.Width(), area.Height());
        PaintOn(seen, area, {area});
        Raster picture = ToRaster(seen);
        change(picture);
        Keep(name, Bitmap(picture), area).shows = shows;
        found = scenes.find(name);
    }
    if (draw) {
        strokes = std::move(below);
        waiting = std::move(belowWaiting);
    }
    found->second.used = true;
    strokes.push_back(Placed(found->second.bitmap, found->second.number, {},
                             {.at = {float(area.left), float(area.top)}, .clip = clips.back()}));
}

void SdlCanvas::PushClip(Bounds area) {
    // Cut by the clip around it, so an inner clip can't show more than the outer one.
    clips.push_back(Pixels(area).Inside(clips.back()));
}
void SdlCanvas::PopClip() {
    // The first one, the whole screen, stays: drawing reads the last clip without asking whether
    // there is one.
    if (clips.size() > 1) clips.pop_back();
}
