#pragma once
#include "board/ObjectPart.h"
#include "definitions/RewardItem.h"

// The delivery balloon over the board. A tap lets out what the player is owed in this area. It carries nothing itself:
// what is owed stays written down until it lies on the board, whatever becomes of the balloon.
class AirBalloon : public ObjectPart {
public:
    // The one that floats here, if any.
    static Ref<AirBalloon> Current();
    // What it would bring.
    static std::vector<BundleItem> Cargo();
    // One appears at the point, or near the middle of the screen.
    static AirBalloon& Land(std::optional<WorldPoint> at = {});
    // The nearest land that the player can reach.
    static WorldPoint PlaceNear(WorldPoint point);

    void RefreshShow();
    bool IsInView() const;
    // Where the player looks, or so far from there, if it can't be seen: what it brings would be forgotten.
    void ComeIntoView(Vec2 aside = {});
    void ShowCollectFx();
    // As much as finds room; then it is gone. False when something stays.
    bool DealCustomLoot();

    static void Install();
    void Awake() override;
    void Start() override;

private:
    bool IsThere() const;
    Ref<Object> cargo;
};
