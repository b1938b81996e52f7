#pragma once
#include "board/ObjectPart.h"

// What can be tapped several times shows what each tap that is left will give: small, side by side before its foot.
class TapsLeft_Visualizer : public ObjectPart {
public:
    static bool IsOf(const MatchObjectDefinition& kind);
    void Start() override { TapAmountChanged(); }
    // It wakes with every tap.
    void UpdateObject() override { TapAmountChanged(); }
    void TapAmountChanged();

private:
    std::vector<Ref<Object>> icons; // shown ones first
    int shown = 0;
};
