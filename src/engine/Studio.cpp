/*
 * Turns the JSON rows of the art folder into recipes and checks what they refer to. Two tables
 * pair each key with a function that stores its value; Read looks up the keys of a row there, and
 * a picture's row calls Read again for its layers. The small readers throw BadRow for a value out
 * of place, and ReadArt catches it row by row, so a bad row costs one picture. Pictures starts all
 * this on its first call, unless another Studio lends its own. CheckArt needs every file read, so
 * it goes through Pictures.
 */
#include "engine/Studio.h"
#include "engine/ContentFiles.h"
#include "engine/Json.h"
#include "engine/RunSettings.h"

namespace {
using Layer = Recipe::Layer;

struct BadRow : std::runtime_error {
    using runtime_error::runtime_error;
};
// All lies on a canvas of 100.
float Number(const Json& value, float most = 100) {
    // The value goes through its text, and strtof must use up all of it. A number in quotes is
    // refused, and both bounds count as inside: by default -100 passes and 100.5 doesn't.
    const std::string text = value.ToText();
    char* end = nullptr;
    const float number = std::strtof(text.c_str(), &end);
    if (text.empty() || *end || value.IsText() || !std::isfinite(number) || std::abs(number) > most)
        throw BadRow("\"" + text + "\" is no sensible number");
    return number;
}
Vec2 Pair(const Json& value) {
    if (value.Items().size() != 2) throw BadRow(value.ToText() + " should be two numbers");
    return {Number(value[0]), Number(value[1])};
}
Colour Shade(const Json& value) {
    const std::string text = value.ToText();
    // An empty text fails here too, as text[0] is then the closing null. Past this check there are
    // six or eight hex digits, which is what Hex expects.
    if (!value.IsText() || text[0] != '#' || (text.size() != 7 && text.size() != 9) ||
        text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos)
        throw BadRow("\"" + text + "\" is no colour");
    return Colour::Hex(text);
}
std::string Words(const Json& value) {
    if (!value.IsText() || value.IsNullOrEmpty()) throw BadRow("\"" + value.ToText() + "\" should be a text");
    return value.ToText();
}
template <class Choice> Choice OneOf(const Json& value, std::initializer_list<std::pair<const char*, Choice>> choices) {
    for (const auto& [name, choice] : choices)
        if (value == Json(name)) return choice;
    throw BadRow("\"" + value.ToText() + "\" is unknown");
}

// One key and what it does to a Thing. The functions are plain pointers, so the lambdas in the
// tables can't capture anything.
template <class Thing> struct Word {
    const char* name;
    void (*read)(Thing&, const Json&);
};
// The keys "g", "text" and "use" each set both kind and what, and "shape" sets kind alone. If a
// row has several of them, the one read last decides the kind.
const Word<Layer> LayerWords[] = {
    {"g", [](Layer& l, const Json& v) { l.kind = Layer::Kind::Glyph, l.what = Words(v); }},
    {"text", [](Layer& l, const Json& v) { l.kind = Layer::Kind::Text, l.what = Words(v); }},
    {"use", [](Layer& l, const Json& v) { l.kind = Layer::Kind::Picture, l.what = Words(v); }},
    {"shape",
     [](Layer& l, const Json& v) {
         using enum Layer::Kind;
         l.kind = OneOf<Layer::Kind>(v, {{"ellipse", Ellipse},
                                         {"box", Box},
                                         {"ring", Ring},
                                         {"star", Star},
                                         {"diamond", Diamond},
                                         {"poly", Polygon}});
     }},
    {"at", [](Layer& l, const Json& v) { l.at = Pair(v); }},
    {"size",
     [](Layer& l, const Json& v) {
         // One number stands for both sides: 40 becomes 40 by 40. Zero or less on either side is
         // refused.
         l.size = v.IsList() ? Pair(v) : Vec2{Number(v), Number(v)};
         if (!(l.size.x > 0 && l.size.y > 0)) throw BadRow("a size of " + v.ToText() + " is nothing");
     }},
    {"turn", [](Layer& l, const Json& v) { l.turn = Number(v, 360); }},
    {"flip", [](Layer& l, const Json& v) { l.flip = v == Json(true); }},
    {"fill",
     [](Layer& l, const Json& v) {
         std::vector<Colour> colours;
         for (const Json& colour : v.Items()) colours.push_back(Shade(colour));
         // A list with colours in it becomes a fill of several. Anything else goes to Shade, which
         // takes one colour and throws for an empty list, as that is no text.
         l.fill = v.IsList() && !colours.empty() ? Fill(std::move(colours)) : Fill(Shade(v));
     }},
    {"lives", [](Layer& l, const Json& v) { l.lives = v == Json(true); }},
    {"line", [](Layer& l, const Json& v) { l.line = Shade(v); }},
    {"lineWidth", [](Layer& l, const Json& v) { l.lineWidth = Number(v); }},
    {"round", [](Layer& l, const Json& v) { l.round = Number(v); }},
    {"points", [](Layer& l, const Json& v) { l.points = std::clamp(int(Number(v)), 2, 60); }},
    {"inner", [](Layer& l, const Json& v) { l.inner = Number(v); }},
    {"path",
     [](Layer& l, const Json& v) {
         for (const Json& point : v.Items()) l.path.push_back(Pair(point));
     }},
    {"tint",
     [](Layer& l, const Json& v) {
         if (v.Items().size() != 2) throw BadRow("a tint is a colour and how much of it");
         l.tint.colour = Shade(v[0]);
         l.tint.amount = Number(v[1]);
     }},
    {"grey", [](Layer& l, const Json& v) { l.tint.grey = Number(v); }},
    {"light", [](Layer& l, const Json& v) { l.tint.light = Number(v); }},
    {"alpha", [](Layer& l, const Json& v) { l.alpha = Number(v); }},
    {"soft", [](Layer& l, const Json& v) { l.soft = Number(v, 30); }},
    {"depth", [](Layer& l, const Json& v) { l.depth = Number(v); }},
};
// Goes by the keys of the row, not by the table: a key that is absent leaves the default, and an
// unknown one throws. What was stored before a throw stays in the target, so the caller has to
// drop it.
template <class Thing, std::size_t Count> void Read(Thing& into, const Json& from, const Word<Thing> (&words)[Count]) {
    for (const auto& [name, value] : from.Members()) {
        const auto word = std::ranges::find_if(words, [&](const Word<Thing>& w) { return name == w.name; });
        if (word == std::end(words)) throw BadRow("it knows no \"" + name + "\"");
        word->read(into, value);
    }
}
const Word<Recipe> RecipeWords[] = {
    {"name", [](Recipe& r, const Json& v) { r.name = Words(v); }},
    {"use", [](Recipe& r, const Json& v) { r.use = Words(v); }},
    {"pic",
     [](Recipe& r, const Json& v) {
         for (const Json& row : v.Items()) {
             if (row.Members().empty()) throw BadRow("\"" + row.ToText() + "\" is no layer");
             Layer layer;
             Read(layer, row, LayerWords);
             // This waits until the whole layer is read, because "path" may come after "shape". A
             // throw from any layer leaves out the whole picture.
             if (layer.kind == Layer::Kind::Polygon && layer.path.size() < 3) throw BadRow("a poly needs a path");
             r.layers.push_back(std::move(layer));
         }
     }},
    {"level", [](Recipe& r, const Json& v) { r.level = int(Number(v)); }},
    {"sparkle", [](Recipe& r, const Json& v) { r.sparkle = int(Number(v)); }},
    {"cells", [](Recipe& r, const Json& v) { r.cells = std::max(1.f, Number(v)); }},
    {"foot", [](Recipe& r, const Json& v) { r.foot = Number(v); }},
    {"lid", [](Recipe& r, const Json& v) { r.lid = Number(v); }},
    {"wind", [](Recipe& r, const Json& v) { r.wind = Number(v); }},
    {"smoke", [](Recipe& r, const Json& v) { r.smoke = Pair(v); }},
    {"water",
     [](Recipe& r, const Json& v) {
         if (v.Items().size() != 2) throw BadRow("water is a place and its size");
         // The second pair is halved: [[50, 60], [40, 20]] is kept as 50, 60 and 20, 10.
         r.water = {Pair(v[0]), Pair(v[1]) * 0.5f};
     }},
    {"plain", [](Recipe& r, const Json& v) { r.edge = v == Json(true) ? Recipe::Edge::Plain : r.edge; }},
    {"as", [](Recipe& r, const Json& v) { r.edge = OneOf<Recipe::Edge>(v, {{"sticker", Recipe::Edge::Sticker}}); }},
};
PerRun<std::shared_ptr<Studio>> current{[] { return std::make_shared<Studio>(); }};
} // namespace

const std::shared_ptr<Studio>& Studio::Current() {
    return *current;
}

Art& Studio::Pictures() {
    // Comes before the flag, so a borrower doesn't read the folder itself. It gets a reference
    // into the lender, which the shared pointer keeps alive.
    if (lender) return lender->Pictures();
    // The flag is set before the reading begins, so later calls return at once, even if the folder
    // was empty or had bad files.
    if (std::exchange(read, true)) return art;
    std::error_code error;
    std::vector<std::string> files;
    // With an error code, a folder that isn't there gives no files instead of an exception, and
    // the log line below tells of it.
    for (const auto& file : std::filesystem::directory_iterator(RunSettings::Instance().content / "art", error))
        if (file.path().extension() == ".json") files.push_back("art" / file.path().filename());
    if (files.empty()) Log::Error((RunSettings::Instance().content / "art").string() + " holds no pictures.");
    // A directory is listed in no certain order; sorted, the recipes are added in the same order
    // on every machine.
    std::ranges::sort(files);
    for (const std::string& file : files) ReadArt(file);
    return art;
}

void Studio::ReadArt(const std::string& path) {
    Json rows;
    try {
        rows = ContentFiles::Read(path);
    } catch (const std::runtime_error& error) {
        Log::Error(error.what());
    }
    for (std::size_t i = 0; i < rows.Items().size(); ++i) {
        Recipe recipe;
        try {
            Read(recipe, rows[i], RecipeWords);
            if (recipe.name.empty()) throw BadRow("it has no name");
            if (recipe.layers.empty() && recipe.use.empty()) throw BadRow("it has no layers");
            const auto isItself = [&](const Layer& l) {
                return l.kind == Layer::Kind::Picture && l.what == recipe.name;
            };
            // These are the checks that one row allows. Whether the other names exist is known
            // only after all files, in CheckArt.
            if (recipe.use == recipe.name || std::ranges::any_of(recipe.layers, isItself))
                throw BadRow("it uses itself");
            // Only a recipe that has passed everything above gets here, so none is added half
            // read.
            art.Add(std::move(recipe));
        } catch (const BadRow& error) {
            // The name is taken from the row, as the recipe may have failed before its name was
            // read. Without one, rows are counted from 1: index 2 is "row 3".
            const std::string name = rows[i].GetString("name");
            Log::Error(path + ": the picture " + (name.empty() ? "in row " + std::to_string(i + 1) : name) +
                       " is left out, " + error.what());
        }
    }
}

std::vector<std::string> Studio::CheckArt() {
    std::vector<std::string> wrong;
    // With a lender these are its recipes, but the glyphs below are tested against this Studio's
    // own fonts.
    const auto& all = Pictures().All();
    const auto mustExist = [&](const std::string& name, const std::string& user) {
        if (!all.contains(name)) wrong.push_back(user + " uses " + name + ", which doesn't exist");
    };
    for (const auto& [name, recipe] : all) {
        if (!recipe.use.empty()) mustExist(recipe.use, name);
        for (const Layer& layer : recipe.layers) {
            if (layer.kind == Layer::Kind::Picture) mustExist(layer.what, name);
            if (layer.kind == Layer::Kind::Glyph && !fonts.Emoji(layer.what))
                wrong.push_back(name + ": the font doesn't draw " + layer.what + " as one");
        }
    }
    return wrong;
}

void Studio::ReportMissing() {
    for (const std::string& what : fonts.TakeMissing()) Log::Error(what);
}
