/*
 * Turns named recipes into square rasters: all measures are hundredths of the side and are scaled
 * to the size asked for. The public Paint() looks among the kept pictures first; the private one
 * then takes an added image, else the recipe, else makes a token, and calls itself one depth
 * further for pictures inside pictures. Area() reckons from the recipe where a picture lies,
 * IsPainted() paints it small to know its outline, and both keep their answers. One lock guards
 * the kept pictures, another the images. The recipes have none, so they must all be added before
 * threads begin to paint.
 */
#include "engine/drawing/Art.h"
#include "engine/drawing/Fonts.h"
#include "engine/drawing/Ink.h"
#include <array>

namespace {
constexpr int DeepestUse = 6; // pictures inside pictures; a row that uses itself ends here

constexpr Colour ShadowBetweenLayers = Rgb(0x3A1F1A, 0.30f);

// What a thing of a chain stands on tells its step: each a bit wider and more precious.
struct Stand {
    // In hundredths of the canvas: half the width of the oval, and how tall its side wall is.
    float radius, height;
    Colour top, side, rim;
};
// The first is for level 2, the last for level 7; higher levels keep the last.
constexpr Stand Stands[] = {
    {24, 2.5f, Rgb(0xB98A5A), Rgb(0x8D6238), Rgb(0xCBA173)}, {27, 3.5f, Rgb(0xD9A96B), Rgb(0xA9733E), Rgb(0xF0CB93)},
    {29, 4.5f, Rgb(0xD5D9DE), Rgb(0x98A0AC), Rgb(0xF4F6F8)}, {31, 5, Rgb(0xFFAE8A), Rgb(0xD8683F), Rgb(0xFFD9C4)},
    {33, 5.5f, Rgb(0xC9A2FF), Rgb(0x8658D8), Rgb(0xEBDCFF)}, {34, 6, Rgb(0xFFD65C), Rgb(0xDE9420), Rgb(0xFFF3B8)},
};
// Below level 2 there is no stand, and the index would be negative. The foot is the middle of the
// upper oval, not the lowest point: the wall goes down from there.
void PaintStand(Raster& on, int level, float foot, float scale) {
    if (level < 2) return;
    const Stand& s = Stands[std::min(level - 2, int(std::size(Stands)) - 1)];
    const Vec2 centre{50 * scale, foot * scale};
    const float rx = s.radius * scale, ry = rx * 0.577f, height = s.height * scale;
    const Figure top = Figure::Ellipse(centre, {2 * rx, 2 * ry}),
                 bottom = Figure::Ellipse(centre + Vec2{0, height}, {2 * rx, 2 * ry});
    // One pixel more on each side leaves room for the soft edge, and the wall's height is added
    // only below.
    const Bounds area = Bounds::Between(centre - Vec2{rx + 1, ry + 1}, centre + Vec2{rx + 1, ry + height + 1});
    Cover(
        on, area,
        [&](float x, float y) {
            // The distance to a rectangle between the middles of both ovals. The smallest of the
            // three distances joins them to one body; without the wall a gap would show at the
            // sides between the ovals.
            const float wall = std::max(std::abs(x - centre.x) - rx, std::max(centre.y - y, y - centre.y - height));
            return std::min({top.Distance(x, y), bottom.Distance(x, y), wall});
        },
        [&](float x, float) { // lit from the left
            // From -1 at the left end to 1 at the right: the left gets up to a quarter lighter,
            // beginning at -0.2, and the right up to 0.18 darker, beginning at the middle.
            const float side = (x - centre.x) / rx;
            return Mix(Mix(s.side, Colour{}, 0.25f * Smooth(0.2f, 1, -side)), Rgb(0x3A2418),
                       0.18f * Smooth(0, 1, side));
        });
    on.Draw(top, s.rim);
    // Smaller than the rim's oval and a little lower, so that of the rim 2.4 units stay visible at
    // the sides, 2.3 behind and 1.5 in front.
    on.Draw(Figure::Ellipse(centre + Vec2{0, 0.4f * scale}, {2 * rx - 4.8f * scale, 2 * ry - 3.8f * scale}),
            Fill(s.top, Mix(s.top, s.side, 0.35f)));
}

// Each place is x, y and usual size; a count above five gives five. Only the size is divided by
// the cells, the places stay where they are on the canvas.
void PaintSparkles(Raster& on, int count, float cells, float scale) {
    constexpr float Places[][3] = {{80, 24, 13}, {20, 38, 10}, {70, 10, 7}, {86, 54, 8}, {12, 62, 7}};
    for (int i = 0; i < std::min(count, int(std::size(Places))); ++i) {
        const auto [x, y, usual] = Places[i];
        const float size = usual / cells;
        // Room for the star and its glow: a size of 13 at scale 1 gives 34 pixels. The star has a
        // raster of its own because the glow is made from the silhouette of all that is in it.
        const int side = int(std::ceil((size * 1.5f + 14) * scale));
        const float middle = float(side) / 2;
        Raster star(side, side);
        const float wide = size * scale * 1.43f;
        star.Draw(Figure::Star({middle, middle}, {wide, wide}, 4, 0.24f).Grown(0.6f * scale), Colour{});
        const int left = int(x * scale - middle), top = int(y * scale - middle);
        on.Draw(star.Silhouette(Rgb(0xFFD34D, 0.8f), 0, 2 * scale), left, top);
        on.Draw(star, left, top);
    }
}

// The rim follows the outline of everything painted so far, so this has to come last. The picture
// itself is laid over its widened silhouette, and what sticks out is the rim.
void PaintEdge(Raster& on, Recipe::Edge edge, float scale) {
    if (edge == Recipe::Edge::Plain) return;
    Raster made = on.Silhouette(edge == Recipe::Edge::Thing ? Rgb(0x5A2E1E, 0.75f) : Colour{},
                                (edge == Recipe::Edge::Thing ? 0.9f : 2.4f) * scale);
    if (edge == Recipe::Edge::Sticker) {
        // A copy, as the raster is begun anew: first the shadow, two units lower, then the white
        // shape above it.
        const Raster sticker = made;
        made = Raster(on.Width(), on.Height());
        made.Draw(sticker.Silhouette(Rgb(0x3A1F1A, 0.35f), 0, 2 * scale), 0, int(2 * scale));
        made.Draw(sticker, 0, 0);
    }
    made.Draw(on, 0, 0);
    on = std::move(made);
}

Recipe Token(const std::string& name) {
    using Layer = Recipe::Layer;
    std::uint32_t sum = 0;
    // The same name gets the same colours each time. The sum may wrap around, which is defined for
    // unsigned numbers, and the cast keeps letters beyond ASCII from counting as negative on some
    // platforms. "ab" gives 97 * 31 + 98 = 3105, which is the first of the five kinds.
    for (char c : name) sum = sum * 31 + static_cast<unsigned char>(c);
    constexpr std::array<std::array<Colour, 4>, 5> Kinds{{
        {Rgb(0xFFE9C2), Rgb(0xF2C98C), Rgb(0xB9793F), Rgb(0x7A4A2A)},
        {Rgb(0xE1F6C4), Rgb(0xB2DC84), Rgb(0x6E9E3C), Rgb(0x3E6A1C)},
        {Rgb(0xD6F1FF), Rgb(0x9CD3F2), Rgb(0x4A8FBE), Rgb(0x1F5A85)},
        {Rgb(0xF1E2FF), Rgb(0xCFAEF5), Rgb(0x8A5FC4), Rgb(0x4F2E86)},
        {Rgb(0xFFDCD2), Rgb(0xF5AE9C), Rgb(0xC2614A), Rgb(0x85301F)},
    }};
    const auto& [light, dark, line, ink] = Kinds[sum % Kinds.size()];
    Layer box, letters;
    box.kind = Layer::Kind::Box;
    box.size = {70, 70};
    box.round = 22;
    box.fill = Fill(light, dark);
    box.line = line;
    letters.kind = Layer::Kind::Text;
    letters.what = name.substr(0, 2);
    letters.size = {36, 36};
    letters.fill = Fill(ink);
    letters.depth = 0;
    Recipe token;
    token.layers = {box, letters};
    return token;
}
} // namespace

// Only the first layer that lives is taken out. The recipe itself keeps all its layers, so its own
// name still paints the whole, while the name with "_Rest" paints the same without that one. A
// recipe with a known name replaces the earlier one.
void Art::Add(Recipe recipe) {
    const auto who = std::ranges::find_if(recipe.layers, &Recipe::Layer::lives);
    if (who != recipe.layers.end()) {
        Recipe rest = recipe;
        rest.name += "_Rest";
        // The iterator belongs to the other recipe's layers, so only its distance from the
        // beginning can be used in the copy.
        rest.layers.erase(rest.layers.begin() + (who - recipe.layers.begin()));
        recipe.who = *who;
        recipe.rest = rest.name;
        recipes[rest.name] = std::move(rest);
    }
    recipes[recipe.name] = std::move(recipe);
}

// ---- Where a picture lies

namespace {
// If one is missing the other counts alone; only if both are missing there is none.
std::optional<Bounds> Both(const std::optional<Bounds>& a, const std::optional<Bounds>& b) {
    if (!a || !b) return a ? a : b;
    return Bounds::Between({std::min(a->Left(), b->Left()), std::min(a->Bottom(), b->Bottom())},
                           {std::max(a->Right(), b->Right()), std::max(a->Top(), b->Top())});
}
// What a part of a canvas covers when the canvas is laid into the layer.
Bounds Inside(const Recipe::Layer& layer, const Bounds& part) {
    // The part is measured from the middle of its canvas. A whole canvas, 50 to each side, in a
    // layer of size 80 at 50, 50 reaches 40 to each side, from 10 to 90.
    const Vec2 scale = layer.size * 0.01f, off = part.centre - Vec2{50, 50};
    Vec2 half{part.extents.x * scale.x, part.extents.y * scale.y};
    // Half the diagonal in both directions is enough for any angle about its own middle: 40 by 40
    // becomes about 56.6.
    if (layer.turn != 0) half = Vec2{1, 1} * Length(half.x, half.y);
    return {layer.at + Vec2{(layer.flip ? -off.x : off.x) * scale.x, off.y * scale.y}, half};
}
} // namespace

std::optional<Bounds> Art::Area(const std::string& name, int depth) const {
    const auto found = recipes.find(name);
    // Nothing, rather than the whole canvas, so that the caller can choose: for a layer the whole
    // canvas stands in, while a used picture just adds nothing.
    if (found == recipes.end() || depth > DeepestUse) return {};
    const Recipe& recipe = found->second;
    std::optional<Bounds> all = recipe.use.empty() ? std::nullopt : Area(recipe.use, depth + 1);
    if (recipe.level >= 2) {
        const Stand& stand = Stands[std::min(recipe.level - 2, int(std::size(Stands)) - 1)];
        // Both ovals and the wall between them. Level 2 with its foot at 70 reaches from about
        // 56.2 to 86.3.
        all = Both(all, Bounds{{50, recipe.foot + stand.height / 2},
                               {stand.radius, stand.radius * 0.577f + stand.height / 2}});
    }
    for (const Recipe::Layer& layer : recipe.layers) {
        using Kind = Recipe::Layer::Kind;
        Bounds part{{50, 50}, {50, 50}};
        if (layer.kind == Kind::Picture) part = Area(layer.what, depth + 1).value_or(part);
        if (layer.kind == Kind::Polygon && !layer.path.empty()) {
            // Begins at the first point without any extent and grows with the others; the whole
            // canvas as a start would never shrink to them.
            part = {layer.path[0], {}};
            for (const Vec2 point : layer.path) part = *Both(part, Bounds{point, {}});
        }
        part = Inside(layer, part);
        // Only after the part was laid into the layer: the line's width counts in units of the
        // outer canvas and doesn't shrink with the layer.
        if (layer.line.a > 0) part.extents += Vec2{layer.lineWidth, layer.lineWidth};
        all = Both(all, part);
    }
    return all;
}
const Bounds& Art::Area(const std::string& name) {
    // The reference that goes out stays valid when more names are added, as this kind of map
    // doesn't move its elements.
    const auto [found, isNew] = areas.try_emplace(name, Bounds{{50, 50}, {50, 50}});
    if (isNew) found->second = Area(name, 0).value_or(found->second);
    return found->second;
}

// Nobody feels the gap between a handle and its basket, so a picture reaches a little further than its paint. Its stars
// twinkle before what stands behind it: who touches one there means that.
bool Art::IsPainted(const std::string& name, Vec2 at) {
    const auto [found, isNew] = outlines.try_emplace(name);
    Outline& outline = found->second;
    if (isNew) {
        // The private Paint() is taken, so this small picture without stars doesn't get among the
        // kept ones, where it would be found as the full picture.
        const Raster picture = Paint(name, OutlineSide, 0, Stars::LeftOut);
        for (int y = 0; y < OutlineSide; ++y)
            for (int x = 0; x < OutlineSide; ++x) {
                if (picture.Row(y)[x][3] < 0.2f) continue; // sites are painted thinly
                for (int j = std::max(0, y - 1); j <= std::min(OutlineSide - 1, y + 1); ++j)
                    for (int i = std::max(0, x - 1); i <= std::min(OutlineSide - 1, x + 1); ++i)
                        outline.set(std::size_t(j * OutlineSide + i));
            }
    }
    // Rounded down, not towards zero: a finger at -0.01 gives -1 and is outside, where a plain
    // cast would give 0. Exactly 1 gives 32 and is outside too.
    const int x = int(std::floor(at.x * OutlineSide)), y = int(std::floor(at.y * OutlineSide));
    return x >= 0 && y >= 0 && x < OutlineSide && y < OutlineSide && outline.test(std::size_t(y * OutlineSide + x));
}

// ---- Painting

namespace {
// The lid leans back, and light comes out of the box.
void LiftLid(Raster& box, int height, float scale) {
    constexpr float up = 15, angle = -9, deep = 14;
    // Both parts need at least one row, and the row at this height is read below.
    if (height <= 0 || height >= box.Height()) return;
    Raster lid = box, rest = box;
    int left = box.Width(), right = 0;
    for (int y = 0; y < box.Height(); ++y) std::fill_n((y < height ? rest : lid).Row(y), box.Width(), Ink{});
    // The uppermost row that stays tells how wide the opening is; paint that is less than half
    // opaque doesn't count.
    for (int x = 0; x < box.Width(); ++x)
        if (rest.Row(height)[x][3] > 0.5f) {
            left = std::min(left, x);
            right = x;
        }
    const Vec2 middle{float(left + right) / 2, float(height)};
    const Vec2 mouth{float(right - left) * 0.94f, deep * scale};
    box = Raster(box.Width(), box.Height());
    box.DrawTurned(lid, Vec2{float(box.Width()), float(box.Height())} * 0.5f - Vec2{0, up * scale}, angle, false);
    const Figure inside = Figure::Box(middle, mouth, 4 * scale);
    box.Draw(inside.Grown(scale), Rgb(0x6B4020));
    box.Draw(inside, Fill(Rgb(0x8A4B16), Rgb(0xFFF3B0)), middle.y - mouth.y / 2, middle.y);
    // Last, so that the front wall hides the lower half of the opening, which lies half above the
    // cut and half below it.
    box.Draw(rest, 0, 0);
}
} // namespace

std::shared_ptr<const Raster> Art::Paint(const std::string& name, int size) {
    constexpr std::size_t Most = 48;
    constexpr int MostPixels = 384 * 1024;
    std::shared_ptr<Painted> painted;
    {
        // The lock is held only to find or enter the picture, not while it is painted, so
        // different pictures can be painted at once.
        const std::lock_guard lock(guard);
        for (const auto& known : last)
            if (known->size == size && known->name == name) painted = known;
        if (!painted) {
            painted = std::make_shared<Painted>();
            painted->name = name;
            painted->size = size;
            last.push_back(painted);
            int pixels = 0;
            for (const auto& known : last) pixels += known->size * known->size;
            // The oldest entries go first, and being asked for again doesn't make one younger. Six
            // pictures of 256 x 256 just fill the limit, a seventh drops one. The newest stays
            // even if it alone is too large.
            for (; last.size() > Most || (pixels > MostPixels && last.size() > 1); last.pop_front())
                pixels -= last.front()->size * last.front()->size;
        }
    }
    // Who asks for the same picture meanwhile waits here and gets the same one. If painting
    // throws, the next who asks tries again.
    std::call_once(painted->once, [&] { painted->picture = Paint(name, size, 0); });
    // Points to the picture but owns the whole entry, which thus lives on after it was dropped
    // from the list.
    return {painted, &painted->picture};
}

void Art::AddImage(const std::string& name, Raster image) {
    constexpr float Widest = 1024; // pixels; no screen shows more of it
    const float scale = Widest / float(std::max(image.Width(), image.Height()));
    // Images are only made smaller: 2048 x 1000 becomes 1024 x 500. A very thin one keeps at least
    // one pixel.
    if (scale < 1)
        image = image.Resized(std::max(1, int(float(image.Width()) * scale)),
                              std::max(1, int(float(image.Height()) * scale)));
    const std::lock_guard lock(imageGuard);
    images[name] = std::make_shared<const Raster>(std::move(image));
}
// Hands out a share of the image, so a painter can go on with it after the lock is gone, even if
// another takes its name.
std::shared_ptr<const Raster> Art::FindImage(const std::string& name) const {
    const std::lock_guard lock(imageGuard);
    const auto found = images.find(name);
    return found == images.end() ? nullptr : found->second;
}

Raster Art::Paint(const std::string& name, int size, int depth, Stars stars) const {
    if (const auto image = FindImage(name)) {
        Raster fitted(size, size);
        const float scale = float(size) / float(std::max(image->Width(), image->Height()));
        const int width = std::max(1, int(float(image->Width()) * scale)),
                  height = std::max(1, int(float(image->Height()) * scale));
        fitted.Draw(image->Resized(width, height), (size - width) / 2, (size - height) / 2);
        return fitted;
    }
    const auto found = recipes.find(name);
    // The token has to live as long as the reference below, which points either to it or into the
    // map.
    const Recipe token = found == recipes.end() ? Token(name) : Recipe{};
    const Recipe& recipe = found == recipes.end() ? token : found->second;
    size = std::max(8, size);
    const float scale = float(size) / 100;
    Raster made(size, size);
    if (!recipe.use.empty() && depth < DeepestUse) made = Paint(recipe.use, size, depth + 1, stars);
    // Only the used picture is cut open: the stand, the layers and the sparkles come later and
    // stay whole.
    if (recipe.lid > 0) LiftLid(made, int(recipe.lid * scale), scale);
    PaintStand(made, recipe.level, recipe.foot, scale);
    for (const Recipe::Layer& layer : recipe.layers) PaintLayer(made, layer, depth, stars);
    if (stars == Stars::Shown) PaintSparkles(made, recipe.sparkle, recipe.cells, scale);
    // A recipe that only passes on another picture gets no edge here, as that one brought its own
    // and would get a second around it.
    if (recipe.use.empty() || !recipe.layers.empty() || recipe.level > 0)
        PaintEdge(made, recipe.edge, scale / recipe.cells);
    return made;
}

void Art::PaintLayer(Raster& on, const Recipe::Layer& layer, int depth, Stars stars) const {
    if (stars == Stars::LeftOut && layer.what == "Sparkle") return;
    const float scale = float(on.Width()) / 100;
    const Vec2 size = layer.size * scale, centre = layer.at * scale;
    // Only the layer's own rectangle is worked on.
    float reachX = size.x / 2, reachY = size.y / 2;
    if (layer.turn != 0) reachX = reachY = Length(reachX, reachY);
    // Room for what goes beyond the layer's size: line, blur and rounding. With the usual values
    // it is 14 units, so a layer of size 80 in a picture of 100 pixels begins at -4 and is 109
    // pixels wide.
    const float margin = (layer.lineWidth + layer.soft * 3 + layer.round + 5) * scale;
    int left = int(std::floor(centre.x - reachX - margin)), top = int(std::floor(centre.y - reachY - margin));
    const int width = int(std::ceil(2 * (reachX + margin))) + 1, height = int(std::ceil(2 * (reachY + margin))) + 1;
    const Vec2 middle = centre - Vec2{float(left), float(top)};

    using Kind = Recipe::Layer::Kind;
    Raster made;
    if (layer.kind == Kind::Glyph || layer.kind == Kind::Picture) {
        made = Raster(width, height);
        Raster picture;
        if (layer.kind == Kind::Picture) {
            if (depth >= DeepestUse) return;
            picture = Paint(layer.what, int(std::lround(size.x)), depth + 1, stars);
        } else if (const auto glyph = fonts.Emoji(layer.what))
            picture = glyph->Enlarged(int(std::lround(size.x)), int(std::lround(size.y)));
        else { // the font lacks it: a pebble in its place
            picture = Raster(int(size.x), int(size.y));
            picture.Draw(Figure::Ellipse(size * 0.5f, size * 0.8f), Fill(Rgb(0xE9DCC9), Rgb(0xB7A48C)));
        }
        // Unturned pictures are set on whole pixels and needn't be resampled.
        if (layer.turn == 0)
            made.Draw(layer.flip ? picture.Mirrored() : picture, int(std::lround(middle.x - size.x / 2)),
                      int(std::lround(middle.y - size.y / 2)));
        else
            made.DrawTurned(picture, middle, layer.turn, layer.flip);
    } else if (layer.kind == Kind::Text) {
        // Only the layer's height counts for text. The raster is as large as the words need, so
        // its place is reckoned anew from its own size.
        made = fonts.Write(layer.what, {.size = size.y, .colour = layer.fill.colours[0]}, "");
        left = int(centre.x) - made.Width() / 2; // however long it is
        top = int(centre.y) - made.Height() / 2;
    } else
        made = PaintShape(layer, middle, size, width, height, scale);

    if (layer.tint != Tint{}) made.Recolour(layer.tint);
    // Before the shadow is made, so that a soft layer also casts a soft one. The shadow goes on
    // first and the layer covers most of it.
    made.Blur(layer.soft * scale);
    if (layer.depth > 0)
        on.DrawInside(made.Silhouette(ShadowBetweenLayers.Faded(layer.depth), 0, 1.6f * scale),
                      left + int(0.6f * scale), top + int(1.4f * scale));
    on.Draw(made, left, top, layer.alpha);
}

Raster Art::PaintShape(const Recipe::Layer& layer, Vec2 centre, Vec2 size, int width, int height, float scale) const {
    using Kind = Recipe::Layer::Kind;
    const float round = layer.round * scale;
    // Stays for the ellipse, and for each kind that the switch doesn't name.
    Figure figure = Figure::Ellipse(centre, size);
    switch (layer.kind) {
    case Kind::Box:
        figure = Figure::Box(centre, size, round);
        break;
    case Kind::Ring:
        figure = Figure::Ring(centre, size, round);
        break;
    case Kind::Star:
        figure = Figure::Star(centre, size, layer.points, layer.inner).Grown(round);
        break;
    case Kind::Diamond:
        // With two points and inner corners as far out as the outer ones, the star has four equal
        // corners.
        figure = Figure::Star(centre, size, 2, 1).Grown(round);
        break;
    case Kind::Polygon: {
        std::vector<Vec2> path;
        // Points go from 0 to 100 across the layer: 75 in a layer 80 pixels wide lies 20 to the
        // right of its middle.
        for (Vec2 p : layer.path) path.push_back(centre + Vec2{(p.x - 50) / 100 * size.x, (p.y - 50) / 100 * size.y});
        figure = Figure::Polygon(std::move(path)).Grown(round);
        break;
    }
    default:
        break;
    }
    if (layer.turn != 0) figure = figure.Turned(layer.turn);
    Raster made(width, height);
    // A larger figure below the filled one, so the line lies outside the shape and takes nothing
    // from its size.
    if (layer.line.a > 0) made.Draw(figure.Grown(layer.lineWidth * scale), layer.line);
    made.Draw(figure, layer.fill, centre.y - size.y / 2, centre.y + size.y / 2);
    return made;
}
