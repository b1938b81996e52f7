#pragma once
#include "engine/Hook.h"
#include "ui/MessagePanel.h"

class DrawnObject;
class MatchObjectDefinition;

// A chest on the board, before it is opened: what may be in it, and the key to it.
class UIPanel_OpenChest : public MessagePanel {
public:
    struct Data {
        std::string chestName;
        std::vector<std::string> itemName; // what it may give
        std::function<void()> openAction;
        bool colseWindow = true; // else it stays open when the chest has been opened
    } data;
    void InitPanel() override;
};

// Chests, and the crates of the zoo: a tap asks, then everything jumps out. What finds no room stays inside.
class Chests {
public:
    static void Install();
    static void Open(DrawnObject& chest);
    // What is in the one that is opened now. Without an answer it is left to chance.
    inline static const Hook<std::vector<std::string>(const MatchObjectDefinition&)> PackedFor{
        [](const MatchObjectDefinition&) { return std::vector<std::string>(); }};
};
