#pragma once
#include "ui/Parts.h"

// Covers everything while something is loaded: a picture, a few words, and a bar with how much of it is done.
class LoadingScreen : public Panel {
public:
    explicit LoadingScreen(std::string text) : text(std::move(text)) {}
    // The bar goes at once to the mark before, and runs on towards this one.
    void SetLoadProgressTo(float to);
    bool HasReached() const { return shown >= target; }
    // Or it shows exactly that.
    void SetProgress(float share, std::string percent);
    void SetText(const std::string& to);
    // All is there: the bar runs to its end, and the screen goes.
    void Finish();
    // What lies behind is seen by and by, and can be touched at once.
    void Leave();
    // One is there, if only the last of it.
    static bool IsSeen();

    void Awake() override;
    void Update() override;
    void Draw(const Brush& brush) override;

protected:
    float speed = 2; // of the bar, in a second
    Ref<ProgressBar> m_loadProgressBar;
    Ref<Label> m_loadingText;

private:
    void RockBoat();
    Ref<Sprite> boat;
    std::string text;
    float target = 0, shown = 0;
    bool finishing = false, leaving = false;
};
