#pragma once
#include "engine/Json.h"
#include "engine/Registry.h"
#include "engine/Space.h"
#include "tutorial/LessonStage.h"

class Board;

// One step of a lesson, while it is its turn. There is one step and many kinds: a kind reads what stands in the script,
// lights and points at things, and says what ends it. One that says nothing is over at once.
//     LessonStep::Add("guide_等待", [](LessonStep step) { step.Wait(step.Number("timeTween")); });
// It may be copied into callbacks. They end with this run of the lesson, and what one asks for after its step is over
// does nothing.
class LessonStep {
public:
    using Begin = std::function<void(LessonStep step)>;
    static void Add(std::string kind, Begin begin) { kinds.Enter(std::move(kind), std::move(begin)); }
    static const Begin* Find(std::string_view kind) { return kinds.Find(kind); }

    explicit LessonStep(const Json& script);

    // ---- What stands in the script. What is missing or can't be read is 0, false or empty.

    float Number(std::string_view key) const { return script->GetFloat(key); }
    int Whole(std::string_view key) const { return script->GetInt(key); }
    bool Flag(std::string_view key) const { return script->GetBool(key); }
    bool Has(std::string_view key) const { return script->Find(key) != nullptr; }
    std::string Name(std::string_view key) const { return script->GetString(key); }
    Vec3 Point(std::string_view key) const;
    Ref<Cell> CellAt(std::string_view key) const;
    // "27,9 28,9": those that the board has.
    std::vector<Ref<Cell>> CellsOf(std::string_view key) const;
    // From "leftTopCellIdx" so many to the right and down, column by column.
    std::vector<Ref<Cell>> Cells() const;

    // ---- What it changes, until the lesson is over

    LessonStage& Stage() const;

    // ---- Its end

    // So long, in game time.
    void Wait(float seconds) const;
    // Called so long from now, if the lesson still runs; the step goes on meanwhile.
    void Later(float seconds, std::function<void()> call) const;
    // Asked at once and then in each frame. When what it takes is gone for ten seconds, the player can't bring it about
    // any more, and the lesson ends. Unless a step knows better, it takes anything that is lit.
    void Until(std::function<bool()> holds, std::function<bool()> isPossible = {}) const;
    // The same for what comes without anything lit: by itself, or by a button of the guide's.
    void AwaitGame(std::function<bool()> holds) const;
    // The widget that a button stands on is seen with it.
    void ShowCard(const std::string& card) const;
    // Lights a widget, by its name, until it was clicked, and goes on so long after that. Without one that can be
    // clicked it is over.
    void AwaitClick(const std::string& widget, float seconds = 0) const;
    // Until the player has tapped the thing; the lesson hears of it before the thing does what it does.
    void AwaitTap(const Ref<DrawnObject>& thing) const;
    // Until he has touched anything at all.
    void AwaitTouch() const;
    // Done when the next step begins, or the lesson ends.
    void AtEnd(std::function<void()> call) const;
    // Done when the lesson is over, however that comes: for what a step has changed outside of the stage.
    //     MainScreen::Hide(); step.AtLessonEnd(MainScreen::Show);
    void AtLessonEnd(std::function<void()> call) const;
    // The board isn't as the lesson needs it: it is over as a whole. In one that goes on after a restart only the step
    // is, for the player has done it before.
    void EndLesson() const;

private:
    inline static const Registry<Begin> kinds{"kinds of steps"};
    void Append(std::function<void()>& calls, std::function<void()> call) const;
    const Json* script;
    unsigned turn;
};
