#pragma once
#include "engine/widgets/Veil.h"

class Cell;
class DrawnObject;

// What a running lesson lights up and leaves to the player. All of it goes with the lesson: nothing on the board has to
// be put back, for what is lit is only drawn once more in front of the dark.
struct LessonStage {
    using Things = std::vector<Ref<DrawnObject>>;
    using Cells = std::vector<Ref<Cell>>;

    Cells highLightCell;
    Things highLightObject;
    // With a ring of light around them.
    Things highLightPiece;
    // The widgets that the player sees and touches, by their names: they may be built anew at any time.
    std::vector<std::string> highLightUI;
    // Those that he only sees, with what is lit on them.
    std::vector<std::string> shownUI;
    // One that the lesson has opened. All of it is the player's as long as no single widget is lit.
    std::string panel;
    // Only these can be taken up or tapped. Without a list it is whatever is lit.
    std::optional<Things> CanSelectObject;
    // Only there can something be put down, by its lower left cell. Without a list it may go anywhere.
    std::optional<Cells> CanEndPos;
    // What came into being since a step last cleared it.
    Things newDrawnObjects;
    // Off: nothing on the board feels a finger.
    bool CanToucheSense = true;
    // Off: no widget over the board does, or none on the screen, even when it is lit.
    bool sceneUI = true, commonUI = true;
    // Not drawn until the lesson is over.
    Things hideObject;
    // Nothing is held back, and nothing is dark: for steps that wait until the player has finished something else.
    bool isOpen = false;
    bool isDark = false; // or was

    // It has shown nothing yet: the board and the view are the player's, but no button.
    bool IsBright() const;

    bool IsLit(const DrawnObject& thing) const;
    bool IsLit(const Cell& cell) const;
    bool MaySelect(const DrawnObject& thing) const;
    // No panel covers the board, and fingers may touch it.
    bool MayReachBoard() const;
    bool MayDrop(const Cell& cell) const;
    // Whether there is anything that the player could do.
    bool HasTarget() const;
    bool MayTouch(const Widget& lit) const;
    // The widgets in front of the dark, as they are now.
    std::vector<WidgetRoot::Seen> LitWidgets() const;

    void Light(const Ref<Cell>& cell); // with what stands there
    void Light(const Ref<DrawnObject>& thing);
    void Hide(const Ref<DrawnObject>& thing);
    void ShowHidden();
    // Nothing is lit any more, and all that was said about taking up and putting down is forgotten.
    void Close();

    // For lists that hold each but once.
    template <class T> static void AddOnce(std::vector<Ref<T>>& list, const Ref<T>& one) {
        if (one && !Contains(list, one)) list.push_back(one);
    }
};

// The dark of a lesson, over all that there is on the screen. It closes everything but what is lit.
class LessonVeil : public Veil {
public:
    static Ref<LessonVeil> Current() { return Veil::Current().As<LessonVeil>(); }
    // In front of all panels.
    static LessonVeil& Open();

    // Over the world alone, while the screen before it stays bright, and closed all the same; or over everything.
    enum class MaskType : std::int32_t { Scene, CommonUI };
    void Fade(MaskType mask, float seconds, float alpha, std::optional<float> from = {});

    bool Feels(PixelPoint at) const override;
    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    struct Dark {
        float now = 0, from = 0, to = 0, seconds = 0, passed = 0;
    };
    void SpareBubbles();
    std::array<Dark, 2> dark;
    Ref<Widget> evening; // the one over the world
    float shown = 1;     // how much of it, while nothing is held back
};
