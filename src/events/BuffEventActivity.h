#pragma once
#include "events/EventSchedule.h"

// What goes easier at home for some days: a harvest, a building, or to skip a wait for coins. The server says when.
class BuffEventActivity : public Singleton<BuffEventActivity> {
public:
    enum class BuffEventType : std::int32_t { None, Harvest, Price, Build, Energy, FlyEnergy, Product };
    // Its effect and what the player sees of it begin and end together.
    static bool IsOpen(BuffEventType type) { return Instance().Running(type) != nullptr; }
    static void Install();

private:
    struct Buff {
        BuffEventType type;
        std::string title, message, description, icon; // terms, and a picture
        float coefficient = 0;
        DateTime end;
    };
    const Buff* Running(BuffEventType type) const;
    void Look();
    static std::optional<Buff> Read(const EventSchedule::Turn& turn);
    void Open(BuffEventType type) const;
    EventSchedule schedule;
    std::map<std::string, std::optional<Buff>> buffs; // that go on, by the names of their texts
};
