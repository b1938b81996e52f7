#pragma once
#include "objects/NPCObject.h"
#include "objects/ThingMark.h"

// What a neighbour asks for, over his house, and how far it is. A finger on it touches him.
class Component_ShowNpcOrder : public ThingMark {
public:
    explicit Component_ShowNpcOrder(NPCObject& producter) : ThingMark({}), producter(producter) {}
    void Update() override;
    void Paint(const Brush& brush) const override;

private:
    Rect Room() const;
    Ref<NPCObject> producter;
    std::optional<NPCObject::Order> order;
};
