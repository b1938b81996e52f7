#pragma once
#include "engine/Drawable.h"

class DrawnObject;

// A thing that is ready to be taken swells and shines now and then, while it rests in its place and nothing covers its
// look. Food for castles does so only while a castle wants it.
class Component_CollectVFX : public PictureMotion {
public:
    void Awake() override;
    Pose Now() override;
    bool IsReady() const { return checkPass; }

private:
    bool CheckPass();
    Ref<DrawnObject> thing;
    double checkAgain = 0;
    bool checkPass = true;
};
