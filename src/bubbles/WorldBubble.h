#pragma once
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/widgets/Widget.h"

// Widgets over a thing of the board, or over whatever else has its place in the world. They go with it, and keep one
// size on the screen whatever the zoom. Those of a thing further in front lie over the others.
//     WorldBubble::Over<Component_ClockTimer>(Board::InWorldUIRoot(), thing, job);
class WorldBubble : public Widget {
public:
    template <class Bubble, class... About>
    static Bubble& Over(Object& root, Component& owner, const std::string& name, About&&... about) {
        Bubble* bubble = nullptr;
        Scene::Instance().Instantiate([&]() -> Object& {
            Object& object = root.AddChild(name);
            bubble = &object.Add<Bubble>(std::forward<About>(about)...);
            bubble->owner = owner;
            return object;
        });
        return *bubble;
    }
    // All of a kind that stand there, hidden ones too.
    template <class Bubble> static std::vector<Ref<Bubble>> All(const Object& root) {
        std::vector<Ref<Bubble>> found;
        root.AllInChildren(found, true);
        return found;
    }

    // None once it has left the board, or when it isn't one.
    Ref<DrawnObject> Thing() const { return owner.As<DrawnObject>(); }
    bool IsOwnedBy(const Component& other) const { return owner == &other; }
    void Remove() { Scene::Instance().Destroy(GetObject()); }
    void Start() override;
    void LateUpdate() override;

protected:
    const Ref<Component>& Owner() const { return owner; }
    WorldPoint Foot() const; // of what it belongs to
    // Whether the main screen leaves it room for its whole width.
    bool HasRoom() const;
    // The view makes room for all of it.
    void ComeIntoView() const;
    float grown = 1;            // of its size, while it comes and goes
    Vec2 beside{0, 0.1f};       // from the head of the thing to its lower edge, in the world
    bool staysOnScreen = false; // moves aside, or below the thing, where it has no room
    float below = 0.5f;         // so far from the thing's foot then
    bool mayHide = true;        // behind the round buttons; what the player has asked for doesn't
    // Where its middle comes to be instead, half its size given.
    virtual WorldPoint Settle(WorldPoint at, Vec2 half) { return staysOnScreen ? OnScreen(at, half) : at; }

private:
    void Place();
    WorldPoint OnScreen(WorldPoint at, Vec2 half) const;
    Ref<Component> owner;
    float shown = 1; // of its size: it would shine through between the buttons, and comes back beside them
};
