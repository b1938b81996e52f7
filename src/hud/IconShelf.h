#pragma once
#include "ui/Parts.h"

// What the main screen's column has no room for: "+7", and a touch lays it out beside, kind by kind. A dot tells how
// many of them have something to give.
class IconShelf : public Widget {
public:
    static constexpr Vec2 Size{124, 64};
    struct Icon {
        Ref<Widget> widget;
        std::string name;
    };
    struct Kind {
        const char* title;       // a term
        std::vector<Icon> icons; // in their order
    };
    void Set(const std::vector<Kind>& kinds);
    void SetWaiting(int icons);
    void Awake() override;

private:
    std::size_t Fit(const std::vector<Kind>& kinds);
    void LayDown(const Icon& icon, float middle, float top);
    void Unfold(bool on);
    int count = 0, waiting = 0;
    Ref<Pane> shelf;
    Ref<MoreButton> btn_More;
    Ref<Dot> dot;
};
