/*
 * Keeps a row of small pictures at a thing's foot in step with the taps it has left. Each update
 * compares the wanted number with the one shown and goes on only when they differ; pictures are
 * made once, then hidden or shown again.
 */
#include "objects/TapsLeft.h"
#include "board/DrawnObject.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "motion/Tween.h"
#include "objects/OnTapBehavior.h"

namespace {
constexpr int SlotCount = 6;
} // namespace

bool TapsLeft_Visualizer::IsOf(const MatchObjectDefinition& kind) {
    return kind.TapBehavior && !kind.TapBehavior->CreateOnTap.empty() && kind.NumTaps.Max > 1;
}

void TapsLeft_Visualizer::TapAmountChanged() {
    const Ref<Component_OnTapBehavior> taps = Thing().Part<Component_OnTapBehavior>();
    // With 9 taps left 6 pictures are seen, and the row first shrinks at 5.
    const int wanted = taps ? std::clamp(taps->tapsLeft, 0, SlotCount) : 0;
    if (wanted == shown || !Thing().GetPicture()) return;
    const float size = Thing().GetPicture()->size * 0.38f;
    while (int(icons.size()) < wanted) {
        Object& icon = Thing().LocalPositionAnimTarget().AddChild("TapIcon");
        Picture& picture = icon.Add<Picture>();
        picture.name = LootTable::GetLoot_CreateIfNecessary(Thing().OriginalDefinition()->TapBehavior->CreateOnTap)
                           ->GetDefaultLootPrefab();
        picture.size = size;
        icons.push_back(icon);
    }
    // All are placed anew, since the row is centred on its length: of 3, the outer ones stand at
    // -1 and 1, 0.50 of the size down, the middle one 0.55.
    for (int i = 0; i < int(icons.size()); ++i) {
        // In a bow, its middle nearest to the eye.
        const float aside = float(i) - float(wanted - 1) / 2;
        icons[std::size_t(i)]->SetPosition({aside * size * 0.48f, size * (0.05f * aside * aside - 0.55f), -0.1f});
        icons[std::size_t(i)]->SetActive(i < wanted);
        if (i >= shown && i < wanted) Tween::PunchScale(*icons[std::size_t(i)], "NewObjectAppear", 0.5f);
    }
    shown = wanted;
}
