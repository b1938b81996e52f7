#pragma once
#include "engine/Pch.h"

class MatchObjectDefinition;
class TimeStamp;
enum class EnumEconSpendType : std::int32_t; // see EconTypes.h

// A price, or a number of things: "Coins,50", "A4,2".
struct PrefabItem {
    std::string name;
    int num = 0;

    PrefabItem() = default;
    PrefabItem(std::string name, int num) : name(std::move(name)), num(num) {}
    // "name,count", or nothing. A text that can't be read becomes one of something that nobody has: so the thing can't
    // be bought, instead of being free.
    explicit PrefabItem(std::string_view cell);
    static bool CanRead(std::string_view cell);
    bool IsReadable() const { return !name.starts_with('?'); }

    explicit operator bool() const { return !name.empty(); }
    bool operator==(const PrefabItem&) const = default;

    // Whether it is a price that the player can pay. When he can't, he is told what to do.
    bool IsCharge() const;
    // Tests, tips, takes. False: nothing was taken. Without a word on what it is for, an item was bought.
    bool Charge(EnumEconSpendType spent, const MatchObjectDefinition* source = nullptr) const;
    bool Charge() const;
};

namespace UIUtils {
// Gems for not waiting: one begun, one for each minute, and every third minute for free. The last half a minute costs
// nothing.
int GetSkipTimeCrystal(int secondsLeft);
int GetSkipTimeCrystal(const TimeStamp& end);
// The picture of money, or of a thing.
std::string GetCurrencyOrPrefabIconName(const std::string& name);
} // namespace UIUtils
