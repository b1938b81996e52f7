#pragma once

class DrawnObject;

// A finished order stands on the board until it is tapped: it goes, and what it gives takes its place.
class OrderHarvest {
public:
    // False, and a tip, when the board has no room for all of it. Nothing has changed then.
    static bool TryGetOrderHarvest(DrawnObject& order);
};
