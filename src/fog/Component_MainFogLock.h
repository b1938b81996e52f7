#pragma once
#include "bubbles/WorldBubble.h"

// Over a part of the fog: what it waits for.
class Component_MainFogLock : public WorldBubble {
public:
    // The player's level, a neighbour, an animal; with a tick once it is there.
    struct Wish {
        std::string picture, text;
        bool isMet = false;
        bool operator==(const Wish&) const = default;
    };
    struct Wishes {
        std::vector<Wish> all;
        int price = 0, paid = 0; // in light, on a bar
        bool operator==(const Wishes&) const = default;
        bool Empty() const { return all.empty() && price == 0; }
    };
    // Puts up one that says so; none when there is nothing to say.
    static void Show(Ref<Component_MainFogLock>& lock, Component& over, const Wishes& wishes);

    explicit Component_MainFogLock(Wishes wishes) : wishes(std::move(wishes)) {}
    void Awake() override;
    void LateUpdate() override; // makes room for the question
    std::string Text() const;

private:
    const Wishes wishes;
};
