#pragma once
#include "definitions/Rewards.h"
#include "definitions/Season.h"
#include "foundation/DateTime.h"

// The month's collection: each of the season's best decorations that the player comes by brings him a present. It ends
// with the month, and begins anew with what is in season then.
class SeasonGiftEventManager : public Singleton<SeasonGiftEventManager> {
public:
    struct Gift {
        std::string piece; // the decoration
        RewardItem reward;
    };
    // From the lowest decoration to the finest.
    static const std::vector<Gift>& Gifts() { return Instance().gifts; }
    static Season GetSeason();
    static DateTime EndTime(); // at midnight where the player is, as TimerService tells the time
    static bool IsOpen();
    static bool IsDiscover(int index);
    static bool IsReceivedReward(int index);
    static void ReceiveReward(int index, const Rewards::From& from = {});
    static int CountReady();

    static void Install();
    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(2);
        archive(month);
        archive.Array(received);
        archive.Array(found);
        if (version > 1) archive(year);
    }

private:
    void ReadConfig();
    void TryClearData();
    void Begin(DateTime now);
    bool IsOf(DateTime moment) const { return moment.Year() == year && moment.Month() == month; }
    void UpdateDiscover(const std::string& name);
    int limitLevel = 0;
    std::vector<Gift> gifts;
    int month = 0, year = 0; // to which the rest belongs; early records tell no year
    std::vector<std::uint8_t> received;
    std::vector<std::string> found;
};
