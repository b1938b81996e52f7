#pragma once
#include "purchases/OfferPanel.h"

class DrawnObject;

// For a server that doesn't let the player choose: all gifts of the balloon with films for a single one. Nothing uses
// it yet; whoever does enters it by Templates::Add<UIPanel_FlyAD>().
class UIPanel_FlyAD : public OfferPanel {
public:
    struct Data {
        Ref<DrawnObject> balloon; // which goes then; it may also have been the icon
    } data;
    void InitPanel() override;

private:
    void Watch();
};

// It sails over the screen instead of the land, and leads there.
class Icon_FlyAD : public Button {
public:
    void Awake() override;
    void StartFly(float height);
    void EndFly();
    void Update() override;

private:
    bool isFlying = false;
};
