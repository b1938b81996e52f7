#include "motion/GameActions.h"
#include "definitions/Sheet.h"
#include "engine/Log.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"

namespace {
// A value moves by what the step says, or to it when that isn't "relative". "from": it comes from there instead.
template <class V, class Read, class Write>
Sequence::Step<Object> Toward(V value, const Json& step, Read read, Write write) {
    const bool isRelative = step.GetBool("relative", true), isFrom = step.GetBool("from");
    return [=, way = std::make_shared<std::optional<std::pair<V, V>>>()](Object& object, float t) {
        if (!*way) {
            const V now = read(object), other = isRelative ? V(now + value) : value;
            *way = isFrom ? std::pair(other, now) : std::pair(now, other);
        }
        const auto& [begin, end] = **way;
        write(object, t == 1 ? end : V(begin + (end - begin) * t));
    };
}
Vec2 Place(const Json& step) {
    return {step.GetFloat("x"), step.GetFloat("y")};
}

using Mover = Sequence::Step<Object> (*)(const Json& step);
const std::map<std::string_view, Mover> movers{
    {"move",
     [](const Json& step) {
         const bool inWorld = step.GetBool("world");
         return Toward(
             Vec3(Place(step)), step,
             [inWorld](Object& o) { return inWorld ? o.World().position : o.Local().position; },
             [inWorld](Object& o, Vec3 at) { inWorld ? o.SetWorldPosition(at) : o.SetPosition(at); });
     }},
    {"turn",
     [](const Json& step) {
         return Toward(
             step.GetFloat("by"), step, [](Object& o) { return o.Local().angle; },
             [](Object& o, float angle) { o.SetAngle(angle); });
     }},
    {"scale",
     [](const Json& step) {
         return Toward(
             Place(step), step, [](Object& o) { return o.Local().scale; },
             [](Object& o, Vec2 scale) { o.SetScale(scale); });
     }},
    {"fade",
     [](const Json& step) {
         return Toward(
             step.GetFloat("by", 1), step, [](Object& o) { return o.Local().alpha; },
             [](Object& o, float alpha) { o.SetAlpha(alpha); });
     }},
};
const std::map<std::string_view, void (*)(const Json& step, Object& object)> deeds{
    {"show", [](const Json& step, Object& object) { object.SetActive(step.GetBool("on", true)); }},
    {"toggle", [](const Json&, Object& object) { object.SetActive(!object.Active()); }},
    {"log", [](const Json& step, Object&) { Log::Information(step.GetString("text")); }},
    {"travel", [](const Json& step, Object&) { Game::LoadLevel(step.GetString("text")); }},
    {"destroy", [](const Json&, Object& object) { Scene::Instance().Destroy(object); }},
};

// One after the other, unless a step says when. Gives the time at which all is over.
float LinkAll(const Json& steps, Object& object, Sequence& sequence, float begin);
float Link(const Json& step, Object& object, Sequence& sequence, float begin) {
    const float at = begin + step.GetFloat("delay");
    if (const Json* steps = step.Find("steps")) {
        float end = at;
        for (int round = std::max(1, step.GetInt("loop", 1)); round > 0; --round)
            end = LinkAll(*steps, object, sequence, end);
        return end;
    }
    const std::string kind = step.GetString("do");
    if (const auto mover = movers.find(kind); mover != movers.end()) {
        const float seconds = step.GetFloat("seconds", 1);
        sequence.Insert(at, object, seconds, mover->second(step), EaseByNumber(step.GetInt("ease", 1)));
        return at + seconds;
    }
    if (const auto deed = deeds.find(kind); deed != deeds.end())
        sequence.CallAt(at, [deed = deed->second, step, object = Ref<Object>(object)] {
            if (object) deed(step, *object);
        });
    else if (kind != "wait")
        Log::Error("No action does " + kind);
    return at;
}
float LinkAll(const Json& steps, Object& object, Sequence& sequence, float begin) {
    float end = begin;
    for (const Json& step : steps.Items())
        end = std::max(end, Link(step, object, sequence, step.Find("at") ? begin + step.GetFloat("at") : end));
    return end;
}
} // namespace

GameActions::GameActions() {
    ConvertExtensions::TryDeserializeObject(Sheets::Config("GameActions"), actions);
}
const Json* GameActions::Find(std::string_view key, std::string_view value) const {
    const auto found =
        std::ranges::find_if(actions.Items(), [&](const Json& one) { return one.GetString(key) == value; });
    return found == actions.Items().end() ? nullptr : &*found;
}
void GameActions::Run(const Json& action, Object& object) {
    Sequence& sequence = Tweens::New(object);
    const float end = LinkAll(action["steps"], object, sequence, 0);
    sequence.CallAt(end, [] {}).Loop(std::max(-1, action.GetInt("loop", 1) - 1), action.GetBool("back"));
}
