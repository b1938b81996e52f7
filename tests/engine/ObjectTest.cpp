/*
 * Checks how objects and components live in a Scene: when their hooks run, how they are found,
 * placed and moved, and how they end. Components defined here write letters or names into one
 * shared text, and the cases compare it to the expected order. Scene::Frame drives nearly
 * everything: it runs starts and updates and, at its end, removes what was destroyed.
 */
#include "engine/Object.h"
#include "engine/Drawable.h"
#include "Frames.h"

namespace {
// The trace is static so that components can write to it without knowing the fixture. It outlives
// each case and is therefore cleared at the start of the next.
struct ObjectTest : testing::Test {
    GameRun run;
    Scene& scene = Scene::Instance();
    inline static std::string trace;
    ObjectTest() { trace.clear(); }
};

// One letter for each hook; "l" is the late update and "x" the end.
struct Hooks : Component {
    void Awake() override { ObjectTest::trace += "a"; }
    void OnEnable() override { ObjectTest::trace += "e"; }
    void Start() override { ObjectTest::trace += "s"; }
    void Update() override { ObjectTest::trace += "u"; }
    void LateUpdate() override { ObjectTest::trace += "l"; }
    void OnDisable() override { ObjectTest::trace += "d"; }
    void OnDestroy() override { ObjectTest::trace += "x"; }
};
struct Plain : Component {};

TEST_F(ObjectTest, HooksComeInTheirOrder) {
    Object& object = scene.Create("thing");
    object.Add<Hooks>();
    // Add wakes and enables at once, while the start waits for the next frame.
    EXPECT_EQ(trace, "ae");
    scene.Frame();
    EXPECT_EQ(trace, "aesul");
    object.SetActive(false);
    scene.Frame();
    EXPECT_EQ(trace, "aesuld");
    object.SetActive(true);
    scene.Frame();
    // Enabling again repeats neither "a" nor "s".
    EXPECT_EQ(trace, "aesuldeul");
}

TEST_F(ObjectTest, StartsCanBeRunEarlyAndOnlyOnce) {
    scene.Create("thing").Add<Hooks>();
    scene.RunPendingStarts();
    EXPECT_EQ(trace, "aes");
    scene.Frame();
    EXPECT_EQ(trace, "aesul");
}

TEST_F(ObjectTest, DestroyTakesEffectAtTheEndOfTheFrame) {
    Object& object = scene.Create("thing");
    object.Add<Hooks>();
    Ref<Object> ref(object);
    scene.Destroy(object);
    // Until the frame ends the reference still holds, but searches already pass the object by.
    EXPECT_TRUE(ref);
    EXPECT_TRUE(ref->Destroyed());
    EXPECT_FALSE(object.Get<Hooks>());
    EXPECT_FALSE(scene.Find<Hooks>());
    scene.Frame();
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->Name(), NullReference);
    EXPECT_EQ(scene.Count(), 0u);
}

struct EndsItself : Component {
    std::vector<int> data{1, 2, 3};
    void Update() override {
        Scene::Instance().DestroyNow(GetObject());
        data[1] = 7; // the memory still stands until the frame ends
        ObjectTest::trace += std::to_string(data[1]);
    }
};
struct EndsOther : Component {
    Ref<Object> other;
    bool atOnce = true;
    void OnDestroy() override {
        ObjectTest::trace += GetObject().Name();
        if (!other) return;
        if (atOnce)
            Scene::Instance().DestroyNow(*other);
        else
            Scene::Instance().Destroy(*other);
    }
};
TEST_F(ObjectTest, ThingsMayEndThemselvesEachOtherAndTheirParents) {
    // The second frame shows that the update ran only once: the trace is a single "7".
    scene.Create("itself").Add<EndsItself>();
    scene.Frame();
    scene.Frame();
    EXPECT_EQ(trace, "7");

    trace.clear();
    Object &a = scene.Create("a"), &b = scene.Create("b"), &c = scene.Create("c");
    a.Add<EndsOther>().other = b;
    b.Add<EndsOther>().other = c;
    // So b ends c with Destroy, while a and c use DestroyNow. All three must still go within one
    // frame, and c, which points back to a, mustn't end it twice.
    b.Get<EndsOther>()->atOnce = false;
    c.Add<EndsOther>().other = a; // a ring
    scene.Destroy(a);
    scene.Frame();
    EXPECT_EQ(trace, "abc");

    Object& parent = scene.Create("parent");
    Object& child = parent.AddChild("child");
    // The child ends its parent while it is itself being ended. From then on the parent takes
    // neither children nor components, though its memory stands until the frame is over.
    child.Add<EndsOther>().other = parent;
    scene.DestroyNow(child);
    EXPECT_THROW(parent.AddChild("late"), NullReference);
    EXPECT_THROW(parent.Add<Plain>(), NullReference);
    scene.Frame();
    EXPECT_EQ(scene.Count(), 0u);
}

struct EndsWhenHidden : Component {
    void OnDisable() override { Scene::Instance().DestroyNow(GetObject()); }
};
TEST_F(ObjectTest, WhatMovesWhileItsParentGoesOrHidesIsNotForgotten) {
    Object &parent = scene.Create("parent"), &child = parent.AddChild("child");
    // The child is marked along with its parent, so leaving it afterwards doesn't save it.
    scene.Destroy(parent);
    child.SetParent(nullptr);
    scene.Frame();
    EXPECT_EQ(scene.Count(), 0u) << "it was to go too";

    Object& other = scene.Create("other");
    // The first child ends itself while the children are being hidden. The second must still hear
    // of it, which gives the "d".
    other.AddChild("first").Add<EndsWhenHidden>();
    other.AddChild("second").Add<Hooks>();
    other.SetActive(false);
    EXPECT_EQ(trace, "aed");
}

struct Thrower : Component {
    void Update() override { throw std::runtime_error("no"); }
};
TEST_F(ObjectTest, AnErrorIsReportedOnceWithItsCountAndTheFrameGoesOn) {
    Log::SetSilent(true);
    // The thrower is made first, so the other object's updates show that an error doesn't stop the
    // frame. Three equal errors make one entry with a count of 3.
    scene.Create("thrower").Add<Thrower>();
    scene.Create("thing").Add<Hooks>();
    Frames(3);
    Log::SetSilent(false);
    ASSERT_EQ(run.errors.Entries().size(), 1u);
    EXPECT_EQ(run.errors.Entries()[0].text, "Thrower.Update error! no");
    EXPECT_EQ(run.errors.Entries()[0].count, 3);
    EXPECT_EQ(trace, "aesululul");
    run.errors.Clear();
}

struct LooksForPlain : Component {
    bool found = false;
    void Awake() override { found = bool(GetObject().Get<Plain>()); }
};
TEST_F(ObjectTest, ATemplateWakesWhenAllOfItStands) {
    // LooksForPlain is added before Plain, so it can find it only if Awake waits until the whole
    // function has returned.
    Object& made = scene.Instantiate([&]() -> Object& {
        Object& object = scene.Create("thing");
        object.Add<LooksForPlain>();
        object.Add<Plain>();
        return object;
    });
    EXPECT_TRUE(made.Get<LooksForPlain>()->found);
}

TEST_F(ObjectTest, FindsByPathAndByKind) {
    Object& root = scene.Create("root");
    // The path below says "Row": the ending "(Clone)" doesn't count in a search.
    Object& row = root.AddChild("List").AddChild("Row(Clone)");
    row.AddChild("Buy").Add<Plain>();
    EXPECT_EQ(root.Find("List/Row/Buy"), row.Children()[0]);
    EXPECT_FALSE(root.Find("List/Buy"));
    EXPECT_TRUE(root.GetInChildren<Plain>());
    // Hiding the list hides what is below it, so the search by kind needs "true" to find the
    // button.
    root.Children()[0]->SetActive(false);
    EXPECT_FALSE(root.GetInChildren<Plain>());
    EXPECT_TRUE(root.GetInChildren<Plain>(true));
    EXPECT_TRUE(root.Find("List/Row/Buy")); // hidden ones too
}

TEST_F(ObjectTest, PlacesAddUpAndSurviveANewParent) {
    Object& parent = scene.Create("parent");
    parent.SetLocal({.position = {10, 0, 1}, .scale = {2, 2}, .angle = 90, .alpha = 0.5f});
    Object& child = parent.AddChild("child");
    child.SetLocal({.position = {3, 0, 1}, .alpha = 0.5f});
    // The child's (3, 0) is scaled to (6, 0), turned by 90 degrees to (0, 6) and moved by 10 to
    // (10, 6). The alphas multiply: 0.5 * 0.5 = 0.25.
    EXPECT_NEAR(child.World().position.x, 10, 1e-4);
    EXPECT_NEAR(child.World().position.y, 6, 1e-4);
    EXPECT_EQ(child.World().alpha, 0.25f);
    // With "true" the place in the world stays and the local values change: without a parent they
    // are the world's own, and back under it x is 3 again.
    child.SetParent(nullptr, true);
    EXPECT_NEAR(child.Local().position.y, 6, 1e-4);
    EXPECT_EQ(child.Local().scale.x, 2);
    child.SetParent(&parent, true);
    EXPECT_NEAR(child.Local().position.x, 3, 1e-4);
    // A parent under its own child would make a ring.
    EXPECT_THROW(parent.SetParent(&child), std::logic_error);
}

// A thing of several pictures keeps its looks when all of it moves to another layer.
TEST_F(ObjectTest, PicturesChangeTheirLayerTogether) {
    struct Case {
        SortOrderTransferTypeID transfer;
        std::vector<int> orders;
        std::vector<float> depths;
    };
    using enum SortOrderTransferTypeID;
    // From orders of -2, 0 and 4, the second way adds 3 so that the lowest becomes 1. The third
    // sets all orders to 0 and moves them into the depth as minus half the order: 1, 0 and -2.
    for (const Case& c : {Case{LeaveAlone, {-2, 0, 4}, {0, 0, 0}},
                          {RemapTo1AsMinimum, {1, 3, 7}, {0, 0, 0}},
                          {CollapseToZ, {0, 0, 0}, {1, 0, -2}}}) {
        Object& thing = Scene::Instance().Create("thing");
        std::vector<Picture*> pictures;
        for (const int order : {-2, 0, 4}) {
            pictures.push_back(&thing.AddChild("part").Add<Picture>());
            pictures.back()->order = order;
        }
        // The hidden part has the lowest order, so leaving it out would change the result for the
        // others.
        thing.Children()[0]->SetActive(false);
        Drawable::SetSortingLayerOnAll(thing, SortingLayer::Lesson, c.transfer);
        for (std::size_t i = 0; i < pictures.size(); ++i) {
            EXPECT_EQ(pictures[i]->layer, SortingLayer::Lesson);
            EXPECT_EQ(pictures[i]->order, c.orders[i]);
            EXPECT_EQ(pictures[i]->GetObject().Local().position.z, c.depths[i]);
        }
    }
}

TEST_F(ObjectTest, WhatIsKeptSurvivesTheScene) {
    Ref<Object> kept = scene.Create("kept"), gone = scene.Create("gone");
    kept->Keep();
    kept->AddChild("child");
    scene.Clear();
    EXPECT_TRUE(kept);
    EXPECT_FALSE(gone);
    // The two are the kept object and its child, which was never marked itself.
    EXPECT_EQ(scene.Count(), 2u);
}
} // namespace
