#pragma once
#include <string>

// How often something happened today; a new day begins at 0. Whatever is given once a day, or so many times, asks it:
//     const DayCounter films{"lottery_films"};
//     if (films.Count() < 3) films.Add();
// It is saved with the player under its key. The day is that of TimerService.
class DayCounter {
public:
    explicit DayCounter(std::string key) : key(std::move(key)) {}
    int Count() const;
    void Add(int times = 1) const;
    // True for the first one who asks today.
    bool Once() const;

private:
    std::string key;
};
