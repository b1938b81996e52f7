#pragma once
#include "engine/widgets/Views.h"

namespace Extensions {
// Writes a text with colours, pictures and line breaks into a label. A picture is as wide as so many thin letters. An
// empty text leaves the label as it is.
inline void DealText(Label& label, std::string text, int size = 3) {
    if (text.empty()) return;
    label.caption.pictureSize = float(size) * 0.45f;
    label.SetText(std::move(text));
}
} // namespace Extensions
