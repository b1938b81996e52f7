#pragma once
#include "engine/Guard.h"
#include "engine/Ref.h"
#include "engine/Routine.h"
#include "engine/Run.h"
#include "engine/Space.h"
#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Where an object stands, and how it is seen: in its parent, or in the world.
struct Place {
    Vec3 position;
    Vec2 scale{1, 1};
    float angle = 0; // degrees, to the left
    float alpha = 1;
    // A point of this place, seen from outside.
    Vec3 Out(Vec3 inside) const;
    Vec3 In(Vec3 outside) const;
};

class Object;

// What an object does. The hooks run in this order; a component without Update costs nothing in a frame.
class Component : public Living {
public:
    virtual void Awake() {}      // inside the call that makes it
    virtual void OnEnable() {}   // each time it begins to count
    virtual void Start() {}      // in the next frame, before any update
    virtual void Update() {}     // each frame
    virtual void LateUpdate() {} // each frame, after all updates, routines and tweens
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    Object& GetObject() const { return *object; }
    bool Enabled() const { return enabled; }
    // Enabled, on an object that is active with all its parents.
    bool ActiveAndEnabled() const { return live; }
    // A disabled component gets no updates; its routines go on.
    void SetEnabled(bool on);
    bool Destroyed() const { return destroyed; }
    // Ends with this component, or when its object is hidden.
    Ref<RunningRoutine> StartRoutine(Routine routine) {
        hasRoutines = true;
        return Routines::Instance().Start(*this, std::move(routine));
    }

private:
    friend class Object;
    friend class Scene;
    Object* object = nullptr;
    bool enabled = true, destroyed = false, awake = false, started = false, live = false, hasRoutines = false;
};

// A thing in the scene: a name, a place, children, and components that make it what it is.
class Object : public Living {
public:
    explicit Object(std::string name) : name(std::move(name)) {}

    template <class T, class... A> T& Add(A&&... args);
    // The first one of a kind that isn't destroyed.
    template <class T> Ref<T> Get() const {
        for (auto& c : components)
            if (!c->destroyed)
                if (auto* t = dynamic_cast<T*>(c.get())) return t;
        return {};
    }
    template <class T> T& GetOrAdd() {
        if (Ref<T> found = Get<T>()) return *found;
        return Add<T>();
    }
    // Itself first, then depth first. Hidden objects are passed over unless asked for.
    template <class T> Ref<T> GetInChildren(bool withHidden = false) const {
        if (destroyed || (!withHidden && !activeHere)) return {};
        if (Ref<T> found = Get<T>()) return found;
        for (Object* child : children)
            if (Ref<T> found = child->GetInChildren<T>(withHidden)) return found;
        return {};
    }
    template <class T> void AllInChildren(std::vector<Ref<T>>& found, bool withHidden = false) const {
        if (destroyed || (!withHidden && !activeHere)) return;
        for (auto& c : components)
            if (!c->destroyed)
                if (auto* t = dynamic_cast<T*>(c.get())) found.push_back(t);
        for (Object* child : children) child->AllInChildren(found, withHidden);
    }
    // Itself first, then upwards.
    template <class T> Ref<T> GetInParents() const {
        for (const Object* o = this; o; o = o->parent)
            if (Ref<T> found = o->Get<T>()) return found;
        return {};
    }

    const std::string& Name() const { return name; }
    void SetName(std::string to) { name = std::move(to); }
    Object* Parent() const { return parent; }
    // From back to front. Destroyed ones are among them until the frame ends.
    const std::vector<Object*>& Children() const { return children; }
    Object& AddChild(std::string name);
    // Below this object, by names joined with "/"; hidden ones too. "(Clone)" counts for nothing.
    Ref<Object> Find(std::string_view path) const;
    void SetParent(Object* to, bool keepWorldPlace = false);
    // Its place among its brothers and sisters; the last one is in front.
    void SetOrder(std::size_t index);

    bool Active() const { return active; }
    bool ActiveInScene() const { return activeHere; }
    void SetActive(bool on);
    // Survives a change of the scene, with its children.
    void Keep() { kept = true; }
    bool Destroyed() const { return destroyed; }

    const Place& Local() const { return local; }
    const Place& World() const {
        if (stale) Refresh();
        return world;
    }
    void SetLocal(const Place& place) {
        local = place;
        MarkStale();
    }
    void SetPosition(Vec3 position) {
        local.position = position;
        MarkStale();
    }
    void SetWorldPosition(Vec3 position);
    void SetScale(Vec2 scale) {
        local.scale = scale;
        MarkStale();
    }
    void SetScale(float scale) { SetScale({scale, scale}); }
    void SetAngle(float degrees) {
        local.angle = degrees;
        MarkStale();
    }
    // Fades everything below it too.
    void SetAlpha(float alpha) {
        local.alpha = alpha;
        MarkStale();
    }

private:
    friend class Scene;
    friend class Component;
    void MarkStale();
    void Refresh() const;
    void UpdateLive();
    void UpdateComponents();
    std::vector<Object*>& Siblings() const;
    std::string name;
    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> components;
    Place local;
    mutable Place world;
    mutable bool stale = true;
    bool active = true, activeHere = true, destroyed = false, marked = false, kept = false;
};

// All objects of a run, and the order of a frame.
class Scene : public Singleton<Scene> {
public:
    Scene();
    ~Scene();
    Object& Create(std::string name, Object* parent = nullptr);
    // The components made inside wake together, when all of them stand: build makes an object and returns it.
    template <class Build> Object& Instantiate(Build build) {
        std::vector<Component*> mine;
        auto* outer = std::exchange(building, &mine);
        Object* made = nullptr;
        try {
            made = &build();
        } catch (...) {
            building = outer;
            throw;
        }
        building = nullptr;
        for (std::size_t i = 0; i < mine.size(); ++i) Wake(*mine[i]);
        building = outer;
        return *made;
    }
    // At the end of the frame; until then references hold, but searches pass over it.
    void Destroy(Object& object);
    void Destroy(Component& component);
    // Hooks run and references empty inside the call.
    void DestroyNow(Object& object);

    // One step of the game, 1/60 s: first frames, updates, routines, tweens, late updates, ends.
    void Frame();
    // The first-frame hooks that would come in the next frame, now: after a board was built, before it is saved.
    void RunPendingStarts();
    // Ends everything that isn't kept.
    void Clear();

    // The first active one of a kind, or none.
    template <class T> Ref<T> Find() const {
        for (Object* root : roots)
            if (Ref<T> found = root->GetInChildren<T>()) return found;
        return {};
    }
    std::size_t Count() const { return objects; }

private:
    friend class Object;
    friend class Component;
    void Enter(Component& component, bool updates, bool lateUpdates);
    void Wake(Component& component);
    void End(Object& object);
    void End(Component& component);
    void Sweep();
    template <auto Hook> static void Step(Component& c, const char* name);
    void EndAll(bool keptToo);
    std::vector<Component*>* building = nullptr;
    std::vector<Ref<Component>> starting;
    std::vector<Component*> updates, lates;
    std::vector<Object*> roots;
    std::vector<Ref<Object>> dying;
    std::vector<Ref<Component>> dyingComponents;
    std::vector<std::unique_ptr<Object>> graves;
    std::size_t objects = 0;
    bool holes = false, inFrame = false;
    bool anyToStart = false; // what is hidden may wait for long
};

// Only components that really have an Update stand in the list of updates.
template <class T, class... A> T& Object::Add(A&&... args) {
    if (Gone()) throw NullReference(name + " is gone");
    auto owned = std::make_unique<T>(std::forward<A>(args)...);
    T& component = *owned;
    component.object = this;
    components.push_back(std::move(owned));
    Scene::Instance().Enter(component, !std::is_same_v<decltype(&T::Update), void (Component::*)()>,
                            !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>);
    return component;
}
