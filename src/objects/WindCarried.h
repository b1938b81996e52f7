#pragma once
#include "board/DrawnObject.h"

class ArrowMark;

// The wind carries it across the area, until it is far out at sea. While the player drags it, or something else moves
// it, the wind leaves it alone. A finger near it catches it, if it touches nothing else; and it flies behind whatever
// the player holds. What opens a panel makes a bow around the place where he is busy, and no finger means it meanwhile.
//     auto& wind = thing.Add<Component_WindCarried>();
//     wind.Init(0.6f);
//     wind.EnterFromAbove(); // or it sets out from where it is
class Component_WindCarried : public ObjectPart {
public:
    // World units a second.
    void Init(float to) { speed = to; }
    // It comes from beyond the upper edge of the board, and through the middle of the screen. The part of its way that
    // nobody sees lies behind it: the player would be elsewhere by the time it had crossed a large land. Those that
    // come one after another fan out to both sides, until the next ones start anew.
    void EnterFromAbove();
    static void StartProductWindCarried();
    // An arrow over it, until the player has caught one.
    void Point();
    // It refuses something.
    void StartShaking();
    // He has looked at it, and goes on with what lies below.
    void MakeRoom();

    static void Install();
    void Awake() override;
    // What belongs on the land comes down there, and stays.
    bool Tapped() override;
    void Dragged(bool on) override;
    void UpdateObject() override;
    bool KeepsAwake() const override { return isAloft || !Thing().RequiresCellPlacement(); }
    bool ShouldSave() const override { return !isAloft; }
    void FillRecord(SaveData_DrawnObject& record) const override;
    bool MaySelect() const override { return !IsHandBusy(); }

private:
    void ComeDown();
    void CheckForDeath();
    void LeaveRoomForHand();
    void SeeHand();
    bool IsHandBusy() const;
    Vec2 WayAroundHand() const;
    float speed = 0, shakeTime = 0;
    bool isAloft = false, isBehind = false, isGuest = false, opensPanel = false;
    WorldPoint hand; // where the player last worked on the land
    double handSeen = -1e9;
    bool isMeant = false; // by the finger that is down
    std::optional<Vec3> savedPlace;
    double savedAt = 0;
    Ref<ArrowMark> arrow;
};
