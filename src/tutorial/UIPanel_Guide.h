#pragma once
#include "board/MetaCell.h"
#include "ui/PopupUIBase.h"

class Cell;
class DrawnObject;
class PushButton;

// What a tour speaks of: a widget by its names, a thing or a cell of the board, wherever it is just now.
struct GuideTarget {
    std::string widget;
    Ref<DrawnObject> thing;
    Ref<Cell> cell;
    // In pixels; none while it can't be seen.
    std::optional<Bounds> Place() const;
};

// One step of a tour: a title, a few words beside what is ringed, perhaps the hand. Whatever is left out isn't there.
struct GuideFlow {
    std::string RightTip, TitleTip;
    std::vector<GuideTarget> highLights;
    std::vector<GuideTarget> gesture;    // the hand points at one, or goes from the first cell to the second
    std::function<bool()> CompleteJudge; // asked in each frame; without it the player says when he has seen it
    std::function<void()> ReadyAction, FinalAction, ResetAction;
    // What may be taken up meanwhile, from where, and where it may be put: for whoever asks the panel.
    std::vector<Ref<DrawnObject>> canSelects;
    std::vector<MetaCell> startMetaCells, endMetaCells;
};

// A tour over whatever is open: it shows one thing after the other, and closes after the last. It is no lesson: nothing
// is remembered of it, and the player may leave it at any time.
class UIPanel_Guide : public PopupUIBase {
public:
    struct Data {
        std::vector<GuideFlow> flows;
    } data;
    static Ref<UIPanel_Guide> ReallyOpen(std::vector<GuideFlow> flows);
    int Step() const { return currIndex; }

    void InitPanel() override;
    void Update() override;
    void OnRemove() override;

    // ---- Nothing uses these yet
    static bool InGuide();
    // Of the current step; none while no tour is open.
    static const std::vector<Ref<DrawnObject>>* CanSelects();
    static const std::vector<MetaCell>* EndMetaCells();

private:
    const GuideFlow* Current() const;
    void SwitchState(int index);
    void ShowState();
    std::optional<Rect> AddLights(const GuideFlow& flow); // around all that is lit
    void AddSpeech(const GuideFlow& flow, const std::optional<Rect>& about);
    int currIndex = -1;
    bool canNext = false;
};
