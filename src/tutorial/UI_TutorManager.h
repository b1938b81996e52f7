#pragma once
#include "engine/Registry.h"
#include "tutorial/LessonStage.h"
#include "tutorial/TutorStep.h"

class Sequence;
class UI_TutorAtomData;

// Plays lessons, one at a time, and remembers which the player has had. A lesson is a list of steps, see LessonStep.
// Whatever happens to it, nothing of it stays on the screen or in the player's way.
class UI_TutorManager : public Singleton<UI_TutorManager> {
public:
    // So long the player may miss what a step is about.
    static constexpr float LostSeconds = 10;

    // ---- What the running lesson leaves to the player

    static bool IsTutoring() { return Instance().running != nullptr; }
    static bool IsRunning(std::string_view lesson) { return Running() == lesson; }
    static const std::string& Running(); // its name; empty while none runs
    static int CurrentRunningDataIndex() { return Instance().index; }
    static LessonStage& Stage() { return Instance().stage; }
    // Every panel while none runs, then those that it works with.
    static bool MayOpen(const std::string& panel);
    // In some lessons what is taken up stays where it is.
    static bool MayDrag();

    // ---- Playing

    // Nothing happens while another one runs, or when there is no such lesson. False then.
    static bool RunTutorWithName(const std::string& name);
    static bool RunTutorWithTutorStep(TutorStep step);
    // The next step, or the end: the player did what this one asked for.
    static void GoNextTutor();
    // It is over, and what follows it comes.
    static void EndCurrentTutor();
    // From outside, as when another progress takes the place of this one: nothing follows, nothing is remembered.
    static void ClearAutoTutor();
    // Once the condition holds. It is asked at once and then in each frame, as long as this lesson runs.
    static void LockByAction(std::function<bool()> holds, std::function<void()> then);
    // Puts onto the board what a lesson needs to find there. False: it isn't there yet, and one that is remembered
    // waits.
    inline static const Registry<std::function<bool()>> needs{"what lessons need"};
    // What follows a lesson when it is over.
    inline static const Registry<std::function<void()>> followUps{"what follows lessons"};

    // ---- Which he has had

    static bool GetTutorState(TutorStep step); // still to come
    static void UpdateTutorState(TutorStep step, bool toCome);
    // It has its turn when the game next has a moment for it, also after a restart. Several wait for each other.
    static void SetAutoStartTutor(TutorStep step);
    // The first remembered one that finds what it needs, so many seconds from now on, if it is still to come.
    static void TryAutoStartTutor(float delay);
    // Whoever opens the panel that a waiting lesson shows the way to knows it by now.
    static void LeaveOutWhatHeFound();
    // The lesson begins so many seconds after the player has nothing else to look at, also if the game ends until then.
    static void StartAfter(TutorStep next, float seconds);
    // It is remembered, or about to begin, or runs.
    static bool IsNext(TutorStep step);
    // In an area that was just entered: the lesson that the end of the game cut short there begins again.
    static void Resume();
    // One that works with a panel that the game doesn't have is still to come. One that can't begin now, or here, is
    // remembered.
    static void Start(TutorStep step);
    static void StartOnce(TutorStep step) {
        if (GetTutorState(step)) Start(step);
    }

private:
    friend class LessonStep;
    friend class LessonVeil;
    struct Lock {
        std::function<bool()> holds;
        std::function<void()> then;
    };
    void Step(); // its part of a frame
    void CheckTarget();
    void End(bool withFollowUp);

    const UI_TutorAtomData* running = nullptr;
    int index = -1;
    unsigned turn = 0; // changes with each step
    bool waits = false;
    bool isResumed = false;           // after a restart
    std::function<bool()> isPossible; // what the step waits for; none: it comes by itself
    float lost = 0;
    std::vector<Lock> locks;
    std::function<void()> atEnd, atLessonEnd;
    LessonStage stage;
    Ref<LessonVeil> veil;
    Ref<Component> level; // in which it began
    std::vector<Ref<Sequence>> coming;
};
