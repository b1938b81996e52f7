#pragma once
#include "bubbles/WorldBubble.h"
#include "definitions/Price.h"
#include "events/UIPanel_NPCEventChainTip.h"

class ObstacleObject;

// Over an animal that sits in the way on a neighbour's island, and moves only for what it wishes for. Folded it shows
// one wish, unfolded all of them with their numbers; when all lie on the island it turns gold, and a tap gives them.
class Component_SpecialObstacle : public WorldBubble {
public:
    static void Install();
    // What the event says that it wishes for.
    static std::vector<PrefabItem> WishesOf(const MatchObjectDefinition& obstacle);

    explicit Component_SpecialObstacle(ObstacleObject& obstacle);
    void Awake() override { Update(); }
    void Update() override;
    void Tap(); // on it, or on the animal

private:
    void Unfold(bool on);
    void Build();
    void BuildFolded();
    void BuildUnfolded();
    void Ask();
    // What he was led to stands behind it: folded it makes room until he has touched that.
    bool HidesWhatHeLooksFor() const;
    bool IsAllFull() const { return !wishes.empty() && std::ranges::all_of(wishes, &Wish::IsMet); }
    Ref<ObstacleObject> obstacle;
    std::vector<Wish> wishes;
    Ref<Panel> face;
    Ref<WorldBubble> arrow; // as long as it can be given all
    Ref<Sequence> growing;
    double lookAgain = 0;
    bool isFolded = true, isMet; // met: the player has seen all its wishes
};
