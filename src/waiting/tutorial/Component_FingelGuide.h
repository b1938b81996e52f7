#pragma once
#include "engine/widgets/Touches.h"
#include "waiting/ui/TrailEffect.h"

// For lessons on the board: all of it lies in the dark but for a hole between four free corners. Only there it feels
// the finger. A hand glides from one place to another, or an arrow stands over a thing. The view keeps still meanwhile.
//     Component_FingelGuide::Open().StartPlay({.corners = ..., .from = first, .to = second});
class Component_FingelGuide : public TouchArea {
public:
    enum class Arrow : std::uint8_t { None, Tap, DoubleTap };
    struct How {
        std::vector<WorldPoint> corners;       // four; other numbers leave the hole where it was
        bool digHoleMask = true;               // else all is dark, though the finger is still felt there
        std::vector<Ref<Object>> objList = {}; // the arrow stands over the first that is still there
        Arrow arrow = Arrow::None;
        std::optional<WorldPoint> from = {}, to = {}; // the hand's way
    };
    static Component_FingelGuide& Open();
    void StartPlay(How how);
    // A minute after that.
    bool TimeEnd() const { return left <= 0; }
    // The lower and the left edge belong to it, the others don't.
    static bool IsPointInPolygon(float x, float y, const std::vector<WorldPoint>& corners);

    bool Feels(PixelPoint at) const override;
    void Update() override;
    void Draw(const Brush& brush) override;
    void OnDisable() override;

private:
    void Glide();
    void GoOnWithout();
    std::vector<WorldPoint> polys;
    How how;
    Ref<Object> target;
    Ref<Widget> fingel, arrow;
    Ref<TrailEffect> trail;
    bool hasTarget = false;
    float left = 0, passed = 0; // seconds; of the hand's ways
    std::string lesson;         // which this is a part of, and its step
    int step = -1;
};
