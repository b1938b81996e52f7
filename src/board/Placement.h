#pragma once
#include "engine/Object.h"

// Something in the world that stays where a widget is seen.
class Component_FollowUITarget : public Component {
public:
    explicit Component_FollowUITarget(Object& uiTarget) : uiTarget(uiTarget) {}
    void LateUpdate() override;

private:
    Ref<Object> uiTarget;
};

// A picture in the world that belongs to widgets: it is seen while all of them are, and nothing has opened over them.
class Component_CheckAlpha : public Component {
public:
    std::vector<Ref<Object>> checkWidgetArray;
    void Update() override;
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
