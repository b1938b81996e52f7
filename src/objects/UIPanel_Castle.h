#pragma once
#include "ui/InfoTips.h"
#include "ui/Parts.h"

class BuildObject;
class CastleObject;
class MatchObjectDefinition;

// A castle that has nothing to give yet: how large it is, what it still wants to eat, and when it has something again,
// unless the player pays for that.
class UIPanel_Castle : public PopupUIBase {
public:
    struct Data {
        Ref<CastleObject> castle;
    } data;
    static void Open(CastleObject& castle);
    void InitPanel() override;
    void Update() override;

private:
    // Each takes its part of the room.
    void AddLevel(Rect& room);
    void AddRest(Rect& room);
    void ShowPrice();
    Ref<PriceButton> btn_Func;
    int shown = -1; // gems
};

// What a castle grows by: all of its chain, and how much each counts.
class UIPanel_Tip_Castle : public PopupUIBase {
public:
    struct Data {
        const MatchObjectDefinition* def = nullptr;
    } data;
    static void Open(const MatchObjectDefinition& castle);
    void InitPanel() override;
};

// How a castle comes to stand on its grounds, in three pictures, and what the player has of all that leads to it.
class UIPanel_Tip_CreatCastle : public PictureTip {
public:
    struct Data {
        Ref<BuildObject> site;
    } data;
    static void Open(BuildObject& site);
    void InitPanel() override;
};
