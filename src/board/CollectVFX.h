#pragma once
#include "engine/Drawable.h"

class DrawnObject;

// A thing that is ready to be taken swells and shines, for as long as it rests in its place and nothing covers its
// look.
class Component_CollectVFX : public PictureMotion {
public:
    bool checkPass = true; // what it belongs to may have use for it no longer

    void Awake() override;
    Pose Now() override;

private:
    Ref<DrawnObject> thing;
    double begun = 0;
};
