#pragma once
#include "engine/Object.h"

class DrawnObject;

// For things with ground of their own; nothing uses it yet.
//
// A piece of a thing that lies on the ground beside it, like the meadow around an animal's home: it is as deep as the
// cell below it, not as the thing itself.
class CalculateGroundDeepth : public Component {
public:
    float offset; // behind the cell
    explicit CalculateGroundDeepth(float offset = 0) : offset(offset) {}
    void OnEnable() override;
    // Again, when the thing has moved or its fog has gone.
    void StartCalculate();
};
