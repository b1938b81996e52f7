#pragma once
#include "engine/Pch.h"

class DrawnObject;

// The things of the board that have something to do. They get their part of each frame here; the thousands that rest
// cost nothing.
class AwakeObjects : public Component {
public:
    static void Add(DrawnObject& object);
    static std::size_t Count();

    void Update() override;
    void LateUpdate() override;

private:
    std::vector<Ref<DrawnObject>> awake;
};
