/*
 * Runs several motions of one object side by side, even on the same value. Start finds or adds the
 * component, and Begin builds a sequence whose step reads the present value and adds only what the
 * motion has moved since its last step. That running total is shared between the step and the list
 * of running motions: Passing uses it to see through punches and shakes, and Remove to take them
 * back. Disabling the component or hiding its object pauses the sequences.
 */
#include "engine/ObjectTweens.h"
#include "engine/Random.h"

using Kind = NamedTween::Kind;

namespace {
// Indexed by the number of the Kind, so the order must follow the enum.
constexpr const char* kindNames[] = {"PunchScale", "PunchPosition", "ShakePosition", "MoveTo",   "MoveBy",
                                     "ScaleTo",    "ScaleBy",       "RotateTo",      "RotateBy", "FadeTo"};

bool ComesBack(Kind kind) {
    return kind == Kind::PunchScale || kind == Kind::PunchPosition || kind == Kind::ShakePosition;
}

Vec2 Read(const Object& o, const NamedTween& tween) {
    switch (tween.kind) {
    case Kind::PunchScale:
    case Kind::ScaleTo:
    case Kind::ScaleBy:
        return o.Local().scale;
    case Kind::RotateTo:
    case Kind::RotateBy:
        return {o.Local().angle, 0};
    case Kind::FadeTo:
        return {o.Local().alpha, 0};
    default:
        return (tween.local ? o.Local() : o.World()).position.XY();
    }
}
void Write(Object& o, const NamedTween& tween, Vec2 value) {
    switch (tween.kind) {
    case Kind::PunchScale:
    case Kind::ScaleTo:
    case Kind::ScaleBy:
        o.SetScale(value);
        break;
    case Kind::RotateTo:
    case Kind::RotateBy:
        o.SetAngle(value.x);
        break;
    case Kind::FadeTo:
        o.SetAlpha(value.x);
        break;
    default:
        if (tween.local)
            o.SetPosition(Vec3(value, o.Local().position.z));
        else
            o.SetWorldPosition(Vec3(value, o.World().position.z));
    }
}
// How far it goes in all, from there.
Vec2 Way(Vec2 from, const NamedTween& tween) {
    switch (tween.kind) {
    case Kind::MoveTo:
    case Kind::ScaleTo:
    case Kind::RotateTo:
    case Kind::FadeTo:
        return tween.amount - from;
    case Kind::ScaleBy:
        // The amount is a factor: from 2 with 1.5 the way is 1, which ends at 3.
        return {from.x * (tween.amount.x - 1), from.y * (tween.amount.y - 1)};
    default:
        return tween.amount;
    }
}
} // namespace

void ObjectTweens::Start(Object& object, NamedTween tween, std::function<void()> onEnd) {
    object.GetOrAdd<ObjectTweens>().Begin(std::move(tween), std::move(onEnd));
}
void ObjectTweens::Begin(NamedTween tween, std::function<void()> onEnd) {
    std::erase_if(running, [](const Running& r) { return !r.sequence; });
    for (std::size_t i = 0; i < running.size(); ++i) {
        // Every field must agree, the delay and the name too. The running motion goes on and the
        // new onEnd is dropped.
        if (running[i].request == tween) return;
        // Remove shifts the later entries down, so i steps back; from 0 it wraps round and ++i
        // brings it to 0 again.
        if (running[i].request.kind == tween.kind) Remove(i--);
    }
    auto given = std::make_shared<Vec2>();
    auto way = std::make_shared<std::optional<Vec2>>();
    auto step = [tween, given, way](ObjectTweens& self, float t) {
        Object& o = self.GetObject();
        // Worked out at the first step, not in Begin, so that changes during a delay count. What a
        // punch has added is left out: ScaleTo 2 begun at 1.2, with 0.2 from a punch, has a way of
        // 1 and ends at 2 once the punch is over.
        if (!*way) *way = Way(Read(o, tween) - self.Passing(tween.kind), tween);
        Vec2 now = **way * t;
        if (tween.kind == Kind::ShakePosition) {
            // The spread shrinks with t: an amount of 10 gives at most 2.5 either way at t 0.75,
            // and 0 at t 1.
            Random& chance = Random::Looks();
            now = {(*way)->x * (1 - t) * chance.Range(-1.f, 1.f), (*way)->y * (1 - t) * chance.Range(-1.f, 1.f)};
        }
        // With 3 given and 5 due it adds 2, so what other motions did in between stays.
        Write(o, tween, Read(o, tween) + (now - *given));
        *given = now;
    };
    const bool punch = tween.kind == Kind::PunchScale || tween.kind == Kind::PunchPosition;
    const Ease ease = punch ? Punch : tween.kind == Kind::ShakePosition ? Linear : EaseByNumber(tween.ease);
    // It moves this component: whoever ends the object's other motions would else leave it in the middle of a punch.
    Sequence& sequence = Tweens::New(*this);
    sequence.Delay(tween.delay).Append(*this, tween.seconds, step, ease).OnEnd(std::move(onEnd));
    if (tween.loop != NamedTween::Loop::None) sequence.Loop(-1, tween.loop == NamedTween::Loop::PingPong);
    // On a hidden object, or one still being built, it waits for OnEnable.
    sequence.SetPaused(!ActiveAndEnabled());
    running.push_back({std::move(tween), sequence, given});
}
Vec2 ObjectTweens::Passing(Kind kind) const {
    const auto ofScale = [](Kind k) { return k == Kind::PunchScale || k == Kind::ScaleTo || k == Kind::ScaleBy; };
    const auto ofPlace = [](Kind k) {
        return k == Kind::PunchPosition || k == Kind::ShakePosition || k == Kind::MoveTo || k == Kind::MoveBy;
    };
    Vec2 sum;
    // Turns and fades match neither group, so nothing is added up for them.
    for (const Running& r : running)
        if (r.sequence && ComesBack(r.request.kind) &&
            (ofScale(kind) ? ofScale(r.request.kind) : ofPlace(kind) && ofPlace(r.request.kind)))
            sum += *r.given;
    return sum;
}
void ObjectTweens::Remove(std::size_t index) {
    const Running gone = running[index];
    running.erase(running.begin() + std::ptrdiff_t(index));
    if (!gone.sequence) return;
    gone.sequence->Kill();
    // A punch with 0.2 given at scale 1.2 goes back to 1; a MoveTo stays where it got to.
    if (ComesBack(gone.request.kind)) Write(GetObject(), gone.request, Read(GetObject(), gone.request) - *gone.given);
}
template <class Test> void ObjectTweens::RemoveIf(Test test) {
    // From the back, so an erase shifts only entries already tested.
    for (std::size_t i = running.size(); i-- > 0;)
        if (test(running[i])) Remove(i);
}

void ObjectTweens::Stop(Object& object, std::string_view name) {
    if (auto self = object.Get<ObjectTweens>())
        self->RemoveIf([&](const Running& r) { return name.empty() || r.request.name == name; });
}
void ObjectTweens::StopKind(Object& object, Kind kind) {
    if (auto self = object.Get<ObjectTweens>())
        self->RemoveIf([&](const Running& r) { return r.request.kind == kind; });
}
int ObjectTweens::Count(Object& object, std::string_view name) {
    auto self = object.Get<ObjectTweens>();
    if (!self) return 0;
    return int(std::ranges::count_if(
        self->running, [&](const Running& r) { return r.sequence && (name.empty() || r.request.name == name); }));
}
bool ObjectTweens::Playing(Object& object, std::string_view textOfKind) {
    auto self = object.Get<ObjectTweens>();
    return self && std::ranges::any_of(self->running, [&](const Running& r) {
               return r.sequence &&
                      std::string_view(kindNames[int(r.request.kind)]).find(textOfKind) != std::string_view::npos;
           });
}

void ObjectTweens::OnEnable() {
    for (Running& r : running)
        if (r.sequence) r.sequence->SetPaused(false);
}
void ObjectTweens::OnDisable() {
    for (Running& r : running)
        if (r.sequence) r.sequence->SetPaused(true);
}
void ObjectTweens::OnDestroy() {
    // Kills directly instead of through Remove, so nothing is written to the object while it ends.
    for (Running& r : running)
        if (r.sequence) r.sequence->Kill();
}
