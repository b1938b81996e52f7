#pragma once
#include "events/UIPanel_NpcFinallyGoal.h"

class PaidPack;

// A neighbour says thank you to whoever has done all tasks on his island. Beside that gift lies one that can be bought.
// Each is had once in a turn of the event.
class NpcFinallyGoalManager : public Singleton<NpcFinallyGoalManager> {
public:
    // The player is there, and the gifts are known.
    static bool IsOpen();
    static bool IsReady(); // the one for his work can be taken
    static void ReceiveReward(const Rewards::From& from = {});

    static void Install();
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::int32_t(1));
        archive(isReceived, isPay, lastStartTimeStr);
    }

private:
    // What the server says, and else the text that ships with the game.
    struct Gifts {
        std::string title, body;
        double worth = 0; // of what is sold, in gems
        std::vector<RewardItem> free;
        PremiumCurrencyPackDefinition pay;
    };
    const Gifts* Read();
    void LookAtTurn();
    UIPanel_NpcFinallyGoal::Data Now();
    static std::string PackID();
    bool PaySuccess(PaidPack& pack);
    std::optional<Gifts> gifts;
    bool isRead = false;
    bool isReceived = false, isPay = false;
    std::string lastStartTimeStr; // of the turn to which those belong
};
