#pragma once
#include "motion/Effects.h"
#include "motion/ObjectBody.h"

// Effects that go on until somebody ends them, like the dust of a mine. Each owner has one of a name, and it goes with
// him.
class ParticleManager {
public:
    // The one that is there already, if any. None when there are so many of this name that nobody would miss it.
    static Ref<Object> AddLoopedParticlesTo(const std::string& name, ObjectBody& body);
    static void RemoveLoopedParticlesFrom(const std::string& name, ObjectBody& body);
    // The same at a place, with a key in place of the owner. They go with the object that they lie below. Told to
    // report, it is an error when there are none to remove.
    static Ref<Object> AddLoopedParticlesAt(const std::string& name, WorldPoint at, const std::string& key,
                                            Object* below = nullptr);
    static void RemoveLoopedParticlesFrom(const std::string& name, const std::string& key, bool report = false);

    // For a merge of five, ten, fifteen: confetti, and words about it.
    static void CreateMergeFiveOrOverParticle(WorldPoint at, int mergeCount);

    // How grand it is follows from what it cost: the steps that led there, each three times as long as the one before.
    // The first ones are seen in passing, the great ones have light and their name.
    static constexpr int Grand = 8, Bought = 10; // so many at least; what was paid for counts as so many
    static constexpr bool IsGrand(int steps) { return steps >= Grand; }
    static void Celebrate(WorldPoint at, const std::string& name, int steps);

    // ---- Nothing uses it yet
    // There, or anywhere in the upper half of the screen.
    static void PlaySingleFireworkAt(bool scatterAroundScreen, WorldPoint at);
};
