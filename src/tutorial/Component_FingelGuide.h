#pragma once
#include "board/PossibleMerge.h"
#include "engine/Drawable.h"

// A finger on the board that draws one thing onto its equals, again and again: what the player could do, when he rests
// and nothing else wants him. The first touch sends it away. It only shows: nothing is moved, held or locked.
class Component_FingelGuide : public Drawable {
public:
    static constexpr float RestSeconds = 15; // without a touch until it comes; longer each time that it was of no use
    static constexpr int Passes = 3;         // then it goes
    static constexpr int Patience = 3;       // so often it comes until the player does something again

    explicit Component_FingelGuide(PossibleMerge merge);
    static Ref<Component_FingelGuide> Current() { return *current; }
    const PossibleMerge& Merge() const { return merge; }
    // The merge that helps the player most, of those that he could make on the screen as he sees it.
    static std::optional<PossibleMerge> FindMerge();
    static void Install();

    void Awake() override;
    void Update() override;
    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    bool IsPossible() const;
    inline static const PerRun<Ref<Component_FingelGuide>> current;
    PossibleMerge merge;
    float seconds = 0;
};
