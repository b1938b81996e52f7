#pragma once
#include "engine/widgets/Views.h"
#include "ui/Countdown.h"

// A clock, and the time until something ends or begins: "Ends in 2d 5h". It stands at the foot of a picture, or at the
// upper right of a window, as wide as its words.
class TimePill : public Widget {
public:
    static constexpr float Height = 60;
    static constexpr const char *Ends = "Script/Event_Camp_Side_Button_During",
                                *Starts = "Script/Event_Camp_Side_Button_Before";
    explicit TimePill(Countdown::How time, const char* words = Ends);
    void SetTime(Countdown::How time);
    void SetText(std::string time);
    void Awake() override;
    void Draw(const Brush& brush) override;

private:
    Countdown::How time;
    const char* words;
    Caption caption;
};
