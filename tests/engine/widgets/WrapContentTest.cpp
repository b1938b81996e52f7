/*
 * Checks a scrolling list that shows many things with few widgets, by tapping at places and
 * comparing the index that answers. Make builds a view with the list in it and hooks up the two
 * callbacks, which count fills in filled and leave the clicked index in tapped. A test then sets
 * the number or the lengths of the cells, scrolls, and taps. Places are measured from the view's
 * centre, so a cell 100 long covers 50 to either side.
 */
#include "engine/widgets/CustomWrapContent.h"
#include "engine/widgets/Finger.h"

namespace {
struct WrapContentTest : testing::Test {
    GameRun run;
    Finger finger;
    std::map<int, int> filled; // how often each was
    ScrollView* view = nullptr;

    // 300 high or wide, its cells 100 long with nothing between them.
    CustomWrapContent& Make(ScrollView::Along along, int across = 1) {
        WidgetRoot& root = WidgetRoot::OnScreen("root", 0);
        view = &Widget::Make<ScrollView>(root.GetObject(), "view", {300, 300}, along);
        CustomWrapContent& list = view->Add<CustomWrapContent>("list", Rect());
        list.cell = {300 / float(across), 100};
        // The cell is given as for an upright view; lying down, its 100 must run along x, the way
        // the list scrolls.
        if (!view->Upright()) std::swap(list.cell.x, list.cell.y);
        list.gap = {};
        list.across = across;
        list.onCreateItem = [&]() -> Widget& { return list.Add<TouchArea>("item", list.cell); };
        list.onInitializeItem = [&](Widget& item, int index) {
            ++filled[index];
            static_cast<TouchArea&>(item).onClick = [this, index] { tapped = index; };
        };
        return list;
    }
    int tapped = -1;
    // Gives -1 when no cell was clicked, and resets tapped so that an earlier click can't pass for
    // this one.
    int Tap(Vec2 at) {
        finger.Tap(at);
        return std::exchange(tapped, -1);
    }
    void Scroll(float value) {
        view->SetValue(value);
        Finger::Wait(1);
    }
    // Counts on the list being the view's first child, as Make leaves it.
    int Made() const { return int(view->GetObject().Children()[0]->Children().size()); }
};

TEST_F(WrapContentTest, AFewWidgetsShowAnyNumberOfThings) {
    for (const auto along : {ScrollView::Along::Vertical, ScrollView::Along::Horizontal}) {
        const Vec2 on = along == ScrollView::Along::Vertical ? Vec2{0, -100} : Vec2{100, 0}; // one cell further
        CustomWrapContent& list = Make(along);
        list.InitWrapContent(5000);
        EXPECT_EQ(Tap({}), 1);
        EXPECT_EQ(Tap(on), 2);
        // 5000 cells are 500000 long, so each step passes about five of them. Adding 0.001 up as
        // floats may miss 1, so the end is set explicitly afterwards.
        for (float value = 0; value <= 1; value += 0.001f) Scroll(value);
        Scroll(1);
        EXPECT_EQ(Tap(on), 4999);
        EXPECT_LT(Made(), 8);
        // What is left when most have gone stands where the view is.
        list.InitWrapContent(10);
        EXPECT_EQ(Tap(on), 9);
        list.InitWrapContent(0);
        EXPECT_EQ(Tap({}), -1);
        Scene::Instance().Destroy(view->GetObject());
    }
}

TEST_F(WrapContentTest, CellsStandSideBySideAndAreFilledOnlyWhenTheyCome) {
    CustomWrapContent& list = Make(ScrollView::Along::Vertical, 3);
    list.InitWrapContent(50);
    // The middle line is the second one, and its third cell has the index 1 * 3 + 2 = 5.
    EXPECT_EQ(Tap({100, 0}), 5);
    Scroll(1);
    EXPECT_EQ(Tap({0, -100}), 49) << "the last line isn't full";
    EXPECT_EQ(Tap({100, -100}), -1);
    Scroll(0);
    // Filled once at the start and once more on coming back from the end. A scroll by a hundredth
    // leaves the cell in view, so it isn't filled again.
    EXPECT_EQ(filled[0], 2);
    Scroll(0.01f);
    EXPECT_EQ(filled[0], 2);
    list.RefreshAllItem();
    EXPECT_EQ(filled[0], 3);
}

TEST_F(WrapContentTest, CellsMayHaveTheirOwnLengths) {
    CustomWrapContent& list = Make(ScrollView::Along::Vertical);
    list.SetItemSize({100, 200, 300, 50});
    EXPECT_EQ(Tap({0, 60}), 0);
    EXPECT_EQ(Tap({0, 40}), 1);
    EXPECT_EQ(list.PlaceOf(2).Height(), 300);
    Scroll(1);
    // The cells are 650 long together. At the end the last one covers -150 to -100, so -110 hits
    // cell 3 and -90 the one before it.
    EXPECT_EQ(Tap({0, -110}), 3);
    EXPECT_EQ(Tap({0, -90}), 2);
}

TEST_F(WrapContentTest, GoesToACellThatCantBeSeenWhole) {
    for (const auto along : {ScrollView::Along::Vertical, ScrollView::Along::Horizontal}) {
        CustomWrapContent& list = Make(along);
        list.InitWrapContent(500);
        list.Reveal(2);
        EXPECT_EQ(Tap({}), 1) << "it is there already";
        list.Reveal(250);
        EXPECT_EQ(Tap({}), 250);
        list.Reveal(499);
        EXPECT_EQ(Tap({}), 498) << "as far as it goes";
        Scene::Instance().Destroy(view->GetObject());
    }
}

TEST_F(WrapContentTest, ACellThatCantBeFilledLeavesTheOthersTheirThings) {
    CustomWrapContent& list = Make(ScrollView::Along::Vertical);
    // The capture copies the old callback before the assignment replaces it, so the other cells
    // are still filled as usual.
    list.onInitializeItem = [fill = list.onInitializeItem](Widget& item, int index) {
        if (index == 0) throw std::out_of_range("no such thing");
        fill(item, index);
    };
    list.InitWrapContent(50);
    EXPECT_EQ(Tap({}), 1);
    EXPECT_EQ(run.errors.Count(), 1);
}
} // namespace
