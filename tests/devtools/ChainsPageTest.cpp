/*
 * Writes two object definitions, builds the chains page on a bare widget root and looks up by path
 * which chains got a place in the grid.
 */
#include "definitions/MatchObjectDefinition.h"
#include "definitions/SmallContent.h"
#include "devtools/Pages.h"
#include "engine/widgets/Views.h"

TEST(ChainsPage, ShowsTheChainsThatHaveAGoodPlaceForTheirThings) {
    SmallContent run;
    // Chain a has no "Chain Order", and the grid must leave it out.
    run.Write("home/Object_Definitions_Pellimar", R"([
        {"Prefab": "Lost", "Key - Chain": "a"}, {"Prefab": "B1", "Key - Chain": "b", "Chain Order": 1}])");
    MatchObjectDefinition::LoadData();
    WidgetRoot& root = WidgetRoot::OnScreen("Root", 0);
    Panel& page = Widget::Make<Panel>(root.GetObject(), "page", Rect({}, {1600, 800}));
    BuildChainsPage(page, page.Area());
    EXPECT_TRUE(page.GetObject().Find("_ScrollView/_Grid/b/B1"));
    EXPECT_FALSE(page.GetObject().Find("_ScrollView/_Grid/a"));
}
