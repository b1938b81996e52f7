#pragma once
#include "engine/widgets/Brush.h"
#include "engine/widgets/Widget.h"
#include "ui/Toast.h"

// A few words over the world: points, a short speech, what happened to a thing. They pop up, rise with a little drift
// and tilt, squash away, and are gone after two seconds.
class FloatingText : public Widget {
public:
    // In world units and degrees; drift and tilt go to either side.
    struct How {
        float rise = 0.5f, drift = 0.1f, tilt = 6, grow = 1;
        InfoTextColorID colour = InfoTextColorID::White;
    };
    static FloatingText& Create(std::string text, WorldPoint at, How how);

    // The more points, the larger.
    static FloatingText& CreateBonusPointsText(std::string text, int points, WorldPoint at);

    enum class TextAppearLocationID : std::uint8_t { OverlapObject, Left, Right, Above, Below };

    // It stays beside a thing that moves, or stands in the middle of a widget, in front of it.
    FloatingText& Follow(const Object& thing);
    FloatingText& OverUI(Widget& widget);

    const std::string& Text() const { return text; }

    FloatingText(std::string text, How how);
    void Update() override;
    void Draw(const Brush& brush) override;

    // ---- Nothing uses these yet
    static FloatingText& CreateOverheadSpeech(std::string text, WorldPoint at, Object& speaker);
    // Over the thing; none while they are muted.
    static Ref<FloatingText> CreateObjectMatchedPointsText(int points, const Object& thing);
    static void MuteFor(float seconds);
    static FloatingText& CreateDeathHealedPointsText(int points, WorldPoint at);
    static FloatingText& CreateInfoText(std::string text, const Object& thing, How how,
                                        TextAppearLocationID where = TextAppearLocationID::Above);
    // It lives longer by the flight, which fills its last seconds.
    FloatingText& FlyToPosition(WorldPoint to, float seconds);
    FloatingText& AddCompleteCallback(std::function<void()> call);
    // Below another object, in its middle.
    FloatingText& Reparent(Object& parent);
    // When its time is over it stays, stopped and unseen, and this is called.
    void AddCustonmDestroyFunc(std::function<void()> call) { atEndInstead = std::move(call); }
    void StopAndResetParams(); // at once, until it begins anew
    void Init(How how);
    bool Done() const { return stopped || age >= StayTime + travelTime; }

private:
    static constexpr float StayTime = 2;
    std::string text;
    How how;
    TextStyle style;
    Vec3 start; // in its parent
    Ref<const Object> followed;
    Vec2 beside;
    std::optional<Vec2> target; // in its parent, too
    Vec2 drift;
    float age = 0, travelTime = 0;
    bool stopped = false;
    std::function<void()> onEnd, atEndInstead;
};
