#pragma once
#include "ui/Templates.h"
#include "waiting/ui/PoolManager.h"

// What is kept ready in numbers hears when it is made, taken and given back.
class IPoolCacheObject {
public:
    virtual ~IPoolCacheObject() = default;
    virtual void OnCacheInit() {}
    virtual void OnCacheReuse() {}
    virtual void OnCacheRecycle() {}
};

// For a board with more cells than can be made in a frame; nothing uses it yet.
//
// Things made in batches, up to a most of each name. Whoever wants more gets them all the same, but those never come
// back. T is a component somewhere on the template of that name, or a plain object, which belongs to the list.
template <class T> class CacheObjList {
    static constexpr bool IsInScene = std::is_base_of_v<Component, T>;

public:
    using One = std::conditional_t<IsInScene, Ref<T>, T*>;
    static inline const Vec3 UnLookPosition{0, -1000, 0}; // of those that wait
    CacheObjList(int buildNum, int maxNum)
        : buildInterNum(std::max(1, buildNum)), buildMaxNum(std::max(buildInterNum, maxNum)) {}

    // None: the name has no such thing.
    One PopGo(const std::string& name) {
        std::vector<Entry>& list = nameDict[name];
        if (int(list.size()) >= buildMaxNum) {
            std::vector<Entry> alone;
            return Make(name, IsInScene ? alone : outside).component;
        }
        if (GetCacheCount(name) < 1) Build(name);
        const auto idle = std::ranges::find_if(list, [](const Entry& one) { return one.component && !one.isUsed; });
        if (idle == list.end()) return {};
        if constexpr (IsInScene) {
            idle->root->SetParent(nullptr, true);
            idle->root->SetActive(true);
        }
        idle->component->OnCacheReuse();
        idle->isUsed = true;
        return idle->component;
    }
    void Build(const std::string& name) {
        for (int i = 0; i < buildInterNum; ++i) {
            Entry& made = Make(name, nameDict[name]);
            if (made.component) made.component->OnCacheInit();
            Hide(made);
        }
    }
    void Recycle(const One& component) {
        for (auto& [name, list] : nameDict)
            if (Recycle(name, component)) return;
    }
    // False: it isn't one of these.
    bool Recycle(const std::string& name, const One& component) {
        const auto list = nameDict.find(name);
        if (list == nameDict.end() || !component) return false;
        const auto entry = std::ranges::find(list->second, component, &Entry::component);
        if (entry == list->second.end()) return false;
        GiveBack(*entry);
        return true;
    }
    void RecycleAll() {
        for (auto& [name, list] : nameDict)
            for (Entry& entry : list) GiveBack(entry);
    }
    // Ever made; of those, how many wait.
    int GetPrefabCount(const std::string& name) const {
        const auto list = nameDict.find(name);
        return list == nameDict.end() ? 0 : int(list->second.size());
    }
    int GetCacheCount(const std::string& name) const {
        const auto list = nameDict.find(name);
        if (list == nameDict.end()) return 0;
        return int(std::ranges::count_if(list->second, [](const Entry& one) { return one.component && !one.isUsed; }));
    }

private:
    struct Entry {
        Ref<Object> root;
        std::unique_ptr<std::conditional_t<IsInScene, std::byte, T>> own;
        One component{};
        bool isUsed = false;
    };
    static Entry& Make(const std::string& name, std::vector<Entry>& list) {
        Entry& made = list.emplace_back();
        if constexpr (IsInScene) {
            made.root = Templates::Make(name);
            if (made.root) made.component = made.root->template GetInChildren<T>(true);
        } else {
            made.own = std::make_unique<T>();
            made.component = made.own.get();
        }
        return made;
    }
    static void Hide(Entry& entry) {
        if (!entry.root) return;
        ObjectPool::Hide(*entry.root, false);
        entry.root->SetWorldPosition(UnLookPosition);
    }
    static void GiveBack(Entry& entry) {
        if (!entry.isUsed || !entry.component) return;
        entry.component->OnCacheRecycle();
        Hide(entry);
        entry.isUsed = false;
    }
    const int buildInterNum, buildMaxNum;
    std::map<std::string, std::vector<Entry>> nameDict;
    std::vector<Entry> outside; // plain objects of this list that aren't used again
};
