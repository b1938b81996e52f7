#pragma once
#include "engine/widgets/CustomWrapContent.h"

// A virtual list that begins and ends at any index, also below 0, or nowhere.
class RangeWrapContent : public CustomWrapContent {
public:
    // The last one included. With both equal it has no end in either direction, and begins with that one.
    // onInitializeItem is set before.
    void InitWrapContent(int minIndex, int maxIndex);
    void LateUpdate() override;

private:
    float LineLength() const;
    std::function<void(Widget& item, int index)> fill;
    int first = 0;
    bool isEndless = false;
};
