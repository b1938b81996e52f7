/*
 * Shows the whole chain of an object while it is held down. Install opens the bubble on OnHeld,
 * Awake lays out the steps as a grid, and Settle picks the side of the object where it goes.
 * Update starts the closing as soon as the mover is in another state, and the base class does the
 * fading.
 */
#include "bubbles/Component_WorldUIMatchChain.h"
#include "board/MasterObjectMover.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "ui/GuideGate.h"
#include "ui/Parts.h"

void Component_WorldUIMatchChain::Install() {
    MasterObjectMover::OnHeld->Connect([](DrawnObject& thing) {
        const MatchObjectDefinition* kind = thing.OriginalDefinition();
        if (!kind || !thing.GetMetaCell() || GuideGate::IsTutoring()) return;
        // A chain of one step has nothing to show.
        if (DiscoveryChain::GetChainListByKeyChain(kind->EnglishChainName()).size() > 1)
            Open<Component_WorldUIMatchChain>(thing, "WorldUI_MatchChain", *kind);
    });
}

void Component_WorldUIMatchChain::Awake() {
    Component_WorldPopup::Awake();
    constexpr float side = 124, margin = 22, arrow = 34;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(held.EnglishChainName());
    // Rounds up to full rows: 6 steps give (6 - 1) / 6 + 1 = 1 row, 7 give 2. Seven steps are then
    // 6 * 124 + 44 = 788 wide and 2 * 124 + 44 = 292 high.
    const int count = int(chain.size()), rows = (count - 1) / columnLimit + 1;
    size = {float(std::min(count, columnLimit)) * side + 2 * margin, float(rows) * side + 2 * margin};
    Pane& pane = Add<Pane>("widget_Content", Area(), Skin::Style(Look::Bubble));
    Rect room = Area().Inside(margin), row;
    for (int i = 0; i < count; ++i) {
        const bool isFirst = i % columnLimit == 0;
        if (isFirst) row = room.CutTop(side);
        const Rect cell = row.CutLeft(side);
        const MatchObjectDefinition& kind = *chain[std::size_t(i)];
        // Compared by address, so held has to be the very definition that the chain lists.
        if (&kind == &held) pane.Add<Box>("special", cell.Inside(8), Skin::Style(Look::CardGold));
        const bool isKnown = kind.IsDiscovered();
        pane.Add<class Thing>("objectIcon", cell.Inside(4), kind.PrefabName).GetObject().SetAlpha(isKnown ? 1 : 0.3f);
        if (!isKnown) pane.Add<Label>("widget_Look", cell, "?", Skin::Dark(Skin::Heading));
        // The arrow is centred on the left edge of its cell, which is why the first of a row has
        // none.
        if (!isFirst)
            pane.Add<Label>("widget_Arrow", Rect(cell.AtLeft(0).centre, {arrow, arrow}), "›",
                            Skin::Dark(Skin::Heading, TextStyle::Align::Centre, Skin::Quiet));
    }
}
WorldPoint Component_WorldUIMatchChain::Settle(WorldPoint at, Vec2 half) {
    constexpr float high = 0.55f; // of the screen; what is held there has more room below it
    const bool isHigh = View::ToPixels(Foot()).y > high * float(Screen::Instance().height);
    // Half the height is added so that the near edge, not the middle, is Apart from the foot.
    const float away = Apart + half.y;
    return WorldBubble::Settle({at.x, Foot().y + (isHigh ? -away : away)}, half);
}
void Component_WorldUIMatchChain::Update() {
    // Goes before the base Update, so the fading starts in the same frame. Calling OnHide again
    // later just sets the same mark.
    if (MasterObjectMover::Instance().State() != ObjectMovementStateID::ObjectSelected_MouseDown) OnHide();
    Component_WorldPopup::Update();
}
