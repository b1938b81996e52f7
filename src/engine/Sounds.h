#pragma once
#include "engine/sound/SoundRecipe.h"
#include "engine/Speaker.h"

// All sounds of content/sound, by name. A sound file of that name takes the place of the recipe. The latest effects
// are kept; of the tracks, which are long, only the last one.
class Sounds : public Singleton<Sounds> {
public:
    // One of the ways to play it, by chance. A higher level sounds higher, and richer; climb: so many steps of the
    // scale above that. None: nobody made it.
    static std::shared_ptr<Clip> Effect(const std::string& name, int level = 1, int climb = 0);
    static std::shared_ptr<Clip> Track(const std::string& name);
    // Forgets those that nobody plays.
    static void LetGo();

    // The recipes, read when the first one is needed.
    static const std::vector<EffectRecipe>& Effects() { return Instance().effects; }
    static const std::vector<TrackRecipe>& Tracks() { return Instance().tracks; }

private:
    friend Singleton;
    Sounds();
    std::vector<EffectRecipe> effects;
    std::vector<TrackRecipe> tracks;
    std::map<std::tuple<std::string, int, int, int>, std::shared_ptr<Clip>> made; // by name, level, way and climb
    std::shared_ptr<Clip> track;
    class Arrivals& arrivals;
};
