/*
 * Plays sounds of the world with a stereo side taken from where their source is, and keeps that
 * side up to date each frame. A short sound gets a MovingSound on its source, which only watches
 * the voice and removes itself when that is over. A loop gets an object of its own with a player
 * and a LoopPlace, which follows the source if there is one. Begin files the object under a
 * number, and StopLoop needs that number to end it.
 */
#include "waiting/ui/WorldSounds.h"
#include "engine/Sounds.h"
#include "ui/AudioManager.h"
#include "ui/PlayingAudio.h"

namespace {
float SideOfObject(const Object& object) {
    return SideOf(WorldPoint(object.World().position.XY()));
}

// Takes a short sound along, until it is over.
class MovingSound : public Component {
public:
    explicit MovingSound(const std::shared_ptr<Voice>& voice) : voice(voice) {}
    void Update() override {
        if (const std::shared_ptr<Voice> heard = voice.lock())
            heard->pan = SideOfObject(GetObject());
        else
            Scene::Instance().Destroy(*this);
    }

private:
    const std::weak_ptr<Voice> voice;
};

// Where one is heard that goes on.
class LoopPlace : public Component {
public:
    LoopPlace(Ref<Object> source, bool endsWithIt) : source(std::move(source)), endsWithIt(endsWithIt) {}
    void Awake() override { Update(); }
    void Update() override {
        if (Destroyed()) return;
        // A source that is gone leaves the loop where it last was, unless endsWithIt is set. A
        // loop given only a place has no source from the start and is passed with false, or it
        // would end at once.
        if (source)
            GetObject().SetPosition(source->World().position);
        else if (endsWithIt)
            return Scene::Instance().Destroy(GetObject());
        Component_PlayingAudio& player = *GetObject().Get<Component_PlayingAudio>();
        player.SetPan(SideOfObject(GetObject()));
        player.SetMuted(AudioManager::IsSoundOff());
    }

private:
    const Ref<Object> source;
    const bool endsWithIt;
};
} // namespace

void WorldSounds::PlayAt(const std::string& name, Object& source) {
    const auto clip = Sounds::Effect(name);
    if (!clip || AudioManager::IsSoundOff()) return;
    source.Add<MovingSound>(
        Speaker::Play(clip, {.volume = AudioManager::k_MASTER_BASELINE_VOLUME, .pan = SideOfObject(source)}));
}
int WorldSounds::Begin(const std::string& name, Vec3 at, Ref<Object> source, bool endsWithIt) {
    const auto clip = Sounds::Effect(name);
    if (!clip) return 0;
    Object& object = Scene::Instance().Create("Loop");
    object.SetPosition(at);
    // The player has to be there before LoopPlace, whose Update fetches it without asking whether
    // it exists.
    object.Add<Component_PlayingAudio>().Init(clip, AudioManager::k_MASTER_BASELINE_VOLUME);
    object.Add<LoopPlace>(std::move(source), endsWithIt);
    // Loops that ended by themselves leave an empty Ref behind, cleared out here. Numbers only
    // count up, so an old one doesn't reach a newer loop.
    std::erase_if(m_loopedSounds, [](const auto& loop) { return !loop.second; });
    m_loopedSounds[++last] = object;
    return last;
}
int WorldSounds::InitLoop(const std::string& name, WorldPoint at) {
    return Instance().Begin(name, Vec3(at), {}, false);
}
int WorldSounds::InitLoop(const std::string& name, Object& source, bool autoKillIfParentDies) {
    return Instance().Begin(name, source.World().position, source, autoKillIfParentDies);
}
void WorldSounds::StopLoop(int clipLoopID) {
    // An unknown number, 0 or one stopped before extracts nothing, so nothing happens.
    if (const auto loop = Instance().m_loopedSounds.extract(clipLoopID); loop && loop.mapped())
        Scene::Instance().Destroy(*loop.mapped());
}
