#pragma once
#include "board/ObjectPart.h"
#include "definitions/Rewards.h"

class Component_ShowZooAnimalNeed;

enum class ZooAnimalStateID : std::int32_t { None, Idle, RequireFood, Full };

// An animal in the zoo. One that is old enough gets hungry now and then, as long as there is food: a touch feeds it,
// and then it is content for a while. Any other touch asks whether it is to rest in the pack.
class ZooAnimalObject : public ObjectPart {
public:
    static constexpr int MaxShowTipCount = 10; // so many are hungry at once
    static bool IsOf(const MatchObjectDefinition& kind);

    ZooAnimalStateID AnimalState() const { return animalState; }
    // What it asks with; none while it doesn't.
    Ref<Component_ShowZooAnimalNeed> GetShowZooAnimalNeed() const { return need; }
    // It is hungry, and says so.
    bool IsAsking() const;
    // Off the board and into the pack. False: it stays as it is, and the player was told if there is no room.
    bool SendToPack();

    bool Tapped() override;
    void UpdateObject() override;
    bool KeepsAwake() const override;
    void Removed() override { ChangeAnimalState(ZooAnimalStateID::None); }

private:
    void ChangeAnimalState(ZooAnimalStateID to);
    bool MayAsk() const;
    void Feed();
    ZooAnimalStateID animalState = ZooAnimalStateID::None;
    Ref<Component_ShowZooAnimalNeed> need;
    float relax = 0;   // seconds
    int feedCount = 0; // in this visit
};
