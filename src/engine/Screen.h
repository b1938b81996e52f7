#pragma once
#include "engine/Run.h"
#include "engine/Space.h"

// The screen in pixels, and how the UI lies on it.
class Screen : public Singleton<Screen> {
public:
    static constexpr float UIHeight = 1080; // widget units
    int width = 1280, height = 720;
    float dpi = 96;

    static float UIWidth() { return std::ceil(UIHeight / float(Instance().height) * float(Instance().width)); }
    static PixelPoint ToPixels(UIPoint point) {
        const Screen& s = Instance();
        return {float(s.width) / 2 + point.x * float(s.height) / 2, float(s.height) / 2 * (1 + point.y)};
    }
    static UIPoint ToUI(PixelPoint pixel) {
        const Screen& s = Instance();
        return {(pixel.x * 2 - float(s.width)) / float(s.height), pixel.y * 2 / float(s.height) - 1};
    }
};

// The view on the world: orthographic, its centre and half the height that it shows.
class View : public Singleton<View> {
public:
    WorldPoint centre;
    float size = 8;

    static float PixelsPerUnit() { return float(Screen::Instance().height) / (2 * Instance().size); }
    static PixelPoint ToPixels(WorldPoint point) {
        const Screen& s = Screen::Instance();
        const Vec2 off = (point - Instance().centre) * PixelsPerUnit();
        return {float(s.width) / 2 + off.x, float(s.height) / 2 + off.y};
    }
    static WorldPoint ToWorld(PixelPoint pixel) {
        const Screen& s = Screen::Instance();
        const Vec2 off{pixel.x - float(s.width) / 2, pixel.y - float(s.height) / 2};
        return Instance().centre + off * (1 / PixelsPerUnit());
    }
    static WorldPoint ToWorld(UIPoint point) { return ToWorld(Screen::ToPixels(point)); }
    static UIPoint ToUI(WorldPoint point) { return Screen::ToUI(ToPixels(point)); }
};

// While it lives, the view stands on whole pixels: ground and things then move as one, without trembling.
class SteadyView {
public:
    SteadyView() : exact(View::Instance().centre) {
        const float pixels = View::PixelsPerUnit();
        View::Instance().centre = {std::round(exact.x * pixels) / pixels, std::round(exact.y * pixels) / pixels};
    }
    ~SteadyView() { View::Instance().centre = exact; }
    SteadyView(const SteadyView&) = delete;

private:
    WorldPoint exact;
};
