#pragma once
#include "board/ObjectPart.h"

class ArrowMark;

// An arrow over a thing that the player should touch next. It goes by itself, or stands there until he has done so.
class Component_ArrowTip : public ObjectPart {
public:
    static constexpr float Seconds = 5;

    // What a new player should touch first has one that stands, as long as he hasn't got that far.
    static void TryGuideArrow(DrawnObject& thing);

    // Stands as long as the thing, on goods until he touches them; also after a restart.
    static void CreateGuideArrow(DrawnObject& thing);
    // For a while from now on.
    static void Point(DrawnObject& thing, float seconds = Seconds);
    // Until he touches it; obstacles and mines only ask then, so there until they are worked at. Those of one group are
    // counted.
    static void Add(DrawnObject& thing, const std::string& group);
    static int GetCountForGroup(const std::string& group);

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

private:
    std::optional<bool> IsAtWork() const; // none for what asks nothing
    bool IsFirst() const;
    static void LookAgain(); // which of those that stand is seen
    bool hasGuideArrow = false, isCovered = false;
    float secondsLeft = 0;
    std::string group;
    Ref<ArrowMark> mark;
};
