/*
 * Lends out objects and takes them back hidden, to be used again. An ObjectPool is a queue of
 * references, whose objects wait under one shared parent. PoolManager notes each object it lends
 * together with its pool, so StoreObject needs nothing but the object. UIPoolManager keeps no such
 * note: UnSpawn must get the same key as Spawn, or the widget ends up among those of another
 * template.
 */
#include "waiting/ui/PoolManager.h"
#include "ui/Templates.h"

void ObjectPool::Hide(Object& object, bool keepWorldPlace) {
    static const PerRun<Ref<Object>> all;
    if (!*all) {
        *all = Scene::Instance().Create("PoolCache");
        (*all)->Keep();
    }
    object.SetActive(false);
    object.SetParent(all->Get(), keepWorldPlace);
}
void ObjectPool::Park(Object& object, bool keepWorldPlace) {
    Hide(object, keepWorldPlace);
    parked.push_back(object);
}
// The entry is used up even if its object was destroyed meanwhile. The caller then gets none and
// makes a new one, though others may still be parked.
Ref<Object> ObjectPool::TakeFirst() {
    if (parked.empty()) return {};
    const Ref<Object> taken = parked.front();
    parked.pop_front();
    return taken && !taken->Destroyed() ? taken : nullptr;
}
Ref<Object> ObjectPool::TakeLast() {
    if (parked.empty()) return {};
    const Ref<Object> taken = parked.back();
    parked.pop_back();
    return taken && !taken->Destroyed() ? taken : nullptr;
}
void ObjectPool::DestroyAll() {
    // Runs by the count, as an empty result may just mean one destroyed entry with more behind it.
    while (Count() > 0)
        if (const Ref<Object> object = TakeFirst()) Scene::Instance().Destroy(*object);
}

// ---- By template or by name

ObjectPool* PoolManager::Find(Pools& pools, const std::string& name, bool registerPool) {
    // Used keeps pointers to these pools. They stay valid as pools are added, since a std::map
    // doesn't move its elements, but erasing a pool would break them.
    if (registerPool) return &pools[name];
    const auto found = pools.find(name);
    return found == pools.end() ? nullptr : &found->second;
}
Ref<Object> PoolManager::GiveOut(const Ref<Object>& object, ObjectPool& pool) {
    if (!object) return {};
    // Drops the notes of objects that are gone. A new object may get the address of an old one,
    // and would then be taken for one in use.
    std::erase_if(mUsedPoolObjectDic_, [](const auto& used) { return !used.second.object; });
    if (!mUsedPoolObjectDic_.try_emplace(object.Get(), Used{object, &pool}).second)
        throw std::logic_error(object->Name() + " is in use already");
    return object;
}
Ref<Object> PoolManager::GetPoolObject(const std::string& prefab, bool registerPool) {
    ObjectPool* pool = Find(mObjectPoolsByPrefab_, prefab, registerPool);
    if (!pool) return {};
    Ref<Object> object = pool->TakeLast();
    if (object) {
        object->SetParent(nullptr, true);
        object->SetActive(true);
    } else
        object = Templates::Make(prefab);
    return GiveOut(object, *pool);
}
Ref<Object> PoolManager::GetPoolObject(const std::string& poolName, bool registerPool,
                                       const std::function<Ref<Object>()>& creatObjFunc) {
    ObjectPool* pool = Find(mObjectPoolsByName_, poolName, registerPool);
    if (!pool) return {};
    Ref<Object> object = pool->TakeLast();
    if (object)
        object->SetParent(nullptr, true);
    else if (creatObjFunc)
        object = creatObjFunc();
    return GiveOut(object, *pool);
}
void PoolManager::StoreObject(Object& object, bool destoryWhenNotPoolObj) {
    // Takes the note out as well, so storing the same object twice treats it as a foreign one the
    // second time.
    const auto used = mUsedPoolObjectDic_.extract(&object);
    if (used && used.mapped().object)
        used.mapped().pool->Park(object, true);
    else if (destoryWhenNotPoolObj)
        Scene::Instance().Destroy(object);
}

// ---- Widgets

Ref<Object> UIPoolManager::Spawn(const std::string& pathKey, Object& parent, const How& how) {
    Ref<Object> object = gOPoollDict[pathKey].TakeFirst();
    if (object)
        object->SetParent(&parent);
    else
        object = Templates::Make(pathKey, &parent);
    if (!object) {
        Log::Error("Cannot find UI prefab.pathKey:" + pathKey);
        return {};
    }
    // Place, scale and rotation are set anew, but the alpha stays as it was when parked. A widget
    // that was faded out needs its alpha set in cb.
    object->SetLocal({how.localPos, how.localScale, how.localRotation, object->Local().alpha});
    if (how.cb) how.cb(*object);
    object->SetActive(how.active);
    return object;
}
void UIPoolManager::SpawnAsync(const std::string& pathKey, Object& parent, const std::function<void(Object&)>& CB) {
    // Asked first, so that a missing template doesn't log the error in Spawn. CB runs before this
    // returns.
    if (gOPoollDict[pathKey].Count() == 0 && !Templates::Has(pathKey)) return;
    if (const Ref<Object> object = Spawn(pathKey, parent)) CB(*object);
}
void UIPoolManager::UnSpawn(const std::string& pathKey, const Ref<Object>& gO, int maxCycleCount) {
    if (!gO) return;
    // Counted before parking: with a limit of 15, a widget that finds 15 there still goes in, and
    // one that finds 16 is destroyed.
    if (pathKey.empty() || int(gOPoollDict[pathKey].Count()) > maxCycleCount) {
        gO->SetActive(false);
        return Scene::Instance().Destroy(*gO);
    }
    gOPoollDict[pathKey].Park(*gO, false);
    gO->SetLocal({{}, gO->Local().scale, 0, gO->Local().alpha});
}
void UIPoolManager::CleanAll() {
    for (auto& [key, pool] : gOPoollDict) pool.DestroyAll();
    gOPoollDict.clear();
}
