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

    // For a merge of five, ten, fifteen: confetti, and words about it.
    static void CreateMergeFiveOrOverParticle(WorldPoint at, int mergeCount);
};
