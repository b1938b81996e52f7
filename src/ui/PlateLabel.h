#pragma once
#include "engine/widgets/Views.h"
#include "ui/Skin.h"

// Words on a dark plate that is as long as they are, from the left.
class PlateLabel : public Label {
public:
    using Label::Label;
    void Draw(const Brush& brush) override {
        if (caption.text.empty()) return;
        const Rect plate = Area().AtLeft(std::min(size.x, caption.Layout({}).Extent().x + 48));
        brush.Box(Skin::Style(Look::Tip), plate);
        caption.Draw(brush, plate.Inside(20, 4));
    }
};
