#pragma once
#include "objects/ThingMark.h"

class CastleObject;
class MineObject;

// The stars in front of a castle or a mine: a full one for each level, and the next one as far as it is. What was
// gained flows in.
class LevelStars : public ThingMark {
public:
    void Awake() override;
    void Update() override;
    void Paint(const Brush& brush) const override;

protected:
    // How the star swells that is being won.
    struct Swelling {
        float size, seconds;
    };
    LevelStars(int slots, float above, Swelling swelling)
        : ThingMark({}), slots(slots), above(above), swelling(swelling) {}
    // It does, while the thing stretches and shines.
    void Swell(DrawnObject& thing, bool on);
    virtual const DrawnObject* Thing() const = 0;
    virtual float Reached() const = 0; // 2.4: two stars, and some of the third

private:
    const int slots;
    const float above; // its root, in the world
    const Swelling swelling;
    bool isSwelling = false;
    float nextSize = 1; // of that star
    float shown = -1, perFrame = 0, target = -1;
};

// While something is dragged that it eats, a castle shines and its next star swells.
class Component_CastleStar : public LevelStars {
public:
    explicit Component_CastleStar(CastleObject& castle);
    void Update() override;

protected:
    const DrawnObject* Thing() const override;
    float Reached() const override;

private:
    Ref<CastleObject> castle;
};

class Component_MineStar : public LevelStars {
public:
    explicit Component_MineStar(MineObject& mine);

    // ---- Nothing uses these yet
    void TouchScale(); // as a castle, unless it has all its stars or none
    void TouchStop();

protected:
    const DrawnObject* Thing() const override;
    float Reached() const override;

private:
    Ref<MineObject> mine;
};
