#pragma once
#include "engine/Ease.h"
#include "engine/Object.h"
#include "engine/Run.h"
#include <deque>

// Tweens, one after the other: steps at their times, taken once a frame after the routines.
//     Tweens::New(scope).Append(object, 0.5f, MoveTo(there)).Wait(1).Call(f).OnEnd(g);
// A step gets its target and how far it is, from 0 to exactly 1. One whose target is gone is skipped, the rest goes on.
class Sequence : public Living {
public:
    template <class T> using Step = std::function<void(T&, float)>;

    // After all before it.
    template <class T>
    Sequence& Append(T& target, float seconds, std::type_identity_t<Step<T>> step, Ease ease = OutQuad) {
        return Insert(end, target, seconds, std::move(step), ease);
    }
    // Together with the last one.
    template <class T>
    Sequence& Join(T& target, float seconds, std::type_identity_t<Step<T>> step, Ease ease = OutQuad) {
        return Insert(last, target, seconds, std::move(step), ease);
    }
    template <class T>
    Sequence& Insert(float at, T& target, float seconds, std::type_identity_t<Step<T>> step, Ease ease = OutQuad) {
        return Add({at, seconds, ease, target, [&target, step = std::move(step)](float t) { step(target, t); }});
    }
    Sequence& Wait(float seconds) {
        last = end;
        end += seconds;
        return *this;
    }
    Sequence& Call(std::function<void()> call) { return CallAt(end, std::move(call)); }
    Sequence& CallAt(float at, std::function<void()> call);
    // Once more from the beginning, this often; -1 for ever. There and back, each way counts as one.
    Sequence& Loop(int more, bool thereAndBack = false);
    // Before the first round begins.
    Sequence& Delay(float seconds) {
        ticks = -double(seconds) * 60;
        return *this;
    }
    void SetPaused(bool on) { paused = on; }
    // Counts real time: moves while the game stands still.
    Sequence& Unscaled() {
        unscaled = true;
        return *this;
    }
    Sequence& OnEnd(std::function<void()> call) {
        onEnd = std::move(call);
        return *this;
    }

    void Kill();     // leaves the values, runs nothing
    void Complete(); // jumps to the end and runs the end call

private:
    friend class Tweens;
    struct Piece {
        float at, seconds;
        Ease ease;
        Ref<Living> target;
        std::function<void(float)> step;
        bool call = false, done = false;
    };
    Sequence& Add(Piece piece);
    void MoveTo(double now);
    void Take(Piece& piece, float t);
    void Leave(const Living& target);
    std::deque<Piece> pieces; // a step may add some, and goes on itself
    std::function<void()> onEnd;
    Ref<Living> scope;
    float last = 0, end = 0;
    double ticks = 0; // whole frames: adding up sixtieths drifts
    int more = 0;
    bool thereAndBack = false, backwards = false, unscaled = false, paused = false, over = false, scoped = false;
};

// All sequences of the run.
class Tweens : public Singleton<Tweens> {
public:
    // Ends with its scope: an object, a component, a level; without one, with the run.
    static Sequence& New(Living& scope);
    static Sequence& New();
    // A call after some seconds, unless the scope has ended by then.
    static Sequence& After(Living& scope, float seconds, std::function<void()> call) {
        return New(scope).Wait(seconds).Call(std::move(call));
    }
    // No sequence moves this any more. What they do besides goes on, and so do the motions that have a name.
    void KillOf(const Living& target);
    void Step();
    std::size_t Count() const { return all.size(); }

private:
    std::vector<std::unique_ptr<Sequence>> all;
};

// Steps for objects. Each starts from where the object is when its turn comes.
Sequence::Step<Object> MoveTo(Vec3 to);
Sequence::Step<Object> MoveWorldTo(Vec3 to);
Sequence::Step<Object> ScaleTo(Vec2 to);
Sequence::Step<Object> FadeTo(float alpha);
