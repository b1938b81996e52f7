#pragma once
#include "engine/Object.h"

// What stands in the sea around the zoo: its gate, a tent, a beach.
class Component_BGzoo : public Component {
public:
    struct Piece {
        const char* name;
        float cells; // that it is wide
    };
    static constexpr Piece ZooLevelPreafbNames[] = {
        {"zoodk_new", 2.4f}, {"zoodk2_new", 2.4f}, {"zoodk_vip1", 2.4f}, {"zoodk_bridge", 2.9f}};
    // Over the board that was just built.
    static void Lay();
    void Awake() override;
};
