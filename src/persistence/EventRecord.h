#pragma once
#include "engine/Json.h"
#include "persistence/LevelRecord.h"

// What is saved of a live event, as JSON. The fields have the names of the members.
struct SaveData_Event {
    std::string id;
    int progress = 0, times = 0;
    std::int64_t end = 0; // Unix seconds
    bool paypass = false, payland = false;
    std::vector<int> dialogs;               // that were shown
    std::vector<bool> frees, supers, steps; // rewards taken, for each tier
    std::vector<SaveData_Goal> EventAllGoals;

    SaveData_Event() = default;
    explicit SaveData_Event(const Json& saved);
    Json ToJson() const;

    bool IsEventOver() const;
    // "tiger_20240131", after its last day; empty without an id or an end.
    std::string GetPeriodsNumberKey() const;
    bool IsFree(int tier) const { return At(frees, tier); }
    bool IsSuper(int tier) const { return At(supers, tier); }
    bool IsStep(int tier) const { return At(steps, tier); }
    bool HasDialog(int dialog) const { return std::ranges::find(dialogs, dialog) != dialogs.end(); }
    void AddDialog(int dialog) {
        if (!HasDialog(dialog)) dialogs.push_back(dialog);
    }

private:
    static bool At(const std::vector<bool>& flags, int tier) {
        return tier >= 0 && std::size_t(tier) < flags.size() && flags[std::size_t(tier)];
    }
};

// What was bought on one day.
struct SaveData_UserDayAction {
    int pay_times = 0;
    float pay_money = 0;
    std::string pay_list;

    SaveData_UserDayAction() = default;
    explicit SaveData_UserDayAction(const Json& saved)
        : pay_times(saved.GetInt("pay_times")),
          pay_money(saved.GetFloat("pay_money")),
          pay_list(saved.GetString("pay_list")) {}
    Json ToJson() const {
        return Json::Object{{"pay_times", pay_times}, {"pay_money", pay_money}, {"pay_list", pay_list}};
    }
};
