#pragma once
#include "engine/Object.h"
#include "foundation/Range.h"
#include "foundation/TimeStamp.h"

// An effect that comes again and again over something, each time after another number of whole seconds: what is
// precious glints now and then. Nothing glints that can't be seen, whose picture is grey, or while the land rests.
class Component_AutoPlayParticle : public Component {
public:
    Component_AutoPlayParticle(std::string effect, RangeI seconds, float scale = 1)
        : effect(std::move(effect)), seconds(seconds), scale(scale), interval(Next()) {}
    void ShowParticleFx();
    void Update() override;

private:
    Timer Next() const;
    std::string effect;
    RangeI seconds;
    float scale;
    Timer interval;
};
