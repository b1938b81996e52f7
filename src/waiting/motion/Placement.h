#pragma once
#include "engine/Object.h"

class DrawnObject;
class ObjectBody;

// Something in the world that stays where a widget is seen.
class Component_FollowUITarget : public Component {
public:
    explicit Component_FollowUITarget(Object& uiTarget) : uiTarget(uiTarget) {}
    void LateUpdate() override;

private:
    Ref<Object> uiTarget;
};

// A picture in the world that belongs to widgets, and perhaps to a panel: it is seen while all of them are, and nothing
// has opened over them.
class Component_CheckAlpha : public Component {
public:
    std::vector<Ref<Object>> checkWidgetArray;
    Ref<Object> checkPanel;
    void Update() override;

private:
    float left = 0; // until it looks again
};

// One of several pictures, by lot.
class Component_RandomizedSprite : public Component {
public:
    explicit Component_RandomizedSprite(std::vector<std::string> sprites) : sprites(std::move(sprites)) {}
    void Awake() override;

private:
    std::vector<std::string> sprites;
};

// Something in the world that is as large on the screen at any zoom.
class Component_MaintainScale : public Component {
public:
    void SetNewScale(Vec2 scale) { original = scale; }
    void Awake() override { original = GetObject().Local().scale; }
    void LateUpdate() override;

private:
    Vec2 original;
};

// What lies on the floor below a thing keeps its size while the thing grows or shrinks.
class FloorScale : public Component {
public:
    void CalculateScale(const Object& thing) {
        const Vec2 scale = thing.Local().scale;
        if (scale.x != 0 && scale.y != 0) GetObject().SetScale({1 / scale.x, 1 / scale.y});
    }
};

// Grows while a finger presses it or a pointer rests over it, and shrinks back afterwards.
class ObjectTouchScale : public Component {
public:
    float maxScaleAddPressed = 0.35f, maxScaleAddHovered = 0.16f;
    // Called in each frame for as long as it lasts.
    void Pressed() { Grow(maxScaleAddPressed); }
    void Hovered() { Grow(maxScaleAddHovered); }
    void Update() override;

private:
    void Grow(float most);
    void Set(float to);
    float added = 0;
    int framesWithNoIncrease = 0;
};

// Whatever moves a thing from inside, it stays in the box of its idle motion.
class Component_LocalPositionFixer : public Component {
public:
    void Start() override;
    void LateUpdate() override;

private:
    Ref<ObjectBody> body;
    int frameDelay = 5;
};

// A part of a thing, one step below it, that is shown and hidden through it.
class Component_ObjectContainer : public Component {
public:
    explicit Component_ObjectContainer(Object& part) : object(part) {}
    static Ref<Component_ObjectContainer> Of(const DrawnObject& thing);
    void Awake() override;
    void SetActive(bool on) {
        if (object) object->SetActive(on);
    }
    void ActivateObject() { SetActive(true); }
    void DeactivateObject() { SetActive(false); }

private:
    Ref<Object> object;
};
