#pragma once
#include "engine/Run.h"
#include "engine/Space.h"

class Object;

// For things of the world that are heard as they go by; nothing uses it yet.
//
// Sounds that go along with an object, or have their place, by their names in content/sound.
class WorldSounds : public Singleton<WorldSounds> {
public:
    // A short one.
    static void PlayAt(const std::string& name, Object& source);
    // One that goes on in its place, or along with an object, with which it ends if wanted. Gives its number; 0: nobody
    // made it. It ends with the area, too.
    static int InitLoop(const std::string& name, WorldPoint at);
    static int InitLoop(const std::string& name, Object& source, bool autoKillIfParentDies = true);
    static void StopLoop(int clipLoopID);

private:
    int Begin(const std::string& name, Vec3 at, Ref<Object> source, bool endsWithIt);
    std::map<int, Ref<Object>> m_loopedSounds;
    int last = 0;
};
