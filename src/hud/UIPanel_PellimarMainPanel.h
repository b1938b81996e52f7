#pragma once
#include "hud/IconShelf.h"
#include "hud/MainScreen.h"
#include "ui/Parts.h"

// The main screen: it hangs up what the features have entered, for the area that is played and the window as it is.
// It stays behind all panels. What belongs onto it is MainScreen's.
class UIPanel_PellimarMainPanel : public Panel {
public:
    static constexpr const char* Template = "UIPanel_HollowbyMainPanel";
    // The one on the screen; none before the first area.
    static Ref<UIPanel_PellimarMainPanel> Current();

    // Hangs up everything anew.
    void ShowMainPanel_ForLevelOrHome();
    // Shows what is true now.
    void PageRefresh();
    // Hides all of it, or shows it again.
    void SetAlpha(bool visible);
    // Fades all of it out, or in again. What SetAlpha hid stays hidden until it shows it.
    void SetGaussianBlur(bool use, float seconds);
    void Awake() override;
    void Update() override;

private:
    using Place = MainScreen::Place;
    struct Hung {
        const MainScreen::Icon* icon;
        Ref<Widget> widget;
        Ref<Dot> dot;
        std::optional<DateTime> ends;
        bool isOpen = false, isClear = false;
        bool isWaiting = false; // has something to take
        bool isReady = false;   // and says so where its time stood
        bool isFolded = false;  // lies on the shelf
    };
    Ref<Widget> Make(const MainScreen::Icon& icon);
    bool RefreshOne(Hung& hung);
    void Arrange(Place place);
    void Fold(float length);
    void FillShelf();
    void LetHandThrough();
    void KeepButtonsClear() const;
    Ref<IconShelf> shelf;
    std::array<std::vector<Hung>, std::size_t(Place::Count)> places;
    float width = 0, sinceTick = 0;
    bool isWaitSetAlpha = false; // hidden by SetAlpha
};
