#pragma once
#include "engine/widgets/Touches.h"

// A lesson's own picture, "tutorAnimatorName" in its script: it stands in front of the dark, and shows by the way it
// moves how something feels, or waits to be tapped.
class LessonPicture : public TouchArea {
public:
    // To point at it, or to await its click.
    static constexpr const char* Name = "LessonPicture";
    // Its motions are counted from 0; below that it isn't shown. In the middle of the screen, or over a widget, and so
    // long from now.
    static void Play(const std::string& picture, int motion, const std::string& over = {}, float delay = 0);
    static void Hide();

    void Draw(const Brush& brush) override;
    void Update() override;

private:
    std::string picture, over;
    int motion = 0;
    float seconds = 0;
};
