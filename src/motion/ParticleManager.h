#pragma once
#include "motion/Effects.h"
#include "motion/ObjectBody.h"

// Effects that go on until somebody ends them: smoke over dying land, the dust of a castle that can be collected. Each
// owner has one of a name, and it goes with him.
class ParticleManager {
public:
    // The one that is there already, if any. None when there are so many of this name that nobody would miss it.
    static Ref<Object> AddLoopedParticlesTo(const std::string& name, ObjectBody& body, float scale = 1) {
        return Add({name, &body.LocalPositionAnimTarget(), ""}, body.Position2D(), scale);
    }
    static Ref<Object> AddLoopedParticlesAt(const std::string& name, WorldPoint at, const std::string& key) {
        return Add({name, nullptr, key}, at, 1);
    }
    // Told to report, it is an error when there is none.
    static void RemoveLoopedParticlesFrom(const std::string& name, ObjectBody& body, bool report = false) {
        Remove({name, &body.LocalPositionAnimTarget(), ""}, report);
    }
    static void RemoveLoopedParticlesFrom(const std::string& name, const std::string& key, bool report = false) {
        Remove({name, nullptr, key}, report);
    }

    // For a merge of five, ten, fifteen: confetti, and words about it.
    static void CreateMergeFiveOrOverParticle(WorldPoint at, int mergeCount);

private:
    struct Key {
        std::string name;
        Object* on = nullptr;
        std::string key;
        auto operator<=>(const Key&) const = default;
    };
    static std::map<Key, Ref<Object>>& Attached(); // those that live
    static Ref<Object> Add(const Key& key, WorldPoint at, float scale);
    static void Remove(const Key& key, bool report);
};
