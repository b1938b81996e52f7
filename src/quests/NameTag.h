#pragma once
#include "engine/widgets/TextLayout.h"
#include "engine/widgets/Widget.h"

// The name of a neighbour on a plate of his colour, in the middle of its place and as wide as it needs.
class NameTag : public Widget {
public:
    NameTag(std::string name, Colour colour);
    float Width() const { return std::max(160.f, caption.Layout({}).Extent().x + 60); }
    void Draw(const Brush& brush) override;

private:
    Caption caption;
    BoxStyle style;
};
