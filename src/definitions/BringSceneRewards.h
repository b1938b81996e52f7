#pragma once
#include "definitions/RewardItem.h"

// What the player is owed: things for another area, and things that found no room on the board. They stay here until a
// balloon has brought them, so that none is lost when the game ends meanwhile.
class BringSceneRewards : public Singleton<BringSceneRewards> {
public:
    // False for less than one. Without an area it is for the home garden.
    bool AddItemToSavedBringRewards(const BundleItem& item);
    // Only things that a balloon can bring: no experience and the like, and nothing that no sheet knows now.
    std::vector<BundleItem> GetRewardsByTarget(RewardTargetType target) const;
    std::vector<BundleItem> TakeOutForReceivers();
    // One of them has arrived.
    void RemoveItem(const std::string& id, RewardTargetType target);

    // Rewards that a panel will show first and then hand out, by the number that it got for them. What no panel has
    // handed out when the game ends comes at home by itself the next time.
    struct UIRewardManager {
        // -1 when there are too many already: then they are given at once.
        static int SaveReward(const std::vector<RewardItem>& list);
        static std::vector<RewardItem> Show(int id);
        // Takes them out: whoever asks gives them in the same breath.
        static std::vector<RewardItem> GetRewardByID(int id);
        static void GetAllMissReward();
    };
    struct UIReward {
        std::string name;
        int count = 0;
        template <class Archive> void Fields(Archive& archive) { archive(name, count); }
    };
    struct UIRewards {
        std::vector<UIReward> list;
        template <class Archive> void Fields(Archive& archive) {
            archive.Array(list);
            std::erase_if(list, [](const UIReward& reward) { return IsNothing(reward.name); });
        }
    };
    std::map<int, UIRewards> UIRewardInfo;

    // Saved as "mk_cacherewards".
    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(2);
        if (version > 0) archive.Array(rewards);
        std::erase_if(rewards, [](const Owed& owed) { return IsNothing(owed.id); });
        if (version < 2) return;
        archive.Version(1);
        archive.Array(UIRewardInfo);
    }

private:
    static bool IsThing(const std::string& name);
    struct Owed {
        std::string id;
        int amount = 0;
        RewardTargetType target = RewardTargetType::Garden;
        template <class Archive> void Fields(Archive& archive) { archive(id, amount, target); }
    };
    static bool IsNothing(const std::string& id) { return id.empty() || id.starts_with("Temporary_Object_"); }
    std::vector<Owed> rewards;
};
