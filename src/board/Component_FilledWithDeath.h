#pragma once
#include "board/ObjectPart.h"
#include "engine/Drawable.h"

class Cell;

// Dead land on its way back to life: what it still needs runs down by and by, its old colours flash up, and healing
// that is left over in the end springs out as sparks.
class Component_FilledWithDeath : public Drawable {
public:
    explicit Component_FilledWithDeath(Cell& cell);
    void HitByLifeParticle(int strength, int itemLevel);

    static void Install();
    void Update() override;
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    void ReturnToLife();
    Ref<Cell> cell;
    float HP, perSecond = 0; // what is seen of it, and how fast that falls
    float sinceHit = 0;
};

// A spark of life. Let go over dead land, it heals that.
class LifeParticle : public ObjectPart {
public:
    static bool IsOf(const MatchObjectDefinition& kind);
    int Strength() const;
    // One that was made for whatever was left: the stronger, the larger.
    void SetStrength(int to);
    void Dragged(bool on) override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

private:
    void Resize();
};
