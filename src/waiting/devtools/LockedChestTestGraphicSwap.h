#pragma once
#include "engine/Drawable.h"

// For trying a chest's new art; nothing uses it yet.
//
// It stands with the new picture on an object below the chest, and hides the old one. The chest sets its own picture up
// in its first frame, so this is done in two.
class LockedChestTestGraphicSwap : public Component {
public:
    void Start() override {
        const Object* chest = GetObject().Parent();
        if (chest) originalArt = chest->Get<Picture>();
        newArt = GetObject().Get<Picture>();
        if (!newArt)
            Log::Error("Could not get new chest art! We need it set, as this is the new default as of 5/15/2018! "
                       "chest: " +
                       (chest ? chest->Name() : ""));
        Swap();
    }
    void Update() override {
        Swap();
        if (++m_updatedFrames == 2) SetEnabled(false);
    }

private:
    void Swap() {
        if (originalArt) originalArt->SetEnabled(false);
        if (newArt) newArt->SetEnabled(true);
    }
    Ref<Picture> originalArt, newArt;
    int m_updatedFrames = 0;
};
