#pragma once
#include "definitions/RewardItem.h"
#include "ui/MessagePanel.h"

class MatchObjectDefinition;

// The home of an animal came out of the mist: who moves in, and what that gives. The next fog waits until it has
// closed.
class UIPanel_ZooHabitat : public MessagePanel {
public:
    struct Data {
        const MatchObjectDefinition* def = nullptr;
        RewardItem reward;
        int gained = 0; // with as much that the land has brought already
    } data;
    // False when it doesn't come now: it may wait for the end of a lesson.
    static bool Open(const MatchObjectDefinition& def, const RewardItem& reward);
    // "HB_F" for a fox.
    static std::string HomeOf(const MatchObjectDefinition& animal);
    void InitPanel() override;
    void OnOpened() override;
    void OnRemove() override;

private:
    Ref<Thing> m_DrawnIcon;
};
