#pragma once
#include "engine/Drawable.h"
#include <string_view>

// What a kind of creature does by itself: motions of its whole picture, by name, each with its length.
struct Skeleton {
    struct Animation {
        std::string_view name;
        float seconds;
        Pose (*at)(float share); // it begins and ends at rest
    };
    std::string_view name;
    std::vector<Animation> animations;
    std::string_view touch, order; // when it is tapped; when it gets something to do
    float holds = 0;               // how often it keeps still for a moment

    static const Skeleton& Find(std::string_view name); // "animal", "neighbour", "butterfly"
};

// Brings a picture to life: it idles, now and then does something else or nothing, and answers a tap. What it does next
// is decided when somebody looks.
class Component_SkeletonAnimator : public PictureMotion {
public:
    explicit Component_SkeletonAnimator(const Skeleton& skeleton) : stopToChance(skeleton.holds), skeleton(skeleton) {}
    std::vector<std::string> randomActions; // in place of all that it can
    float randomToChance = 0.2f, stopToChance;

    std::string_view CurentPlayAnimationName();
    // Its length; 0 when it doesn't begin.
    float PlayAnimation(std::string_view name);
    // The same, also after Stop; in a loop until something else begins.
    bool Play(std::string_view name, bool loop);
    void Idle() { PlayAnimation("idle"); }
    void OnTouchPlay() {
        if (CurentPlayAnimationName() != skeleton.touch) PlayAnimation(skeleton.touch);
    }
    void PlayOrderAniName() { PlayAnimation(skeleton.order); }
    // In a panel: always the same, also while the game stands still.
    void PlayIdleUI();
    // It stands as it is, until it may go on.
    void SetNotChange(bool flag);
    // It rests for good, as a house that isn't built yet.
    void Stop();

    void Awake() override;
    Pose Now() override;

    // ---- Nothing uses these yet
    const Skeleton& Kind() const { return skeleton; }
    bool IsAnimationState(std::string_view name) const { return Find(name) != nullptr; }
    float GetDurationAnimationClip(std::string_view name) const; // 0 for one that it doesn't know
    void OnRandomPlay();
    // It does everything so many times as fast, from now on.
    void SetTimeScale(float to);

private:
    const Skeleton::Animation* Find(std::string_view name) const;
    const Skeleton::Animation* GetRandomAnimationState() const;
    double Clock() const;
    void Advance();
    void Begin(const Skeleton::Animation* animation, float seconds, double at);
    const Skeleton& skeleton;
    const Skeleton::Animation* current = nullptr; // none: it holds still
    float length = 0;
    Pose last; // that was drawn
    double begun = 0, pausedAt = 0;
    float timeScale = 1;
    double scaledAt = 0, clockThen = 0; // when that changed, by the clock outside, and by its own
    bool pause = false, playUI = false, stopped = false, isLoop = false;
    Pose interrupted; // how it stood when the present motion broke in
};
