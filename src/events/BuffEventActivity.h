#pragma once
#include "events/EventSchedule.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"

// What goes easier at home for some days: a harvest, a building, energy, or to skip a wait for coins; and what the wind
// brings meanwhile. The server says when.
class BuffEventActivity : public Singleton<BuffEventActivity> {
public:
    enum class BuffEventType : std::int32_t { None, Harvest, Price, Build, Energy, FlyEnergy, Product };
    // Its effect and what the player sees of it begin and end together. Only at home.
    static bool IsOpen(BuffEventType type) {
        return Game::InAHomeArea() && Instance().At(type, TimerService::UtcNow()).has_value();
    }
    // Its own turns, which nothing on the screen tells of.
    static bool IsEnergyInTheWind();
    static void Install();

    // ---- Nothing uses it yet
    static bool IsBuffName(std::string_view id); // "event_buff_price"

private:
    struct Buff {
        BuffEventType type;
        std::string title, message, description, icon; // terms, and a picture
        float coefficient = 0;
    };
    struct Running {
        const Buff& buff;
        DateTime end;
    };
    // Wherever the player is then.
    std::optional<Running> At(BuffEventType type, DateTime now);
    const Buff* Find(const std::string& id);
    static std::optional<Buff> Read(const std::string& id);
    void Open(BuffEventType type);
    EventSchedule schedule;
    TimeWindow energyInTheWind;
    std::map<std::string, std::optional<Buff>> known; // by the names of their texts
};
