#pragma once
#include "engine/Object.h"

// What stands in the sea around the zoo: its gate, a tent, a beach.
class Component_BGzoo : public Component {
public:
    static constexpr const char* ZooLevelPreafbNames[] = {"zoodk_new", "zoodk2_new", "zoodk_vip1", "zoodk_bridge"};
    // Over the board that was just built.
    static void Lay();
    void Awake() override;
};
