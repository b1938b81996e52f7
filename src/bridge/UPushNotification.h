#pragma once
#include "engine/Pch.h"
#include "foundation/TimeStamp.h"

// What a reminder is about; the number is part of its key on the device.
enum class PushMessageID : std::int32_t {
    None,
    BuildMonument,
    DailyTimeout,
    MarketRestore,
    EnergyFull,
    ComeBack,
    FreeEnergyFull,
    FreeEnergyTimeout,
    BuildPiece,
    BuildMine,
    RemoveObstacle,
    MakeOrder
};

// Reminders: what gets ready while the player is away. When he leaves, every feature is asked for its own; when he is
// back, also after a restart, the device forgets them all.
class UPushNotification : public Singleton<UPushNotification> {
public:
    // Somebody leaves: whoever knows of something that will be ready adds it now.
    inline static PerRun<Signal<>> OnLeave;
    // The name tells apart what is of the same kind. What is less than 15 seconds away is not worth a reminder. One
    // that comes every interval of seconds is due at its next time.
    static void AddMessage(PushMessageID kind, const std::string& name, TimeStamp due, int interval = 0);

    static void Leave();
    static void Return();

    // The player's own switch. Whoever saves it sets it again.
    static bool IsOn() { return *isLocalNotificationsOn; }
    static void SetOn(bool on) { *isLocalNotificationsOn = on; }

private:
    struct PushBaseInfo {
        PushMessageID kind;
        std::string id; // "4_energy"
        TimeStamp due;
    };
    static void AddGreetings();
    inline static PerRun<bool> isLocalNotificationsOn{[] { return true; }};
    std::vector<PushBaseInfo> messages;
};
