#pragma once
#include "engine/Canvas.h"
#include "engine/Utf8.h"
#include "engine/widgets/Brush.h"
#include "engine/widgets/Views.h"
#include "foundation/Terms.h"

// What a player calls his garden; without a name it is called as all are. It stands there as he has written it,
// whatever signs are in it, and smaller when it is long. Of one from far away that is longer than names can be, the
// beginning can still be read.
class GardenName : public Label {
public:
    static constexpr std::size_t Longest = 16; // in letters
    GardenName(const std::string& name, const TextStyle& style) : Label("", style) { SetName(name); }
    void SetName(const std::string& name) {
        SetText(name.empty() ? Say("UI/Main/GardenName") : Utf8::Shorten(name, Longest));
    }
    void Draw(const Brush& brush) override {
        TextStyle style = caption.style;
        style.size *= std::min(1.f, size.x / std::max(1.f, Canvas::TextWidth(Text(), style.size)));
        brush.Text(Text(), {style.align == TextStyle::Align::Left ? -size.x / 2 : 0, 0}, style);
    }
};
