#pragma once
#include "bubbles/WorldBubble.h"
#include "foundation/Terms.h"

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
        std::string language = ScriptLocalization::Language();
        bool operator==(const Wishes&) const = default;
        bool Empty() const { return all.empty() && price == 0; }
    };
    // Puts up one that says so; none when there is nothing to say.
    static void Show(Ref<Component_MainFogLock>& lock, Component& over, const Wishes& wishes);

    explicit Component_MainFogLock(Wishes wishes) : wishes(std::move(wishes)) {}
    void Awake() override;
    void LateUpdate() override; // makes room for the question
    std::string Text() const;

protected:
    // Where the edge of the screen would cut it, or the main screen hide it, it goes along with the view, as far as its
    // clouds reach.
    WorldPoint Settle(WorldPoint at, Vec2 half) override;

private:
    void ShowPrice();
    void ShowWishes();
    std::optional<WorldPoint> SpotInSight(const Bounds& free, Vec2 half, bool sparesFaces) const;
    const Wishes wishes;
    bool isCut = false; // there is no room for all of it
    float seen = 1;
    struct Sight {
        WorldPoint centre;
        float size = 0;
        Bounds free;
        bool operator==(const Sight&) const = default;
    } sight; // for which its spot was found
    WorldPoint spot;
};
