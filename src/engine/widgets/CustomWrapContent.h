#pragma once
#include "engine/widgets/Lists.h"

// A virtual list, for a scroll view too long to be made: only the cells in sight exist. One that leaves the view is
// filled anew, and comes in again at the other end.
class CustomWrapContent : public Widget {
public:
    Vec2 cell, gap{20, 20};
    int across = 1; // cells side by side, across the way it scrolls
    // As many of them as fit, the rest of the room spread over them. A cell without a width there takes all of it.
    void FitAcross(float room);
    // So many cells become a little longer or shorter, so that whole ones are seen, and the rim of the next.
    void FitAlong(int count);

    std::function<Widget&()> onCreateItem;
    // Shows another thing in a cell. Whatever it showed before is still in it.
    std::function<void(Widget& item, int index)> onInitializeItem;

    // So many cells, the same or others. It stays where it is scrolled to, as far as it can.
    void InitWrapContent(int count);
    // Cells of different lengths along the way it scrolls, as many as there are cells.
    void SetItemSize(std::vector<float> lengths);
    // Fills all in sight anew.
    void RefreshAllItem();
    // Moves to one that can't be seen whole, so that it stands in the middle.
    void Reveal(int index);
    // From the middle of the list, also for a cell that doesn't exist now.
    Rect PlaceOf(int index) const;

    void Awake() override;
    void LateUpdate() override;

    // ---- Nothing uses it yet

    // Which cell a widget shows now; -1 for none.
    int GetItemRealIndex(const Widget& item) const;

private:
    struct Item {
        Ref<Widget> widget;
        int index = -1;
    };
    float Length() const; // of a cell, along the way
    float LineStart(int line) const;
    int LineAt(float distance) const;
    void Resize();
    Ref<ScrollView> view;
    std::vector<Item> items;
    std::vector<float> starts; // of each line, and the end of the last one; empty when all are equal
    int count = 0;
    float shownFrom = -1;
};
