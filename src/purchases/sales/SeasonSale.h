#pragma once
#include "purchases/Offer.h"

// One of the packs that the server sells for some days of the year.
struct SeasonPack {
    PremiumCurrencyPackDefinition product;
    std::vector<RewardItem> treat; // free, for who has bought it
    std::string discount;
    int level = 0, limit = 0; // from when on, and how often
    TimeWindow window;
};
// What the player had of one in this turn.
struct SaveData_HalloweenPayData {
    int payTimes = 0;
    bool collected = false; // the treat
    DateTime lastTime;
};
using SeasonRecords = std::map<std::string, SaveData_HalloweenPayData>; // by their SaveIDs

// A sale of a season: several packs that come and go together. A class says by its Sale where they stand, and how its
// records are called.
class SeasonPacks {
public:
    struct Sale {
        const char *document, *records, *end;
        // What a pack leaves out is as it was with the one before it.
        bool inherits = false;
        bool endsWithLast = false; // and all are sold until then; else it is over as soon as one of them is
        bool drawsItems = false;   // "character1,2" is a thing that is chosen now; one without a count is one
    };
    static std::vector<SeasonPack> Read(const Sale& sale, const std::string& saveIDs);
    static TimeWindow WindowOf(const Sale& sale, const std::vector<SeasonPack>& packs);
    static Json Write(const Sale& sale, const SeasonRecords& records, DateTime end);
    static SeasonRecords ReadRecords(const Sale& sale, const Json& saved, DateTime& end);
};

template <class T> class SeasonSale : public Offer<T> {
public:
    TimeWindow Window() const { return SeasonPacks::WindowOf(T::sale, Packs()); }
    void Count(const PaidPack& pack) {
        SaveData_HalloweenPayData& record = records[pack.SaveID];
        ++record.payTimes;
        record.lastTime = TimerService::UtcNow();
    }
    void NewTurn() {
        const std::optional<TimeWindow> turn = Window().At(TimerService::UtcNow());
        std::erase_if(records, [&](const auto& entry) { return !turn || !turn->IsOn(entry.second.lastTime); });
    }
    void SaveValues() const { // a sale that is over leaves no more than the day when it was
        const bool isOver = this->end <= TimerService::UtcNow() && !static_cast<const T*>(this)->HasMore();
        PlayerDataPrefs::Instance().SetCustomObject(
            T::row.key, SeasonPacks::Write(T::sale, isOver ? SeasonRecords() : records, this->end));
    }
    void LoadValues() {
        records = SeasonPacks::ReadRecords(T::sale, PlayerDataPrefs::Instance().GetCustomObject(T::row.key), this->end);
    }

protected:
    const std::vector<SeasonPack>& Packs() const {
        if (!served) served = SeasonPacks::Read(T::sale, T::row.pack);
        return *served;
    }
    SaveData_HalloweenPayData RecordOf(const SeasonPack& pack) const {
        const auto found = records.find(pack.product.SaveID);
        return found == records.end() ? SaveData_HalloweenPayData() : found->second;
    }
    SeasonRecords records;

private:
    mutable std::optional<std::vector<SeasonPack>> served; // what the server says holds until the game ends
};
