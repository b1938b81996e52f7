#pragma once
#include "engine/Run.h"
#include "engine/Space.h"

class Speaker;

// The short sounds of the game: what is touched, made, earned. The player may switch them off.
class AudioManager : public Singleton<AudioManager> {
public:
    enum class AudioPlayID : std::int32_t {
        LevelUp,
        CommonTap,
        FlyProp,
        CommonGet,
        Airplane,
        GetWind,
        WorkerArise,
        Working,
        GetAdvance,
        GetGems,
        GetCoin,
        GetResource,
        NewOrder,
        NewTask,
        NewArea,
        TaskComplete,
        BookGiftBreak,
        Collect,
        SpawnResource,
        OrderArise,
        PremiumPurchased,
        SelectObject1,
        InvalidPlacement,
        MatchCoin,
        MatchGem,
        ObjectRelease,
        ChestOpen,
        UI_Open1,
        UI_Close1
    };
    // Of the speaker, for a sound that is asked for at its whole volume.
    static constexpr float k_MASTER_BASELINE_VOLUME = 0.4f;

    // In the middle of the screen; or somewhere in the world, which is heard from that side. Some sounds climb with a
    // level: a new thing's place in its chain.
    static void Play(AudioPlayID id, float percent = 1, int level = 1);
    static void Play(AudioPlayID id, WorldPoint at, float percent = 1, int level = 1);
    static void Play(const std::string& name, WorldPoint at, float percent = 1, int level = 1);
    // Any row of content/sound by its name. False: nobody made it.
    static bool PlaySound(const std::string& name, float percent = 1, int level = 1, float pan = 0);

    static bool IsSoundOff() { return !Instance().isSoundOn; }
    static void SoundToggled(bool on) { Instance().isSoundOn = on; }

    // Buttons that are heard, and the switch that lasts.
    static void Install();

private:
    // What comes again and again gets softer each time, and runs up the scale.
    struct Run {
        double last = -1;
        int count = 0;
    };
    int Repeats(const std::string& name);
    std::map<std::string, Run> runs;
    bool isSoundOn = true;
};
using AudioPlayID = AudioManager::AudioPlayID;
