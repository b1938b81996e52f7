#pragma once
#include "engine/Canvas.h"
#include "engine/Crew.h"
#include "engine/Shelf.h"
#include <map>

// Paints into memory, and from there into a window or a file. What is drawn between two calls of Show is a frame; only
// where it differs from the last one is anything painted.
class SdlCanvas : public Canvas {
public:
    // Gets each picture that isn't like the last one, and where it differs.
    using ToWindow = std::function<void(const Bitmap& picture, const std::vector<PixelArea>& changes)>;
    // Without a window it is for shots: every picture then has its right size at once.
    SdlCanvas(int width, int height, ToWindow toWindow = {});
    SdlCanvas(const SdlCanvas&) = delete;

    // Does nothing when it has the size already.
    void Resize(int width, int height);
    // Ends the frame. False when it looks like the last one: the window can stay as it is. Lost: the window forgot what
    // it showed, and gets all of it again.
    bool Show(bool lost = false);
    // Forgets the pictures that the last frame had no use for.
    void LetGo() { shelf.LetGo(); }
    // What was shown last, from the top.
    const Bitmap& Shown() const { return screen; }
    // The same as a PNG. False, with a line in the log, when it can't be written.
    bool Save(const std::string& file) const;

    int Width() const override { return screen.width; }
    int Height() const override { return screen.height; }
    void DrawPicture(const std::string& name, PixelPoint centre, float size, const Tint& tint = {}, float alpha = 1,
                     float angle = 0, bool flipped = false, Vec2 stretch = {1, 1}, float bend = 0) override;
    void DrawGroundShadow(const std::string& name, PixelPoint centre, float size, float alpha = 1) override;
    void DrawBox(const BoxStyle& style, Bounds area, float alpha = 1) override;
    void DrawText(std::string_view text, PixelPoint at, const TextStyle& style, float alpha = 1, float angle = 0,
                  Vec2 stretch = {1, 1}) override;
    void Fill(Bounds area, Colour colour) override;
    void DrawBaked(const std::string& key, Bounds area, const std::function<void(Raster&)>& paint, float alpha = 1,
                   Painting when = Painting::Now) override;
    bool HasBehind(const std::string& key) const override { return scenes.contains(key); }
    void DrawBehind(const std::string& key, Colour veil, float alpha = 1) override;
    void DrawTogether(const std::string& key, const std::function<void()>& draw, PixelPoint around, float scale,
                      Vec2 shift, float alpha) override;
    void DrawThrough(const std::string& key, Bounds area, const std::function<void()>& draw,
                     const std::function<void(Raster&)>& change) override;
    void TakeTime() override {
        hasTime = true;
        shelf.TakeTime();
    }
    void PushClip(Bounds area) override;
    void PopClip() override;

private:
    // Many things taken as one picture, for as long as it is drawn in every frame.
    struct Scene {
        Bitmap bitmap;
        PixelArea area;
        std::uint64_t number = 0;
        bool used = true, hasSketch = false;
        std::uint64_t shows = 0; // a sum of what is seen on it, if that may change
    };
    // Where a picture lies: by its pivot on the screen, y downwards.
    struct Pose {
        Vec2 at, scale{1, 1};
        float angle = 0, alpha = 1;
        PixelArea clip;
        float bend = 0;
        float side = 0;   // of a text: -1 when it begins there, 1 when it ends there
        float margin = 0; // that it has on both sides
        PixelArea box;    // of a box: what it covers, without its own margin
    };
    struct Waiting { // a stroke whose picture isn't painted yet
        std::size_t stroke;
        const Shelf::Kept* kept;
        Pose pose;
    };
    static Stroke Placed(const Bitmap& picture, std::uint64_t number, Vec2 pivot, const Pose& pose);
    static Stroke Placed(const Shelf::Kept& kept, const Pose& pose);
    static Stroke PlacedBox(const Shelf::Kept& kept, const Pose& pose);
    PixelArea Whole() const { return {0, 0, screen.width, screen.height}; }
    PixelArea Pixels(Bounds area) const;
    Vec2 Down(PixelPoint point) const { return {point.x, float(screen.height) - point.y}; }
    bool Sees(Vec2 centre, float reach) const;
    void Put(const Shelf::Kept& kept, Pose pose);
    void PaintWaiting();
    void Tidy();
    Scene& Keep(const std::string& key, Bitmap bitmap, PixelArea area);
    std::vector<PixelArea> Changes();
    void PaintOn(Bitmap& bitmap, const PixelArea& place, const std::vector<PixelArea>& areas);

    Bitmap screen;
    Crew crew;
    Shelf shelf;
    const ToWindow toWindow;
    std::vector<Stroke> strokes;
    std::vector<Waiting> waiting;
    std::vector<PixelArea> clips;
    std::map<std::string, Scene> scenes;
    std::vector<std::uint64_t> tiles; // a sum of what each part of the screen shows
    std::string key;                  // room for putting keys together
    std::uint64_t sceneCount = 0;
    int untidied = 0;     // frames
    bool hasTime = false; // nobody sees how long this frame takes
};
