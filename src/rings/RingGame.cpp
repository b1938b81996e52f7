/*
 * Plays one puzzle, a step with each Update. Finger input picks a ring and turns it; then each
 * piece is checked for whether it lets go of a knob, whether it is free, or how far it has fallen,
 * and rewards fly off once their piece is gone. Every piece has its own copy of the links, which
 * shrinks during play, beside a pointer to the unchanged one in the map. Falling pieces and flying
 * rewards bar the finger through canTouch, and Tell reports what happens.
 */
#include "rings/RingGame.h"
#include <numbers>

namespace RingButtonGame {
namespace {
constexpr float Margin = 20;  // degrees between two knobs that touch
constexpr float Reach = 0.5f; // around a ring, for fingers
constexpr float Size = 1.8f;  // half of what a piece, or a reward, covers at most

// The short way, to the left above 0.
float Way(float degrees) {
    // 350 becomes -10, and 10 stays 10; exactly half a round counts as -180.
    return Around(degrees + 180) - 180;
}
float AngleOf(Vec2 direction) {
    return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}
// On the rim of a ring, as the screen shows it.
Vec2 OnRim(const RingGame::RotateControl& piece, float direction) {
    return piece.position + Towards(direction, Tuning::Now().Radius);
}
} // namespace

// Pieces and rewards point into the map, so it must outlive the game. GrabCount starts as the
// number of rings that hang on a piece and counts those that haven't let go.
RingGame::RingGame(const Map& map, float halfHeight) : floor(halfHeight) {
    for (const RingButtons& piece : map.ringbuttons)
        pieces.push_back({.piece = &piece,
                          .angle = piece.Theta,
                          .position = piece.position,
                          .Start = piece.Start,
                          .End = piece.End,
                          .Angles = piece.Angles,
                          .GrabCount = int(piece.End.size())});
    for (const Reward& reward : map.rewards) rewards.push_back({.reward = &reward, .position = reward.position});
}
int RingGame::PartsLeft() const {
    return int(std::ranges::count(pieces, false, &RotateControl::gone) +
               std::ranges::count(rewards, false, &RewardControl::gone));
}

// A knob of its own can't pass the one that holds the ring.
RingGame::Room RingGame::RoomOf(const RotateControl& piece) const {
    // Stands for no limit: a ring that hangs on nothing, or has no knobs, turns freely.
    constexpr float free = 1e6f;
    Room room{-free, free};
    if (piece.Start.empty()) return room;
    for (const float knob : piece.piece->buttons)
        for (const float letsGo : piece.Angles) {
            // How far to turn left until this knob reaches the one that holds the ring, which lies
            // at letsGo + 90. With letsGo 0, a knob at 270 and the ring at 0 that is 180, which
            // leaves 160 each way after the margin.
            const float meets = Around(letsGo - (knob - 90) - piece.angle); // so far to the left
            room.left = std::min(room.left, meets - Margin);
            room.right = std::max(room.right, meets - 360 + Margin);
        }
    // Keeps 0 within the room, so the clamp in Turn has its bounds in order. A ring that is
    // already closer than the margin can still turn away, but no further in.
    return {std::min(room.right, 0.f), std::max(room.left, 0.f)};
}

std::size_t RingGame::Find(Vec2 at) const {
    std::size_t best = None;
    float least = Tuning::Now().Radius + Reach;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const RotateControl& piece = pieces[i];
        if (piece.gone || piece.IsFalling() || piece.piece->isDoubleButton) continue;
        const float away = (at - piece.position).Length();
        if (away > Tuning::Now().Radius + Reach) continue;
        // Where rings overlap, one that can't turn now counts as farther off: at 1.0 it counts
        // 1.5, and a movable one at 1.4 is taken.
        const float counts = piece.IsBuckling() ? away + Reach : away;
        // The first ring in reach is accepted whatever it counts, since the added distance may
        // exceed the starting value of least.
        if (best != None && counts >= least) continue;
        best = i;
        least = counts;
    }
    return best;
}

std::vector<Vec2> RingGame::Holding(const RotateControl& piece) const {
    std::vector<Vec2> knobs;
    // Goes by the map's list, whose indexes match held; the piece's own End loses entries during
    // play and just tells who still hangs here.
    for (std::size_t i = 0; i < piece.piece->End.size(); ++i)
        if (Contains(piece.End, piece.piece->End[i]) && !IsLoose(piece, i))
            knobs.push_back(OnRim(piece, piece.angle + piece.piece->buttons[piece.piece->held[i]]));
    return knobs;
}
// The knob that holds it, of two the one that a knob of its own is next to.
Vec2 RingGame::WhereStruck(const RotateControl& piece) const {
    float hook = 0, least = 360;
    // Compares each own knob with the direction of each holding one and keeps the closest pair.
    for (const float letsGo : piece.Angles)
        for (const float knob : piece.piece->buttons)
            if (const float away = std::abs(Way(letsGo + 90 - piece.angle - knob)); away < least) {
                least = away;
                hook = letsGo + 90;
            }
    return OnRim(piece, hook);
}

bool RingGame::IsLoose(const RotateControl& holder, std::size_t which) const {
    const RotateControl& hung = pieces[holder.piece->End[which]];
    // releaseNO is an index into the ring's current Start, or -1 when it has let go of nothing, so
    // the sign is checked first.
    return !hung.IsFalling() && hung.releaseNO >= 0 && &pieces[hung.Start[std::size_t(hung.releaseNO)]] == &holder;
}

void RingGame::Take(const Finger& finger) {
    const std::size_t found = Find(finger.at);
    if (found == None) return;
    RotateControl& piece = pieces[found];
    // A shake has to end first, or preZ would be overwritten with a shaken angle.
    if (piece.shakingTime > 0 || piece.turnTime > 0) return;
    rotating = found;
    // A ring that others hold answers with a shake; preZ keeps the angle to return to.
    if (piece.IsBuckling()) {
        piece.shakingTime = Tuning::Now().ShakingTime;
        piece.turnTime = Tuning::Now().TurnTime;
        piece.preZ = piece.angle;
        return Tell(Moment::Locked, piece.position);
    }
    lastAngle = AngleOf(finger.at - piece.position);
    owed = 0;
    struck = false;
    Tell(Moment::Held, piece.position);
}
// The ring follows the finger around its centre, and catches up with a quick one. What a knob holds up is forgotten:
// the ring turns as soon as the finger goes back.
void RingGame::Turn(const Finger& finger) {
    RotateControl& piece = pieces[rotating];
    if (piece.IsBuckling() || piece.IsFalling() || piece.gone) return;
    const Vec2 arm = finger.at - piece.position;
    if (arm.Length() > 0.15f) { // at the very centre it points nowhere
        const float now = AngleOf(arm);
        // The short way avoids a leap where the angle wraps: from 170 to -170 counts as 20. At
        // most one round is owed.
        owed = std::clamp(owed + Way(now - lastAngle), -360.f, 360.f);
        lastAngle = now;
    }
    // The limit is for one call: with a speed of 9, an owed 30 is turned as 9, 9, 9 and 3.
    const float speed = Tuning::Now().RotateSpeed, wanted = std::clamp(owed, -speed, speed);
    if (wanted == 0) return;
    const Room room = RoomOf(piece);
    const float turned = std::clamp(wanted, room.right, room.left);
    piece.angle = Around(piece.angle + turned);
    owed = turned == wanted ? owed - turned : 0;
    // One blow is told for each time the ring runs against a knob; it must turn unhindered before
    // the next.
    if (turned == wanted)
        struck = false;
    else if (!std::exchange(struck, true))
        Tell(Moment::Struck, WhereStruck(piece));
}
void RingGame::Shake(RotateControl& piece, float seconds) {
    if (piece.shakingTime > 0) {
        piece.angle = Around(piece.angle + Tuning::Now().ShakingScale * float(piece.shakingScale));
        piece.turnTime -= seconds;
        // The direction flips after each TurnTime. The time set anew here also stays above 0 when
        // the shaking ends, which is how the next call knows that the angle has to be put back.
        if (piece.turnTime <= 0) {
            piece.shakingScale = -piece.shakingScale;
            piece.turnTime = Tuning::Now().TurnTime;
        }
        piece.shakingTime -= seconds;
    } else if (piece.turnTime > 0) {
        // The steps are counted by frames and needn't cancel out, so the saved angle is restored.
        piece.angle = piece.preZ;
        piece.turnTime = 0;
    }
}

void RingGame::CheckToRelease(RotateControl& piece) {
    const float reach = Tuning::Now().RotateScale;
    const auto letsGo = [&](std::size_t which) { return std::abs(piece.angle - piece.Angles[which]) <= reach; };
    if (piece.releaseNO >= 0) {
        // Still within reach of the knob that it let go of: nothing changes. With a reach of 9 and
        // an angle of 90, that is from 81 to 99.
        if (letsGo(std::size_t(piece.releaseNO))) return;
        // Turned away again, the ring grips its holder once more; this undoes the decrement below.
        ++pieces[piece.Start[std::size_t(piece.releaseNO)]].GrabCount;
        piece.releaseNO = -1;
        return;
    }
    for (std::size_t i = 0; i < piece.Start.size(); ++i)
        if (letsGo(i)) {
            piece.releaseNO = int(i);
            --pieces[piece.Start[i]].GrabCount;
            // With a single holder this isn't told, as CheckToFree reports the ring when it falls.
            if (piece.Start.size() > 1) Tell(Moment::LetGo, piece.position);
            return;
        }
}
// One at a time: the next one waits until it has left.
void RingGame::CheckToFree(std::size_t index) {
    RotateControl& piece = pieces[index];
    // A ring on two holders isn't free by letting go of one; the other must have fallen first.
    // GrabCount must be 0 as well, so nothing still grips this piece.
    const bool letsGo = piece.Start.empty() || (piece.Start.size() == 1 && piece.releaseNO >= 0);
    if (piece.GrabCount != 0 || !letsGo ||
        std::ranges::any_of(pieces, [](const RotateControl& other) { return other.IsFalling() && !other.gone; }))
        return;
    // From here on Update calls Fall for this piece instead of checking it.
    piece.falling = 0;
    canTouch = false;
    for (const std::size_t above : piece.Start) std::erase(pieces[above].End, index);
    // Whatever hung here had let go of this piece already, so the counts of other holders stay
    // right. Start and Angles lose the same entry to remain pairs, and releaseNO is reset because
    // the indexes have shifted.
    for (const std::size_t below : piece.End) {
        RotateControl& hung = pieces[below];
        const auto which = std::ranges::find(hung.Start, index) - hung.Start.begin();
        hung.Start.erase(hung.Start.begin() + which);
        hung.Angles.erase(hung.Angles.begin() + which);
        hung.releaseNO = -1;
    }
    Tell(Moment::Freed, piece.position);
}

void RingGame::Fall(std::size_t index, float seconds) {
    RotateControl& piece = pieces[index];
    piece.falling += Tuning::Now().FallingSpeed * seconds;
    piece.position.y = piece.piece->position.y - piece.falling;
    // Gone once its centre is 1.8 below the lower edge: at -6.8 for a half height of 5.
    if (piece.position.y > -floor - Size) return;
    piece.gone = canTouch = true;
    // Lets go of the index, so that the finger doesn't stay on a piece that has left.
    if (rotating == index) rotating = None;
    Tell(Moment::Left, piece.position);
}
void RingGame::Escape(RewardControl& reward, float seconds) {
    // Nothing is added to escaped before this line, so the start is told once.
    if (reward.escaped == 0) Tell(Moment::RewardFlies, reward.position);
    canTouch = false;
    reward.escaped += Tuning::Now().EscapeSpeed * seconds;
    // A Dir of -1 turns the fall into a rise, and so the end is checked on both sides.
    reward.position.y = reward.reward->position.y - reward.escaped * float(reward.reward->Dir);
    if (std::abs(reward.position.y) < floor + Size / 2) return;
    reward.gone = canTouch = true;
    Tell(Moment::RewardLeft, reward.position);
}

void RingGame::Update(float seconds, const Finger& finger) {
    if (seconds <= 0) return; // the game stands still
    // A touch that begins while something falls is kept until touching is possible again, provided
    // the finger is still down. One that begins and ends within a frame still counts in that
    // frame.
    if (finger.began) waits = true;
    if (!finger.down && !finger.began) {
        waits = false;
        rotating = None;
    }
    for (RotateControl& piece : pieces)
        if (!piece.gone && !piece.IsFalling()) Shake(piece, seconds);
    if (CanTouch() && waits) {
        waits = false;
        Take(finger);
    }
    if (CanTouch() && rotating != None) Turn(finger);

    for (std::size_t i = 0; i < pieces.size(); ++i) {
        if (pieces[i].gone) continue;
        if (pieces[i].IsFalling()) {
            Fall(i, seconds);
            continue;
        }
        // CheckToRelease comes first, because CheckToFree reads the releaseNO and GrabCount that
        // it sets.
        CheckToRelease(pieces[i]);
        CheckToFree(i);
    }
    // Runs after the pieces: Fall allows touching again when a piece leaves, and a reward that
    // hung on it bars it once more within the same step.
    for (RewardControl& reward : rewards)
        if (!reward.gone && pieces[reward.reward->Top].gone) Escape(reward, seconds);
}
} // namespace RingButtonGame
