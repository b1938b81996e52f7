#pragma once
#include "engine/Sequence.h"

// One motion of an object that is found again by its name.
struct NamedTween {
    enum class Kind : std::uint8_t {
        PunchScale,
        PunchPosition,
        ShakePosition,
        MoveTo,
        MoveBy,
        ScaleTo,
        ScaleBy,
        RotateTo,
        RotateBy,
        FadeTo
    };
    enum class Loop : std::uint8_t { None, Loop, PingPong };

    Kind kind = Kind::MoveTo;
    std::string name;
    float seconds = 0;
    Vec2 amount; // x alone for rotations (degrees) and fades
    Loop loop = Loop::None;
    int ease = 1;
    float delay = 0;
    bool local = true;
    bool operator==(const NamedTween&) const = default;
};

// The named motions of an object. They change it by differences, so that a punch, a shake and an idle motion mix; a
// punch or a shake leaves it where it found it, also when stopped. They rest while the object is hidden and end with
// it.
class ObjectTweens : public Component {
public:
    // The same request as a running one is that one. Another of its kind takes its place.
    static void Start(Object& object, NamedTween tween, std::function<void()> onEnd = {});

    // An empty name stops all. Whatever moved stays where it is, and nothing is told of an end.
    static void Stop(Object& object, std::string_view name = {});
    static void StopKind(Object& object, NamedTween::Kind kind);
    static int Count(Object& object, std::string_view name = {});
    // Whether a motion runs whose kind's name holds the text: "Scale" means three kinds.
    static bool Playing(Object& object, std::string_view textOfKind);

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct Running {
        NamedTween request;
        Ref<Sequence> sequence;
        std::shared_ptr<Vec2> given; // what it added so far
    };
    void Begin(NamedTween tween, std::function<void()> onEnd);
    // What punches and shakes add just now to the value that such a motion changes, and will take back.
    Vec2 Passing(NamedTween::Kind kind) const;
    void Remove(std::size_t index);
    template <class Test> void RemoveIf(Test test);
    std::vector<Running> running;
};
