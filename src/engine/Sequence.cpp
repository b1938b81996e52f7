/*
 * Moves values and runs calls at set times, frame by frame. Step counts frames for each running
 * sequence and hands the time to Sequence::MoveTo, which takes the pieces that are due and then
 * starts another round or ends. Ending only marks a sequence as over; Step deletes it after its
 * loop, so a reference from New must not be kept beyond that.
 */
#include "engine/Sequence.h"
#include "engine/Guard.h"
#include "engine/Quiet.h"

// Also moves the mark that Join starts from, even for a call.
Sequence& Sequence::Add(Piece piece) {
    last = piece.at;
    end = std::max(end, piece.at + piece.seconds);
    pieces.push_back(std::move(piece));
    return *this;
}
Sequence& Sequence::CallAt(float at, std::function<void()> call) {
    return Add(
        {at, 0, Linear, {}, [call = std::move(call)](float) { Guarded(call.target_type(), "Tween", call); }, true});
}
Sequence& Sequence::Loop(int times, bool back) {
    more = times;
    thereAndBack = back;
    return *this;
}
void Sequence::Kill() {
    over = true;
    EndLife();
}
void Sequence::Complete() {
    more = 0;
    if (!over) MoveTo(end);
}

// The step holds a plain reference to its target, so it must not run once that is gone.
void Sequence::Take(Piece& piece, float t) {
    if (!piece.call && !piece.target) return;
    Guarded("Tween", [&] { piece.step(t); });
}

void Sequence::MoveTo(double now) {
    constexpr double close = 1e-4; // frames are counted in double, times given in float
    for (std::size_t i = 0; i < pieces.size() && !over; ++i) {
        if (pieces[i].done) continue;
        // Backwards the same pieces are passed from their ends.
        const double at = backwards ? end - pieces[i].at - pieces[i].seconds : pieces[i].at;
        // With an end of 3, a piece from 0 to 1 begins at 2 on the way back.
        const double passed = now - at;
        // Pieces lie in the order they were added, not by time, so a later one may be due already.
        if (passed < -close) continue;
        // Six frames make 0.1, a hair less than 0.1f: the margin ends such a piece now, not a
        // frame later.
        const float t = passed > pieces[i].seconds - close ? 1 : std::max(0.f, float(passed / pieces[i].seconds));
        // Set before the step runs, or a call that asks for Complete would meet itself again.
        if (t >= 1) pieces[i].done = true;
        Take(pieces[i], pieces[i].ease(backwards ? 1 - t : t));
    }
    if (over || now < end - close) return;
    if (more != 0) {
        if (more > 0) --more;
        if (thereAndBack) backwards = !backwards;
        // A delay is negative ticks, so it holds for the first round only.
        ticks = 0;
        for (Piece& piece : pieces) piece.done = false;
        return;
    }
    auto call = std::move(onEnd);
    Kill();
    if (call) Guarded(call.target_type(), "Tween", call);
}
void Sequence::Leave(const Living& target) {
    const auto moves = [&](const Piece& piece) { return !piece.call && piece.target.Get() == &target; };
    if (std::ranges::none_of(pieces, moves)) return;
    // With only calls left besides, everything ends, and neither they nor the end call run.
    if (std::ranges::all_of(pieces, [&](const Piece& piece) { return piece.call || moves(piece); })) return Kill();
    for (Piece& piece : pieces)
        if (moves(piece)) piece.target = {};
}

Sequence& Tweens::New() {
    auto& all = Instance().all;
    all.push_back(std::make_unique<Sequence>());
    return *all.back();
}
Sequence& Tweens::New(Living& scope) {
    Sequence& sequence = New();
    sequence.scope = scope;
    sequence.scoped = true;
    return sequence;
}
void Tweens::KillOf(const Living& target) {
    for (std::size_t i = 0; i < all.size(); ++i)
        if (!all[i]->over) all[i]->Leave(target);
}
void Tweens::Step() {
    const double scale = Time::Scale();
    // Sequences made by a step wait for the next frame; an index survives the vector's growth.
    for (std::size_t i = 0, n = all.size(); i < n; ++i) {
        Sequence& s = *all[i];
        if (s.scoped && !s.scope) s.Kill();
        if (s.over || s.paused) continue;
        // What goes on for ever rests with the land.
        s.ticks += (s.unscaled ? 1 : scale) * (s.more < 0 ? Quiet::Liveliness() : 1);
        s.MoveTo(s.ticks / 60);
    }
    std::erase_if(all, [](auto& s) { return s->over; });
}

namespace {
// A step from the value found at its first call to the one given.
template <class V, class Read, class Write> Sequence::Step<Object> From(V to, Read read, Write write) {
    // The start is kept between rounds: from 2 to 10, a t of 0.25 gives 4 each time.
    return [to, read, write, from = std::make_shared<std::optional<V>>()](Object& o, float t) {
        if (!*from) *from = read(o);
        write(o, t == 1 ? to : V(**from + (to - **from) * t));
    };
}
} // namespace

Sequence::Step<Object> MoveTo(Vec3 to) {
    return From(to, [](Object& o) { return o.Local().position; }, [](Object& o, Vec3 v) { o.SetPosition(v); });
}
Sequence::Step<Object> MoveWorldTo(Vec3 to) {
    return From(to, [](Object& o) { return o.World().position; }, [](Object& o, Vec3 v) { o.SetWorldPosition(v); });
}
Sequence::Step<Object> ScaleTo(Vec2 to) {
    return From(to, [](Object& o) { return o.Local().scale; }, [](Object& o, Vec2 v) { o.SetScale(v); });
}
Sequence::Step<Object> FadeTo(float alpha) {
    return From(alpha, [](Object& o) { return o.Local().alpha; }, [](Object& o, float v) { o.SetAlpha(v); });
}
