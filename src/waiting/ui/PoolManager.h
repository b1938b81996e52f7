#pragma once
#include "engine/Object.h"

// For things that come and go in numbers; nothing uses them yet, as making them anew costs next to nothing.
//
// Whoever doesn't need a thing any more parks it, hidden, and the next one who wants such a thing gets it. Parked
// things outlast their area. Where somebody has destroyed one meanwhile, a new one is made.

// Those of one kind.
class ObjectPool {
public:
    void Park(Object& object, bool keepWorldPlace);
    // Takes one out; none: there is none, or no longer.
    Ref<Object> TakeFirst();
    Ref<Object> TakeLast();
    std::size_t Count() const { return parked.size(); }
    void DestroyAll();
    // Hides it below what holds all that is parked.
    static void Hide(Object& object, bool keepWorldPlace);

private:
    std::deque<Ref<Object>> parked;
};

// By template, or by a name and a maker of one's own. The one parked last comes first.
class PoolManager : public Singleton<PoolManager> {
public:
    // Ready to be seen. None where there is no pool yet, unless one is to be begun.
    Ref<Object> GetPoolObject(const std::string& prefab, bool registerPool);
    // As it was parked, which is hidden, or as the maker gives it.
    Ref<Object> GetPoolObject(const std::string& poolName, bool registerPool,
                              const std::function<Ref<Object>()>& creatObjFunc);
    // What doesn't come from here is destroyed or left alone.
    void StoreObject(Object& object, bool destoryWhenNotPoolObj);

private:
    using Pools = std::map<std::string, ObjectPool>;
    struct Used {
        Ref<Object> object;
        ObjectPool* pool;
    };
    static ObjectPool* Find(Pools& pools, const std::string& name, bool registerPool);
    Ref<Object> GiveOut(const Ref<Object>& object, ObjectPool& pool);
    Pools mObjectPoolsByName_, mObjectPoolsByPrefab_;
    std::map<const Object*, Used> mUsedPoolObjectDic_;
};

// Widgets by template. The one parked first comes first.
class UIPoolManager : public Singleton<UIPoolManager> {
public:
    struct How {
        Vec3 localPos;
        float localRotation = 0;
        Vec2 localScale{1, 1};
        std::function<void(Object&)> cb; // before it is seen
        bool active = true;
    };
    Ref<Object> Spawn(const std::string& pathKey, Object& parent, const How& how);
    Ref<Object> Spawn(const std::string& pathKey, Object& parent) { return Spawn(pathKey, parent, How()); }
    // For who wants it only where there is such a template.
    void SpawnAsync(const std::string& pathKey, Object& parent, const std::function<void(Object&)>& CB);
    // One more than that of a name stay; others are destroyed, and so is what has no name.
    void UnSpawn(const std::string& pathKey, const Ref<Object>& gO, int maxCycleCount = 15);
    void CleanAll();

private:
    std::map<std::string, ObjectPool> gOPoollDict;
};
