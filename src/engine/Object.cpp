/*
 * Keeps a tree of objects with their components, works out where they stand in the world, and runs
 * the game frame by frame. A change of a local place only marks the subtree stale; the world place
 * is computed when somebody asks for it. Components get OnEnable and OnDisable when live changes,
 * which sums up their own switch and those of the objects above. Destroying sets flags at once and
 * fills queues; Sweep later runs the last hooks, thins the lists and frees the memory, in that
 * order.
 */
#include "engine/Object.h"
#include "engine/Arrivals.h"
#include "engine/Guard.h"
#include "engine/Input.h"
#include "engine/Quiet.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include <cmath>
#include <numbers>

namespace {
Vec2 Turn(Vec2 v, float degrees) {
    if (degrees == 0) return v;
    const float a = degrees * std::numbers::pi_v<float> / 180, c = std::cos(a), s = std::sin(a);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}
void ForEach(Object& object, auto&& each) {
    each(object);
    for (Object* child : object.Children()) ForEach(*child, each);
}
std::string_view WithoutClone(std::string_view name) {
    constexpr std::string_view clone = "(Clone)";
    return name.ends_with(clone) ? name.substr(0, name.size() - clone.size()) : name;
}
} // namespace

// Scales first, then turns, then shifts; In undoes this in reverse. With position (10, 0), scale 2
// and angle 90, the point (1, 0) becomes (2, 0), then (0, 2), then (10, 2). Only the shift touches
// z.
Vec3 Place::Out(Vec3 inside) const {
    const Vec2 turned = Turn({inside.x * scale.x, inside.y * scale.y}, angle);
    return {position.x + turned.x, position.y + turned.y, position.z + inside.z};
}
Vec3 Place::In(Vec3 outside) const {
    const Vec2 turned = Turn({outside.x - position.x, outside.y - position.y}, -angle);
    // An axis with scale 0 has lost its coordinate, so 0 stands in for a division by zero.
    return {scale.x != 0 ? turned.x / scale.x : 0, scale.y != 0 ? turned.y / scale.y : 0, outside.z - position.z};
}

void Component::SetEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    object->UpdateComponents();
}

// ---- Object

Object& Object::AddChild(std::string childName) {
    return Scene::Instance().Create(std::move(childName), this);
}

std::vector<Object*>& Object::Siblings() const {
    return parent ? parent->children : Scene::Instance().roots;
}

void Object::MarkStale() {
    // Stopping here is right only because nothing below a stale object is fresh: Refresh asks for
    // the parent's World first, which freshens the whole line upwards.
    if (stale) return;
    stale = true;
    for (Object* child : children) child->MarkStale();
}
void Object::Refresh() const {
    world = local;
    if (parent) {
        const Place& outer = parent->World();
        world.position = outer.Out(local.position);
        world.scale = {outer.scale.x * local.scale.x, outer.scale.y * local.scale.y};
        world.angle = outer.angle + local.angle;
        world.alpha = outer.alpha * local.alpha;
    }
    stale = false;
}
void Object::SetWorldPosition(Vec3 position) {
    SetPosition(parent ? parent->World().In(position) : position);
}

void Object::SetParent(Object* to, bool keepWorldPlace) {
    // Checked before anything changes, so a throw leaves the tree as it was. A loop would make the
    // walks over parents and children endless.
    for (Object* o = to; o; o = o->parent)
        if (o == this) throw std::logic_error(name + " can't stand below itself");
    const Place before = World();
    std::erase(Siblings(), this);
    parent = to;
    Siblings().push_back(this);
    if (keepWorldPlace) {
        const Place outer = parent ? parent->World() : Place{};
        local.position = outer.In(before.position);
        local.scale = {outer.scale.x != 0 ? before.scale.x / outer.scale.x : 1,
                       outer.scale.y != 0 ? before.scale.y / outer.scale.y : 1};
        local.angle = before.angle - outer.angle;
    }
    stale = false;
    MarkStale();
    UpdateLive();
    if (destroyed) Scene::Instance().Destroy(*this); // it was to go with its parent, and still goes
}
void Object::SetOrder(std::size_t index) {
    auto& among = Siblings();
    std::erase(among, this);
    // The index counts without the object itself: in A, B, C, SetOrder(1) on A gives B, A, C. Too
    // large an index puts it last.
    among.insert(among.begin() + std::ptrdiff_t(std::min(index, among.size())), this);
}
void Object::SetActive(bool on) {
    if (active == on) return;
    active = on;
    UpdateLive();
}
void Object::UpdateLive() {
    activeHere = active && (!parent || parent->activeHere);
    UpdateComponents();
    // Hooks may end, move and reorder the children. Those that come meanwhile know by themselves.
    for (const Ref<Object>& child : std::vector<Ref<Object>>(children.begin(), children.end()))
        if (child && child->parent == this) child->UpdateLive();
}
void Object::UpdateComponents() {
    // By index: hooks may add some.
    for (std::size_t i = 0; i < components.size(); ++i) {
        Component& c = *components[i];
        // Without awake, a component still waiting in Instantiate could get OnEnable before Awake.
        const bool now = activeHere && c.enabled && !c.destroyed && c.awake;
        if (!activeHere && c.hasRoutines) Routines::Instance().StopOf(c);
        if (now == c.live) continue;
        // Stored before the hook runs, so a hook that switches something and comes back here
        // doesn't set off the same hook again.
        c.live = now;
        if (now && !c.started) Scene::Instance().anyToStart = true;
        if (now)
            Guarded(typeid(c), "OnEnable", [&] { c.OnEnable(); });
        else
            Guarded(typeid(c), "OnDisable", [&] { c.OnDisable(); });
    }
}

Ref<Object> Object::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Object* child : children) {
        if (child->destroyed || WithoutClone(child->name) != WithoutClone(first)) continue;
        if (slash == path.npos) return child;
        // A dead end isn't final: with two children named Row, Row/Icon is looked for in the
        // second when the first has no Icon.
        if (Ref<Object> found = child->Find(path.substr(slash + 1))) return found;
    }
    return {};
}

// ---- Scene

Scene::Scene() {
    GameRun::Current().AtEnd([this] {
        EndAll(true);
        Routines::Instance().StopAll();
    });
}
Scene::~Scene() = default;
Object& Scene::Create(std::string name, Object* parent) {
    if (parent && parent->Gone()) throw NullReference(parent->name + " is gone");
    auto* object = new Object(std::move(name));
    ++objects;
    object->parent = parent;
    object->Siblings().push_back(object);
    object->activeHere = !parent || parent->activeHere;
    return *object;
}
void Scene::Enter(Component& component, bool hasUpdate, bool hasLateUpdate) {
    if (hasUpdate) updates.push_back(&component);
    if (hasLateUpdate) lates.push_back(&component);
    starting.push_back(component);
    // While Instantiate builds, waking waits until the whole object stands; otherwise Awake has
    // run before Add returns.
    if (building)
        building->push_back(&component);
    else
        Wake(component);
}
void Scene::Wake(Component& c) {
    if (c.destroyed) return;
    c.awake = true;
    Guarded(typeid(c), "Awake", [&] { c.Awake(); });
    // Awake may itself have switched something, and UpdateComponents has then called OnEnable
    // already; the test of live prevents a second call.
    if (!c.object->activeHere || !c.enabled || c.destroyed || c.live) return;
    c.live = anyToStart = true;
    Guarded(typeid(c), "OnEnable", [&] { c.OnEnable(); });
}

void Scene::Destroy(Object& object) {
    // Being marked means asked for by itself, while destroyed may also come from a parent. Keeping
    // them apart lets SetParent queue a child that was only going with its parent.
    if (object.marked) return;
    object.marked = true;
    ForEach(object, [](Object& o) {
        o.destroyed = true;
        for (auto& c : o.components) c->destroyed = true;
    });
    dying.push_back(object);
}
void Scene::Destroy(Component& component) {
    if (component.destroyed) return;
    component.destroyed = true;
    dyingComponents.push_back(component);
}
void Scene::DestroyNow(Object& object) {
    object.marked = true;
    ForEach(object, [](Object& o) {
        o.destroyed = true;
        for (auto& c : o.components) c->destroyed = true;
    });
    End(object);
}
void Scene::End(Component& c) {
    c.destroyed = true; // nothing wakes it again, whatever its hooks do
    if (c.hasRoutines) Routines::Instance().StopOf(c);
    if (c.live) {
        // Each flag falls before its hook, so a hook that ends the component again doesn't run
        // twice. OnDisable needs live and OnDestroy needs awake, so one that never woke gets
        // neither.
        c.live = false;
        Guarded(typeid(c), "OnDisable", [&] { c.OnDisable(); });
    }
    if (c.awake) {
        c.awake = false;
        Guarded(typeid(c), "OnDestroy", [&] { c.OnDestroy(); });
    }
    c.EndLife();
    holes = true;
}
// Hooks run and references empty now; the memory stays until no code of the scene can be on the stack.
void Scene::End(Object& object) {
    // What the hooks add to it goes too.
    const auto endComponents = [&] {
        for (std::size_t i = 0; i < object.components.size(); ++i)
            if (!object.components[i]->Gone()) End(*object.components[i]);
    };
    if (object.Gone()) return;
    endComponents();
    while (!object.children.empty()) {
        End(*object.children.back());
        endComponents();
    }
    // A child's hook may have ended this object in a nested call; going on would lower the count
    // twice and give graves a second owner.
    if (object.Gone()) return;
    std::erase(object.Siblings(), &object);
    object.EndLife();
    --objects;
    graves.emplace_back(&object);
}
void Scene::Sweep() {
    std::vector<Object*> thinned;
    // Both lists may grow by what the hooks do.
    for (std::size_t i = 0, k = 0; i < dying.size() || k < dyingComponents.size();) {
        if (k < dyingComponents.size())
            if (Component* c = dyingComponents[k++].Get()) {
                // If the object ends later in this loop, its memory stays in graves, so it can
                // still be asked below whether it is Gone.
                thinned.push_back(c->object);
                End(*c);
            }
        if (i < dying.size())
            if (Object* o = dying[i++].Get()) End(*o);
    }
    dying.clear();
    dyingComponents.clear();
    // These lists hold plain pointers, so the gone ones must leave before the lines below free the
    // components.
    if (std::exchange(holes, false)) {
        auto gone = [](const Component* c) { return c->Gone(); };
        std::erase_if(updates, gone);
        std::erase_if(lates, gone);
        if (building) std::erase_if(*building, gone);
    }
    for (Object* o : thinned)
        if (!o->Gone()) std::erase_if(o->components, [](auto& c) { return c->Gone(); });
    auto freed = std::exchange(graves, {});
}

void Scene::RunPendingStarts() {
    if (!std::exchange(anyToStart, false)) return;
    // One that a Start makes has its own in the next frame, as always.
    for (auto& ref : std::exchange(starting, {})) {
        Component* c = ref.Get();
        if (!c || c->destroyed || c->started) continue;
        // Those not live wait in the new list without raising anyToStart; becoming live raises it,
        // so other frames skip this walk.
        if (!c->live) {
            starting.push_back(*c);
            continue;
        }
        c->started = true;
        Guarded(typeid(*c), "Start", [&] { c->Start(); });
    }
}
template <auto Hook> void Scene::Step(Component& c, const char* name) {
    if (c.live && c.started) try {
            (c.*Hook)();
        } catch (...) {
            ReportError(typeid(c), name);
        }
}
void Scene::Frame() {
    if (inFrame) throw std::logic_error("a frame inside a frame");
    inFrame = true;
    Time::Instance().Advance(Quiet::Liveliness());
    Arrivals::Instance().Deliver();
    RunPendingStarts();
    // What is made during the updates joins in the next frame.
    for (std::size_t i = 0, n = updates.size(); i < n; ++i) Step<&Component::Update>(*updates[i], "Update");
    Routines::Instance().Step();
    Tweens::Instance().Step();
    for (std::size_t i = 0, n = lates.size(); i < n; ++i) Step<&Component::LateUpdate>(*lates[i], "LateUpdate");
    Routines::Instance().StepEndOfFrame();
    Sweep();
    Input::Instance().EndStep();
    inFrame = false;
}
void Scene::EndAll(bool keptToo) {
    for (bool found = true; found;) {
        found = false;
        // Hooks may change roots, so the search begins anew after each one ended. Being kept
        // counts only for roots: a kept child goes with its parent.
        for (std::size_t i = roots.size(); i-- > 0 && !found;)
            if (keptToo || !roots[i]->kept) {
                DestroyNow(*roots[i]);
                found = true;
            }
    }
    // Inside a frame the loops still walk updates and lates by index, so clearing up is left to
    // Frame's own Sweep.
    if (!inFrame) Sweep();
}
void Scene::Clear() {
    EndAll(false);
}
