#pragma once
#include "engine/Pch.h"

// Tells the services how long the game is played, and asks them whether the player's letters were answered.
class SDKHelper : public Singleton<SDKHelper> {
public:
    // After every save, and on the way out; each report counts from the one before, and five seconds at least.
    static void TrackEngagementTime();

    // Looks for answers from now on, until it is stopped or asked for another player. Each look ends in a call; the
    // text is there only with a new answer.
    using Callback = std::function<void(bool success, bool hasNewMsg, const std::string& msgContent)>;
    static void StopCheckHelpEngagementCoroutine();

    // ---- Nothing uses these yet
    inline static PerRun<Signal<int>> OnEngagementTime; // with the seconds of each report
    static void HelpEngagement(const std::string& projectId, const std::string& uid, const std::string& userInfoJson,
                               Callback callback);

private:
    struct Poll {
        std::string address, projectId, uid;
        Callback callback;
        int wait = -1; // seconds between two looks; -1: begin anew
        int repeats = 0, changes = 0;
        int NextWait();
    };
    static Routine Check(std::shared_ptr<Poll> poll);
    static void Hear(const std::string& answer, const Callback& callback);
    double reported = 0; // game time
    Ref<RunningRoutine> running;
};
