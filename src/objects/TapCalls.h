#pragma once
#include "engine/Pch.h"

class DrawnObject;
enum class DeathReasonID : std::int32_t;

// What a tap on a thing does, by the name that stands in its row. Features enter their functions:
//     TapCalls::Add("CustomCall_OrderHarvestTapped", OrderHarvest::Take);
class TapCalls {
public:
    using Call = std::function<void(DrawnObject&)>;
    static void Add(const std::string& name, Call call);
    // Nothing for a name that no feature has entered.
    static void Run(const std::string& name, DrawnObject& tapped);
};

// What happens when a thing of a kind comes to the board, or leaves it, by the name that stands in its row.
class CustomCalls {
public:
    static void Add(const std::string& name, TapCalls::Call call);
    static void RunCreated(DrawnObject& thing);

    static void Install();

    // ---- Nothing uses it yet
    static void AddDestroyed(const std::string& name, std::function<void(DrawnObject&, DeathReasonID)> call);
};
