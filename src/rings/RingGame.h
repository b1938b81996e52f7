#pragma once
#include "rings/Map.h"

namespace RingButtonGame {
// The rules of play, over one level. A frame takes what the finger does, turns the ring that it holds, lets go what is
// free, and tells what happened.
class RingGame {
public:
    // Half of what is seen: what leaves it below, or above, is done with.
    explicit RingGame(const Map& map, float halfHeight = Map::Height);

    struct RotateControl {
        const RingButtons* piece;
        float angle; // 0 to 360
        Vec2 position;
        std::vector<std::size_t> Start, End;
        std::vector<float> Angles;
        int GrabCount;      // how many of those that hang on it still hold on
        int releaseNO = -1; // which of those that it hangs on it lets go of now
        float falling = -1; // how far; below 0 it hangs
        bool gone = false;
        float shakingTime = 0, turnTime = 0, preZ = 0;
        int shakingScale = 1;
        bool IsFalling() const { return falling >= 0; }
        bool IsBuckling() const { return !End.empty() && !piece->buttons.empty(); } // locked: others hang on it
    };
    struct RewardControl {
        const Reward* reward;
        Vec2 position;
        float escaped = 0;
        bool gone = false;
    };
    const std::vector<RotateControl>& Pieces() const { return pieces; }
    const std::vector<RewardControl>& Rewards() const { return rewards; }
    int PartsLeft() const;
    // The ring that the finger holds, or none.
    const RotateControl* Rotating() const { return rotating < pieces.size() ? &pieces[rotating] : nullptr; }

    struct Finger {
        Vec2 at;
        bool down = false;
        bool began = false; // since the last frame
    };
    enum class Moment : std::uint8_t {
        Held,   // a ring was taken
        Locked, // one that others hang on: it only shakes
        Struck, // a knob met the one that holds the ring: there
        LetGo,  // it has come off one knob, but another one still holds it
        Freed,  // it falls
        Left,   // out of sight
        RewardFlies,
        RewardLeft
    };
    std::function<void(Moment, Vec2 at)> onMoment;
    void Update(float seconds, const Finger& finger);

    // How far a ring may turn from where it is: to the right, below 0, and to the left.
    struct Room {
        float right, left;
    };
    Room RoomOf(const RotateControl& piece) const;
    // Its knobs that others still hang on.
    std::vector<Vec2> Holding(const RotateControl& piece) const;
    // Whether one that hangs on it would come off now, by its place among them in the beginning.
    bool IsLoose(const RotateControl& holder, std::size_t which) const;
    // The piece below a finger, or none. Those that can be turned come first.
    std::size_t Find(Vec2 at) const;

    // ---- Nothing uses these yet

    // How many prizes have flown off.
    int GetScore() const { return int(std::ranges::count(rewards, true, &RewardControl::gone)); }
    // Whether fingers are felt now. Switched off, they aren't, whatever falls meanwhile; a ring that is held stays.
    bool CanTouch() const { return canTouch && isEnabled; }
    void EnableTouch() { isEnabled = true; }
    void DisableTouch() { isEnabled = false; }

private:
    Vec2 WhereStruck(const RotateControl& piece) const;
    void Take(const Finger& finger);
    void Turn(const Finger& finger);
    void Shake(RotateControl& piece, float seconds);
    void CheckToRelease(RotateControl& piece);
    void CheckToFree(std::size_t index);
    void Fall(std::size_t index, float seconds);
    void Escape(RewardControl& reward, float seconds);
    void Tell(Moment moment, Vec2 at) const {
        if (onMoment) onMoment(moment, at);
    }
    std::vector<RotateControl> pieces;
    std::vector<RewardControl> rewards;
    float floor; // half of what is seen
    std::size_t rotating = None;
    static constexpr std::size_t None = std::size_t(-1);
    bool canTouch = true; // nothing falls or flies
    bool isEnabled = true;
    bool waits = false; // a finger came while something fell, and is still there
    bool struck = false;
    float lastAngle = 0; // of the finger around the ring that it holds
    float owed = 0;      // degrees that the ring still lies behind it
};
} // namespace RingButtonGame
