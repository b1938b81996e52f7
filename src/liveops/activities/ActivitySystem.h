#pragma once
#include "engine/Registry.h"
#include "liveops/activities/ActivityBase.h"

// The activities of the game, and what begins and ends them: the text that the server has for each, under a key that is
// said here, and the time. None of them needs a restart.
//     ActivitySystem::Add<Activity_SignIn>("activity_sign_in", "SignIn");
class ActivitySystem : public Singleton<ActivitySystem> {
public:
    // With a name in the player's document "activities", or in another one, its progress goes with his garden: the
    // cloud keeps both, and gives both back.
    template <class T>
    static void Add(std::string remoteConfigKey, std::string cloudDataKey = {},
                    std::string cloudDataCollection = "activities") {
        activities.Enter(std::move(remoteConfigKey), {[]() -> ActivityBase& { return T::Instance(); },
                                                      std::move(cloudDataKey), std::move(cloudDataCollection)});
    }
    static void Install();

    // For who saves the garden online, and for who puts another one in its place: the next run fetches what belongs to
    // that, and no activity begins before.
    static void UploadProgress();
    static void AwaitProgress();

private:
    struct Activity {
        std::function<ActivityBase&()> instance;
        std::string cloudDataKey, cloudDataCollection;
    };
    inline static const Registry<Activity> activities{"activities"};
    void Refresh();
    void DownloadProgress();
    double nextDownload = 0;
    int downloads = 0;
};
