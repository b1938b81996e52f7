/*
 * Scrolls a list that makes its rows through callbacks, once between two bounds and once without
 * any. A map remembers which index each row was last given, and a probe reads the one at the top
 * of the view.
 */
#include "waiting/ui/RangeWrapContent.h"
#include "engine/widgets/Finger.h"

namespace {
TEST(RangeWrapContent, BeginsAndEndsAnywhereOrNowhere) {
    const GameRun run;
    WidgetRoot& root = WidgetRoot::OnScreen("root", 0);
    ScrollView& view = Widget::Make<ScrollView>(root.GetObject(), "view", {300, 300});
    RangeWrapContent& list = view.Add<RangeWrapContent>("list", Rect());
    list.cell = {300, 100};
    list.gap = {};
    std::map<const Widget*, int> shown;
    list.onCreateItem = [&]() -> Widget& { return list.Add<Widget>("item", list.cell); };
    list.onInitializeItem = [&](Widget& item, int index) { shown[&item] = index; };
    // What stands at the upper edge of the view.
    const auto first = [&] {
        Finger::Wait(1);
        for (const auto& [item, index] : shown) {
            // Places are measured from the middle of the view. It is 300 high and a row 100, so
            // the middle of the top row is at 100.
            const Vec3 at = view.GetObject().World().In(item->GetObject().World().position);
            if (item->GetObject().Active() && std::abs(at.y - 100) < 10) return index;
        }
        return -999999;
    };
    list.InitWrapContent(-3, 5);
    EXPECT_EQ(first(), -3);
    view.SetValue(1);
    // Three rows fit into the view, so at the very end 3, 4 and 5 are seen.
    EXPECT_EQ(first(), 3);

    // Equal bounds mean a list without ends that begins at 7.
    list.InitWrapContent(7, 7);
    EXPECT_EQ(first(), 7);
    int rows = 0;
    for (const float way : {-1.f, 1.f, 1.f}) // much further than any list that is made at a time
        for (int i = 0; i < 300; ++i) {
            view.Drag({0, way * 1000});
            // A drag of 1000 passes ten rows of 100. 300 drags back, 300 forth and 300 more leave
            // 3000 rows, so 3007 is on top at the end.
            rows += int(way) * 10;
            Finger::Wait(1);
        }
    Finger::Wait(60); // the finger rests, so nothing glides on
    view.EndDrag();
    EXPECT_EQ(first(), 7 + rows);
}
} // namespace
