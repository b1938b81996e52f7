#pragma once
#include "engine/drawing/Raster.h"
#include <bitset>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

class Fonts;

// How a picture of the game is painted: layers on a canvas of 100 x 100, back to front, y downwards.
struct Recipe {
    struct Layer {
        enum class Kind : unsigned char { Ellipse, Box, Ring, Star, Diamond, Polygon, Glyph, Text, Picture };
        Kind kind = Kind::Ellipse;
        std::string what; // the glyph, the text, or the name of the other picture
        Vec2 at{50, 50}, size{80, 80};
        float turn = 0, round = 6, inner = 0.5f, lineWidth = 3, alpha = 1, soft = 0;
        float depth = 1; // of its shadow on the layers below
        int points = 5;
        bool flip = false;
        bool lives = false; // who stands there moves by himself
        Fill fill{Colour{}};
        Colour line{0, 0, 0, 0};
        std::vector<Vec2> path;
        Tint tint;
    };
    enum class Edge : unsigned char { Thing, Sticker, Plain }; // a thin dark rim, a white one, none

    std::string name, use; // another picture below all layers
    std::vector<Layer> layers;
    int level = 0;   // the stand below it: from 2 wood to 7 gold
    int sparkle = 0; // stars that make it precious
    float cells = 1; // that it is wide on the board: its sparkles and its rim are as fine as those of its neighbours
    float foot = 70; // height of the stand
    float lid = 0;   // what is above this height is lifted, and one looks inside
    Edge edge = Edge::Thing;

    // What lives in it, while it stands in the world.
    float wind = 0;              // how far a gust bends its top
    std::optional<Vec2> smoke;   // comes out there
    std::optional<Bounds> water; // glitters there
    std::optional<Layer> who;    // lives there, before a picture of all the rest
    std::string rest;
};

// All recipes, and the hand that paints them.
class Art {
public:
    explicit Art(Fonts& fonts) : fonts(fonts) {}
    void Add(Recipe recipe);
    const std::unordered_map<std::string, Recipe>& All() const { return recipes; }
    const Recipe* Find(const std::string& name) const {
        const auto found = recipes.find(name);
        return found == recipes.end() ? nullptr : &found->second;
    }
    // A picture that came from elsewhere, under a name of its own. Fitted into the canvas.
    void AddImage(const std::string& name, Raster image);

    // Where a picture lies on its canvas, by its recipe alone, without sparkles. For the main thread.
    const Bounds& Area(const std::string& name);

    // Whether a finger there, from 0 to 1 from the upper left corner, touches what is painted. For the main thread.
    bool IsPainted(const std::string& name, Vec2 at);

    // A name without a recipe gets a token that bears its first letters. Any thread may ask. The last ones are kept for
    // a while: a picture, its shadow and its glow are asked for together.
    std::shared_ptr<const Raster> Paint(const std::string& name, int size);

private:
    struct Painted {
        std::string name;
        int size;
        std::once_flag once;
        Raster picture;
    };
    enum class Stars { Shown, LeftOut };
    Raster Paint(const std::string& name, int size, int depth, Stars stars = Stars::Shown) const;
    std::optional<Bounds> Area(const std::string& name, int depth) const;
    void PaintLayer(Raster& on, const Recipe::Layer& layer, int depth, Stars stars) const;
    Raster PaintShape(const Recipe::Layer& layer, Vec2 centre, Vec2 size, int width, int height, float scale) const;
    Fonts& fonts;
    std::shared_ptr<const Raster> FindImage(const std::string& name) const;
    std::unordered_map<std::string, Recipe> recipes;
    std::unordered_map<std::string, std::shared_ptr<const Raster>> images; // they come while others paint
    mutable std::mutex imageGuard;
    std::unordered_map<std::string, Bounds> areas; // as they are asked for
    static constexpr int OutlineSide = 32;
    using Outline = std::bitset<std::size_t(OutlineSide* OutlineSide)>;
    std::unordered_map<std::string, Outline> outlines; // of those that a finger came near
    std::deque<std::shared_ptr<Painted>> last;
    std::mutex guard;
};
