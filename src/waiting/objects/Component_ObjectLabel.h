#pragma once
#include "objects/ThingMark.h"

// Words over the head of a thing, by their term; what has none is shown as it stands, like "x2.5".
class Component_ObjectLabel : public ThingMark {
public:
    // In place of those before. Empty ones take them away.
    static void SetLabel(const DrawnObject& thing, const std::string& newLabel);
    static void ClearLabel(const DrawnObject& thing) { SetLabel(thing, ""); }
    static std::string TextOf(const DrawnObject& thing);

    Component_ObjectLabel();
    void Paint(const Brush& brush) const override;

private:
    std::string Text;
};
