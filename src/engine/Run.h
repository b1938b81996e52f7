#pragma once
#include "engine/Log.h"
#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <vector>

// A span of the game's life, and the values made in it. They end with it, the last made first.
class Lifetime {
public:
    Lifetime() = default;
    Lifetime(const Lifetime&) = delete;
    ~Lifetime() { End(); }

    // Runs before any value goes, the last one first: everything may still be asked for.
    void AtEnd(std::function<void()> close) { closing.push_back(std::move(close)); }
    void End();
    // The calls alone. The values stay.
    void Close();

    bool Has(std::uint32_t slot) const { return slot < values.size() && values[slot]; }
    // Ends that value alone.
    void Drop(std::uint32_t slot);

    template <class T, class Make> T& Get(std::uint32_t& slot, Make make) {
        if (slot < values.size() && values[slot]) [[likely]]
            return *static_cast<T*>(values[slot]);
        return First<T>(slot, make);
    }

private:
    struct Made {
        std::uint32_t slot;
        void* value;
        void (*destroy)(void*);
    };
    // By itself, as the way above is taken some hundred times in a frame.
    template <class T, class Make> [[gnu::noinline]] T& First(std::uint32_t& slot, Make make) {
        if (slot == 0) slot = ++slotCount;
        return *static_cast<T*>(Create(
            slot, [](void* m) -> void* { return (*static_cast<Make*>(m))(); }, &make,
            [](void* value) { delete static_cast<T*>(value); }, __PRETTY_FUNCTION__));
    }
    void* Create(std::uint32_t slot, void* (*make)(void*), void* context, void (*destroy)(void*), const char* what);
    std::vector<void*> values;
    std::vector<std::function<void()>> closing;
    std::vector<Made> made;
    std::vector<std::uint32_t> beingMade;
    bool ending = false;
    static inline std::uint32_t slotCount = 0;
};

// One run of the game, from boot to quit or reload. Everything that a run remembers lives in here.
class GameRun {
public:
    GameRun();
    ~GameRun();
    GameRun(const GameRun&) = delete;
    static GameRun& Current() {
        if (!current) [[unlikely]]
            throw std::logic_error("no run");
        return *current;
    }
    static bool Exists() { return current != nullptr; }

    ErrorReport errors;
    Lifetime all;
    Lifetime& Level() { return *level; }
    // Ends what belongs to the level that is left, and begins the next one's.
    void NextLevel();
    void AtEnd(std::function<void()> close) { all.AtEnd(std::move(close)); }

private:
    std::unique_ptr<Lifetime> level = std::make_unique<Lifetime>();
    static inline GameRun* current = nullptr;
};

// class SoundManager : public Singleton<SoundManager>: made at its first use in a run, ends with it.
template <class T> class Singleton {
public:
    static T& Instance() {
        return GameRun::Current().all.Get<T>(slot, [] { return new T(); });
    }

    // ---- Nothing uses these yet
    static bool Exists() { return GameRun::Exists() && GameRun::Current().all.Has(slot); }
    // Ends it; its next use makes a new one. Only for one that nobody else holds, and that listens to nobody.
    static void Dispose() { GameRun::Current().all.Drop(slot); }

private:
    static inline constinit std::uint32_t slot = 0;
};

// A static variable whose value belongs to the run: inline static PerRun<int> count{[] { return 7; }};
template <class T> class PerRun {
public:
    constexpr PerRun() = default;
    constexpr explicit PerRun(T (*first)()) : first(first) {}
    T& operator*() const {
        return GameRun::Current().all.Get<T>(slot, [this] { return first ? new T(first()) : new T(); });
    }
    T* operator->() const { return &**this; }

private:
    T (*first)() = nullptr;
    mutable std::uint32_t slot = 0;
};

// The same for a value that ends when the level is left.
template <class T> class PerLevel {
public:
    constexpr PerLevel() = default;
    constexpr explicit PerLevel(T (*first)()) : first(first) {}
    T& operator*() const {
        return GameRun::Current().Level().Get<T>(slot, [this] { return first ? new T(first()) : new T(); });
    }
    T* operator->() const { return &**this; }

private:
    T (*first)() = nullptr;
    mutable std::uint32_t slot = 0;
};
