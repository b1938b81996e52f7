#pragma once
#include "ui/Parts.h"

// A level on its star, and how far it is to the next one.
class LevelBar : public TouchArea {
public:
    static constexpr float Height = 102;
    explicit LevelBar(std::string target) : target(std::move(target)) {}
    void Awake() override;
    void Draw(const Brush& brush) override;
    // Without a total there is nothing more to reach.
    void Show(std::string level, int points, int total);

private:
    Rect Pill() const;
    std::string target; // of what flies to it
    Ref<ProgressBar> slider_Score;
    Ref<Label> label_Level;
};
