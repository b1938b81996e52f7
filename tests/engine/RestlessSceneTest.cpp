/*
 * Plays random actions on a scene from inside its own hooks, routines, conditions and tween
 * callbacks, and checks the tree after each frame. DoSomething picks two living things and hands
 * them to Do, whose actions set off further hooks, which call DoSomething again until depth or
 * chance ends it. Restless keeps flags that show whether its hooks come in a legal order. The
 * randomness in these actions is drawn from Random::Play, seeded per run, so a failing seed can be
 * played again.
 */
#include "engine/ObjectTweens.h"
#include "engine/Random.h"

// Hooks, routines and tweens that end, hide, move and make whatever they like, themselves included. Whatever happens,
// each hook comes when it should, and nothing is left over.
namespace {
// Refs, not pointers: things end at any moment, and a Ref to one that has ended tests as false.
PerRun<std::vector<Ref<Object>>> things;
PerRun<int> depth;
void DoSomething();

struct Restless : Component {
    bool awake = false, on = false, started = false;
    void Awake() override {
        // std::exchange hands back the old flag, so a second Awake without an OnDestroy between
        // fails here.
        EXPECT_FALSE(std::exchange(awake, true));
        DoSomething();
    }
    void OnEnable() override {
        EXPECT_TRUE(awake);
        EXPECT_FALSE(std::exchange(on, true));
        DoSomething();
    }
    void Start() override {
        // Nothing resets this flag: Start may come once in the life of a component, however often
        // it is disabled and enabled.
        EXPECT_FALSE(std::exchange(started, true));
        DoSomething();
    }
    void Update() override {
        EXPECT_TRUE(on && started);
        DoSomething();
    }
    void LateUpdate() override { DoSomething(); }
    void OnDisable() override {
        EXPECT_TRUE(std::exchange(on, false));
        DoSomething();
    }
    void OnDestroy() override {
        // OnDisable must have come before, as it is what clears the flag.
        EXPECT_FALSE(on);
        EXPECT_TRUE(std::exchange(awake, false));
        DoSomething();
    }
    // Started with 4 it goes round with 4, 3, 2 and 1, and at 3 also awaits a Wander(2), which
    // never reaches 3 itself: six rounds, the inner two while the outer body is suspended.
    Routine Wander(int steps) {
        const std::string mine(40, 'x'); // is freed when the routine ends
        for (; steps > 0; --steps) {
            DoSomething();
            // The condition holds its own copy of the text and reads it after DoSomething, which
            // may just have ended the host of this very routine.
            co_await Until{[mine] {
                DoSomething();
                return mine.size() == 40 && Random::Play().Chance(0.5);
            }};
            co_await EndOfFrame();
            if (steps == 3) co_await Wander(2);
        }
    }
};

Object& NewThing(Object* parent) {
    things->push_back(Scene::Instance().Create("thing", parent));
    return *things->back();
}
void Do(int what, Object& one, Object& other) {
    Scene& scene = Scene::Instance();
    const Ref<Restless> part = one.Get<Restless>();
    switch (what) {
    case 0:
        return one.SetActive(!one.Active());
    case 1:
        // Climbs from the new parent to its root. Meeting one on the way, or at the first step
        // when both are the same, means the move would close a ring.
        for (const Object* o = &other; o; o = o->Parent())
            if (o == &one) return;
        return one.SetParent(&other, true);
    case 2:
        return one.SetOrder(0);
    case 3:
        return scene.Destroy(one);
    case 4:
        return scene.DestroyNow(one);
    case 5:
        // Takes only the component. The object stays among the things, which is why the cases that
        // use part ask for it first.
        if (part) scene.Destroy(*part);
        return;
    case 6:
        if (part) part->SetEnabled(!part->Enabled());
        return;
    case 7:
        if (part) part->StartRoutine(part->Wander(4));
        return;
    case 8:
        Tweens::New(one).Append(other, 0.05f, MoveTo({1, 1})).Call(DoSomething).Loop(1).OnEnd(DoSomething);
        return;
    case 9:
        return ObjectTweens::Start(one, {NamedTween::Kind::PunchScale, "", 0.05f, {1, 1}}, DoSomething);
    case 10:
        return Tweens::Instance().KillOf(one);
    case 11:
        return scene.RunPendingStarts();
    case 12:
        scene.Instantiate([&]() -> Object& {
            Object& made = NewThing(&one);
            made.Add<Restless>();
            NewThing(&made).Add<Restless>();
            return made;
        });
        return;
    default:
        // Range includes both ends, so 13 to 18 land here: six draws of nineteen make something
        // new, as long as fewer than 60 are listed.
        if (things->size() < 60) NewThing(&one).Add<Restless>();
    }
}
void DoSomething() {
    Random& chance = Random::Play();
    std::erase_if(*things, [](const Ref<Object>& thing) { return !thing; });
    // Do is entered at depths 0 to 6, so at most seven actions are nested, however many hooks each
    // sets off.
    if (*depth > 6 || !chance.Chance(0.25)) return;
    ++*depth;
    if (things->empty())
        NewThing(nullptr).Add<Restless>();
    else {
        // Copies, because an action may add to or erase from the list while it runs. Both may be
        // the same thing.
        const Ref<Object> one = chance.Pick(*things), other = chance.Pick(*things);
        Do(chance.Range(0, 18), *one, *other);
    }
    --*depth;
}

// Everything below it, itself included.
std::size_t Look(const Object& object, bool shown) {
    EXPECT_FALSE(object.Destroyed());
    // shown says whether everything above is active; an object is active in the scene only if that
    // and its own switch are both true.
    EXPECT_EQ(object.ActiveInScene(), shown && object.Active());
    if (const Ref<Restless> part = object.Get<Restless>())
        EXPECT_EQ(part->on, object.ActiveInScene() && part->Enabled());
    std::size_t count = 1;
    for (const Object* child : object.Children()) {
        EXPECT_EQ(child->Parent(), &object);
        count += Look(*child, object.ActiveInScene());
    }
    return count;
}

TEST(RestlessScene, KeepsItsOrder) {
    for (int seed = 1; seed <= 150 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        GameRun run;
        Random::Play().Seed(std::uint64_t(seed));
        for (int frame = 0; frame < 100; ++frame) {
            for (int i = 0; i < 6; ++i) DoSomething();
            Scene::Instance().Frame();
            std::set<const Object*> roots;
            // Climbing from each living thing to its root and keeping the roots in a set visits
            // each tree once. The objects counted below them must equal the scene's own count, so
            // one that is lost or left over shows.
            for (const Ref<Object>& thing : *things)
                if (const Object* root = thing.Get()) {
                    while (root->Parent()) root = root->Parent();
                    roots.insert(root);
                }
            std::size_t count = 0;
            for (const Object* root : roots) count += Look(*root, true);
            EXPECT_EQ(count, Scene::Instance().Count());
        }
        EXPECT_EQ(run.errors.Count(), 0);
    }
}
} // namespace
