#pragma once
#include "engine/Files.h"
#include "engine/RunSettings.h"

constexpr float Soon = 2; // after coming home the store was asked by then

// Orders as the store keeps them, and those that it still waits for.
inline Json::List Orders() {
    return Files::ReadJson(RunSettings::Instance().profile / "services.json")["orders"].Items();
}
inline int OpenOrders() {
    return int(std::ranges::count(Orders(), false, [](const Json& order) { return order.GetBool("consumed"); }));
}
