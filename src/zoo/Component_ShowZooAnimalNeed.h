#pragma once
#include "objects/ThingMark.h"

// Over an animal that is hungry: what it wants, and that it has got it. A finger on it touches the animal.
class Component_ShowZooAnimalNeed : public ThingMark {
public:
    explicit Component_ShowZooAnimalNeed(const DrawnObject& animal) : ThingMark({}), animal(animal) {}
    bool HasFeed() const { return hasFeed; }
    bool IsThere() const { return isThere; }
    // Food flies to the animal out of the basket on the screen, and its thanks fly back.
    void ShowFeeding();
    void Leave(); // it shrinks away, and is gone
    void Update() override;
    void Paint(const Brush& brush) const override;

private:
    void Shrink();
    Ref<const DrawnObject> animal;
    bool hasFeed = false, isThere = false, isLeaving = false;
};
