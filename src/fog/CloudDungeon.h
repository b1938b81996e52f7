#pragma once
#include "board/DrawnObject.h"

// Fog that opens with a key: a thing that is put where its dark outline lies.
class CloudDungeon {
public:
    static void Install();
    // Over all keyholes that are still locked.
    static void ShowKeyholes();

    // ---- Nothing uses it yet
    static bool IsThereAnyCellWithFogAndDead();

private:
    static void Placed(DrawnObject& thing);
    static void TellNearest(const DrawnObject& key);
};

// The outline, and the key that floats over it.
class Component_KeyObject : public Component {
public:
    static void Show(Cell& keyhole);
    explicit Component_KeyObject(Cell& keyhole) : keyhole(keyhole) {}
    void Awake() override;
    void Update() override;
    void OnDestroy() override;
    // Which thing it waits for.
    void Tell() const;

private:
    void Spark(const char* with); // in place of what sparks over the sign now; none on dead land
    const Ref<Cell> keyhole;
    Ref<DrawnObject> outline, marker;
    const char* sparks = nullptr;
    bool isPending = false;
};
