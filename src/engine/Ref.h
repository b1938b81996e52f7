#pragma once
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>

struct NullReference : std::logic_error {
    using logic_error::logic_error;
};

// A generation counter: its number changes when the thing it stands for ends. They are reused and never freed,
// so a reference may outlive its thing, the scene and the run.
struct Life {
    std::uint32_t number;
    static Life* Take();
    static void GiveBack(Life* life);
    static Life none;
};

// What a Ref can hold: scene objects, components, started routines, sequences, cells.
class Living {
public:
    Living() : life(Life::Take()), number(life->number) {}
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;
    virtual ~Living() { EndLife(); }
    bool Gone() const { return life->number != number; }

protected:
    // References read empty from here on, even though the memory may still stand.
    void EndLife() {
        if (Gone()) return;
        ++life->number;
        Life::GiveBack(life);
    }

private:
    template <class> friend class Ref;
    Life* life;
    std::uint32_t number;
};

// A weak reference. Once its thing is gone it tests false, and -> throws NullReference.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) {
        if (!thing) return;
        const Living& living = *thing; // a class may have fields of these names itself
        pointer = thing;
        life = living.life;
        number = living.number;
    }
    Ref(T& thing) : Ref(&thing) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}

    explicit operator bool() const { return life->number == number; }
    T* operator->() const {
        if (!*this) [[unlikely]]
            ThrowEmpty();
        return pointer;
    }
    T& operator*() const { return *operator->(); }
    T* Get() const { return *this ? pointer : nullptr; }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }
    // The same thing seen as a derived class, or none.
    template <class U> Ref<U> As() const { return Ref<U>(dynamic_cast<U*>(Get())); }

private:
    [[noreturn, gnu::cold, gnu::noinline]] static void ThrowEmpty() { throw NullReference(__PRETTY_FUNCTION__); }
    T* pointer = nullptr;
    Life* life = &Life::none;
    std::uint32_t number = 1;
};

// A call for later that doesn't run any more when its owner is gone by then.
template <class F> auto OwnedBy(Living& owner, F call) {
    return [owner = Ref<Living>(owner), call = std::move(call)](auto&&... about) {
        if (owner) call(std::forward<decltype(about)>(about)...);
    };
}
