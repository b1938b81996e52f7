#pragma once
#include "engine/Drawable.h"

// Short bursts of little pictures, by name: the sparks of a merge, dust under a house. What each looks like stands in
// one table; an unlisted name gets sparks. A burst ends by itself.
class Effects : public Drawable {
public:
    // At the point, or from then on wherever the object is.
    static void Play(const std::string& name, WorldPoint at, float scale = 1, Object* on = nullptr);

    struct Look {
        const char* name;
        const char* picture;
        int count;
        float seconds;
        float reach; // how far the pieces fly, in world units
        float size;
        float rise = 0;      // up in the end, after falling down if negative
        float stagger = 0;   // the last piece starts this much later
        bool behind = false; // under the things
    };
    Effects(const Look& look, float scale);

    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    const Look& look;
    float scale;
    double begin;
    float turn; // so that no two bursts are alike
};
