#pragma once
#include "engine/widgets/Views.h"

// Points at a widget until it is taken away, or only while something holds:
//     UI_ArrowAlways::Show(button).SetShowByCondition([] { return !OrderPage::Waiting().empty(); });
class UI_ArrowAlways : public Sprite {
public:
    UI_ArrowAlways() : Sprite("ArrowTip") {}
    static UI_ArrowAlways& Show(Widget& root);
    static void Hide(Widget& root); // the first one there
    static void Hide(UI_ArrowAlways& arrow);
    UI_ArrowAlways& SetRotation(float degrees);
    UI_ArrowAlways& SetShowByCondition(std::function<bool()> holds);
    void Update() override;

private:
    std::function<bool()> condition;
};

// ---- Nobody has put one up yet

enum class HelpArrowTypeID : std::int32_t {
    NONE,
    ExitLevel,
    LevelWinGoal,
    InWorld_Generic,
    TomeTipPointer,
    MapButton,
    QuestStar,
    ScrollLock,
    ShopButton,
    DragonBook,
    Friends
};

// Arrows that have their places, and bounce there while they are switched on by what they are there for. They go with
// the area.
class BouncingArrow {
public:
    static void Add(HelpArrowTypeID type, Object& arrow);
    static void Enable(HelpArrowTypeID type);  // the first one of the kind
    static void Disable(HelpArrowTypeID type); // all of them
};
