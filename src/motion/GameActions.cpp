/*
 * Turns motions written as JSON into something that can be played on an object. Stages reads a
 * list of steps, looks up what each does among the kinds, and gives it a start and a length; a
 * step with steps of its own becomes a Stages inside. Playing means calling Go with a time: it
 * passes through the rounds in between and moves the stages that were met since the last call. Run
 * drives this from a Sequence. The named actions from the configuration are kept beside it in a
 * list that can be searched and changed.
 */
#include "motion/GameActions.h"
#include "definitions/Sheet.h"
#include "engine/Contains.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "foundation/Game.h"
#include "motion/CurveClip.h"
#include <ranges>

namespace {
constexpr int OutQuadNumber = 1, LinearNumber = 21;

// A value moves by what the step says, or to it when that isn't "relative". "from": it comes from there instead.
template <class V, class Read, class Write>
Sequence::Step<Object> Toward(const Json& step, Read read, Write write, std::function<V(V now)> goal,
                              bool usuallyFrom = false) {
    const bool isFrom = step.GetBool("from", usuallyFrom);
    // Both ends are fixed at the first call, not when the step is built, so it starts from
    // wherever earlier steps have left the object. They are shared by copies of the function and
    // kept afterwards: a repeated round runs between the same two values.
    return [=, way = std::make_shared<std::optional<std::pair<V, V>>>()](Object& object, float t) {
        if (!*way) {
            const V now = read(object), other = goal(now);
            *way = isFrom ? std::pair(other, now) : std::pair(now, other);
        }
        const auto& [begin, end] = **way;
        // At t = 1 the end itself is written, free of rounding. An ease that goes beyond 1
        // overshoots.
        write(object, t == 1 ? end : V(begin + (end - begin) * t));
    };
}
bool IsRelative(const Json& step) {
    return step.GetBool("relative", true);
}
// Where one number ends. What the step doesn't name stays as it is.
float Goal(const Json& step, const char* name, float now) {
    // With x at 5, a step of 2 ends at 7, or at 2 if it isn't relative.
    return step.Find(name) ? step.GetFloat(name) + (IsRelative(step) ? now : 0) : now;
}

Sequence::Step<Object> Move(const Json& step) {
    const bool inWorld = step.GetBool("world");
    return Toward<Vec3>(
        step, [inWorld](Object& o) { return inWorld ? o.World().position : o.Local().position; },
        [inWorld](Object& o, Vec3 at) { inWorld ? o.SetWorldPosition(at) : o.SetPosition(at); },
        [step](Vec3 now) { return Vec3(Goal(step, "x", now.x), Goal(step, "y", now.y), Goal(step, "z", now.z)); });
}
// To an angle it goes the shortest way.
Sequence::Step<Object> Turn(const Json& step) {
    // Unlike the other kinds, this one comes from the given angle unless "from" says no: "by" 90
    // starts at 90 degrees more and ends at the present angle.
    const bool inWorld = step.GetBool("world");
    const auto read = [inWorld](Object& o) { return inWorld ? o.World().angle : o.Local().angle; };
    return Toward<float>(
        step, read,
        [inWorld, read](Object& o, float angle) { o.SetAngle(inWorld ? o.Local().angle + angle - read(o) : angle); },
        [step](float now) {
            const float by = step.GetFloat("by");
            // From 350 to 10 the remainder of -340 is 20, so the goal is 370 and not a way back of
            // 340 degrees.
            return IsRelative(step) ? now + by : now + std::remainder(by - now, 360.f);
        },
        true);
}
Sequence::Step<Object> Scale(const Json& step) {
    return Toward<Vec2>(
        step, [](Object& o) { return o.Local().scale; }, [](Object& o, Vec2 scale) { o.SetScale(scale); },
        [step](Vec2 now) {
            // An axis that isn't named counts as 1, also when relative: a scale of 1 then goes to
            // 2.
            return Vec2{step.GetFloat("x", 1), step.GetFloat("y", 1)} + (IsRelative(step) ? now : Vec2());
        });
}
Sequence::Step<Object> Fade(const Json& step) {
    return Toward<float>(
        step, [](Object& o) { return o.Local().alpha; }, [](Object& o, float alpha) { o.SetAlpha(alpha); },
        [step](float now) { return std::clamp(step.GetFloat("by", 1) + (IsRelative(step) ? now : 0), 0.f, 1.f); });
}
// Itself, or another one that "what" names, below the same root.
void Destroy(const Json& step, Object& object) {
    const Json* what = step.Find("what");
    const Object* root = &object;
    while (what && root->Parent()) root = root->Parent();
    if (const Ref<Object> found = what ? root->Find(what->ToText()) : Ref<Object>(object))
        Scene::Instance().Destroy(*found);
}

GameActions::Kind Deed(std::string label, void (*deed)(const Json& step, Object& object)) {
    return {std::move(label), [deed](const Json& step) -> Sequence::Step<Object> {
                return [deed, step](Object& object, float) { deed(step, object); };
            }};
}

// What is played: it can be at any moment of its time, and goes there from where it was.
struct Stage {
    double at = 0, seconds = 0;
    std::function<void(Object&, double)> go;
};
// A curve given as pairs of time and value goes before a numbered ease. Single steps usually slow
// down toward their end, while a whole list runs evenly.
std::function<float(float)> EaseOf(const Json& step, int usual) {
    CurveInfo curve;
    const auto number = [](const Json& one) { return Text::ToDecimal<float>(one.ToText()).value_or(0); };
    for (const Json& key : step["curve"].Items()) curve.Keys.push_back({number(key[0]), number(key[1])});
    if (curve.Keys.empty()) return EaseByNumber(step.GetInt("ease", usual));
    return [curve](float t) { return curve.At(t); };
}

constexpr double Close = 1e-4; // frames are counted in double, times given in float
constexpr double Endless = std::numeric_limits<double>::infinity();

// Steps that are gone through together, each in its time.
class Stages {
public:
    // In so many rounds; 0: for ever. In each it begins where it began, or goes there and back.
    Stages(const Json& list, int rounds);
    double Seconds() const { return rounds == 0 ? Endless : once * rounds; }
    void Go(Object& object, double to);

private:
    void GoInRound(Object& object, double to);
    bool IsBackwards() const { return isBack && round % 2 != 0; }
    std::vector<Stage> stages;
    // last is the time reached in the present round. It begins below 0 so that a step at 0 still
    // counts as ahead.
    double once = 0, last = -1;
    int rounds, round = 0;
    bool isBack;
    std::function<float(float)> ease;
};

Stages::Stages(const Json& list, int rounds)
    : rounds(rounds), isBack(list.GetBool("back")), ease(EaseOf(list, LinearNumber)) {
    // Where the step before ends, and so where the next one starts unless it has an "at"; "delay"
    // is added to either. After a step of 1 s, a delay of 0.5 means a start at 1.5. Behind an
    // endless step this is infinite, so what follows there needs its own "at" to be played.
    double end = 0;
    const auto add = [&](double at, double seconds, std::function<void(Object&, double)> go) {
        stages.push_back({at, seconds, std::move(go)});
        end = at + seconds;
        once = std::max(once, end);
    };
    for (const Json& step : list["steps"].Items()) {
        const double at = (step.Find("at") ? step.GetFloat("at") : end) + step.GetFloat("delay");
        if (step.Find("steps")) {
            // Each round goes on from where the last one ended, unless it is the way back or there is no last one.
            const int loop = std::max(0, step.GetInt("loop", 1));
            // Otherwise every round gets its own Stages, whose steps take their start anew: a
            // relative move by 1 with loop 3 ends 3 further on. One Stages with 3 rounds would
            // jump back to its start each time.
            const bool isOne = loop == 0 || step.GetBool("back");
            end = at;
            for (int i = isOne ? 1 : loop; i > 0; --i) {
                const auto inner = std::make_shared<Stages>(step, isOne ? loop : 1);
                add(end, inner->Seconds(), [inner](Object& object, double to) { inner->Go(object, to); });
            }
            continue;
        }
        const std::string kind = step.GetString("do");
        const auto& kinds = GameActions::GetRegistGameActionCreateDic();
        const auto found = kinds.find(kind);
        if (found == kinds.end()) {
            Log::Error("No action does " + kind);
            continue;
        }
        // The kind decides whether a step can take time: where its own seconds are 0, those in the
        // step aren't read.
        const float seconds = found->second.seconds > 0 ? step.GetFloat("seconds", found->second.seconds) : 0;
        add(at, seconds,
            [seconds, play = found->second.make(step), ease = EaseOf(step, OutQuadNumber)](Object& object, double to) {
                play(object, ease(seconds > 0 ? float(to / seconds) : 1));
            });
    }
    constexpr double Empty = 0.1;
    // Go divides by once, so even a list without steps needs a length.
    if (stages.empty()) once = Empty;
    once = std::max(once, 1 / 60.); // else an endless one would never come through
}
// Brings to their state at this time the stages that were touched since the last call. One that is
// over isn't written again, which leaves the object to others. On the way back the order is
// reversed, so that the earlier step has the last word, and deeds that are passed are done again.
void Stages::GoInRound(Object& object, double to) {
    const double from = std::exchange(last, to);
    const auto pass = [&](Stage& stage) {
        const double end = stage.at + stage.seconds;
        const bool isMet =
            to >= from ? from < end - Close && to >= stage.at - Close : from > stage.at + Close && to <= end + Close;
        if (!isMet) return;
        const double passed = to - stage.at;
        // A long frame may leap over an end, so the time is held within the stage: from 0.9 to 2,
        // a stage at 1 of 0.5 s gets 0.5 and is left finished.
        stage.go(object, passed < Close ? 0 : passed > stage.seconds - Close ? stage.seconds : passed);
    };
    if (to >= from)
        for (Stage& stage : stages) pass(stage);
    else
        for (Stage& stage : std::views::reverse(stages)) pass(stage);
}
void Stages::Go(Object& object, double to) {
    // The very end of a round still belongs to it: with rounds of 1 s, a time of 1 is in round 0
    // and 1.5 in round 1.
    const int now = std::max(0, int(std::ceil((to - Close) / once)) - 1);
    while (round != now) {
        const bool isOn = now > round;
        // A round that is left is first brought to its border, or steps near it would be missed in
        // a long frame. That border is 0 when going on from a backwards round, and once from an
        // ordinary one.
        GoInRound(object, IsBackwards() == isOn ? 0 : once);
        round += isOn ? 1 : -1;
        // Without "back" the next round starts over, so last goes outside it and the steps at its
        // edge are met again. With "back" it goes on from the same border.
        if (!isBack) last = isOn ? -1 : once + 1;
    }
    const double passed = to - round * once, share = IsBackwards() ? 1 - passed / once : passed / once;
    // The ease bends the time of the whole round. An endless round has no share to bend, and 0
    // times infinity is no number, so the plain time is used.
    GoInRound(object, once == Endless ? to : once * ease(float(share))); // a step in it may go on for ever
}
} // namespace

GameActions::GameActions()
    : kinds{
          {"move", {"移动行为(世界或本地坐标系)", Move, 1}},
          {"turn", {"旋转行为(世界或本地坐标系)", Turn, 1}},
          {"scale", {"缩放行为", Scale, 1}},
          {"fade", {"透明度", Fade, 1}},
          {"wait", Deed("延时行为", [](const Json&, Object&) {})},
          {"show", Deed("激活与解除激活", [](const Json& step, Object& o) { o.SetActive(step.GetBool("on", true)); })},
          {"toggle", Deed("激活与解除激活", [](const Json&, Object& object) { object.SetActive(!object.Active()); })},
          {"log", Deed("自定义LOG行为", [](const Json& step, Object&) { Log::Information(step.GetString("text")); })},
          {"travel", Deed("场景跳转行为", [](const Json& step, Object&) { Game::LoadLevel(step.GetString("text")); })},
          {"destroy", Deed("销毁", Destroy)}} {
    Json read;
    ConvertExtensions::TryDeserializeObject(Sheets::Config("GameActions"), read);
    for (const Json& action : read.Items()) {
        // Doubles are reported but still added; Find gives the first. The check has to come before
        // the action is added, or it would find itself.
        if (Find("name", action.GetString("name"))) Log::Information("GameAction 名称重复:" + action.GetString("name"));
        if (Find("description", action.GetString("description")))
            Log::Information("GameAction 描述重复:" + action.GetString("description"));
        actions.push_back(action);
    }
}
// Points into the list, so it is good until an action is added or deleted.
const Json* GameActions::Find(std::string_view key, std::string_view value) const {
    const auto found = std::ranges::find_if(actions, [&](const Json& one) { return one.GetString(key) == value; });
    return found == actions.end() ? nullptr : &*found;
}
void GameActions::Delete(std::string_view key, std::string_view value) {
    if (const Json* found = Find(key, value)) actions.erase(actions.begin() + (found - actions.data()));
}
std::vector<std::string> GameActions::GetAllActionsDescription() {
    std::vector<std::string> all;
    for (const Json& action : Instance().actions)
        if (std::string text = action.GetString("description"); !Contains(all, text)) all.push_back(std::move(text));
    return all;
}
bool GameActions::AddGameAction(const std::string& name, const std::string& description, const Json& steps) {
    if (!IsActionNameNotRegisted(name) || !IsActionDescriptionNotRegisted(description)) return false;
    Instance().actions.push_back(Json::Object{{"name", name}, {"description", description}, {"steps", steps}});
    return true;
}
std::string GameActions::GetDebugInfo(const Json& step) {
    const auto& kinds = Instance().kinds;
    // Goes down through nested steps: one unknown "do" deep inside turns the whole line red.
    const std::function<bool(const Json&)> canBe = [&](const Json& one) {
        const Json* steps = one.Find("steps");
        return steps ? std::ranges::all_of(steps->Items(), canBe) : kinds.contains(one.GetString("do"));
    };
    const std::string kind = step.Find("steps") ? "steps" : step.GetString("do");
    const auto found = kinds.find(kind);
    const std::string label = found != kinds.end() ? found->second.label : step.Find("steps") ? "序列行为" : "";
    return "<color=#" + std::string(canBe(step) ? "00ff00" : "ff0000") + ">" + kind + "(" + label + ")</color>\n";
}

namespace {
// For ever, or until another motion is over that belongs to it. What is given up takes that one along.
struct Playing {
    Stages all;
    Ref<Sequence> next;
    double frames = 0;
    // The step's function shares this object, so it goes when the sequence lets go of that
    // function, and a motion still waiting or running ends with it.
    ~Playing() {
        if (next) next->Kill();
    }
};
} // namespace

Ref<Sequence> GameActions::Run(const Json& action, Object& object, Sequence* next) {
    const auto playing = std::make_shared<Playing>(Stages(action, std::max(0, action.GetInt("loop", 1))), next);
    const double seconds = playing->all.Seconds();
    Sequence& sequence = Tweens::New(object);
    if (!next && seconds != Endless)
        return sequence.Append(
            object, float(seconds), [=](Object& target, float t) { playing->all.Go(target, t * seconds); }, Linear);
    if (next) next->SetPaused(true);
    // In rounds of a frame: what has no end rests with the land.
    const auto go = [=, &sequence](Object& target, float t) {
        // Whole frames plus the part of this one: after 90 frames, at t = 0.5, it is 90.5 / 60 =
        // 1.508 s.
        const double passed = std::min(seconds, (playing->frames + t) / 60);
        if (t == 1) ++playing->frames;
        playing->all.Go(target, passed);
        if (passed < seconds) return;
        // The sequence goes on turning while next runs, since its end would release Playing and
        // kill next. When next is over, the Ref is empty and the loop is ended from here.
        if (playing->next)
            playing->next->SetPaused(false);
        else
            sequence.Loop(0);
    };
    return sequence.Append(object, 1 / 60.f, go, Linear)
        .Loop(seconds == Endless ? -1 : std::numeric_limits<int>::max());
}
