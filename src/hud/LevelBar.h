#pragma once
#include "ui/Parts.h"

// A level on its star, and how far it is to the next one.
class LevelBar : public TouchArea {
public:
    static constexpr float Height = 102;
    LevelBar(std::string target, std::string star, Look look)
        : target(std::move(target)), star(std::move(star)), look(look) {}
    void Awake() override;
    void Draw(const Brush& brush) override;
    void Show(std::string level, int points, int total);
    // There is nothing more to reach.
    void ShowFull(std::string level);

private:
    Rect Pill() const;
    std::string target; // of what flies to it
    std::string star;
    Look look;
    Ref<ProgressBar> slider_Score;
    Ref<Label> label_Level;
};
