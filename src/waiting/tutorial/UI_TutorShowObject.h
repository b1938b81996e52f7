#pragma once
#include "engine/Sequence.h"

// A decoration over a lesson that comes and goes by motions told by data.
class UI_TutorShowObject : public Component {
public:
    std::string EnterAction_, OutAction_; // names in "Config/GameActions"; without one it stays as it is
    void RunEnterAction();
    void RunOutAction(); // from where it has got to

private:
    Ref<Sequence> EnterTween_;
};
