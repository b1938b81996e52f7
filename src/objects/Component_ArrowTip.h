#pragma once
#include "board/ObjectPart.h"

class GuideArrow;

// Where a bubble hangs over the thing, an arrow hides, or leans beside it.
enum class ArrowState : std::uint8_t { Normal, CanTilt };

// An arrow over a thing that the player should touch next. It goes by itself, or stands there until he has done so.
// While somebody works there, it isn't seen.
class Component_ArrowTip : public ObjectPart {
public:
    static constexpr float Seconds = 5;

    // What a new player should touch first has one that stands, as long as he hasn't got that far.
    static void TryGuideArrow(DrawnObject& thing);

    // Stands as long as the thing, on goods until he touches them; also after a restart.
    static void CreateGuideArrow(DrawnObject& thing);
    // For a while from now on.
    static void Point(DrawnObject& thing, float seconds = Seconds, ArrowState state = ArrowState::Normal);
    // Until he touches it; obstacles and mines only ask then, so there until they are worked at, and beside what an
    // obstacle has uncovered until that is taken. Those of one group are counted, and go together. None over grey land.
    static Ref<Component_ArrowTip> Add(DrawnObject& thing, const std::string& group,
                                       ArrowState state = ArrowState::Normal);
    static int GetCountForGroup(const std::string& group);
    static void RemoveGroup(const std::string& group);
    // Whichever the thing has.
    static void Remove(DrawnObject& thing);

    bool IsTwinkle = false; // it blinks
    bool IsShown() const;
    // A popup over the thing stands in its place.
    void SetCovered(bool on);

    bool Tapped() override;
    void Removed() override { LookAgain(); }
    void UpdateObject() override;
    bool KeepsAwake() const override { return secondsLeft > 0; }
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;
    static bool IsIn(const SaveData_DrawnObject& record);

    // Nothing uses these yet: the first, or all, that pass a test.
    using Test = std::function<bool(const Component_ArrowTip&)>;
    static Ref<Component_ArrowTip> GetArrow(const Test& test);
    static std::vector<Ref<Component_ArrowTip>> GetArrows(const Test& test);
    const std::string& Group() const { return group; }

private:
    std::optional<bool> IsDone() const; // none for what asks nothing: there a touch is enough
    bool HasBubble() const;
    bool IsFirst() const;
    static void LookAgain(); // which of those that stand is seen
    bool hasGuideArrow = false, isCovered = false;
    float secondsLeft = 0;
    std::string group;
    ArrowState state = ArrowState::Normal;
    Ref<GuideArrow> mark;
};
