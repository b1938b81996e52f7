/*
 * Shows a line of text above a thing. The label is looked up among the thing's children each time,
 * so there is no other record of it; SetLabel hangs, changes or removes it.
 */
#include "waiting/objects/Component_ObjectLabel.h"
#include "engine/widgets/Brush.h"
#include "foundation/Terms.h"
#include "ui/Skin.h"

namespace {
constexpr float Height = 40, AboveHead = 0.05f;
Ref<Component_ObjectLabel> Of(const DrawnObject& thing) {
    return thing.GetObject().GetInChildren<Component_ObjectLabel>();
}
} // namespace

Component_ObjectLabel::Component_ObjectLabel() : ThingMark({{0, AboveHead / Unit + Height / 2}, {200, Height}}) {}
void Component_ObjectLabel::SetLabel(const DrawnObject& thing, const std::string& newLabel) {
    Ref<Component_ObjectLabel> label = Of(thing);
    if (newLabel.empty()) return TakeDown(label);
    if (!label) label = Hang<Component_ObjectLabel>(thing);
    // A known term is stored translated, so TextOf gives back the translation and not the key.
    label->Text = ScriptLocalization::Has(newLabel) ? Say(newLabel.c_str()) : newLabel;
}
std::string Component_ObjectLabel::TextOf(const DrawnObject& thing) {
    const Ref<Component_ObjectLabel> label = Of(thing);
    return label ? label->Text : "";
}
void Component_ObjectLabel::Paint(const Brush& brush) const {
    brush.Text(Text, area.centre, Skin::Plain(Skin::Value));
}
