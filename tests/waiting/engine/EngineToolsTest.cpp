/*
 * Checks the search, collection and removal of children in a small tree, and the mixing of two
 * tints. The expected results depend on the order in which the tree is walked and on which objects
 * bear a Mark.
 */
#include "Frames.h"
#include "waiting/engine/Hierarchy.h"
#include "waiting/engine/TintBetween.h"

namespace {
struct Mark : Component {};

// a: (b: (x), x, c)
TEST(Hierarchy, ChildrenAreFoundAndEndByNameAndKind) {
    const GameRun run;
    Object& a = Scene::Instance().Create("a");
    Object &b = a.AddChild("b"), &deep = b.AddChild("x(Clone)"), &near = a.AddChild("x"), &c = a.AddChild("c");
    // The deep search goes down into b before it looks at a's next child, so the x inside b is
    // found first. Its "(Clone)" ending is ignored.
    EXPECT_EQ(GetChildByName(a, "x", true), &deep);
    EXPECT_EQ(GetChildByName(a, "x", false), &near);
    EXPECT_EQ(GetChildrenByName(a, "x", true).size(), 2u);
    // The object that the search starts from is not among its results.
    EXPECT_TRUE(GetChildrenByName(a, "a", true).empty());

    // The near x gets no Mark, so four of the five objects can be counted.
    for (Object* object : {&a, &b, &deep, &c}) object->Add<Mark>();
    const auto count = [&](bool self, std::function<bool(const Mark&)> add,
                           std::function<bool(const Ref<Mark>&)> goesOn) {
        std::vector<Ref<Mark>> found;
        GetComponentsInChildrenByRecursion<Mark>(a, found, self, add, goesOn);
        return found.size();
    };
    EXPECT_EQ(count(true, {}, {}), 4u);
    EXPECT_EQ(count(false, {}, {}), 3u);
    EXPECT_EQ(count(false, [&](const Mark& mark) { return &mark.GetObject() != &c; }, {}), 2u);
    // The walk stops below b, but b itself is still added: a, b and c are found, and the x inside
    // b is not.
    EXPECT_EQ(count(true, {}, [&](const Ref<Mark>& mark) { return mark && &mark->GetObject() != &b; }), 3u);

    DestoryAllChildren(a, 0, [](const Object& child) { return child.Name() == "x"; });
    // The delay of 0.1 seconds is six frames, so b and c are still there after one frame and gone
    // after ten more.
    DestoryAllChildren(a, 0.1f);
    Frames(1);
    EXPECT_EQ(a.Children().size(), 2u);
    Frames(10);
    EXPECT_TRUE(a.Children().empty());
}

TEST(Tints, Mix) {
    const Tint grey{.grey = 1, .hue = 0.5f}, red{.light = 0.4f, .colour = Rgb(0xFF0000), .amount = 1};
    EXPECT_EQ(GetLerpSnapshot(grey, red, 0), grey);
    EXPECT_EQ(GetLerpSnapshot(grey, red, 1), red);
    EXPECT_NEAR(GetLerpSnapshot(grey, red, 0.5f).hue, 0.25f, 1e-6f);
    // The share is not clamped: 1.5 times 0.4 gives 0.6, beyond the red tint's own light.
    EXPECT_NEAR(GetLerpSnapshot(grey, red, 1.5f).light, 0.6f, 1e-6f);
}
} // namespace
