#pragma once
#include "board/Board.h"
#include "definitions/RewardItem.h"
#include "fog/Component_MainFogLock.h"

class Component_WorldPopup;
class FogClouds;
struct Goal;

// A part of the fog, which goes as one. Beside open land it shows what it waits for, and a tap asks the player for
// that.
class Component_FogArea : public Component {
public:
    using Cells = std::vector<std::pair<int, int>>;

    // Of the area that is played; none once its clouds are gone.
    static Ref<Component_FogArea> Of(FogGroupID group);
    static std::vector<Ref<Component_FogArea>> All();
    // At home: which land the player can open next, the lowest first, if it costs more light than one and at most the
    // other.
    static Ref<Component_FogArea> Next(int above = 0, int atMost = INT_MAX);
    // Some that isn't sold is still to be seen.
    static bool AnyLeft();
    // Over the board that was just built, or an island that has come.
    static void LayAll();
    // All look again at what they wait for: land came free beside them, or the player has got further.
    static void UpdateAll();

    Component_FogArea(FogGroupID group, Cells cells);
    FogGroupID Group() const { return group; }
    const Cells& Covered() const { return cells; }
    WorldPoint Position2D() const { return WorldPoint(GetObject().World().position.XY()); }
    bool IsGoing() const { return isGoing; }
    // It shows itself, and may be touched.
    bool IsVisible() const { return isVisible; }
    // The land below is seen already.
    bool IsShownThin() const { return isThin; }
    void ShowThin();
    bool IsKeyed() const { return group >= FogGroupID::Key_A && group <= FogGroupID::Key_O; }
    // Which of the lands that are sold lies below, from 1; 0: none of them.
    int PremiumLand() const;

    // Whether the land for neighbours who come from islands is there at home; and whether this part of it may be seen.
    inline static const Hook<bool()> HasNpcLandCome{[] { return true; }};
    inline static const Hook<bool(FogGroupID)> IsNpcLandSeen{[](FogGroupID) { return false; }};

    // Shows what it waits for now.
    void Look();
    // In a line: "icon_Lock Lv. 5", "12 / 16".
    std::string WaitsFor() const;

    // Or on the balloon over land that is sold, which answers for it also as long as that is covered.
    void Tapped(bool onBalloon = false);
    // On an island its goal is reached: the player may lift it, and perhaps the view goes there.
    void GoalComplete(bool isShown = true);
    // The player pays with light, if it costs any. False: he can't, and nothing has changed.
    bool ToClearFog();
    // Its land is the player's, with all that goes with it; and that is saved at once.
    void Unfog();
    // Everything that he gets then: what stands there, and what comes with it.
    std::vector<RewardItem> Contents() const;

    // It is gone, and so are its clouds.
    inline static PerRun<Signal<FogGroupID>> OnDestroyFog;
    // The player has too little light, and perhaps somebody can help.
    inline static PerRun<Signal<Component_FogArea&>> OnLacksLight;
    // Who could make light next, when none lies on the board.
    inline static const Hook<Ref<DrawnObject>()> FindMaker{[] { return Ref<DrawnObject>(); }};

    void Awake() override;

private:
    friend class ZooFog;
    using Wishes = Component_MainFogLock::Wishes;
    bool BordersOpenLand() const;
    bool MayBeSeen() const;
    Wishes AtHome();
    Wishes OnIsland();
    void RaiseBalloon();
    std::string Tip() const;
    void AskToClear();
    void PointAtLight() const;
    void Leave(); // its land is free
    const struct FogDefinition* Definition() const;

    const FogGroupID group;
    const Cells cells;
    Goal* goal = nullptr; // none for what opens otherwise
    bool isVisible = false, isThin = false, isGoing = false;
    Ref<Component_MainFogLock> lock;
    Ref<Component_WorldPopup> question; // that waits until the player has answered
    Ref<DrawnObject> balloon;           // over land that is sold
};
