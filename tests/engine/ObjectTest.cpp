#include "engine/Object.h"

namespace {
std::string trace;

struct Hooks : Component {
    void Awake() override { trace += "a"; }
    void OnEnable() override { trace += "e"; }
    void Start() override { trace += "s"; }
    void Update() override { trace += "u"; }
    void LateUpdate() override { trace += "l"; }
    void OnDisable() override { trace += "d"; }
    void OnDestroy() override { trace += "x"; }
};

TEST(Object, HooksComeInTheirOrder) {
    GameRun run;
    Scene& scene = Scene::Instance();
    trace.clear();
    Object& object = scene.Create("thing");
    object.Add<Hooks>();
    EXPECT_EQ(trace, "ae");
    scene.Frame();
    EXPECT_EQ(trace, "aesul");
    Ref<Object> ref(object);
    scene.Destroy(object);
    EXPECT_TRUE(ref);
    EXPECT_FALSE(object.Get<Hooks>());
    scene.Frame();
    EXPECT_EQ(trace, "aesululdx");
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->Name(), NullReference);
}
} // namespace
