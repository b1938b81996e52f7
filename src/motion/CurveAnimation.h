#pragma once
#include "motion/CurveClip.h"

// Plays motions on its object and what stands below it, one after the other, in real time: also while the game stands
// still. A hidden object isn't moved, but its time goes on.
//     player.AddClip(drop);
//     player.AddClip(flight);
//     player.onFinish = [] { ... };
//     player.Play();
class CurveAnimation : public Component {
public:
    float Speed = 1;
    std::function<void()> onFinish; // with each round of a loop; not when it is stopped

    void AddClip(ClipInfo clip) { clips.push_back(std::move(clip)); }
    // From the beginning.
    void Play(bool loop = false);
    // Forgets its clips. What it moved stays where it is.
    void Stop();
    void Update() override;

    // ---- Nothing uses it yet
    bool IsPlaying() const { return isPlaying; }

private:
    void Sample(const ClipInfo& clip, float time);
    struct Tilted {
        Ref<Object> target;
        float x = 0, y = 0; // degrees about each axis
        Vec2 flat;          // its size without that
    };
    static void Tilt(Tilted& tilted);
    std::vector<Tilted> tilts;
    std::vector<ClipInfo> clips;
    std::size_t current = 0;
    bool isPlaying = false, isLoop = false;
    double startTime = 0;
};
